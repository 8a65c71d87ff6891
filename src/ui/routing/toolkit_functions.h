#pragma once

#include "script/script_registry.h"

namespace ui {

/// The functions of GameUtil that work on the toolkit's widgets and draw calls.
void DescribeToolkitFunctions(script::FunctionTable& util);

}   // namespace ui
