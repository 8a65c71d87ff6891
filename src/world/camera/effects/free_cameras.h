#pragma once

#include "engine/physics/physics.h"

// Cameras that work without the rig.
namespace world {

using namespace engine;

/// Flies its object by keyboard and mouse: W, A, S, D and the arrows move, Q and E sink and rise, the wheel goes ahead,
/// the middle button pans, the two others orbit.
class CameraController final : public Component
{
public:
    static void Describe(ClassRecord<CameraController>& c);

    float moveSpeed = 5;        // units a second
    float ZoomSpeed = 10;       // units for each unit of the wheel's axis
    float MovingSpeed = 0.5f;   // units of pan for each unit of the mouse's axes
    float RotateSpeed = 1;      // degrees for each unit of the mouse's axes
    float distance = 30;        // to the point ahead that it orbits

private:
    void Update(float dt) override;
    void FollowMouse();
    void FollowKeys(float dt);
};

/// Keeps a camera on an orbit around a target, and nearer where something stands between. Angles are degrees.
class FollowCamera
{
public:
    /// Gives it a swing towards these angles, which fades: it doesn't arrive there exactly.
    void DesireRotateTo(float yaw, float pitch) { SetRotSpeed(yaw - _yawDegree, pitch - _pitchDegree); }
    void SetRotSpeed(float yaw, float pitch);
    /// A swing towards the yaw that the target faces, and the pitch 45.
    void RotateToTargetForward();
    /// Once a frame. Nothing without both transforms.
    void Update(float deltaTime);

    float yawDegree() const { return _yawDegree; }
    float pitchDegree() const { return _pitchDegree; }
    float distance() const { return _distance; }

    float minPitch = -10;
    float maxPitch = 75;   // wins where the two cross
    float defaultFollowDistance = 8;
    float minZoomDistance = 2;
    float raycastDistance = 8;
    float zoomSpeed = 6;   // this and the next two are rates, by the second
    float rotateSpeedFade = 10;
    float targetSpeedFade = 10;
    float startSpeedScale = 0.1f;
    Handle<Transform> cameraTransform;
    Handle<Transform> target;
    Vector3 targetOffset;
    std::uint32_t raycastLayer = 0;   // a mask

private:
    void Zoom(float deltaTime);
    void Turn(float deltaTime);

    Vector3 _raycastOrgin;
    Vector3 _raycastDir;
    Vector3 _raycastOffset{0, -1, 0};
    std::optional<RaycastHit> _racasthitInfo;
    float _targetRadius = defaultFollowDistance;
    float _distance = defaultFollowDistance;
    float _yawDegree = 0;
    float _pitchDegree = 0;
    float _yawSpeed = 0;   // degrees for each Update, as the next three
    float _pitchSpeed = 0;
    float _targetYawSpeed = 0;
    float _targetPitchSpeed = 0;
};

}   // namespace world
