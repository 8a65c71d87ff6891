#pragma once

#include "world/camera/controllers/camera_ctrl_based.h"

namespace world {

/// Keeps the rig on a sphere around a smoothed copy of a target's position. Angles are degrees, as `Orbit` takes them.
class OrbitController : public CameraCtrlBased
{
public:
    /// The angles that are being approached; the yaw is a plain number that doesn't wrap at 360.
    float TargetYaw() const { return m_targetYaw; }
    float TargetPitch() const { return m_targetPitch; }

    /// The distance that is wanted when nothing is in the way, and its bounds; never negative.
    float DefaultFollowDistance() const { return m_defaultFollowDistance; }
    float MaxFollowDistance() const { return m_maxFollowDistance; }
    float MinFollowistance() const { return m_minFollowistance; }
    /// Kept within the bounds; the minimum wins when they cross.
    virtual void SetDefaultFollowDistance(float value);

    /// The present, smoothed distance.
    float Distance() const { return m_distance; }
    /// Raises `MainCamera::OnCameraDefaultFollowDisChange` of the game's rig.
    void SetDistance(float value);

    void ForcePosition() override { OnLateTick(1000, {}); }
    void OnSetTouchDeltaZoom(float val) override { SetDefaultFollowDistance(m_defaultFollowDistance - val); }

    // Smoothing, in fractions of the remaining way a second.
    float zoomSpeed = 6;
    float rotateSpeed = 10;
    float followSpeed = 15;

    /// Shifts camera and view together: y along the world's up, x along the rig's right, z along its level forward.
    Vector3 targetOffset{0, 1.5f, 0};

    // The smoothed values.
    float yawDegree = 0;
    float pitchDegree = 0;
    Vector3 CurrentTargetPosition;

protected:
    using CameraCtrlBased::CameraCtrlBased;

    template <class T>
    static void DescribeOrbit(ClassRecord<T>& c)
    {
        c.template Parent<CameraCtrlBased>();
        c.Field("zoomSpeed", &T::zoomSpeed);
        c.Field("rotateSpeed", &T::rotateSpeed);
        c.Field("followSpeed", &T::followSpeed);
        c.Field("targetOffset", &T::targetOffset);
        c.Field("yawDegree", &T::yawDegree);
        c.Field("pitchDegree", &T::pitchDegree);
        c.Field("CurrentTargetPosition", &T::CurrentTargetPosition);
        c.Computed("targetYaw", &T::TargetYaw, &T::SetTargetYaw);
        c.Computed("targetPitch", &T::TargetPitch, &T::SetTargetPitch);
        c.Computed("defaultFollowDistance", &T::DefaultFollowDistance, &T::SetDefaultFollowDistance);
        c.Computed("maxFollowDistance", &T::MaxFollowDistance, &T::SetMaxFollowDistance);
        c.Computed("minFollowistance", &T::MinFollowistance, &T::SetMinFollowistance);
        c.Computed("distance", &T::Distance, &T::SetDistance);
    }

    /// Keeps a pitch off the poles, where a camera has no up.
    static float CheckPitch(float val) { return std::max(std::min(val, 89.0f), -89.0f); }

    // A frame, in this order.
    void Follow(const Vector3& position, float deltaTime);
    /// Smooths distance and angles, places the rig, turns it to the target, and shifts it by offset and shake.
    void Pose(float wantedDistance, float deltaTime, const Vector3& shakeOffset);

    float m_targetYaw = 0;
    float m_targetPitch = 0;
    float m_maxFollowDistance = 10;
    float m_minFollowistance = 0;

private:
    float m_defaultFollowDistance = 6;
    float m_distance = 1;
};

}   // namespace world
