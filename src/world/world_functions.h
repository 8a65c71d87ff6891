#pragma once

#include "script/script_registry.h"

namespace world {

/// The small services of `GameUtil`: heights, walkability, obstacles, distances and blends.
void DescribeWorldFunctions(script::ScriptRegistry& r);

}   // namespace world
