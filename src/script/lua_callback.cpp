/*
 * Gives a kept value's registry slot back to Lua, then resets `ref` against a second release.
 */
#include "script/lua_callback.h"

#include "engine/core/jobs/threads.h"

#include <cassert>

namespace script {

void LuaReference::unRef()
{
    if (ref == LUA_NOREF || !wLua::L)
        return;
    assert(MainThread::IsCurrent());
    luaL_unref(wLua::L->MainState(), LUA_REGISTRYINDEX, ref);
    ref = LUA_NOREF;
}

}   // namespace script
