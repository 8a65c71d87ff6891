/*
 * Fills the script registry with the user interface's classes and functions by calling the
 * describer of each part in turn, routing first.
 */
#include "ui/ui.h"

#include "ui/controls/controls.h"
#include "ui/controls/models/models.h"
#include "ui/hud/instanced/instanced_hud.h"
#include "ui/hud/texts/floating_texts.h"
#include "ui/routing/routing.h"
#include "ui/widgets/widgets.h"

namespace ui {

void DescribeUi(script::ScriptRegistry& r)
{
    DescribeRouting(r);
    DescribeControls(r);
    DescribeModels(r);
    DescribeWidgets(r);
    DescribeInstancedHud(r);
    DescribeFloatingTexts(r);
}

}   // namespace ui
