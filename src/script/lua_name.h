#pragma once

#include "script/lua_state.h"

#include <algorithm>
#include <cstddef>

namespace script {

/// A text as a template's argument.
template <std::size_t Size>
struct Literal
{
    consteval Literal(const char (&literal)[Size]) { std::copy_n(literal, Size, text); }
    char text[Size];
};

/// Pushes a name that host functions need thousands of times a frame: `PushName<"x">(L)`. It lies ready in the registry,
/// so that fetching it costs a table index, not the hashing of a text.
template <Literal Name>
void PushName(lua_State* L)
{
    static int reference = LUA_NOREF;
    static lua_State* owner = nullptr;
    lua_State* main = wLua::L ? wLua::L->MainState() : L;
    if (owner != main) {
        lua_pushstring(L, Name.text);
        reference = luaL_ref(L, LUA_REGISTRYINDEX);
        owner = main;
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, reference);
}

}   // namespace script
