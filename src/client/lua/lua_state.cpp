/*
 * Sets up a Lua state and runs chunks and functions in it under one error handler. The constructor
 * opens the libraries, keeps the handler as a registry reference and defines `createcstable`,
 * which RegisterCSFuncs needs when it builds the class tables. DoString and Call both go through
 * PCall, which logs an error's text and leaves it on the stack for its caller to drop.
 */
#include "client/lua/lua_state.h"

#include "client/lua/lua_static.h"
#include "client/lua/script_registry.h"
#include "engine/core/log.h"

namespace client {

namespace {

constexpr const char* classTableChunk = "\r\nfunction createcstable(mt,cst,csmt)\r\n"
                                        "\tcst.__index  =   cs_index(mt)\r\n"
                                        "\tcst.__newindex = cs_newindex(mt)\r\n"
                                        "\tcsmt.__index = csmt_index(mt)\r\n"
                                        "\tcsmt.__newindex = csmt_newindex(mt);\r\n"
                                        "end\r\n";

int AddTraceback(lua_State* L)
{
    // An error value that is neither text nor number goes on unchanged.
    if (!lua_isstring(L, 1))
        return 1;
    lua_settop(L, 1);
    lua_getglobal(L, "debug");
    if (!lua_istable(L, -1)) {
        lua_settop(L, 1);
        return 1;
    }
    lua_getfield(L, -1, "traceback");
    if (!lua_isfunction(L, -1)) {
        lua_settop(L, 1);
        return 1;
    }
    lua_pushvalue(L, 1);
    // Level 2 starts the trace at the function that raised the error and leaves this handler out.
    lua_pushinteger(L, 2);
    lua_call(L, 2, 1);
    return 1;
}

}   // namespace

LuaState::LuaState()
{
    m_main = luaL_newstate();
    luaL_openlibs(m_main);
    lua_pushcfunction(m_main, AddTraceback);
    errorFuncRef = luaL_ref(m_main, LUA_REGISTRYINDEX);
    if (luaL_loadbuffer(m_main, classTableChunk, std::char_traits<char>::length(classTableChunk), "mtindex2") ||
        lua_pcall(m_main, 0, LUA_MULTRET, 0)) {
        Log::Message("Init mtindex error");
        return;
    }
    lua_settop(m_main, 0);
}

void LuaState::RegisterCSFuncs()
{
    ScriptRegistry::Instance().RegisterClasses(L());
}

bool LuaState::DoString(std::string_view chunk, const char* chunkName)
{
    lua_State* L = this->L();
    int top = lua_gettop(L);
    if (luaL_loadbuffer(L, chunk.data(), chunk.size(), chunkName)) {
        lua_settop(L, top);
        return false;
    }
    bool done = PCall(0, LUA_MULTRET);
    lua_settop(L, top);
    return done;
}

bool LuaState::PCall(int arguments, int results)
{
    lua_State* L = this->L();
    // The function's own slot: with five values on the stack, two of them arguments, `base` is 3.
    // The handler goes in there and the function moves up to 4.
    int base = lua_gettop(L) - arguments;
    lua_rawgeti(L, LUA_REGISTRYINDEX, errorFuncRef);
    lua_insert(L, base);
    int status = lua_pcall(L, arguments, results, base);
    // The handler lies below whatever the call left, so the results or the error text stay on top.
    lua_remove(L, base);
    if (status == 0)
        return true;
    const char* text = lua_tostring(L, -1);
    Log::Error(text ? text : "");
    return false;
}

void LuaState::Call(int arguments)
{
    if (!PCall(arguments, 0))
        lua_pop(L(), 1);
}

}   // namespace client
