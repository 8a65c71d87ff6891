#pragma once

#include "script/lua_callback.h"

namespace script {

/// Whether two references hold one and the same function, for lists from which scripts remove what they added. Needs
/// the script state.
inline bool IsSameFunction(const LuaReference& a, const LuaReference& b)
{
    lua_State* L = wLua::L->L();
    a.PushValue(L);
    b.PushValue(L);
    const bool isSame = lua_rawequal(L, -1, -2);
    lua_pop(L, 2);
    return isSame;
}

}   // namespace script
