#pragma once

#include <lua.hpp>

#include <stdexcept>
#include <string>
#include <string_view>

namespace script {

/// Raised where a script error would otherwise leave the scripts unprotected, and by wrong callbacks.
class LuaException : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// The one script state, and the ways to call into it. Main thread only.
///
/// Everything here works on the Lua thread that runs now, so that a script in a coroutine that calls the client, which
/// calls a script, stays in that coroutine. Nothing running means the main thread of the state.
class LuaState
{
public:
    /// A state with Lua's libraries and the client's base functions.
    LuaState();
    LuaState(const LuaState&) = delete;
    LuaState& operator=(const LuaState&) = delete;

    /// The running thread's stack.
    lua_State* L() const { return s_running ? s_running : m_main; }
    lua_State* MainState() const { return m_main; }

    /// Makes the tables of every described class and of every enumeration, then links them.
    void RegisterCSFuncs();
    /// Requires the base types of the scripts; false when that fails.
    bool Preload();

    /// Runs a chunk and drops its results. False when it doesn't compile (not logged) or fails (logged).
    bool DoString(std::string_view chunk, const char* chunkName = "chunk");

    /// Calls the function that lies below `arguments` values on the stack, without results. An error is logged and
    /// goes no further.
    void Call(int arguments);
    /// The same with results (or LUA_MULTRET). On an error the logged error value is left in the function's place.
    bool PCall(int arguments, int results);
    /// For a function pushed twice before its arguments: after an error the spare copy is left below a text that also
    /// tells which function it was. The caller logs that text and pops both; after a success it pops the spare copy.
    bool PCallWithFunctionInfo(int arguments, int results);

    /// The error on top of the stack as a text, whatever scripts raised.
    static std::string ErrorText(lua_State* L);

    /// Pushes a global, nil when there is none, also where scripts let the reading of an undefined one fail.
    static void PushGlobal(lua_State* L, const char* name);
    /// The same for a call: where there is none, the call fails with an error that names it.
    static void PushGlobalFunction(lua_State* L, const char* name);

    /// What the scripts' FormatFunctionInfo says of the value on top of the stack, which is popped.
    std::string GetFunctionInfo();
    std::string GetRegistryFunctionInfo(int reference);

    /// Marks the Lua thread that calls a host function for as long as that runs.
    class Running
    {
    public:
        explicit Running(lua_State* L) : m_before(s_running) { s_running = L; }
        ~Running() { s_running = m_before; }
        Running(const Running&) = delete;
        Running& operator=(const Running&) = delete;

    private:
        lua_State* m_before;
    };

private:
    inline static lua_State* s_running = nullptr;

    lua_State* m_main = nullptr;
    int errorFuncRef = LUA_NOREF;
};

/// Holds the one state; null until the start-up object has made it.
struct wLua
{
    inline static LuaState* L = nullptr;
};

}   // namespace script
