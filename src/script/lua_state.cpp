#include "script/lua_state.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "script/base_functions.h"
#include "script/script_registry.h"

#include <cassert>

namespace script {

namespace {

constexpr std::string_view mtindex2 = "\r\nfunction createcstable(mt,cst,csmt)\r\n"
                                      "\tcst.__index  =   cs_index(mt)\r\n"
                                      "\tcst.__newindex = cs_newindex(mt)\r\n"
                                      "\tcsmt.__index = csmt_index(mt)\r\n"
                                      "\tcsmt.__newindex = csmt_newindex(mt);\r\n"
                                      "end\r\n";

constexpr std::string_view preload = "\r\nrequire 'Types.Vector2'\r\n"
                                     "require 'Types.Vector3'\r\n"
                                     "require 'Types.Rect'\r\n";

/// Whether `message` ends with the stack that was added to make `traced`, as the errors of host functions do. One that
/// was caught and raised again tells of another place.
bool HasStackAlready(std::string_view message, std::string_view traced)
{
    constexpr std::string_view heading = "\nstack traceback:\n";
    const std::size_t at = message.rfind(heading);
    if (at == std::string_view::npos)
        return false;
    const std::string_view stack = message.substr(at + heading.size() - 1);
    // The middle of a deep stack is left out, and not from the same frame on.
    const std::size_t gap = stack.find("\n\t...\n");
    return traced.ends_with(gap == std::string_view::npos ? stack : stack.substr(gap));
}

/// The error handler of all calls into scripts: texts (and numbers) get the stack added, other values stay.
int errorFunc_traceback(lua_State* L)
{
    lua_settop(L, 1);
    if (!lua_isstring(L, 1))
        return 1;
    LuaState::PushGlobal(L, "debug");
    if (lua_istable(L, 2)) {
        lua_getfield(L, 2, "traceback");
        if (lua_isfunction(L, 3)) {
            lua_pushvalue(L, 1);
            lua_pushinteger(L, 2);
            lua_call(L, 2, 1);
            if (!HasStackAlready(Read<std::string_view>(L, 1), Read<std::string_view>(L, 3)))
                return 1;
        }
    }
    lua_settop(L, 1);
    return 1;
}

int ReadGlobal(lua_State* L)
{
    lua_gettable(L, LUA_GLOBALSINDEX);
    return 1;
}

/// Called in place of a missing global; holds its name.
int RaiseMissingGlobal(lua_State* L)
{
    return luaL_error(L, "attempt to call a nil value (global '%s')", lua_tostring(L, lua_upvalueindex(1)));
}

/// Lua ends the process when this returns.
int RaiseUnprotectedError(lua_State* L)
{
    throw LuaException("unprotected error in call to Lua API (" + LuaState::ErrorText(L) + ")");
}

}   // namespace

LuaState::LuaState() : m_main(luaL_newstate())
{
    lua_State* L = m_main;
    luaL_openlibs(L);
#ifdef USE_LUAJIT
    // On phones the compiler can fail to find memory for its code in reach, and then flushes and retries for ever.
    // After the libraries, which switch it on.
    luaJIT_setmode(L, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
#endif
    lua_atpanic(L, RaiseUnprotectedError);
    SetBaseFunctions(L);
    lua_pushcfunction(L, errorFunc_traceback);
    errorFuncRef = luaL_ref(L, LUA_REGISTRYINDEX);
    if (luaL_loadbuffer(L, mtindex2.data(), mtindex2.size(), "mtindex2") || lua_pcall(L, 0, LUA_MULTRET, 0)) {
        Log::Message("Init mtindex error");
        return;
    }
    SetDebugFunctions(L);
    AddModuleLoader(L);
    lua_settop(L, 0);
}

void LuaState::RegisterCSFuncs()
{
    ScriptRegistry::Instance().RegisterClasses(L());
}

bool LuaState::Preload()
{
    return DoString(preload);
}

bool LuaState::DoString(std::string_view chunk, const char* chunkName)
{
    lua_State* L = this->L();
    int top = lua_gettop(L);
    bool done = luaL_loadbuffer(L, chunk.data(), chunk.size(), chunkName) == 0 && PCall(0, LUA_MULTRET);
    lua_settop(L, top);
    return done;
}

void LuaState::Call(int arguments)
{
    if (!PCall(arguments, 0))
        lua_pop(L(), 1);
}

bool LuaState::PCall(int arguments, int results)
{
    lua_State* L = this->L();
    int base = lua_gettop(L) - arguments;
    assert(MainThread::IsCurrent() && base > 0);
    lua_rawgeti(L, LUA_REGISTRYINDEX, errorFuncRef);
    lua_insert(L, base);
    int status = lua_pcall(L, arguments, results, base);
    lua_remove(L, base);
    if (status != 0)
        Log::Error(ErrorText(L));
    return status == 0;
}

bool LuaState::PCallWithFunctionInfo(int arguments, int results)
{
    if (PCall(arguments, results))
        return true;
    lua_State* L = this->L();
    std::string text = ErrorText(L) + "\ncallback: ";
    lua_pop(L, 1);
    lua_pushvalue(L, -1);
    text += GetFunctionInfo();
    lua_pushlstring(L, text.data(), text.size());
    return false;
}

std::string LuaState::ErrorText(lua_State* L)
{
    std::size_t length = 0;
    if (const char* text = lua_tolstring(L, -1, &length))
        return std::string(text, length);
    return std::string("(the error value is a ") + luaL_typename(L, -1) + ")";
}

void LuaState::PushGlobal(lua_State* L, const char* name)
{
    lua_pushstring(L, name);
    lua_rawget(L, LUA_GLOBALSINDEX);
    if (!lua_isnil(L, -1))
        return;
    lua_pop(L, 1);
    // What is missing so far may be made when it is read.
    lua_pushcfunction(L, ReadGlobal);
    lua_pushstring(L, name);
    if (lua_pcall(L, 1, 1, 0) != 0) {
        lua_pop(L, 1);
        lua_pushnil(L);
    }
}

void LuaState::PushGlobalFunction(lua_State* L, const char* name)
{
    PushGlobal(L, name);
    if (!lua_isnil(L, -1))
        return;
    lua_pop(L, 1);
    lua_pushstring(L, name);
    lua_pushcclosure(L, RaiseMissingGlobal, 1);
}

std::string LuaState::GetFunctionInfo()
{
    lua_State* L = this->L();
    std::string info = "failed to call FormatFunctionInfo";
    PushGlobal(L, "FormatFunctionInfo");
    if (lua_isfunction(L, -1)) {
        lua_pushvalue(L, -2);
        PCall(1, 1);
        info = Read<std::string>(L, -1);
    }
    lua_pop(L, 2);
    return info;
}

std::string LuaState::GetRegistryFunctionInfo(int reference)
{
    lua_rawgeti(L(), LUA_REGISTRYINDEX, reference);
    return GetFunctionInfo();
}

}   // namespace script
