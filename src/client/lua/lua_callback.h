#pragma once

#include "client/lua/script_values.h"
#include "engine/core/log.h"

#include <utility>

namespace client {

/// A script function that the client calls later: a parameter of this type takes a function, anything else reads as
/// none. Released with its holder.
///
///     void Jump(std::vector<KeyPoint> path, LUACALLBACKFUNC finished);
///     ...
///     m_finished.CallOnce(true);
class LUACALLBACKFUNC
{
public:
    LUACALLBACKFUNC() = default;
    /// Takes over a registry reference.
    explicit LUACALLBACKFUNC(int reference) : funcRef(reference) {}
    LUACALLBACKFUNC(LUACALLBACKFUNC&& other) noexcept : funcRef(std::exchange(other.funcRef, LUA_NOREF)) {}
    LUACALLBACKFUNC& operator=(LUACALLBACKFUNC&& other) noexcept
    {
        std::swap(funcRef, other.funcRef);
        return *this;
    }
    ~LUACALLBACKFUNC() { unRef(); }

    explicit operator bool() const { return funcRef >= 0; }

    /// Releases the function; without a script state there is nothing to release.
    void unRef();
    void PushFunction(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, funcRef); }

    /// Calls the function; a script error is logged and goes no further. None: does nothing.
    template <class... A>
    void Call(const A&... arguments) const
    {
        if (*this && wLua::L)
            Run(nullptr, arguments...);
    }
    /// The same for a function that could be any of many: the log also says which one failed.
    template <class... A>
    void CallNamed(const A&... arguments) const
    {
        if (!*this || !wLua::L)
            return;
        lua_State* L = wLua::L->L();
        luaL_checkstack(L, static_cast<int>(sizeof...(A)) + 8, "callback");
        PushFunction(L);
        PushFunction(L);
        (Push(L, arguments), ...);
        if (!wLua::L->PCallWithFunctionInfo(static_cast<int>(sizeof...(A)), 0)) {
            Log::Error(Read<std::string_view>(L, -1));
            lua_pop(L, 1);
        }
        lua_pop(L, 1);
    }
    /// The last call: the function is released before it runs, so that it may set its own successor.
    template <class... A>
    void CallOnce(const A&... arguments)
    {
        if (*this && wLua::L)
            Run(this, arguments...);
    }

    int funcRef = LUA_NOREF;

private:
    template <class... A>
    void Run(LUACALLBACKFUNC* released, const A&... arguments) const
    {
        lua_State* L = wLua::L->L();
        luaL_checkstack(L, static_cast<int>(sizeof...(A)) + 8, "callback");
        PushFunction(L);
        if (released)
            released->unRef();
        (Push(L, arguments), ...);
        wLua::L->Call(static_cast<int>(sizeof...(A)));
    }
};

/// Calls a global script function by name; a missing one is a script error, which is logged.
template <class... A>
void CallGlobal(const char* name, const A&... arguments)
{
    lua_State* L = wLua::L->L();
    luaL_checkstack(L, static_cast<int>(sizeof...(A)) + 8, name);
    LuaState::PushGlobal(L, name);
    (Push(L, arguments), ...);
    wLua::L->Call(static_cast<int>(sizeof...(A)));
}

}   // namespace client

template <>
struct engine::Marshal<client::LUACALLBACKFUNC>
{
    static constexpr ValueKind kind = ValueKind::Function;
    static client::LUACALLBACKFUNC Read(Arguments& in, int position)
    {
        // Only scripts pass functions.
        return client::LUACALLBACKFUNC(in.Script() ? static_cast<client::LuaArguments&>(in).FunctionReference(position)
                                                   : LUA_NOREF);
    }
};
