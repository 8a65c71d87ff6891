/*
 * Drifts a rig across a bounded area instead of orbiting a target. The touch handlers overwrite
 * xSpeed and zSpeed, and OnLateTick fades them, turns them into a horizontal step and carries
 * lookTrans along. Zooming changes cameraDis and shifts the rig by the same amount, so the two
 * stay in step. ForcePosition copies the pose of another controller's rig.
 */
#include "world/camera/controllers/main_camera_third_view.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/maths/limits.h"
#include "ui/controls/virtual_joystick.h"
#include "world/camera/camera_maths.h"

namespace world {

namespace {

/// A step outwards ends on the bound; from outside, the way in is free.
float DriftWithin(float from, float step, float min, float max)
{
    // With bounds 0 and 10, a start at 12 goes to 11 on a step of -1 but to 10 on a step of 1; a
    // zero step leaves it at 12.
    const float to = from + step;
    return step > 0 ? std::min(to, max) : step < 0 ? std::max(to, min) : from;
}

}   // namespace

void MainCameraThirdView::Describe(ClassRecord<MainCameraThirdView>& c)
{
    c.Parent<CameraCtrlBased>();
    c.Field("xSpeed", &MainCameraThirdView::xSpeed);
    c.Field("zSpeed", &MainCameraThirdView::zSpeed);
    c.Field("camHeight", &MainCameraThirdView::camHeight);
    c.Field("lookTrans", &MainCameraThirdView::lookTrans);
    c.Field("targetYaw", &MainCameraThirdView::targetYaw);
    c.Field("targetPitch", &MainCameraThirdView::targetPitch);
    c.Field("targetOffset", &MainCameraThirdView::targetOffset);
    c.Field("cameraDis", &MainCameraThirdView::cameraDis);
    c.Field("minCameraDis", &MainCameraThirdView::minCameraDis);
    c.Field("maxCameraDis", &MainCameraThirdView::maxCameraDis);
    c.Property("joystick", &MainCameraThirdView::joystick);
    c.Method("SetArea", &MainCameraThirdView::SetArea);
    c.Method("SetPosition", &MainCameraThirdView::SetPosition);
    c.Method("SetRotation", &MainCameraThirdView::SetRotation);
}

MainCameraThirdView::MainCameraThirdView(const CameraCtrlBased& follow)
    : CameraCtrlBased("MainCameraThirdView"), m_follow(follow)
{
    enable = false;
    transform()->SetPositionAndRotation({0, camHeight, 0}, Quaternion::Euler(45, 45, 0));
}

void MainCameraThirdView::SetArea(const Vector3& min, const Vector3& max)
{
    m_areaMin = min;
    m_areaMax = max;
    if (min.x > max.x || min.z > max.z) {
        m_areaMin = Lowest(min, max);
        m_areaMax = Highest(min, max);
        Log::Warning("边界范围设置错误");
    }
}

void MainCameraThirdView::SetPosition(const Vector3& pos)
{
    if (Transform* rig = transform())
        Place(*rig, pos);
}

void MainCameraThirdView::SetRotation(const Quaternion& rot)
{
    if (Transform* rig = transform())
        rig->SetRotation(rot);
}

// The area isn't applied to the copied pose, and xSpeed and zSpeed keep their values, so a drift
// under way continues.
void MainCameraThirdView::ForcePosition()
{
    Transform* rig = transform();
    const Transform* other = m_follow.transform();
    if (!rig || !other)
        return;
    rig->SetPosition(other->Position());
    rig->SetForward(other->Forward());
}

void MainCameraThirdView::OnSetTouchDeltaZoom(float delta)
{
    const float wanted = cameraDis - delta;
    const float distance = wanted > maxCameraDis ? maxCameraDis : std::max(minCameraDis, wanted);
    // Only the clamped change moves the rig: from 40, a delta of -50 gives 70 and moves it 30
    // back, while a delta of 5 moves it nowhere.
    if (Transform* rig = transform())
        Place(*rig, rig->Position() - rig->Forward() * (distance - cameraDis));
    cameraDis = distance;
}

void MainCameraThirdView::OnLateTick(float deltaTime, const Vector3&)
{
    constexpr float fadeRate = 5;
    Transform* rig = transform();
    if (!enable || !rig)
        return;
    // The fade comes first, so a drag's speed is already reduced for this frame's step.
    xSpeed = Approach(xSpeed, 0.0f, Time::Delta() * fadeRate);
    zSpeed = Approach(zSpeed, 0.0f, Time::Delta() * fadeRate);

    const Vector3 step = (Horizontal(rig->Right()) * xSpeed + Horizontal(rig->Forward()) * zSpeed) * -deltaTime;
    const Vector3 from = rig->Position();
    Place(*rig, {DriftWithin(from.x, step.x, m_areaMin.x, m_areaMax.x), from.y,
                 DriftWithin(from.z, step.z, m_areaMin.z, m_areaMax.z)});
    // Runs after the rig has moved, or lookTrans would trail it by a frame.
    if (lookTrans)
        Place(*lookTrans, rig->Position() - Orbit(targetYaw, targetPitch, cameraDis) - targetOffset);
}

}   // namespace world
