/*
 * Builds the steps that shake a camera and applies them. Jolts and circle steps both carry an
 * offset along the shake's axes and the same motion in world directions; `ApplyTo` adds the world
 * part to the camera and returns the other to the caller. The axes are chosen first, as they turn
 * the one into the other.
 */
#include "world/camera/shake/shake_steps.h"

#include "engine/core/scene/game_object.h"
#include "engine/maths/random.h"
#include "world/camera/camera_maths.h"

namespace world {

namespace {

float Swing(float reach, bool isRandom, int sign)
{
    return isRandom ? GlobalRandom().Float(-reach, reach) : reach * static_cast<float>(sign);
}

}   // namespace

ShakeAxes ShakeAxes::Of(const Transform* transform)
{
    return transform ? ShakeAxes{transform->Right(), transform->Up(), transform->Forward()} : ShakeAxes{{}, {}, {}};
}

// A missing camera or player gives zero axes: the world part of a step then vanishes, while its
// local part is still returned.
void ShakeAxes::Choose(NormalCameraEffectData::CameraMotionSpace space, const Camera* camera, const GameObject* player)
{
    using Space = NormalCameraEffectData::CameraMotionSpace;
    if (space == Space::Camera)
        *this = Of(camera ? &camera->Transform() : nullptr);
    else if (space == Space::Self)
        *this = Of(player ? &player->Transform() : nullptr);
    else if (space == Space::World)
        *this = ShakeAxes();
}

Vector3 ShakeStep::ApplyTo(Camera* camera) const
{
    if (camera) {
        Place(camera->Transform(), camera->Transform().Position() + world);
        // The sum is tested, not just the kick, so an overflow leaves the field of view as it was
        // too.
        if (IsFinite(camera->fieldOfView + fov))
            camera->fieldOfView += fov;
    }
    return IsFinite(local) ? local : Vector3();
}

ShakeStep Jolt(const NormalCameraEffectData& data, const Vector3& reach, bool isRandom, int sign, const ShakeAxes& axes)
{
    const Vector3 local{Swing(reach.x, isRandom, sign), Swing(reach.y, isRandom, sign), Swing(reach.z, isRandom, sign)};
    // The flags hold an axis still in the world part only; `local` keeps all three swings.
    const Vector3 allowed{data.is_shake_x ? local.x : 0, data.is_shake_y ? local.y : 0, data.is_shake_z ? local.z : 0};
    return {local, axes.ToWorld(allowed)};
}

float FovKick(const NormalCameraEffectData& data, bool isRandom, int sign)
{
    return Swing(data.FovAmp, isRandom, sign);
}

ShakeStep ShakeCircle::Step(float degrees, float radius, const ShakeAxes& before, const ShakeAxes& now)
{
    m_angle += degrees;
    // Keeps the angle small, so that it doesn't lose precision over many rounds: 350 and a step of
    // 20 give 10.
    if (m_angle > 360)
        m_angle -= 360;
    // Angle 0 is the top and 90 degrees the side of positive x. With radius 1 that first quarter
    // moves by 1 along x and by -1 along y.
    const Vector3 place{radius * std::sin(m_angle * DegToRad), radius * std::cos(m_angle * DegToRad), 0};
    const Vector3 last = std::exchange(m_place, place);
    // Each place is converted with the axes of its own time. Added up, the steps then keep the
    // camera on the circle even while the axes turn.
    return {place - last, now.ToWorld(place) - before.ToWorld(last)};
}

}   // namespace world
