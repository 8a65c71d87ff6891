/*
 * Eases a followed point, a distance and two angles towards their goals and places the rig from
 * them. Follow comes before Pose, which builds on the point that Follow has just updated.
 */
#include "world/camera/controllers/orbit_controller.h"

#include "world/camera/camera_maths.h"
#include "world/camera/main_camera.h"

namespace world {

void OrbitController::SetDefaultFollowDistance(float value)
{
    // With bounds 0 and 10, 12 becomes 10; with a minimum of 12 over a maximum of 10, any value
    // becomes 12.
    m_defaultFollowDistance = std::max(std::min(std::max(0.0f, value), m_maxFollowDistance), m_minFollowistance);
}

void OrbitController::SetDistance(float value)
{
    m_distance = value;
    if (MainCamera* main = MainCamera::Current())
        main->OnCameraDefaultFollowDisChange(value);
}

void OrbitController::Follow(const Vector3& position, float deltaTime)
{
    CurrentTargetPosition = Approach(CurrentTargetPosition, position, followSpeed * deltaTime);
}

void OrbitController::Pose(float wantedDistance, float deltaTime, const Vector3& shakeOffset)
{
    SetDistance(Approach(m_distance, wantedDistance, zoomSpeed * deltaTime));
    pitchDegree = Approach(pitchDegree, m_targetPitch, rotateSpeed * deltaTime);
    yawDegree = Approach(yawDegree, m_targetYaw, rotateSpeed * deltaTime);
    m_fCameraShakeLocalOffset = shakeOffset;

    Transform* rig = transform();
    if (!rig)
        return;
    const Vector3 away = Orbit(yawDegree, pitchDegree, m_distance);
    // Turned first, because the offset and the shake below are taken along the rig's new axes.
    Face(*rig, -away);
    const Vector3 shift =
        Vector3::Up() * targetOffset.y + rig->Right() * targetOffset.x + Horizontal(rig->Forward()) * targetOffset.z;
    Place(*rig, CurrentTargetPosition + away + shift + rig->TransformDirection(m_fCameraShakeLocalOffset));
}

}   // namespace world
