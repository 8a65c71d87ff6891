/*
 * Carries out moves that SetData prepares and Tick advances until it returns true. The walk and
 * the flight fix their direction at the start and count down the distance, whereas the shadow move
 * measures its way anew in each tick and the turn goes by elapsed time. Final ticks set the exact
 * destination, so rounding errors don't remain.
 */
#include "entities/movement/server_moves.h"

#include "entities/ec_object_component.h"
#include "entities/movement/motion.h"

namespace entities {

void ECMoveBehavior::SetData(const Vector3& destPos, float speed)
{
    const Vector3 way = ECUtility::DistH(Position(), destPos);
    m_vDest = destPos;
    m_distance = way.Length();
    // A zero direction also tells Tick to leave the rotation alone.
    m_vDir = IsFinite(way) ? way.Normalized() : Vector3();
    m_facing = Quaternion::LookRotation(m_vDir);
    m_fSpeed = speed;
}

bool ECMoveBehavior::Tick(float dt)
{
    const float step = m_fSpeed * dt;
    // With 0.4 units left and a step of 0.5 the rest is negative, so the unit is put on the
    // destination and doesn't overshoot.
    const bool arrives = m_distance - step < foundation::EPS::NORMAL;
    m_distance = arrives ? 0 : m_distance - step;
    Place(*m_Trans, arrives ? m_vDest : Position() + m_vDir * step);
    if (m_vDir != Vector3::Zero())
        m_Trans->SetRotation(m_facing);
    return arrives;
}

float ECMoveBehavior::GetRealMoveSpeed(const Vector3& serverPos, float serverSpeed) const
{
    constexpr float experienceDis = 4;   // farther behind a unit that has arrived, it hurries
    const float serverWay = ECUtility::DistH(serverPos, m_vDest).Length();
    if (serverWay <= 0.01f)
        return m_distance > experienceDis ? 2 * serverSpeed : serverSpeed;
    const float ownWay = ECUtility::DistH(Position(), m_vDest).Length();
    const float gap = std::abs(ownWay - serverWay);
    // Example: at server speed 5, with 10 units left for the server and 12 here, the gap of 2
    // exceeds 1 but not 15, so the factor is 1.1. Arriving together would take 12 / 2.1, about
    // 5.7; the limit makes it 5.5.
    const float factor = gap > 3 * serverSpeed ? 2 : gap > serverSpeed / 5 ? 1.1f : 1;
    return std::min(ownWay / (serverWay / serverSpeed + 0.1f), factor * serverSpeed);
}

void ECFlyMoveBehavior::SetData(const Vector3& vDest, float s)
{
    const Vector3 way = ECUtility::DistH(Position(), vDest);
    m_vDest = vDest;
    m_fSpeed = s;
    m_vDir = way.Normalized();
    m_fDist = way.Length();
}

bool ECFlyMoveBehavior::Tick(float dt)
{
    const float step = m_fSpeed * dt;
    if (m_fDist <= step) {
        Place(*m_Trans, m_vDest);
        return true;
    }
    m_fDist -= step;
    Place(*m_Trans, Position() + m_vDir * step);
    Face(*m_Trans, m_vDir);
    return false;
}

void ECShadowMoveBehavior::SetData(const Vector3& vDest, float speed)
{
    m_sDest = OnFloor(vDest);
    m_speed = speed;
}

bool ECShadowMoveBehavior::Tick(float dt)
{
    m_ECObj->Land();
    const Vector3 position = Position();
    if (position == m_sDest)
        return true;
    const Vector3 way = ECUtility::DistH(position, m_sDest);
    const float squared = way.SquaredLength();
    const float step = m_speed * dt;
    // Squares save the root. At 41 units the unit jumps at once; with less than one step left it
    // snaps to the destination, height included.
    if (squared > MAX_MOVE_DIS * MAX_MOVE_DIS || squared < step * step) {
        Place(*m_Trans, m_sDest);
        return true;
    }
    Place(*m_Trans, ECUtility::ToGround(m_ECObj, position + way.Normalized() * step, 0, false).position);
    return false;
}

void ECTurnBehavior::SetData(const Vector3& vDest, float speed)
{
    _destdir = Horizontal(vDest);
    _startdir = Horizontal(m_Trans->Forward());
    // A quarter turn at 180 degrees a second takes 0.5 seconds.
    _totaltime = FloatExtension::Div(Angle(_startdir, _destdir), speed);
    _timepassed = 0;
}

bool ECTurnBehavior::Tick(float dt)
{
    if (_destdir == Vector3::Zero())
        return true;
    _timepassed += dt;
    if (_timepassed >= _totaltime) {
        Face(*m_Trans, _destdir);
        return true;
    }
    const Vector3 facing = SphericalLerp(_startdir, _destdir, FloatExtension::Div(_timepassed, _totaltime));
    // Between opposite directions the blend may have no length; the object then keeps its facing
    // for this tick.
    if (!foundation::Vector3Extension::IsZero(facing))
        Face(*m_Trans, facing);
    return false;
}

void ECStandGround::Update(float)
{
    Place(Transform(), OnTerrain(Object().Position()));
}

}   // namespace entities
