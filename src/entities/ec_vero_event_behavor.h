#pragma once

#include "engine/physics/collider_events.h"
#include "engine/physics/colliders.h"
#include "script/lua_callback.h"

namespace entities {

using namespace engine;

/// Passes the trigger contacts of any scene object to one script function: the other collider, then 1 for entering or 0
/// for leaving.
class ECVeroEventBehavor final : public Component, public TriggerEvents
{
public:
    static void Describe(ClassRecord<ECVeroEventBehavor>& c)
    {
        c.Method("SetCallBack", &ECVeroEventBehavor::SetCallBack);
    }

    /// None clears it.
    void SetCallBack(script::LUACALLBACKFUNC cbref) { m_cbref = std::move(cbref); }

private:
    void TriggerEntered(Collider& other) override { CallLuaFunc(other, 1); }
    void TriggerLeft(Collider& other) override { CallLuaFunc(other, 0); }
    void CallLuaFunc(Collider& other, int state) const { m_cbref.Call(&other, state); }

    script::LUACALLBACKFUNC m_cbref;
};

}   // namespace entities
