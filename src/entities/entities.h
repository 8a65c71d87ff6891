#pragma once

#include "script/script_registry.h"

namespace entities {

/// Adds this folder's classes and functions to what scripts see.
void DescribeEntities(script::ScriptRegistry& r);

}   // namespace entities
