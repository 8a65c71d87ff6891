/*
 * Runs a walk to the parent's origin, a turn to its facing and a stop, one after the other.
 * BeginWalk and BeginTurn set the start, end and full time of their step, and Update interpolates
 * by the share of time gone. BeginTurn and Stop first snap to the exact end of the step before, so
 * no error of the interpolation remains.
 */
#include "entities/walkers/tavern_easy_move_component.h"

#include "entities/movement/motion.h"

namespace entities {

void TavernEasyMoveComponent::Describe(ClassRecord<TavernEasyMoveComponent>& c)
{
    c.Field("turnSpeed", &TavernEasyMoveComponent::turnSpeed);
    c.Field("moveSpeed", &TavernEasyMoveComponent::moveSpeed);
    c.Field("startLocalPos", &TavernEasyMoveComponent::startLocalPos);
    c.Method("SwitchState", &TavernEasyMoveComponent::SwitchState);
}

void TavernEasyMoveComponent::SwitchState(State eState, script::LUACALLBACKFUNC endCb)
{
    // The order matters: Stop calls the callback that is held, so the old one goes before the
    // switch and the new one comes after it.
    m_fcEndCb.unRef();
    if (eState == State::Running)
        BeginWalk();
    else if (eState == State::Turning)
        BeginTurn();
    else if (eState == State::Stop)
        Stop();
    m_fcEndCb = std::move(endCb);
}

void TavernEasyMoveComponent::Update(float dt)
{
    if (m_eState == State::Running) {
        m_fMoveTime += dt;
        // A walk that starts at the anchor has a full time of 0 and ends here, before the division
        // below.
        if (FloatExtension::IsGreaterOrEqual(m_fMoveTime, m_fMoveAllTime))
            return BeginTurn();
        Transform().SetLocalPosition(Lerp(m_stStLocalPos, m_stEdLocalPos, m_fMoveTime / m_fMoveAllTime));
    } else if (m_eState == State::Turning) {
        m_fTurnTime += dt;
        if (FloatExtension::IsGreaterOrEqual(m_fTurnTime, m_fTurnAllTime))
            return Stop();
        Face(Transform(), SphericalLerp(m_stStForward, m_stEdForward, m_fTurnTime / m_fTurnAllTime));
    }
}

void TavernEasyMoveComponent::BeginWalk()
{
    m_eState = State::Running;
    m_stStLocalPos = IsFinite(startLocalPos) ? startLocalPos : Vector3::Zero();
    m_stEdLocalPos = Vector3::Zero();
    m_fMoveTime = 0;
    // An offset of 16 units at a speed of 8 takes 2 seconds.
    m_fMoveAllTime = FloatExtension::Div(m_stStLocalPos.Length(), moveSpeed);

    // Visits the anchor just to read its world position, which LookAt needs once the object is
    // back at its start.
    Transform().SetLocalPosition(Vector3::Zero());
    const Vector3 anchor = Transform().Position();
    Transform().SetLocalPosition(m_stStLocalPos);
    Transform().LookAt(anchor);
}

void TavernEasyMoveComponent::BeginTurn()
{
    m_eState = State::Turning;
    Transform().SetLocalPosition(Vector3::Zero());
    m_stStForward = Transform().Forward();
    m_stEdForward = Transform().Parent() ? Transform().Parent()->Forward() : Vector3::Forward();
    m_fTurnTime = 0;
    // A turn of 45 degrees at a turnSpeed of 90 takes half a second.
    m_fTurnAllTime = FloatExtension::Div(Angle(m_stStForward, m_stEdForward), turnSpeed);
}

void TavernEasyMoveComponent::Stop()
{
    m_eState = State::Stop;
    Transform().SetLocalPosition(Vector3::Zero());
    Transform().SetLocalRotation(Quaternion::Identity());
    // Last, so that the script finds the object in its final pose and state.
    m_fcEndCb.CallOnce();
}

}   // namespace entities
