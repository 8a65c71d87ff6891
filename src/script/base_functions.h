#pragma once

#include "engine/core/event_list.h"

#include <string_view>

struct lua_State;

namespace script {

/// Stores the client's own print, warn, logWarn, loadfile and dofile among the globals. Lua's pcall stays: every host
/// function turns its C++ exceptions into script errors before that sees them.
void SetBaseFunctions(lua_State* L);

/// Called with the text of each `print`, without its prefix, also when the settings keep it out of the log.
engine::EventList<std::string_view>& Printed();

/// Makes the global table Debug.
void SetDebugFunctions(lua_State* L);

/// Lets `require` look for modules below LuaStatic::BaseDir first: "Types.Vector2" is Types/Vector2.lua there.
void AddModuleLoader(lua_State* L);

}   // namespace script
