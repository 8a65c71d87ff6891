#pragma once

#include "script/engine/engine_classes.h"
#include "script/lua_static.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>

// Tests written as pieces of script and what comes out of them.
namespace script {

/// Makes the one state, with the engine's classes and what `describe` adds.
inline void StartScripts(void (*describe)(ScriptRegistry&))
{
    ScriptRegistry& r = ScriptRegistry::Instance();
    DescribeEngine(r);
    describe(r);
    wLua::L = new LuaState;
    wLua::L->RegisterCSFuncs();
    LuaStatic::MakeObjectReferenceTable(wLua::L->L());
    r.RegisterTable(wLua::L->L(), "GameUtil");
}

/// The chunk's result as text. An error: its first line, with " +" behind it when it tells the stack.
inline std::string RunChunk(const std::string& chunk)
{
    lua_State* L = wLua::L->L();
    bool failed = luaL_loadstring(L, chunk.c_str()) || lua_pcall(L, 0, 1, 0);
    const char* text = lua_tostring(L, -1);
    std::string result = text                   ? std::string(text, lua_objlen(L, -1))
                         : lua_isboolean(L, -1) ? (lua_toboolean(L, -1) ? "true" : "false")
                                                : luaL_typename(L, -1);
    lua_pop(L, 1);
    if (!failed)
        return result;
    std::size_t end = result.find('\n');
    bool traced = end != std::string::npos && result.compare(end, 18, "\nstack traceback:\n") == 0;
    return "error: " + result.substr(0, end) + (traced ? " +" : "");
}

struct ChunkCase
{
    const char* chunk;
    const char* result;
};

inline void CheckChunks(std::initializer_list<ChunkCase> cases)
{
    for (const ChunkCase& c : cases)
        EXPECT_EQ(RunChunk(c.chunk), c.result) << c.chunk;
}

}   // namespace script
