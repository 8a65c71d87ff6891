/*
 * Poses the rig for a boss fight from two smoothed points, the player's position and the point
 * looked at on the boss. `OnLateTick` first reports a lost boss, then moves both points along and
 * places the rig by them, so that a jump of either reaches the camera gradually.
 */
#include "world/camera/controllers/boss_camera_controller.h"

#include "world/camera/camera_maths.h"

namespace world {

void BossCameraController::Describe(ClassRecord<BossCameraController>& c)
{
    c.Parent<CameraCtrlBased>();
    c.Field("player", &BossCameraController::player);
    c.Field("cam2playerDistance", &BossCameraController::cam2playerDistance);
    c.Field("camHeightOffset", &BossCameraController::camHeightOffset);
    c.Field("targetHeightOffset", &BossCameraController::targetHeightOffset);
    c.Computed("target", &BossCameraController::Target, &BossCameraController::SetTarget);
    c.Method("RegisterOnTargetDestroy", &BossCameraController::RegisterOnTargetDestroy);
}

BossCameraController::BossCameraController() : CameraCtrlBased("BossCameraController")
{
    fov = 60;
}

void BossCameraController::SetTarget(Transform* boss)
{
    // Setting the same boss again doesn't cause a second report of its loss.
    if (boss != m_target.Get())
        m_lossUnreported = true;
    m_target = boss;
}

void BossCameraController::OnLateTick(float deltaTime, const Vector3& shakeOffset)
{
    constexpr float targetRate = 5, playerRate = 10;
    // The flag is cleared before the call, so that a boss set by the callback arms it again. The
    // check below comes later, so such a boss is used in this very frame.
    if (!m_target && std::exchange(m_lossUnreported, false))
        m_onTargetDestroy.Call();
    Transform* rig = transform();
    if (!player || !m_target || !rig)
        return;

    const Vector3 lookedAt = m_target->Position() + Vector3::Up() * targetHeightOffset;
    // At 0.02 seconds a frame this covers a tenth of the way, and the player's point a fifth.
    // `ForcePosition` passes a time so long that both arrive at once.
    m_smoothedTarget = Approach(m_smoothedTarget, lookedAt, deltaTime * targetRate);
    m_smoothedPlayer = Approach(m_smoothedPlayer, player->Position(), deltaTime * playerRate);

    const Vector3 toBoss = Horizontal((m_smoothedTarget - m_smoothedPlayer).Normalized());
    const Vector3 eye = m_smoothedPlayer - toBoss * cam2playerDistance + Vector3::Up() * camHeightOffset;
    // The shake moves camera and view alike.
    Place(*rig, eye + rig->TransformVector(shakeOffset));
    Face(*rig, m_smoothedTarget - eye);
}

}   // namespace world
