// Reading a field may run a script's __index, which may fail. So the look-ups happen inside the protected call, in
// LookUpAndCall, whose stack is:
//
//     1 target   2 message table   3 instance table   4 room for the widget   5... the arguments
//
// The function takes the message table's place, and is called on what lies above it.

#include "ui/routing/message_table.h"

namespace ui {

namespace {

constexpr int targetSlot = 1;
constexpr int tableSlot = 2;
constexpr int widgetSlot = 4;

/// Makes the closure once for each script state.
void PushKeptFunction(lua_State* L, lua_CFunction function)
{
    static int reference = LUA_NOREF;
    static lua_State* owner = nullptr;
    if (owner != script::wLua::L->MainState()) {
        lua_pushcfunction(L, function);
        reference = luaL_ref(L, LUA_REGISTRYINDEX);
        owner = script::wLua::L->MainState();
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, reference);
}

/// The name on top of the stack goes; what the message table has under it takes the table's place, unless that is nil.
bool TakeFunction(lua_State* L)
{
    lua_gettable(L, tableSlot);
    const bool isThere = !lua_isnil(L, -1);
    isThere ? lua_replace(L, tableSlot) : lua_pop(L, 1);
    return isThere;
}

}   // namespace

void MessageTable::Set(script::LuaReference messages, script::LuaReference instance)
{
    m_luaTableRef = std::move(messages);
    m_luaInstanceRef = std::move(instance);
}

lua_State* MessageTable::CallLuaBegin(const Target& target, int argumentCount) const
{
    lua_State* L = script::wLua::L->L();
    luaL_checkstack(L, argumentCount + 12, "message");
    PushKeptFunction(L, LookUpAndCall);
    lua_pushlightuserdata(L, const_cast<Target*>(&target));
    m_luaTableRef.PushValue(L);
    m_luaInstanceRef.PushValue(L);
    lua_pushnil(L);
    return L;
}

void MessageTable::CallLuaEnd(int argumentCount)
{
    script::wLua::L->Call(widgetSlot + argumentCount);
}

int MessageTable::LookUpAndCall(lua_State* L)
{
    const Target& target = *static_cast<const Target*>(lua_touserdata(L, targetSlot));
    const Message* message = target.message;
    auto has = [L](void (*pushName)(lua_State*)) { return pushName && (pushName(L), TakeFunction(L)); };
    if (!message) {
        lua_pushlstring(L, target.function.data(), target.function.size());
        if (!TakeFunction(L))
            return 0;
        if (target.isFunction) {
            *target.isFunction = lua_isfunction(L, tableSlot);
            return 0;
        }
        lua_remove(L, widgetSlot);
    } else if (has(message->pushObjectName)) {
        script::Push(L, target.widget);
        lua_replace(L, widgetSlot);
    } else if (has(message->pushName)) {
        lua_pushlstring(L, target.widget->Name().data(), target.widget->Name().size());
        lua_replace(L, widgetSlot);
    } else {
        return 0;
    }
    lua_call(L, lua_gettop(L) - tableSlot, 0);
    return 0;
}

}   // namespace ui
