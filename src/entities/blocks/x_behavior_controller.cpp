/*
 * Moves a body in free flight: Update turns speeds and gravity into a motion, and MoveInner cuts
 * it at the ground, lets ECUtility correct it and places the body. Touching the ground clears the
 * speeds, so another throw has to set them anew.
 */
#include "entities/blocks/x_behavior_controller.h"

#include "entities/ec_object_component.h"
#include "foundation/maths/float_extension.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/movement/x_physics_config.h"

namespace entities {

using foundation::ECUtility;
using foundation::FloatExtension;

void XBehaviorController::Init(const XPhysicEntity& entity, ECObjectComponent* component)
{
    XController::Init(entity);
    m_stECCom = component;
    m_fDownG = -foundation::XPhysicsConfig::gravity;
}

void XBehaviorController::Update(float dt)
{
    if (!IsInit())
        return;
    m_delta_time = dt;
    if (!m_is_physics)
        return;
    _movement = {};
    MoveInner(MotionWithin(dt));
    // Only after the move, since MotionWithin counts from the speed at the start of the step. It
    // also follows a landing, so a resting body presses down again and is put back on the ground.
    m_speed_y += m_fDownG * dt;
}

void XBehaviorController::MoveInner(const Vector3& motion)
{
    if (!IsInit())
        return;
    const Vector3 from = m_entity.m_trans->Position();
    const Vector3 target = IsBehindGound(from + motion) ? TestTouchGoundPoint(from) : from + motion;
    const Vector3 reached = ECUtility::ApplyToCorrectPosition(m_stECCom.Get(), from, target, false).position;
    m_entity.m_trans->SetPosition(reached);
    if (IsTouchGround(reached)) {
        m_in_ground = true;
        ClearAllSpeed();
    }
}

void XBehaviorController::ClearAllSpeed()
{
    ClearForwardSpeed();
    ClearDownSpeed();
}

float XBehaviorController::GetGroundHeight(const Vector3& p)
{
    return ECUtility::GetNavMeshHeightInQ7(p, false);
}

bool XBehaviorController::IsTouchGround(const Vector3& p)
{
    return FloatExtension::IsEqual(p.y, GetGroundHeight(p));
}

bool XBehaviorController::IsBehindGound(const Vector3& p)
{
    return FloatExtension::IsLess(p.y, GetGroundHeight(p));
}

Vector3 XBehaviorController::TestTouchGoundPoint(const Vector3& p0) const
{
    Vector3 p = p0;
    if (m_fForwardSpeed.Length() > foundation::EPS::STRONG) {
        float early = 0;
        float late = m_delta_time;
        // Halves the time span around the landing: of 0.04 s it tries 0.02, then 0.01 if that lies
        // below the ground, else 0.03.
        for (int round = 0; round < 19 && FloatExtension::IsLessOrEqual(early, late); ++round) {
            const float middle = (early + late) / 2;
            p = p0 + MotionWithin(middle);
            if (IsTouchGround(p))
                return p;
            (IsBehindGound(p) ? late : early) = middle;
        }
    }
    // Without forward speed this is `p0` at ground height; after a search that met no touch, the
    // last point tried.
    return {p.x, GetGroundHeight(p), p.z};
}

Vector3 XBehaviorController::MotionWithin(float t) const
{
    return GetMotionForward(m_fForwardSpeed, t) + Vector3{0, GetMotionY(m_speed_y, m_fDownG, t), 0};
}

}   // namespace entities
