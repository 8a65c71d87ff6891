#pragma once

#include "engine/render/cameras/camera.h"
#include "world/camera/shake/camera_shake_data.h"

// The motions that the shakers and `CameraShakeMgr` share.
namespace world {

/// Time that has already passed is caught up in steps of this many seconds.
inline constexpr float ShakeCatchUpStep = 1.0f / 60;
/// No more steps than these are caught up one by one: a mistaken time must not stall the frame.
inline constexpr int MostShakeCatchUpSteps = 36000;

/// The world directions that a shake moves along.
struct ShakeAxes
{
    /// Right, up and forward; all zero for none.
    static ShakeAxes Of(const Transform* transform);
    /// Takes those of a space; a number that is no space changes nothing.
    void Choose(NormalCameraEffectData::CameraMotionSpace space, const Camera* camera, const GameObject* player);

    Vector3 ToWorld(const Vector3& local) const { return x * local.x + y * local.y + z * local.z; }

    Vector3 x = Vector3::Right();
    Vector3 y = Vector3::Up();
    Vector3 z = Vector3::Forward();
};

/// What one step does to a camera.
struct ShakeStep
{
    ShakeStep operator*(float k) const { return {local * k, world * k, fov * k}; }
    /// Moves the camera, where there is one, and returns `local`. What is not finite is left out.
    Vector3 ApplyTo(Camera* camera) const;

    Vector3 local;   // along the shake's axes
    Vector3 world;
    float fov = 0;   // degrees to add
};

/// One jolt of `reach` to the side `sign`, 1 or -1, or to a random place within it; `data` tells which axes move.
ShakeStep Jolt(const NormalCameraEffectData& data, const Vector3& reach, bool isRandom, int sign,
               const ShakeAxes& axes);
/// The field of view's share of a jolt at full strength, in degrees.
float FovKick(const NormalCameraEffectData& data, bool isRandom, int sign);

/// A camera's place on a circle in the plane of the axes x and y; it starts at the top.
class ShakeCircle
{
public:
    explicit ShakeCircle(float radius = 0) : m_place{0, radius, 0} {}

    /// Goes on by `degrees`, while the axes change from `before` to `now`.
    ShakeStep Step(float degrees, float radius, const ShakeAxes& before, const ShakeAxes& now);

private:
    Vector3 m_place;
    float m_angle = 0;   // degrees
};

}   // namespace world
