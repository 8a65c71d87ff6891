#pragma once

struct lua_State;

namespace script {

/// Stores the client's own print, warn, logWarn, loadfile and dofile among the globals. Lua's pcall stays: every host
/// function turns its C++ exceptions into script errors before that sees them.
void SetBaseFunctions(lua_State* L);

/// Makes the global table Debug.
void SetDebugFunctions(lua_State* L);

/// Lets `require` look for modules below LuaStatic::BaseDir first: "Types.Vector2" is Types/Vector2.lua there.
void AddModuleLoader(lua_State* L);

}   // namespace script
