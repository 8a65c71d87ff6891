/*
 * Gives a script function's reference back to Lua's registry, once per reference.
 */
#include "client/lua/lua_callback.h"

namespace client {

void LUACALLBACKFUNC::unRef()
{
    if (funcRef == LUA_NOREF || !wLua::L)
        return;
    luaL_unref(wLua::L->MainState(), LUA_REGISTRYINDEX, funcRef);
    funcRef = LUA_NOREF;
}

}   // namespace client
