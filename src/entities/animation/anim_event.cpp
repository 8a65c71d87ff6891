/*
 * Relays clip events to Lua. SetMsgTable stores a table and an instance; an event then looks its
 * own name up in the table and, if something is there, calls it with the instance and the event's
 * argument. Until both references are set, or without a Lua state, events are dropped.
 */
#include "entities/animation/anim_event.h"

namespace entities {

namespace {

/// table[key], for a protected call: the table's own __index may fail.
int IndexTable(lua_State* L)
{
    lua_gettable(L, 1);
    return 1;
}

}   // namespace

void AnimEvent::Describe(ClassRecord<AnimEvent>& c)
{
    c.Method("SetMsgTable", &AnimEvent::SetMsgTable, Self::LookupLive)
        .Check(2, ValueKind::Record, "SetMsgTable #2 must be a table")
        .Check(3, ValueKind::Record, "SetMsgTable #3 must be a table");
    c.Method("Event_Common", &AnimEvent::Event_Common);
    c.Method("Event_Common_Int", &AnimEvent::Event_Common_Int);
}

void AnimEvent::SetMsgTable(script::LuaReference table, script::LuaReference instance)
{
    m_luaTableRef = std::move(table);
    m_luaInstanceRef = std::move(instance);
}

template <class T>
void AnimEvent::Forward(const char* member, const T& argument)
{
    if (!script::wLua::L || !m_luaTableRef || !m_luaInstanceRef)
        return;
    lua_State* L = script::wLua::L->L();
    luaL_checkstack(L, LUA_MINSTACK, member);
    const int top = lua_gettop(L);
    lua_pushcfunction(L, IndexTable);
    m_luaTableRef.PushValue(L);
    lua_pushstring(L, member);
    if (script::wLua::L->PCall(2, 1) && !lua_isnil(L, -1)) {
        m_luaInstanceRef.PushValue(L);
        script::Push(L, argument);
        // The value found by the lookup already lies below these two arguments.
        script::wLua::L->Call(2);
    }
    // Drops whatever the lookup or the call left, so the stack is as high afterwards as before.
    lua_settop(L, top);
}

void AnimEvent::Event_Common(const std::string& text)
{
    Forward("Event_Common", text);
}

void AnimEvent::Event_Common_Int(int number)
{
    Forward("Event_Common_Int", number);
}

}   // namespace entities
