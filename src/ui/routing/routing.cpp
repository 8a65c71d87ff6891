#include "ui/routing/routing.h"

namespace ui {

void DescribeRouting([[maybe_unused]] script::ScriptRegistry& r)
{
}

}   // namespace ui
