#pragma once

#include "script/script_registry.h"

namespace resources {

/// Adds this folder's classes and functions to what scripts see.
void DescribeResources(script::ScriptRegistry& r);

}   // namespace resources
