#pragma once

#include "script/script_registry.h"

namespace grid {

/// The grid's components, and its functions of GameUtil.
void DescribeGrid(script::ScriptRegistry& r);

}   // namespace grid
