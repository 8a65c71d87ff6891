/*
 * Plays a displacement that began at a given server time. SetData places the entity at the start
 * and runs the missed part in small ticks, after which Tick continues until the time is used up.
 * Each tick computes a displacement from constant velocity and hop, optionally walks it up to a
 * wall, then fixes the height by floor or terrain. Hitting a wall calls Stop, which changes the
 * horizontal speed but not the duration.
 */
#include "entities/movement/ec_force_move_behavior.h"

#include "entities/ec_object_component.h"
#include "entities/movement/motion.h"
#include "foundation/time/ec_time_manager.h"
#include "skills/motions/curve_charge.h"
#include "world/scene/dynamic_terrain_component.h"

namespace entities {

void ECForceMoveBehavior::SetData(const Data& data)
{
    // The hop peaks at half time: height 1 over 0.5 s gives acceleration -32 and initial speed 8,
    // so after 0.25 s it is at 2 - 1 = 1.
    m_fDownG = FloatExtension::Div(-8 * std::abs(data.middle_height), data.time * data.time);
    m_fDownV = -0.5f * m_fDownG * data.time;
    m_stSpeed = data.speed;
    m_fRestTime = data.time;
    const double late = (foundation::ECTimeManager::Instance().GetServerMillisecondsTime() - data.initTime) / 1000;
    // Clamped so that a start still ahead counts as no delay and a long delay never exceeds the
    // move itself.
    auto elapsed = static_cast<float>(std::max(0.0, std::min<double>(late, data.time)));

    const std::uint32_t run = Run();
    m_ECObj->RemoveBehavior(BehaviorType::Turn);
    // Continues only if this is still the same run after the turn's removal; otherwise the setup
    // below would overwrite another state.
    if (!IsRunning(run))
        return;

    m_ECObj->FlyTo(data.initPos);
    m_Trans->SetRotation(Quaternion::Euler(0, data.face, 0));
    m_eTouchGroundType = data.touchGoundType;
    m_fTouchGroundHeight = data.touchGroundHeight;
    // A purely vertical move has no wall to run into, so it skips the test.
    m_bTestCrossTerrain = !data.canCrossTerrain && (data.speed.x != 0 || data.speed.z != 0);
    m_bStop = false;
    OnMagicCodeHandler();

    constexpr float step = 1.0f / 30;
    // A delay of 0.08 s runs as two steps of 1/30 s, with about 0.013 s left for the Tick below.
    // If the move ends within the loop, that Tick finds no time left and does nothing.
    for (int steps = 0; steps < MaxCatchUpSteps && FloatExtension::IsGreaterOrEqual(elapsed, step); ++steps) {
        elapsed -= step;
        if (Tick(step))
            break;
    }
    Tick(elapsed);
}

void ECForceMoveBehavior::OnMagicCodeHandler()
{
    skills::CurveChargeComponent::StopOn(m_Trans->Object());
    const Transform* first = m_Trans->Child(0);
    m_stMagicLadderHandler = first ? first->Object().Get<world::DynamicTerrainComponent>() : nullptr;
}

void ECForceMoveBehavior::Stop(const Vector3& endPos)
{
    m_bStop = true;
    const Vector3 way = ECUtility::DistH(Position(), endPos);
    // Two units with 0.5 s left need 4 units a second; with practically no time left, zero avoids
    // the division.
    const Vector3 speed = m_fRestTime > foundation::EPS::NORMAL ? way / m_fRestTime : Vector3();
    m_stSpeed = {speed.x, m_stSpeed.y, speed.z};
}

bool ECForceMoveBehavior::Tick(float dt)
{
    if (m_fRestTime <= foundation::EPS::NORMAL)
        return true;
    // The last tick is cut to the remaining time, so a long frame can't carry the entity too far.
    const bool ends = FloatExtension::IsLessOrEqual(m_fRestTime, dt);
    MoveByDt(ends ? m_fRestTime : dt);
    m_fRestTime = ends ? 0 : m_fRestTime - dt;
    return ends;
}

Vector3 ECForceMoveBehavior::CalcMoveDis(float dt) const
{
    return m_stSpeed * dt + Vector3::Up() * (m_fDownV * dt + 0.5f * m_fDownG * dt * dt);
}

void ECForceMoveBehavior::MoveByDt(float dt)
{
    // Must come before UpdateMoveInfo, since the formula expects the hop's speed at the beginning
    // of the tick.
    const Vector3 moveDis = CalcMoveDis(dt);
    UpdateMoveInfo(dt);
    if (IsFinite(moveDis.Length()))
        ApplyMove(moveDis);
}

void ECForceMoveBehavior::ApplyMove(const Vector3& moveDis)
{
    Vector3 target = m_bTestCrossTerrain && !m_bStop ? WalkUpToWall(moveDis) : Position() + moveDis;
    if (m_eTouchGroundType == TouchGroundType::BulletTouch) {
        target.y = ECUtility::GetTerrainHeight(target, 0, 20) + m_fTouchGroundHeight;
    } else {
        // Not by ToGround, which leaves the height to a charge: the one that this move replaces is still there.
        const float floor = ECUtility::FloorBelow(*m_ECObj, target);
        if (m_eTouchGroundType == TouchGroundType::NormalTouch)
            target.y = floor + m_fTouchGroundHeight;
        if (!m_stMagicLadderHandler)
            target.y = std::max(target.y, floor);
    }
    m_ECObj->FlyTo(target);
}

Vector3 ECForceMoveBehavior::WalkUpToWall(const Vector3& moveDis)
{
    constexpr int maxUnitSteps = 1000;   // then the rest at once, which the correction refuses when it is far
    const Vector3 direction = moveDis.Normalized();
    float rest = moveDis.Length();
    Vector3 at = Position();
    // Walks in unit steps so that walls and floors along the way are noticed: 2.5 units become 1,
    // 1 and 0.5.
    for (int steps = 0;; ++steps, --rest) {
        const bool isLast = steps == maxUnitSteps || FloatExtension::IsLess(rest, 1);
        const auto [reached, hitWall] =
            ECUtility::ApplyToCorrectPosition(m_ECObj, at, at + direction * (isLast ? rest : 1));
        m_ECObj->FlyTo(reached);   // so that the next step finds its floor, also far up a ramp
        // The entity already stands at the reached point, so Stop finds no way left and zeroes the
        // horizontal speed, while the hop goes on.
        if (hitWall)
            Stop(reached);
        if (hitWall || isLast)
            return reached;
        at = reached;
    }
}

}   // namespace entities
