#pragma once

#include "engine/core/log.h"
#include "script/script_values.h"

#include <utility>

namespace script {

/// Any script value that the client keeps for later; nil reads as none. Released with its holder.
class LuaReference
{
public:
    LuaReference() = default;
    /// Takes over a registry reference.
    explicit LuaReference(int reference) : ref(reference) {}
    /// Keeps the value on top of the stack, which is popped.
    static LuaReference Take(lua_State* L) { return LuaReference(luaL_ref(L, LUA_REGISTRYINDEX)); }
    LuaReference(LuaReference&& other) noexcept : ref(std::exchange(other.ref, LUA_NOREF)) {}
    LuaReference& operator=(LuaReference&& other) noexcept
    {
        std::swap(ref, other.ref);
        return *this;
    }
    ~LuaReference() { unRef(); }

    explicit operator bool() const { return ref >= 0; }

    /// Releases the value; without a script state there is nothing to release.
    void unRef();
    /// None pushes nil.
    void PushValue(lua_State* L) const { *this ? lua_rawgeti(L, LUA_REGISTRYINDEX, ref) : lua_pushnil(L); }

    int ref = LUA_NOREF;
};

/// A script function that the client calls later: a parameter of this type takes a function, anything else reads as
/// none.
///
///     void Jump(std::vector<KeyPoint> path, LUACALLBACKFUNC finished);
///     ...
///     m_finished.CallOnce(true);
class LUACALLBACKFUNC : public LuaReference
{
public:
    using LuaReference::LuaReference;
    /// Of any value: it fails when it is called, unless scripts could call it.
    explicit LUACALLBACKFUNC(LuaReference value) : LuaReference(std::move(value)) {}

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
        PushValue(L);
        lua_pushvalue(L, -1);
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

private:
    template <class... A>
    void Run(LUACALLBACKFUNC* released, const A&... arguments) const
    {
        lua_State* L = wLua::L->L();
        luaL_checkstack(L, static_cast<int>(sizeof...(A)) + 8, "callback");
        PushValue(L);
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
    LuaState::PushGlobalFunction(L, name);
    (Push(L, arguments), ...);
    wLua::L->Call(static_cast<int>(sizeof...(A)));
}
/// The same, but a missing one, or what is no function, is left alone: the answer is false.
template <class... A>
bool CallGlobalIfThere(const char* name, const A&... arguments)
{
    lua_State* L = wLua::L->L();
    luaL_checkstack(L, static_cast<int>(sizeof...(A)) + 8, name);
    LuaState::PushGlobal(L, name);
    const bool isThere = lua_isfunction(L, -1);
    if (isThere) {
        (Push(L, arguments), ...);
        wLua::L->Call(static_cast<int>(sizeof...(A)));
    } else {
        lua_pop(L, 1);
    }
    return isThere;
}

}   // namespace script

template <>
struct engine::Marshal<script::LuaReference>
{
    static constexpr ValueKind kind = ValueKind::Other;
    static script::LuaReference Read(Arguments& in, int position)
    {
        auto* L = static_cast<lua_State*>(in.Script());   // only scripts pass such values
        if (!L || lua_isnoneornil(L, position))
            return {};
        lua_pushvalue(L, position);
        return script::LuaReference::Take(L);
    }
    static void Push(Results& out, const script::LuaReference& value)
    {
        auto* L = static_cast<lua_State*>(out.Script());
        if (!L)
            return out.Nil();
        value.PushValue(L);
        static_cast<script::LuaResults&>(out).Pushed(1);
    }
};

template <>
struct engine::Marshal<script::LUACALLBACKFUNC>
{
    static constexpr ValueKind kind = ValueKind::Function;
    static script::LUACALLBACKFUNC Read(Arguments& in, int position)
    {
        // Only scripts pass functions.
        return script::LUACALLBACKFUNC(in.Script() ? static_cast<script::LuaArguments&>(in).FunctionReference(position)
                                                   : LUA_NOREF);
    }
};
