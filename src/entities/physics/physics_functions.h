#pragma once

#include "script/script_registry.h"

namespace entities {

/// Describes this folder, and lets ECUtility find the ground among the engine's colliders.
void DescribeEntityPhysics(script::ScriptRegistry& r);

}   // namespace entities
