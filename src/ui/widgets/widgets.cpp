#include "ui/widgets/widgets.h"

namespace ui {

void DescribeWidgets([[maybe_unused]] script::ScriptRegistry& r)
{
}

}   // namespace ui
