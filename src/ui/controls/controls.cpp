/*
 * Makes the widgets of this folder and its toolkit known to scripts. Each call names one class to
 * the registry; what scripts see of it is in the class's own Describe, as AutoSize shows.
 */
#include "ui/controls/controls.h"

#include "ui/controls/auto_size.h"
#include "ui/controls/super_scroll_view.h"
#include "ui/controls/toolkit/snaps.h"
#include "ui/controls/toolkit/ui_better_grid.h"
#include "ui/controls/toolkit/ui_button_color_ext.h"
#include "ui/controls/toolkit/ui_gmo_cache.h"
#include "ui/controls/toolkit/ui_joystick.h"
#include "ui/controls/toolkit/ui_list.h"
#include "ui/controls/toolkit/ui_toggle_ex.h"
#include "ui/controls/ui_map_touch_ctl.h"
#include "ui/controls/ui_table_view.h"
#include "ui/controls/virtual_joystick.h"

namespace ui {

void DescribeControls(script::ScriptRegistry& r)
{
    // A new widget needs its header above and a line in this list. Fields and methods are added in
    // its Describe and need no change here.
    r.Class<AutoSize>();
    r.Class<SuperScrollView>();
    r.Class<SuperScrollViewVertical>();
    r.Class<SuperScrollViewHorizontal>();
    r.Class<UITableView>();
    r.Class<UITableViewCell>();
    r.Class<VirtualJoystick>();
    r.Class<UIMapTouchCtl>();
    r.Class<UIJoystick>();
    r.Class<UIToggleEx>();
    r.Class<UIButtonColorExt>();
    r.Class<UIList>();
    r.Class<UIBetterGrid>();
    r.Class<UIGmoCache>();
    r.Class<ContainerFollower>();
    r.Class<UIResizedSnap>();
    r.Class<UIScaledSnap>();
    r.Class<UIBoundsAnchor>();
    r.Class<UINoBounds>();
}

}   // namespace ui
