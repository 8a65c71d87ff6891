#pragma once

#include "script/script_registry.h"

namespace world {

/// Adds this folder's classes and functions to what scripts see.
void DescribeWorld(script::ScriptRegistry& r);

}   // namespace world
