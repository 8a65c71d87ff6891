#pragma once

#include "bench.h"
#include "script/lua_static.h"
#include "script/script_registry.h"

// Script calls, beside the same calls written by hand on Lua's C interface.
namespace bench {

#ifdef USE_LUAJIT
inline const std::string lua = "LuaJIT: ";
#else
inline const std::string lua = "Lua: ";
#endif

/// The script host with all that was described before.
inline lua_State* StartScripts()
{
    script::wLua::L = new script::LuaState;
    script::wLua::L->RegisterCSFuncs();
    lua_State* L = script::wLua::L->L();
    script::LuaStatic::MakeObjectReferenceTable(L);
    return L;
}

/// A class by hand: its objects are plain userdata.
inline void MakeClassByHand(lua_State* L, const char* name, std::initializer_list<luaL_Reg> methods)
{
    luaL_newmetatable(L, name);
    lua_pushvalue(L, -1);
    lua_setfield(L, -2, "__index");
    for (const luaL_Reg& method : methods) {
        lua_pushcfunction(L, method.func);
        lua_setfield(L, -2, method.name);
    }
    lua_pop(L, 1);
}

/// Pushes an object of a class by hand: a pointer to what it stands for.
template <class T>
void PushByHand(lua_State* L, const char* className, T* object)
{
    *static_cast<T**>(lua_newuserdata(L, sizeof(T*))) = object;
    luaL_getmetatable(L, className);
    lua_setmetatable(L, -2);
}

/// What a method by hand is called on.
template <class T>
T& SelfByHand(lua_State* L, const char* className)
{
    return **static_cast<T**>(luaL_checkudata(L, 1, className));
}

/// Calls the function that a chunk has returned.
class Script
{
public:
    Script(lua_State* L, const std::string& chunk) : m_state(L)
    {
        if (luaL_loadstring(L, chunk.c_str()) || lua_pcall(L, 0, 1, 0))
            throw std::runtime_error(lua_tostring(L, -1));
        m_function = luaL_ref(L, LUA_REGISTRYINDEX);
    }
    void operator()() const
    {
        lua_rawgeti(m_state, LUA_REGISTRYINDEX, m_function);
        lua_call(m_state, 0, 0);
    }

private:
    lua_State* m_state;
    int m_function;
};

/// The script makes `call` so many times, with the global `object` as o.
constexpr int callCount = 1000;
inline Script Calls(lua_State* L, const std::string& object, const std::string& call)
{
    return {L, "local o = " + object + " return function() for i = 1, " + std::to_string(callCount) + " do " + call +
                   " end end"};
}

}   // namespace bench
