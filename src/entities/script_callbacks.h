#pragma once

#include "script/lua_callback.h"

// Script functions as the callbacks of entities, besides the finish function of ec_behavior.h.
namespace entities {

using namespace engine;

/// Called with false in each tick, it returns what the script says; called with true, it lets go of the script.
using OnBehaviorTick = std::function<bool(bool bEnd)>;
/// Called once, with the place where an entry has disappeared.
using OnEntryDisappear = std::function<void(const Vector3& position)>;

/// Both keep the function at `index` of the stack.
OnBehaviorTick SetBehaviorOnTickCallback(lua_State* L, int index);
OnEntryDisappear SetEntryDisappearCallback(lua_State* L, int index);

}   // namespace entities
