/*
 * Drives a timed dash whose height follows a parabola on top of the horizontal course. SetData
 * prepares speed, hop and eased line, then replays time that has already passed; after that Tick
 * spends the remaining time through MoveByDt. That function takes its target from NextEased or
 * from CalPosFromStart and lets the collision correction decide how far the entity really gets.
 * ResetMoveData and ChangeTargetPos alter a running dash, so they do nothing once it has ended.
 */
#include "entities/movement/ec_charge_behavior.h"

#include "entities/ec_object_component.h"
#include "entities/movement/motion.h"
#include "skills/motions/curve_charge.h"

namespace entities {

using foundation::Vector3Extension;

void ECChargeBehavior::SetData(const Data& data)
{
    EasingMode = data.EasingMode;
    m_bPause = false;
    // Avoids dividing by a vanishing time below. With no time left, an unpaused Tick reports the
    // end without moving.
    if (std::abs(data.t) <= foundation::EPS::STRONG) {
        _RestTime = 0;
        return;
    }
    m_bForceMoveIsEnd = false;
    m_ECObj->FlyTo(Position());
    skills::CurveChargeComponent::StopOn(m_Trans->Object());

    m_fMiddleHeight = data.middle_height;
    SetSpeedData(data.move_speed, data.turnSpeed);
    SetYSpeedData(data.middle_height, data.t);
    startPos = Position();
    endPos = startPos + Vector3Extension::RemoveY(m_velocity) * data.t;
    mFactor = 0;
    amountPerDelta = 1 / data.t;
    _RestTime = data.t;
    _PassedTime = 0;

    constexpr float step = 1.0f / 60;
    // Missed time is replayed in small steps so that each is corrected against walls: 0.04 s
    // becomes two steps of 1/60 s and a last one of about 0.007 s. Whatever exceeds the step limit
    // goes into that last Tick.
    float behind = std::min(data.t, data.passedTime);
    for (int steps = 0; steps < MaxCatchUpSteps && behind > step; ++steps, behind -= step)
        Tick(step);
    Tick(behind);
}

void ECChargeBehavior::SetData(float speed, float angle, float t, float middle_height, float passedTime)
{
    SetData({ECUtility::FloatToAngle(angle) * speed, t, middle_height, passedTime});
}

void ECChargeBehavior::SetSpeedData(const Vector3& speed, float turnSpeed)
{
    m_velocity = speed;
    m_fTurnSpeed = turnSpeed;
    m_bHaveTurn = std::abs(turnSpeed) > 0.001f;
    if (!m_bHaveTurn)
        return;
    // Speed divided by the turn rate in radians: 10 units a second at 90 degrees a second gives a
    // radius of about 6.4.
    const float radius = speed.Length() * RadToDeg / turnSpeed;   // negative: the centre lies to the left
    const Quaternion along = Quaternion::LookRotation(Horizontal(speed), Vector3::Up(), m_Trans->Rotation());
    m_stTurnCirclePoint = Position() + along * Vector3::Right() * radius;
}

void ECChargeBehavior::SetYSpeedData(float middle_height, float t)
{
    // A hop of height 2 over 1 s gets acceleration -16 and initial speed 8, so it is at 2 after
    // 0.5 s and back at 0 after 1 s. Height -2 starts with no speed and ends 8 lower.
    m_fDownG = t * t > 0 ? -8 * std::abs(middle_height) / (t * t) : 0;
    m_fDownV = m_fInitDownV = middle_height < 0 ? 0 : -0.5f * m_fDownG * t;
}

void ECChargeBehavior::ResetMoveData(const Vector3& newSpeed, float newTurnSpeed, float newRemainTime)
{
    if (m_bForceMoveIsEnd)
        return;
    SetSpeedData(newSpeed, newTurnSpeed);
    SetYSpeedData(m_fMiddleHeight, _PassedTime + newRemainTime);
    _RestTime = newRemainTime;
    // CalPosFromStart measures from startPos at time zero, so the clock and the start have to be
    // reset together.
    _PassedTime = 0;
    startPos = Position();
}

void ECChargeBehavior::ChangeTargetPos(const Vector3& vDest)
{
    if (m_bForceMoveIsEnd || _RestTime < 0.05f)
        return;
    const Vector3 position = Position();
    // It may be in the middle of its hop.
    const Vector3 ground{position.x, ECUtility::FloorBelow(*m_ECObj, position), position.z};
    // Without walkable ground below there is nowhere to start the ray, so the entity's own
    // position becomes the target and the horizontal speed drops to zero.
    const Vector3 target = IsWalkable(ground) ? RecastMove::raytest(ground, OnTerrain(vDest)) : position;
    EasingMode = false;
    SetSpeedData(ECUtility::DistH(position, target) / _RestTime + Vector3::Up() * m_velocity.y, 0);
}

bool ECChargeBehavior::Tick(float dt)
{
    // Tested before the end, so a paused dash reports that it is still running, even with no time
    // left.
    if (m_bPause)
        return false;
    if (_RestTime < foundation::EPS::NORMAL || m_bForceMoveIsEnd)
        return true;
    _PassedTime += dt;
    if (dt > _RestTime) {
        MoveByDt(_RestTime);
        OnEndOfForceMove();
        return true;
    }
    MoveByDt(dt);
    _RestTime -= dt;
    return false;
}

void ECChargeBehavior::MoveByDt(float dt)
{
    const Vector3 position = Position();
    Vector3 target;
    if (EasingMode) {
        target = NextEased(dt);
    } else {
        const Vector3 onPath = CalPosFromStart(_PassedTime);
        // Adds only the path's change during this tick to the real position, so ground lost at a
        // wall is not made up by a jump.
        target = position + (onPath - CalPosFromStart(_PassedTime - dt));
        if (m_bHaveTurn)
            Face(*m_Trans, Cross(Vector3::Up(), onPath - m_stTurnCirclePoint) * FloatExtension::Sign(m_fTurnSpeed));
    }
    // Advanced only after the target is known, because NextEased needs the hop's speed at the
    // beginning of the tick.
    m_fDownV += m_fDownG * dt;
    if (!IsFinite(Distance(position, target)))
        return;
    m_ECObj->FlyTo(ECUtility::ApplyToCorrectPosition(m_ECObj, position, target).position);
}

Vector3 ECChargeBehavior::NextEased(float dt)
{
    mFactor = Clamp01(mFactor + amountPerDelta * dt);
    // Progress slows towards the end: half the time (0.5) already covers 0.5 * 1.5 = 0.75 of the
    // way.
    const float fastSlow = mFactor * (2 - mFactor);
    const float rise = (m_velocity.y + m_fDownV) * dt + 0.5f * m_fDownG * dt * dt;
    // The eased dash accumulates its height in startPos.y; the line supplies only x and z.
    if (!std::isnan(rise))
        startPos.y += rise;
    const Vector3 onLine = Lerp(startPos, endPos, fastSlow);
    // From its start's height, far below on a ramp, it would find the ground under a deck. From a unit below its last floor
    // it follows the ramp, down as well as up.
    const float floor = m_ECObj->LastFloor();
    return {onLine.x, floor == ECObjectComponent::AnyFloor ? startPos.y : std::max(startPos.y, floor - 1), onLine.z};
}

Vector3 ECChargeBehavior::CalPosFromStart(float time) const
{
    const Vector3 rise = Vector3::Up() * ((m_velocity.y + m_fInitDownV) * time + 0.5f * m_fDownG * time * time);
    if (!m_bHaveTurn)
        return startPos + Vector3Extension::RemoveY(m_velocity) * time + rise;
    const Quaternion turn = Quaternion::AngleAxis(m_fTurnSpeed * time, Vector3::Up());
    return m_stTurnCirclePoint + turn * (startPos - m_stTurnCirclePoint) + rise;
}

}   // namespace entities
