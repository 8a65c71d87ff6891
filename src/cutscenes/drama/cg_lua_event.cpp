/*
 * Reports the life of dramas and events to the scripts' global functions. An event builds a Lua
 * table of its fields at its start, keeps it in mLuaDataTable and passes that same table to the
 * later calls. The drama guards its own reports against repeats with `started` and isFinished.
 */
#include "cutscenes/drama/cg_lua_event.h"

namespace cutscenes {

using script::LuaReference;
using script::wLua;

void CGLuaDrama::Describe(ClassRecord<CGLuaDrama>& c)
{
    c.Parent<WDrama>();
    c.Method("Stop", &CGLuaDrama::Stop);
}

void CGLuaDrama::Enabled()
{
    if (!std::exchange(started, true) && wLua::L)
        script::CallGlobal("Drama_Init", this, m_identity);
}

void CGLuaDrama::OnUpdate()
{
    if (!isFinished && IsFinish())
        Stop();
}

void CGLuaDrama::Stop()
{
    if (std::exchange(isFinished, true))
        return;
    // Allows a later Enabled to call Drama_Init again.
    started = false;
    if (wLua::L)
        script::CallGlobal("Drama_Finish", m_identity, this);
}

void CGLuaEvent::AddEventToLua(lua_State* L)
{
    script::Push(L, this);
}

void CGLuaEvent::OnStart()
{
    WEvent::OnStart();
    // Without a drama or a Lua state no table is made, and without a table CallGlobalWithEvent
    // does nothing.
    if (!mDrama || !wLua::L)
        return;
    lua_State* L = wLua::L->L();
    lua_newtable(L);
    PushDataToLua(L);
    mLuaDataTable = LuaReference::Take(L);   // before the call, in which the script may release the event
    CallGlobalWithEvent("DramaEvent_Start", mLuaDataTable);
}

void CGLuaEvent::ReleaseResource()
{
    WEvent::ReleaseResource();
    // Taken out of the member first, so that a release from within the call finds no table.
    const LuaReference table = std::move(mLuaDataTable);
    CallGlobalWithEvent("DramaEvent_Release", table);
}

void CGLuaEvent::CallGlobalWithEvent(const char* function, const LuaReference& table)
{
    if (!table || !wLua::L)
        return;
    lua_State* L = wLua::L->L();
    luaL_checkstack(L, 12, function);
    script::LuaState::PushGlobalFunction(L, function);
    table.PushValue(L);
    script::Push(L, GetEventType());
    script::Push(L, mDrama ? std::string_view(mDrama->m_identity) : "");
    AddEventToLua(L);
    wLua::L->Call(4);
}

}   // namespace cutscenes
