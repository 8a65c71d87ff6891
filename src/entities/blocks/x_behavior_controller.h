#pragma once

#include "entities/blocks/x_controller.h"

namespace entities {

class ECObjectComponent;

/// Throws a body over the floor map: it flies with its own speeds until it lands, and walls of the navigation map stop
/// it. Blocks and appended motion play no part.
class XBehaviorController final : public XController
{
public:
    /// Takes the gravity as it is now. `component` may be null.
    void Init(const XPhysicEntity& entity, ECObjectComponent* component);
    void Update(float dt);
    void MoveInner(const Vector3& motion);

    /// Ignored while `LockPhyModify` is set.
    void SetEnablePhysics(bool enable) { m_is_physics = LockPhyModify ? m_is_physics : enable; }

    // Both replace the speed. Up is positive.
    void AppendForwardSpeed(const Vector3& speed) { m_fForwardSpeed = XPhysicsExtensions::XZ(speed); }
    void AppendDownSpeed(float speed) { m_speed_y = speed; }
    void ClearForwardSpeed() { m_fForwardSpeed = {}; }
    void ClearDownSpeed() { m_speed_y = 0; }
    void ClearAllSpeed();

    static float GetMotionY(float vo, float a, float t) { return vo * t + a * t * t / 2; }
    static Vector3 GetMotionForward(const Vector3& v, float t) { return v * t; }
    static float GetGroundHeight(const Vector3& p);
    static bool IsTouchGround(const Vector3& p);
    static bool IsBehindGound(const Vector3& p);
    /// Where the flight from `p0` meets the ground within the last update's time.
    Vector3 TestTouchGoundPoint(const Vector3& p0) const;

    bool LockPhyModify = false;
    bool IsHost = false;

private:
    Vector3 MotionWithin(float t) const;

    Handle<ECObjectComponent> m_stECCom;
    Vector3 m_fForwardSpeed;
    float m_fDownG = 0;   // up is positive
};

}   // namespace entities
