#pragma once

#include "engine/render/cameras/camera.h"
#include "world/camera/controllers/boss_camera_controller.h"
#include "world/camera/controllers/main_camera_big_world_free_view.h"
#include "world/camera/controllers/main_camera_controller.h"
#include "world/camera/controllers/main_camera_third_view.h"
#include "world/camera/shake/camera_shake_data.h"

namespace world {

class ECCameraPush;
class ECCameraShake;

/// Decides where the game's one world camera stands. In every late frame the current controller poses its own rig
/// object, shake included, and the engine's camera is moved onto that pose.
///
/// Nothing shows until scripts assign `camera`. Made with `std::make_shared`: scripts and shakes refer to it.
class MainCamera : public std::enable_shared_from_this<MainCamera>
{
public:
    enum Mode
    {
        Follow,
        ThirdView,
        Boss,
        BigWorld
    };

    static void Describe(ClassRecord<MainCamera>& c);

    explicit MainCamera(int cameraMode);
    MainCamera(const MainCamera&) = delete;
    MainCamera& operator=(const MainCamera&) = delete;

    /// The game's own; null before `ECGame` has made it and after it has ended it.
    static MainCamera* Current() { return s_current; }
    static void SetCurrent(MainCamera* rig) { s_current = rig; }

    int CamMode() const { return m_camMode; }
    /// Another mode snaps its controller's rig into place. A number that is no `Mode` is stored and keeps the controller.
    void SetCamMode(int value);
    /// The same without the snap: the rig goes on from the pose that it last had.
    void SetCameraModeEasing(int value);
    /// Null while no valid mode has ever been set.
    CameraCtrlBased* CurCam() const { return m_curCam; }

    /// A finger's movement since the last frame, in pixels.
    void SetTouchDeltaX(float val);
    void SetTouchDeltaY(float val);
    /// World units; positive brings the camera nearer.
    void SetTouchDeltaZoom(float val);

    void LateTick(float deltaTime);

    /// Shakes `camera`. `player` gives the axes of a shake in its own space; `passedTime` seconds are caught up at once.
    void StartCameraShake(ShakerType type, GameObject* player, std::shared_ptr<CameraShakeDateBase> data,
                          float passedTime);
    /// Of this frame, in the rig's axes.
    const Vector3& camShakeOffset() const { return m_camShakeOffset; }

    bool enabled = true;
    Handle<Camera> camera;
    bool CanTouchDrag = true;
    bool CanTouchZoom = true;

    // Kept for scripts; the rig never uses them.
    Handle<ECCameraShake> _cameraShaker;
    Handle<ECCameraPush> _cameraPush;

    MainCameraController camMain;
    MainCameraThirdView camThirdView{camMain};
    BossCameraController camBoss;
    MainCameraBigWorldFreeView camBigWorldFreeView;

    /// Raised with the present distance of an orbiting controller whenever that is set: in each of its frames.
    EventList<float> OnCameraDefaultFollowDisChange;

private:
    void MoveCameraToRig(float deltaTime);
    void EaseFieldOfView();

    inline static MainCamera* s_current = nullptr;

    int m_camMode = -1;
    CameraCtrlBased* m_curCam = nullptr;
    Vector3 m_camShakeOffset;
};

}   // namespace world
