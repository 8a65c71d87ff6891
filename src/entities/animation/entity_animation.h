#pragma once

#include "script/script_registry.h"

namespace entities {

/// Adds this folder's classes, and its functions of GameUtil, to what scripts see.
void DescribeEntityAnimation(script::ScriptRegistry& r);

}   // namespace entities
