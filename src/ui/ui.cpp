#include "ui/ui.h"

#include "ui/controls/controls.h"
#include "ui/hud/instanced/instanced_hud.h"
#include "ui/routing/routing.h"
#include "ui/widgets/widgets.h"

namespace ui {

void DescribeUi(script::ScriptRegistry& r)
{
    DescribeRouting(r);
    DescribeControls(r);
    DescribeWidgets(r);
    DescribeInstancedHud(r);
}

}   // namespace ui
