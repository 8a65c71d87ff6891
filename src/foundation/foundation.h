#pragma once

#include "script/script_registry.h"

namespace foundation {

/// Adds this folder's classes to what scripts see.
void DescribeFoundation(script::ScriptRegistry& r);

}   // namespace foundation
