#include "ui/controls/controls.h"

namespace ui {

void DescribeControls([[maybe_unused]] script::ScriptRegistry& r)
{
}

}   // namespace ui
