#pragma once

#include "script/script_registry.h"

namespace ui {

/// The functions of GameUtil that work on controls, search the hierarchy, and listen to scrolling and dragging.
void DescribeUiFunctions(script::FunctionTable& util);

}   // namespace ui
