#pragma once

#include "script/script_registry.h"

namespace entities {

/// The functions of GameUtil that add, adjust and remove behaviours.
void DescribeMovementFunctions(script::ScriptRegistry& r);

}   // namespace entities
