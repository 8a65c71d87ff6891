/*
 * Moves the host on the ground, straight to a point or along an arc around a centre. The straight
 * move asks for a position report after every step; the arc move instead keeps the shared report
 * timer going and settles it when a report is due, at its end and on removal. Both call Land
 * before placing the entity on the terrain.
 */
#include "entities/movement/host_moves.h"

#include "entities/ec_object_component.h"
#include "entities/movement/ec_host_component_info.h"
#include "entities/movement/motion.h"

#include <limits>

namespace entities {

void ECHPMoveBehavior::SetData(const Vector3& vDest, float s)
{
    m_vDest = vDest;
    m_fSpeed = s;
}

bool ECHPMoveBehavior::Tick(float dt)
{
    if (!m_Trans) {
        Log::Warning("----->m_Trans is null");
        return false;
    }
    const bool arrived = Step(dt);
    m_ECObj->ReqSendHostPosToServer();
    return arrived;
}

bool ECHPMoveBehavior::Step(float dt)
{
    m_ECObj->Land();
    const Vector3 way = ECUtility::DistH(Position(), m_vDest);
    const float step = m_fSpeed * dt;
    const bool arrives = step >= way.Length();

    // The last step keeps its full length and may pass the destination; only if it ends on
    // unwalkable ground is the destination itself used.
    Vector3 next = OnTerrain(Position() + way.Normalized() * step);
    if (arrives && !IsWalkable(next))
        next = OnTerrain(m_vDest);
    // Height 0 off the walkable area is not taken as ground, so the last height remembered on the
    // way replaces it.
    if (next.y == 0 && !IsWalkable(next))
        next.y = m_lastPosY;
    Place(*m_Trans, next);
    if (!arrives && next.y != 0)
        m_lastPosY = next.y;
    return arrives;
}

void ECHPArcMoveBehavior::SetData(const Vector3& vDest, const Vector3& vO, float s)
{
    m_vDest = vDest;
    m_vO = vO;
    const Vector3 from = ECUtility::DistH(vO, Position());
    const Vector3 to = ECUtility::DistH(vO, vDest);
    const float radius = from.Length();
    if (from == Vector3::Zero()) {
        m_ftime = m_fAngularVelocity = 0;
    } else {
        // Arc length over speed: 90 degrees at radius 4 and speed 2 take about 3.14 s, turning 0.5
        // radians a second. Without speed the time is infinite, so the move doesn't end by itself.
        m_ftime = s == 0 ? std::numeric_limits<float>::infinity() : Angle(from, to) * DegToRad * radius / s;
        m_fAngularVelocity = (Cross(from, to).y > 0 ? s : -s) / radius;
    }
    ECHostComponentInfo::Settle(false);
}

bool ECHPArcMoveBehavior::Tick(float dt)
{
    ECHostComponentInfo::m_fSyncPushMoveTimer += dt;
    m_ftime -= dt;
    m_ECObj->Land();
    const Vector3 before = Position();
    // The time alone decides the end, and the entity stays where its last turn left it. The
    // negated test also ends a move whose time is NaN.
    if (!(m_ftime > 0)) {
        Place(*m_Trans, OnTerrain(before));
        ECHostComponentInfo::Settle(true);
        return true;
    }
    if (const float degrees = m_fAngularVelocity * dt * RadToDeg; degrees != 0 && IsFinite(degrees)) {
        const Quaternion turn = Quaternion::AngleAxis(degrees, Vector3::Up());
        Place(*m_Trans, OnTerrain(m_vO + turn * (before - m_vO)));
        m_Trans->SetRotation(turn * m_Trans->Rotation());
        Face(*m_Trans, ECUtility::DistH(before, Position()));
    }
    if (ECHostComponentInfo::SyncTimer())
        ECHostComponentInfo::Settle(false);
    return false;
}

void ECHPArcMoveBehavior::OnRemoved()
{
    ECHostComponentInfo::Settle(true);
}

}   // namespace entities
