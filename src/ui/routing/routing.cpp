#include "ui/routing/routing.h"

#include "ui/routing/gui_root.h"

namespace ui {

void DescribeRouting(script::ScriptRegistry& r)
{
    r.Class<GUIRoot>();
}

}   // namespace ui
