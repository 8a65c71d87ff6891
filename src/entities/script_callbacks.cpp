/*
 * Wraps Lua functions as std::function callbacks that share one reference among all copies of a
 * callback.
 */
#include "entities/script_callbacks.h"

namespace entities {

namespace {

// Shared, because std::function copies its closure, and a release through one copy must count for
// the others.
auto SharedFunction(lua_State* L, int index)
{
    return std::make_shared<script::LUACALLBACKFUNC>(script::Read<script::LUACALLBACKFUNC>(L, index));
}

}   // namespace

OnBehaviorTick SetBehaviorOnTickCallback(lua_State* L, int index)
{
    return [function = SharedFunction(L, index)](bool bEnd) {
        if (bEnd)
            function->unRef();
        // Also covers the call with true, which has just released the function.
        if (!*function)
            return false;
        lua_State* running = script::wLua::L->L();
        function->PushValue(running);
        const bool result = script::wLua::L->PCall(0, 1) && lua_toboolean(running, -1);
        lua_pop(running, 1);
        return result;
    };
}

OnEntryDisappear SetEntryDisappearCallback(lua_State* L, int index)
{
    return [function = SharedFunction(L, index)](const Vector3& position) { function->CallOnce(position); };
}

}   // namespace entities
