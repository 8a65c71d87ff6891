/*
 * Gives scripts a flat set of static functions that place and turn objects, convert points and
 * angles, measure bounding boxes, drive curve charges and shake objects. Describe binds them by
 * name, and they keep no state of their own. A curve charge lives in a component on the object,
 * and a swing lives in its tweens until a delayed call ends them. Functions that take a GameObject
 * pointer accept null, while those that take a reference need an object.
 */
#include "entities/utils_for_lua.h"

#include "engine/canvas/rect_transform.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/combine.h"
#include "engine/tweens/transform_tweens.h"
#include "entities/animation/action_component.h"
#include "entities/ec_object_component.h"
#include "entities/movement/motion.h"
#include "skills/hits/hit_placement.h"
#include "skills/motions/curve_charge.h"
#include "world/camera/effects/camera_cover.h"

namespace entities {

namespace {

/// Zero where the point's ray misses the rectangle's plane.
Vector2 ScreenPointToUIInRectangle(RectTransform& rect, Vector2 screenPoint, Camera* camera)
{
    Vector2 local;
    rect.ScreenToLocal(screenPoint, camera, local);
    return local;
}

// Null gives a default vector instead of an error, so a script that must know the difference has
// to check the object itself.
Vector3 GetObjectCenterPos(GameObject* object)
{
    return object ? skills::SkillAABBGenerator::Instance().GetAABBCenterPos(*object, false) : Vector3();
}

Vector3 GetObjectAABBSize(GameObject* object)
{
    return object ? skills::SkillAABBGenerator::Instance().GetAABBSize(*object, true, false) : Vector3();
}

/// Scripts still call these; they do nothing.
void DescribeRetiredUtils(ClassRecord<UtilsForLua>& c)
{
    // The names have to stay registered, because calling a missing function is an error in Lua.
    // These answer false, the two below nothing.
    for (const char* name : {"SetMoveTarget", "SyncPos", "JumpECObject", "IsJumping"})
        c.Static(name, [] { return false; });
    for (const char* name : {"AddCameraBloom", "PlayTimeline"})
        c.Static(name, [] {});
}

void PlayerBuildCreateEffect(GameObject* object, bool isCreate)
{
    // The outline is optional: an object without one is passed over like null.
    if (auto* outline = object ? object->Get<world::CameraCoverOutline>() : nullptr)
        outline->SetCreateEffect(isCreate);
}

}   // namespace

void UtilsForLua::Describe(ClassRecord<UtilsForLua>& c)
{
    c.Static("ReflushPos", &ReflushPos);
    c.Static("SyncAngle", &SyncAngle);
    // The direction lies on the ground, so scripts pass only x and z.
    c.Static("AngleToFloat", [](float x, float z) { return ECUtility::AngleToFloat({x, 0, z}); });
    // The script's name and the C++ name differ: FloatToAngle takes degrees and gives a direction,
    // which is how SyncAngle uses it.
    c.Static("AngleToDir", &ECUtility::FloatToAngle);
    c.Static("GetObjectCenterPos", &GetObjectCenterPos);
    c.Static("GetObjectAABBSize", &GetObjectAABBSize);
    c.Static("GetBeHitOffsetRate", [] { return skills::SkillAABBGenerator::BEHIT_OFFSET_RATE; });
    c.Static("GetBeHitFxScaleRateByAABB", &ECUtility::GetBeHitFxScaleRateByAABB);
    c.Static("localToGameSpacePos", &localToGameSpacePos);
    c.Static("localToGameSpacePosWithoutScaleEffect", &localToGameSpacePosWithoutScaleEffect);
    c.Static("PlayCurveAnimation", &PlayCurveAnimation);
    c.Static("PauseCurveAnimation", &PauseCurveAnimation);
    c.Static("StopCurveAnimation", &StopCurveAnimation);
    c.Static("GetCombineInstance", [] { return MeshPart{.place = {{}}}; });
    c.Static("ScreenPointToUIInRectangle", &ScreenPointToUIInRectangle);
    c.Static("StartSwingingAndShaking", &StartSwingingAndShaking);
    DescribeRetiredUtils(c);
    c.Static("PlayerBuildCreateEffect", &PlayerBuildCreateEffect);
}

bool UtilsForLua::ReflushPos(GameObject* object, float x, float y, float z)
{
    if (!object || !object->Get<ECObjectComponent>())
        return false;
    Place(object->Transform(), {x, y, z});
    return true;
}

bool UtilsForLua::SyncAngle(GameObject* object, float angle)
{
    if (object)
        Face(object->Transform(), ECUtility::FloatToAngle(angle));
    return object != nullptr;
}

Vector3 UtilsForLua::localToGameSpacePos(GameObject& object, const Vector3& local)
{
    return object.Transform().TransformPoint(local);
}

// Turns the offset but doesn't scale it. On an unrotated object with a scale of 2, the local point
// (1, 0, 0) lands 1 unit from the object here, and 2 units from it in localToGameSpacePos.
Vector3 UtilsForLua::localToGameSpacePosWithoutScaleEffect(GameObject& object, const Vector3& local)
{
    return object.Position() + object.Transform().TransformDirection(local);
}

void UtilsForLua::PlayCurveAnimation(GameObject* object, ActionComponent* action, std::string_view curve_forward,
                                     std::string_view curve_side, std::string_view curve_up, bool using_up,
                                     float time_offset, float /*fallAtRate*/)
{
    if (!object)
        return;
    // Comes before the check of `action`, so a call without one still leaves the component on the
    // object but starts no charge.
    auto& charge = object->GetOrAdd<skills::CurveChargeComponent>();
    if (!action)
        return;
    charge.SetData({.host = object,
                    .curve_forward = action->GetAnimationCurve(curve_forward),
                    .curve_side = action->GetAnimationCurve(curve_side),
                    .curve_up = action->GetAnimationCurve(curve_up),
                    .using_up = using_up},
                   time_offset);
}

void UtilsForLua::PauseCurveAnimation(GameObject* object, bool isPause)
{
    if (object)
        object->GetOrAdd<skills::CurveChargeComponent>().Pause(isPause);
}

void UtilsForLua::StopCurveAnimation(GameObject* object)
{
    if (object)
        object->GetOrAdd<skills::CurveChargeComponent>().Stop();
}

void UtilsForLua::StartSwingingAndShaking(GameObject& object, float duration, float swingAngle, float shakeStrength)
{
    // The same strength on all three axes: a shakeStrength of 0.5 gives (0.5, 0.5, 0.5).
    const Shake shake{.strength = Vector3::One() * shakeStrength, .vibrato = 20, .randomness = 90};
    const std::array tweens = {TweenLocalTurn(object.Transform(), {0, 0, swingAngle}, duration),
                               TweenShakePosition(object.Transform(), shake, duration)};
    // Endless tweens don't finish by themselves; only the delayed call below ends them.
    for (const auto& tween : tweens) {
        tween->SetLoops(Tween::Endless);
        tween->loopType = LoopType::Yoyo;
        tween->ease = Ease::InOutSine;
    }
    // The closure holds the tweens to stop them later, and a handle by which it notices that the
    // object has been destroyed in the meantime. The position is that at the call, so whatever
    // else moves the object before the end is undone.
    auto end = [tweens, swung = Handle(&object), position = object.Position()] {
        // The tweens go first, so that none moves the object again after it has been put back.
        for (const auto& tween : tweens)
            tween->Kill();
        if (swung)
            swung->Transform().SetPositionAndRotation(position, Quaternion::Identity());
    };
    // Twice the duration is one pass out and one back: with 0.5 seconds the end comes after 1
    // second.
    Tweens::DelayedCall(2 * duration, std::move(end))->isUnscaled = true;
}

}   // namespace entities
