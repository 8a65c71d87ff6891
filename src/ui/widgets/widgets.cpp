#include "ui/widgets/widgets.h"

#include "ui/widgets/button_ex.h"
#include "ui/widgets/dropdown_ext.h"
#include "ui/widgets/empty4_raycast.h"
#include "ui/widgets/linear_layout_group.h"
#include "ui/widgets/sub_panel.h"
#include "ui/widgets/toggle_ext.h"

namespace ui {

void DescribeWidgets(script::ScriptRegistry& r)
{
    r.Class<ButtonEx>();
    r.Class<DropdownExt>();
    r.Class<Empty4Raycast>();
    r.Class<LinearLayoutGroup>();
    r.Class<SubPanel>();
    r.Class<ToggleExt>();
    r.Class<ToggleGroupExt>();
    r.Enumeration<LinearLayoutOrientation>();
    r.Enumeration<ToggleEventType>();
    r.Enumeration<ToggleTransition>();
}

}   // namespace ui
