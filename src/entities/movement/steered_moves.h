#pragma once

#include "engine/animation/animator.h"
#include "entities/ec_behavior.h"

// The long moves of the host player. Both go through the unit collision, so the host needs a CustomColliderComponent to
// move at all, and both report to the scripts' "SendPlayerMove" by the timer of ECHostComponentInfo. Speeds are units a
// second.
namespace entities {

class CustomColliderComponent;

/// Follows the main joystick along the main camera's axes until it is removed. Reports at its start, at its end, and in
/// between with a forecast of where the host is heading; only a host with an Animator on or below it does.
///
/// While the server drives the host, it moves nothing and reports the direction to "SendPlayerMoveDir".
class ECHPJoystickMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::HPJoystickMove;
    ECHPJoystickMoveBehavior() : ECBehavior(type) {}

    /// On the ground, as long as the stick's output. Zero without the joystick or the camera.
    static Vector3 StickDirection();

    /// `hardToTurn`: the host goes where it faces, whatever the stick says. `dt`: seconds of the first forecast.
    void SetData(float speed, bool hardToTurn, float dt);
    void ChangeSpeed(float speed) { m_forwardSpeed = speed; }
    bool Tick(float dt) override;
    void OnRemoved() override;

private:
    void InitForecastMove();
    void ForecastMove(float dt, const Vector3& moveDir);
    /// A stop reports the position, any other the forecast.
    void SyncPushMoveToServer(bool bStop);
    static void SyncPushDirToServer(const Vector3& vDir);

    Handle<Animator> m_Animator;
    Handle<CustomColliderComponent> m_stHostBoxCom;
    float m_forwardSpeed = 0;
    bool m_bHardToTurn = true;
    Vector3 m_stNowForcastPos;      // runs ahead from the last report's position, over walkable ground
    float m_fForecastTimeOut = 0;   // seconds that it has run
};

/// Walks straight to a point, facing it. Aims anew when something else has moved the host, and when it has walked the
/// distance but was held up on the way. Ends at the point, or where the last aim has brought it no nearer. Reports only
/// from walkable ground.
class ECHPAutoMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::HPAutoMove;
    ECHPAutoMoveBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& vDest, float s);
    bool Tick(float dt) override;

private:
    void SyncPushMoveToServer() const;

    Handle<CustomColliderComponent> m_stBoxCom;
    Vector3 m_vDest;
    float m_fSpeed = 0;
    Vector3 m_vDir;       // on the ground
    float m_fWay = 0;     // from where it last took aim
    float m_fDist = 0;    // what is left of that; -1 when it began at the destination
    Vector3 m_vLastPos;   // where it last left the host
};

}   // namespace entities
