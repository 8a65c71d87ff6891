#pragma once

#include "world/camera/controllers/movement_joystick.h"
#include "world/camera/controllers/orbit_controller.h"

namespace world {

/// The third-person camera of ordinary play: follows `target`, is pulled in by what stands between, turns and zooms
/// under the fingers, and can turn by itself to a lock. Previews make further ones beside the game's own.
class MainCameraController final : public OrbitController
{
public:
    static void Describe(ClassRecord<MainCameraController>& c);

    MainCameraController();

    // Angles.

    /// The yaw of a direction, above 0 and up to 360: +x is 360, +z is 90.
    static float GetDegree(const Vector3& val);
    /// The elevation of a direction, -90 to 90.
    static float CalPitch(const Vector3& val);
    /// The same angle, from 0 up to 360.
    static float GetNormalDegree(float val);
    /// The shortest turn, -180 to 180.
    static float GetDeltaDegRotTo(float degFrom, float degTo);
    using OrbitController::CheckPitch;

    // Limits.

    /// Every frame replaces the lowest pitch: by what was set last, at first 0, or by the auto-rotation's own.
    float MinPitch() const { return m_minPitch; }
    void SetMinPitch(float value);
    float MaxPitch() const { return m_maxPitch; }
    void SetMaxPitch(float value);
    /// How far below the horizontal the auto-rotation may go, 0 to 89.
    float FollowAutoRotMaxPitch() const { return m_followAutoRotMaxPitch; }
    void SetFollowAutoRotMaxPitch(float value);
    void SetDefaultFollowDistance(float value) override;
    void SetMaxFollowDistance(float value);
    void SetMinFollowistance(float value);

    // Turning.

    /// Ignored under `lockYaw`. Calls the scripts' "OnYawChanged".
    void SetTargetYaw(float value);
    /// Ignored under `lockPitch`; kept within the limits.
    void SetTargetPitch(float value);
    /// The shorter way round.
    void RotateTo(float tarYawDeg, float tarPitchDegree);
    /// These put the camera on that side of the target.
    void FollowDirection(const Vector3& dir, float pitchDeg) { RotateTo(GetDegree(dir), pitchDeg); }
    void FollowTargetForward(float pitchDeg) { FollowTargetSide(Vector3::Forward(), pitchDeg); }
    void FollowTargetBackward(float pitchDeg) { FollowTargetSide(-Vector3::Forward(), pitchDeg); }
    void FollowTargetLeft(float pitchDeg) { FollowTargetSide(-Vector3::Right(), pitchDeg); }
    void FollowTargetRight(float pitchDeg) { FollowTargetSide(Vector3::Right(), pitchDeg); }
    /// The yaw stays where it is, also under `lockYaw`.
    void StopYawLerp();

    /// A pixel turns a degree.
    void OnSetTouchDeltaX(float val) override { SetTargetYaw(m_targetYaw - val); }
    void OnSetTouchDeltaY(float val) override { SetTargetPitch(m_targetPitch - val); }

    // Locks: the camera turns until it sees the lock beyond the target. The first three are ignored in boss view.

    void SetLockPosition(const Vector3& position);
    void SetLockTrans(Transform* locked);
    void UnLockTarget();
    /// In boss view the camera turns by itself whatever `autoRotate` says.
    void LockBossView() { m_bossView = true; }
    void UnLockBossView() { m_bossView = false; }

    /// Entering the free view saves `targetOffset` and leaving restores it; a call that does neither shifts the view by
    /// the deltas times `screenDisRatio`.
    void FreeView(bool isFree, float deltaX, float deltaZ);
    /// The rig keeps its height.
    void ForceMoveCameraPosition(float desX, float desY, float desZ);
    /// How far a camera at `camPos` could stand from `tarPos`, at most the largest follow distance.
    float CalDisAfterCollision(const Vector3& camPos, const Vector3& tarPos, bool lockZoom) const;

    void OnLateTick(float deltaTime, const Vector3& shakeOffset) override;
    /// The first part of a frame: moves the target angles towards the lock. The pitch goes first, then the yaw.
    void AutoRotate(float deltaTime);

    Transform* LookTarget() override { return target.Get(); }
    ui::VirtualJoystick* joystick() { return m_joystick.Get(); }

    // Of the scene's main camera, in degrees; 0 without one. The two halves then stay what they were last.
    static float CameraEulerY();
    float HalfFieldOfViewHorizontal();
    float HalfFieldOfViewVertical();

    Handle<Transform> target;
    int raycastLayer = 0;   // a mask of the layers that pull the camera in
    bool lockYaw = false;
    bool lockPitch = false;
    bool lockZoom = false;           // nothing pulls the camera in; a pinch still zooms
    bool minimapViewState = false;   // the minimap viewer has the rig
    float screenDisRatio = 10;       // world units for one unit of `FreeView`

    bool autoRotate = false;
    bool AutoRotateYaw = false;
    bool AutoRotatePitch = false;
    float DefaultPitchDegree = 10;   // where the pitch returns to
    float YawThreshold = 15;         // errors, in degrees, that start a turn
    float PitchThreshold = 5;
    float RotateYawDelay = 1;   // seconds before it starts
    // Fractions of the remaining angle a second.
    float followAutoRotYawSpeed = 2.5f;
    float FollowAutoRotToPositionSpeed = 90;   // to a lock position that was just set
    float FollowTransYawSpeed = 30;            // to a locked transform while the joystick is held
    // Degrees a frame.
    float FollowAutoRotMaxSpeed = 7;
    float FollowAutoRotMinSpeed = 2.5f;   // overwritten while the pitch follows a locked transform

    // Stored only.
    bool playerFightStatus = false;
    float LineMoveYSpeed = 0;

private:
    /// How a yaw turn proceeds in this frame.
    struct YawPace
    {
        float rate;
        float minStep;
        float tolerance;   // degrees from the goal within which it ends
    };

    void FollowTargetSide(const Vector3& localDirection, float pitchDeg);
    std::optional<float> DistanceToObstacle(const Vector3& from, const Vector3& camPos, float reach) const;

    float PitchGoal();
    /// Whether a pitch turn has taken this frame.
    bool TurnPitch(float deltaTime);
    /// Starts or ends a yaw turn and sets its goal.
    YawPace PlanYaw();
    void StartYawTurn(float delay);
    void TurnYaw(float deltaTime);
    /// The signed step of this frame for a turn of `delta` degrees.
    float TurnStep(float delta, float rate, float minStep, float deltaTime) const;

    float m_minPitch = -10;
    float m_maxPitch = 75;
    float m_chosenMinPitch = 0;    // by the last `SetMinPitch`
    float m_minPitchAtFloor = 0;   // lower than this the camera would be under the ground
    float m_followAutoRotMaxPitch = 89;

    Vector3 m_lockPosition;
    Handle<Transform> m_lockTrans;
    float m_lastLockHeight = 0;
    bool m_lockPositionPending = false;   // set and not yet reached
    bool m_bossView = false;

    bool m_turningPitch = false;
    bool m_turningYaw = false;
    bool m_skipYawDelay = false;   // a pitch turn has just ended
    float m_countdown = 0;         // seconds until the turn that is under way moves
    float m_yawGoal = 0;

    std::optional<Vector3> m_offsetBeforeFreeView;
    MovementJoystick m_joystick;
    float m_halfFovHorizontal = 0;
    float m_halfFovVertical = 0;
};

}   // namespace world
