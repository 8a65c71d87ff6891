#pragma once

#include "engine/core/scene/transform.h"
#include "script/lua_callback.h"

namespace entities {

using namespace engine;

/// A walk-in for display scenes: the object walks from an offset to its anchor, the origin of its parent, turns to the
/// parent's facing and stops.
class TavernEasyMoveComponent final : public Component
{
public:
    static void Describe(ClassRecord<TavernEasyMoveComponent>& c);

    enum class State
    {
        Stop,
        Running,
        Turning
    };

    /// Begins there and goes on to the stop, at which `endCb` is called once. The callback before it is released
    /// without a call, and a switch to `Stop` calls neither. An unknown state only replaces the callback.
    void SwitchState(State eState, script::LUACALLBACKFUNC endCb);

    float turnSpeed = 90;    // degrees a second
    float moveSpeed = 8;     // units a second
    Vector3 startLocalPos;   // in the parent's space

private:
    void Update(float dt) override;
    void Destroyed() override { m_fcEndCb.unRef(); }

    void BeginWalk();
    void BeginTurn();
    void Stop();

    State m_eState = State::Stop;
    script::LUACALLBACKFUNC m_fcEndCb;

    float m_fMoveTime = 0;   // seconds, so far and in all
    float m_fMoveAllTime = 0;
    Vector3 m_stStLocalPos;
    Vector3 m_stEdLocalPos;

    float m_fTurnTime = 0;
    float m_fTurnAllTime = 0;
    Vector3 m_stStForward;
    Vector3 m_stEdForward;
};

}   // namespace entities
