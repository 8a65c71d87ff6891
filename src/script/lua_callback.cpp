#include "script/lua_callback.h"

namespace script {

void LuaReference::unRef()
{
    if (ref == LUA_NOREF || !wLua::L)
        return;
    luaL_unref(wLua::L->MainState(), LUA_REGISTRYINDEX, ref);
    ref = LUA_NOREF;
}

}   // namespace script
