/*
 * Carries the pose of one of four controllers over to the engine's camera. `LateTick` gets the
 * shake offset first, passes it to the current controller, which poses its rig, and then moves the
 * camera towards that rig and eases its field of view. A change of mode swaps the controller
 * pointer, and touch input goes to whichever controller is current if its flag allows it.
 */
#include "world/camera/main_camera.h"

#include "engine/core/frame.h"
#include "foundation/maths/float_extension.h"
#include "world/camera/camera_maths.h"
#include "world/camera/effects/skill_camera.h"
#include "world/camera/shake/camera_shake_config.h"

namespace world {

void MainCamera::Describe(ClassRecord<MainCamera>& c)
{
    c.Field("enabled", &MainCamera::enabled);
    c.Field("camera", &MainCamera::camera);
    c.Field("CanTouchDrag", &MainCamera::CanTouchDrag);
    c.Field("CanTouchZoom", &MainCamera::CanTouchZoom);
    c.Field("cameraShaker", &MainCamera::_cameraShaker);
    c.Field("cameraPush", &MainCamera::_cameraPush);
    c.Computed("camMode", &MainCamera::CamMode, &MainCamera::SetCamMode);
    c.Property("camShakeOffset", &MainCamera::camShakeOffset);
    c.Property(
        "camMain", [](MainCamera & self) -> auto& { return self.camMain; });
    c.Property(
        "camThirdView", [](MainCamera & self) -> auto& { return self.camThirdView; });
    c.Property(
        "camBoss", [](MainCamera & self) -> auto& { return self.camBoss; });
    c.Property(
        "camBigWorldFreeView", [](MainCamera & self) -> auto& { return self.camBigWorldFreeView; });
    c.Property("CurCam", [](MainCamera& self) {
        // Shares ownership of the whole `MainCamera` while pointing at one of its members, so a
        // script that keeps the controller keeps the rig alive.
        return std::shared_ptr<CameraCtrlBased>(self.shared_from_this(), self.CurCam());
    });
    c.Method("StartCameraShake", &MainCamera::StartCameraShake);
    c.Method("SetCameraModeEasing", &MainCamera::SetCameraModeEasing);
}

MainCamera::MainCamera(int cameraMode)
{
    SetCamMode(cameraMode);
}

void MainCamera::SetCamMode(int value)
{
    if (value == m_camMode)
        return;
    SetCameraModeEasing(value);
    if (m_curCam)
        m_curCam->ForcePosition();
}

void MainCamera::SetCameraModeEasing(int value)
{
    // The entries stand in the order of `Mode`, which makes the value an index: 2 picks `camBoss`.
    // A new mode needs its entry at the same place and a wider range test below.
    CameraCtrlBased* const controllers[] = {&camMain, &camThirdView, &camBoss, &camBigWorldFreeView};
    m_camMode = value;
    if (value >= Follow && value <= BigWorld)
        m_curCam = controllers[value];
}

void MainCamera::SetTouchDeltaX(float val)
{
    if (m_curCam && CanTouchDrag)
        m_curCam->OnSetTouchDeltaX(val);
}

void MainCamera::SetTouchDeltaY(float val)
{
    if (m_curCam && CanTouchDrag)
        m_curCam->OnSetTouchDeltaY(val);
}

void MainCamera::SetTouchDeltaZoom(float val)
{
    if (m_curCam && CanTouchZoom)
        m_curCam->OnSetTouchDeltaZoom(val);
}

void MainCamera::LateTick(float deltaTime)
{
    if (!enabled || !m_curCam || !camera)
        return;
    m_camShakeOffset = CameraShakeConfig::Instance().PostUpdate(deltaTime, true);
    m_curCam->OnLateTick(deltaTime, m_camShakeOffset);

    // A shake's end action or the report of a lost boss may have destroyed it.
    if (!camera)
        return;
    MoveCameraToRig(deltaTime);
    EaseFieldOfView();
}

// The share of the way grows as the rest time shrinks, so the camera arrives just when it runs
// out: 0.3 s left at 0.1 s a frame gives 1/3, then 1/2, then 1. With no rest time left the share
// is 1 and the camera sits on the rig; testing for that first also avoids a division by zero.
void MainCamera::MoveCameraToRig(float deltaTime)
{
    const float rest = m_curCam->RestLerpTime();
    const float t = foundation::FloatExtension::IsLessOrEqual(rest, 0) ? 1 : deltaTime / rest;
    m_curCam->SetRestLerpTime(rest - deltaTime);

    const Transform* rig = m_curCam->transform();
    if (!rig)
        return;
    Transform& eye = camera->Transform();
    eye.SetPosition(Approach(eye.Position(), rig->Position(), t));
    eye.SetRotation(t >= 1 ? rig->Rotation() : Lerp(eye.Rotation(), rig->Rotation(), t));
}

void MainCamera::EaseFieldOfView()
{
    constexpr float rate = 3, closeEnough = 0.01f;
    // A reference into the camera, so each assignment below shows at once.
    float& shown = camera->fieldOfView;
    const float wish = m_curCam->fov;
    if (std::abs(shown - wish) < closeEnough)
        return;
    // Each frame closes a share of the remaining gap: from 60 to 40 at 0.02 s, the first step is
    // 6% of 20 and gives 58.8. Such steps never quite arrive, hence the jump to the exact value
    // below.
    shown = Approach(shown, wish, Time::Delta() * rate);
    if (std::abs(shown - wish) < closeEnough)
        shown = wish;
}

void MainCamera::StartCameraShake(ShakerType type, GameObject* player, std::shared_ptr<CameraShakeDateBase> data,
                                  float passedTime)
{
    constexpr float glideBack = 0.33f;   // seconds
    // The rig is held weakly, so a pending shake doesn't keep it alive; the record is held
    // strongly because `lerp_over` is read only at the end. The glide goes to the controller that
    // is current by then.
    auto ended = [weak = weak_from_this(), data] {
        const std::shared_ptr<MainCamera> self = weak.lock();
        if (!self || !self->m_curCam)
            return;
        if (data->lerp_over)
            self->m_curCam->SetRestLerpTime(glideBack);
        self->m_curCam->ClearCameraShakeOffsetPos();
    };
    // The last argument marks the shake as no preview; `LateTick` skips previews.
    CameraShakeConfig::Instance().StartShake(type, camera, player, data, ended, passedTime, false);
}

}   // namespace world
