#pragma once

#include "entities/ec_object_component.h"
#include "script/script_registry.h"

namespace entities {

/// As a parameter of a script function: the entity component of the scene object that is passed. Raises "Lua
/// traceback:" when there is none.
using Entity = On<ECObjectComponent>;

/// The functions of GameUtil that bind entities and work on their flags, timers, regions and followers.
void DescribeEntityFunctions(script::ScriptRegistry& r);

}   // namespace entities
