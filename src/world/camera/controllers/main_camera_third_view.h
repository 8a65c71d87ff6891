#pragma once

#include "world/camera/controllers/camera_ctrl_based.h"
#include "world/camera/controllers/movement_joystick.h"

namespace world {

/// The overview, and the view after the host's death: keeps its height and facing and drifts over an area when the
/// player drags. Off until scripts set `enable`. It doesn't shake.
class MainCameraThirdView final : public CameraCtrlBased
{
public:
    static void Describe(ClassRecord<MainCameraThirdView>& c);

    /// `ForcePosition` takes over the pose of `follow`, which must outlive this.
    explicit MainCameraThirdView(const CameraCtrlBased& follow);

    /// The x and z that a drift doesn't leave. Crossed bounds are sorted, with a warning.
    void SetArea(const Vector3& min, const Vector3& max);
    void SetPosition(const Vector3& pos);
    void SetRotation(const Quaternion& rot);

    void ForcePosition() override;
    void OnSetTouchDeltaX(float val) override { xSpeed = 2 * val; }
    void OnSetTouchDeltaY(float val) override { zSpeed = 2 * val; }
    /// Moves the rig along its facing, as far as the bounds of `cameraDis` allow.
    void OnSetTouchDeltaZoom(float delta) override;
    void OnLateTick(float deltaTime, const Vector3& shakeOffset) override;

    Transform* LookTarget() override { return lookTrans.Get(); }
    ui::VirtualJoystick* joystick() { return m_joystick.Get(); }

    // Units a second to the left and backwards; they fade by themselves.
    float xSpeed = 0;
    float zSpeed = 0;
    float camHeight = 30.2f;   // of the rig at its creation

    Handle<Transform> lookTrans;   // carried along, `cameraDis` from the rig and less `targetOffset`
    float targetYaw = 0;           // degrees, from it to the rig
    float targetPitch = 0;
    Vector3 targetOffset;
    float cameraDis = 40;
    float minCameraDis = 40;
    float maxCameraDis = 70;

private:
    const CameraCtrlBased& m_follow;
    Vector3 m_areaMin;
    Vector3 m_areaMax;
    MovementJoystick m_joystick;
};

}   // namespace world
