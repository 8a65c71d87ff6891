/*
 * Moves cameras in two independent ways. CameraController reads keys and mouse in its own Update
 * and flies the object it is on. FollowCamera is a plain class whose owner calls Update once a
 * frame: it casts from the target towards the camera, eases distance and angles, and then places
 * and aims the camera. Calls such as SetRotSpeed only set speeds, which later Updates turn into
 * motion.
 */
#include "world/camera/effects/free_cameras.h"

#include "engine/input/input.h"
#include "world/camera/camera_maths.h"
#include "world/camera/controllers/main_camera_controller.h"

namespace world {

void CameraController::Describe(ClassRecord<CameraController>& c)
{
    c.Field("moveSpeed", &CameraController::moveSpeed);
    c.Field("ZoomSpeed", &CameraController::ZoomSpeed);
    c.Field("MovingSpeed", &CameraController::MovingSpeed);
    c.Field("RotateSpeed", &CameraController::RotateSpeed);
    c.Field("distance", &CameraController::distance);
}

void CameraController::Update(float dt)
{
    Transform().Translate({Input::Axis("Horizontal"), 0, Input::Axis("Vertical")});   // a unit a frame
    FollowMouse();
    FollowKeys(dt);
}

void CameraController::FollowMouse()
{
    engine::Transform& own = Transform();
    const float x = Input::Axis("Mouse X"), y = Input::Axis("Mouse Y");
    // Only the yaw is used, so panning stays horizontal when the view is tilted. The signs move
    // the camera against the mouse: x = 2 at a MovingSpeed of 0.5 and yaw 0 shifts it by -1 along
    // x.
    if (Input::IsHeld(MouseButton::Middle))
        own.Translate(Quaternion::Euler({0, own.EulerAngles().y, 0}) * (Vector3{-x, 0, -y} * MovingSpeed), true);

    // The distance shrinks by what the camera advances, which keeps the orbit's centre in place:
    // from 30, a step of 1 ahead leaves 29.
    if (const float ahead = Input::Axis("Mouse ScrollWheel") * ZoomSpeed; ahead != 0) {
        own.Translate({0, 0, ahead});
        distance -= ahead;
    }

    if (Input::IsHeld(MouseButton::Right) || Input::IsHeld(MouseButton::Left)) {
        // The pivot is taken before the turn, and the camera is set back from it afterwards.
        // Without this it would turn on the spot instead of orbiting.
        const Vector3 pivot = own.Position() + own.Forward() * distance;
        // Yaw turns about the world's vertical and pitch about the camera's own side axis, which
        // keeps the horizon level.
        own.Rotate({0, x * RotateSpeed, 0}, true);
        own.Rotate({-y * RotateSpeed, 0, 0});
        own.SetPosition(pivot - own.Forward() * distance);
    }
}

void CameraController::FollowKeys(float dt)
{
    // The difference of the two key states is 1, 0 or -1, so opposite keys cancel out. D alone at
    // speed 5 and dt 0.02 gives 0.1.
    const auto way = [&](Key plus, Key minus) { return (Input::IsHeld(plus) - Input::IsHeld(minus)) * moveSpeed * dt; };
    Transform().Translate({way(Key::D, Key::A), 0, way(Key::W, Key::S)});
    Transform().Translate({0, way(Key::E, Key::Q), 0}, true);
}

void FollowCamera::SetRotSpeed(float yaw, float pitch)
{
    // Replaces the former target speed. A wish of 30 degrees at a scale of 0.1 becomes 3 degrees
    // an Update, which Turn approaches and lets fade.
    _targetYawSpeed = startSpeedScale * yaw;
    _targetPitchSpeed = startSpeedScale * pitch;
}

void FollowCamera::RotateToTargetForward()
{
    if (target)
        DesireRotateTo(MainCameraController::GetDegree(Horizontal(target->Forward())), 45);
}

void FollowCamera::Update(float deltaTime)
{
    if (!cameraTransform || !target)
        return;
    _raycastOrgin = target->Position() + targetOffset;
    // Points to where the camera stood after the last Update, shifted by the offset. Zoom needs
    // it, so it is computed first.
    _raycastDir = (cameraTransform->Position() + _raycastOffset - _raycastOrgin).Normalized();
    Zoom(deltaTime);
    Turn(deltaTime);
    Place(*cameraTransform, _raycastOrgin + Orbit(_yawDegree, _pitchDegree, _distance));
    cameraTransform->LookAt(_raycastOrgin);
}

void FollowCamera::Zoom(float deltaTime)
{
    _racasthitInfo = Physics::Raycast(_raycastOrgin, _raycastDir, raycastDistance, raycastLayer);
    // With a default of 8 and a minimum of 2, a hit at 5 gives 5, no hit gives 8, and a hit at 1.2
    // gives 2: the minimum wins over the obstacle.
    _targetRadius = _racasthitInfo ? std::min(_racasthitInfo->distance, defaultFollowDistance) : defaultFollowDistance;
    _targetRadius = std::max(_targetRadius, minZoomDistance);
    _distance = Approach(_distance, _targetRadius, zoomSpeed * deltaTime);
}

void FollowCamera::Turn(float deltaTime)
{
    // Speeds approach their targets before the targets fade, so a new target acts at full strength
    // in its first Update.
    _yawSpeed = Approach(_yawSpeed, _targetYawSpeed, rotateSpeedFade * deltaTime);
    _pitchSpeed = Approach(_pitchSpeed, _targetPitchSpeed, rotateSpeedFade * deltaTime);
    _targetYawSpeed = Approach(_targetYawSpeed, 0.0f, targetSpeedFade * deltaTime);
    _targetPitchSpeed = Approach(_targetPitchSpeed, 0.0f, targetSpeedFade * deltaTime);
    _yawDegree = std::fmod(_yawDegree + _yawSpeed, 360.0f);
    // Both angles are wrapped to less than a full turn either way, and pitch is then clamped: 74
    // plus 3 ends at 75 with the default limits.
    _pitchDegree = std::min(std::max(std::fmod(_pitchDegree + _pitchSpeed, 360.0f), minPitch), maxPitch);
}

}   // namespace world
