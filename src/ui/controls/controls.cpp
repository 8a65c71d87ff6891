#include "ui/controls/controls.h"

#include "ui/controls/auto_size.h"
#include "ui/controls/super_scroll_view.h"
#include "ui/controls/ui_table_view.h"

namespace ui {

void DescribeControls(script::ScriptRegistry& r)
{
    r.Class<AutoSize>();
    r.Class<SuperScrollView>();
    r.Class<SuperScrollViewVertical>();
    r.Class<SuperScrollViewHorizontal>();
    r.Class<UITableView>();
    r.Class<UITableViewCell>();
}

}   // namespace ui
