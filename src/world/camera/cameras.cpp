/*
 * Offers the cameras to scripts: `DescribeCameras` registers the shake, controller and effect
 * classes and fills the `GameUtil` table with free functions. These keep no state of their own but
 * look up the current `MainCamera` or the engine's main camera in each call. Where there is none,
 * the getters return null, 0 or zero vectors instead of failing, and setting the field of view
 * does nothing.
 */
#include "world/camera/cameras.h"

#include "engine/core/scene/layers.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "world/camera/boss_cam_motion.h"
#include "world/camera/effects/camera_adapter.h"
#include "world/camera/effects/camera_cover.h"
#include "world/camera/effects/camera_mgr.h"
#include "world/camera/effects/free_cameras.h"
#include "world/camera/effects/main_post_camera.h"
#include "world/camera/effects/role_shaker.h"
#include "world/camera/effects/ui_cameras.h"
#include "world/camera/main_camera.h"
#include "world/camera/main_camera_touch_ctl.h"
#include "world/camera/shake/camera_shake_config.h"
#include "world/camera/shake/camera_shake_mgr.h"

namespace world {

namespace {

std::shared_ptr<MainCamera> GetMainCamera()
{
    // The result shares ownership, so a holder keeps the object alive even when it is no longer
    // the current one.
    return MainCamera::Current() ? MainCamera::Current()->shared_from_this() : nullptr;
}

float GetCamMainFov()
{
    return MainCamera::Current() ? MainCamera::Current()->camMain.fov : 0;
}

void SetCamMainFov(float fov)
{
    if (MainCamera* rig = MainCamera::Current())
        rig->camMain.fov = fov;
}

/// Pixels from the middle of a screen of 1920 by 1080, whatever the real one measures, and the depth.
void WorldPosToScreenPos(Arguments& in, Results& out)
{
    // The first argument must be there but is not used; the object is the second.
    if (!in.Find(1))
        throw std::invalid_argument(in.MissingText(1, AnyClass()));
    const Vector3 position = Required<GameObject>(in, 2).Position();
    const Camera* camera = Camera::Main();
    // A screen point of (1060, 500) at depth 12 becomes (100, -40, 12).
    const Vector3 point = camera ? camera->WorldToScreen(position) - Vector3{960, 540, 0} : Vector3();
    out.Push(std::tuple(point.x, point.y, point.z));
}

Vector2 PointerPosition()
{
    if (Device::type != DeviceType::Handheld)
        return Input::MousePosition();
    // The first touch counts; with none the result is (0, 0).
    return Input::Touches().empty() ? Vector2() : Input::Touches().front().position;
}

Vector3 GetWorldPosFromClickPos()
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return {};
    const Ray ray = camera->ScreenRay(PointerPosition());
    // The mask lets the ray hit terrain only. A miss gives the same zero vector as a missing
    // camera.
    const auto hit = Physics::Raycast(ray.origin, ray.direction, 100000, LayerMask(Layers::Terrain));
    return hit ? hit->point : Vector3();
}

}   // namespace

void DescribeCameras(script::ScriptRegistry& r)
{
    r.Class<CameraShakeDateBase>();
    r.Class<NormalCameraEffectData>();
    r.Class<RoundCameraShakeData>();
    r.Class<CameraShakerBase>();
    // The two shakers get their parent in a step added here; `BossCameraController`, for one,
    // names its parent in its own `Describe`.
    r.Class<NormalCameraShaker>([](auto& c) { c.template Parent<CameraShakerBase>(); });
    r.Class<RoundCameraShaker>([](auto& c) { c.template Parent<CameraShakerBase>(); });
    r.Class<CameraShakeConfig>();
    r.Class<CameraShakeMgr>();

    r.Class<CameraCtrlBased>();
    r.Class<MainCameraController>();
    r.Class<MainCameraThirdView>();
    r.Class<BossCameraController>();
    r.Class<MainCameraBigWorldFreeView>();
    r.Class<MainCamera>();

    r.Class<BossCamMotion>();
    r.Class<MainCameraTouchCtl>();
    r.Class<MainCameraMinimapViewer>();

    r.Class<CameraAdapter>();
    r.Class<MainPostCamera>();
    r.Class<GUI3DMixCameraMgr>();
    r.Class<UICameraButton>();
    r.Class<CameraController>();
    r.Class<CameraMgr>();
    r.Class<ECCameraPush>();
    r.Class<ECCameraShake>();
    r.Class<ECCameraFocus>();
    r.Class<CameraCoverCheck>();
    r.Class<CameraCoverTransparent>();
    r.Class<CameraCoverOutline>();
    DescribeRoleShake(r);

    r.Table("GameUtil")
        .Function("GetMainCamera", GetMainCamera)
        .Function("GetCamMainFov", GetCamMainFov)
        .Function("SetCamMainFov", SetCamMainFov)
        .Function("WorldPosToScreenPos", WorldPosToScreenPos)
        .Function("GetWorldPosFromClickPos", GetWorldPosFromClickPos);
}

}   // namespace world
