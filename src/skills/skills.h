#pragma once

#include "script/script_registry.h"

namespace skills {

/// Adds this folder's classes and functions to what scripts see.
void DescribeSkills(script::ScriptRegistry& r);

}   // namespace skills
