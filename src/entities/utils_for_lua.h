#pragma once

#include "engine/core/scene/game_object.h"

namespace entities {

using namespace engine;

class ActionComponent;

/// Small services for scripts: placing and turning objects, curve charges, effects of cameras. Angles are degrees.
struct UtilsForLua
{
    static void Describe(ClassRecord<UtilsForLua>& c);

    /// Places an entity's object. Returns false, and does nothing, for null and for any other object.
    static bool ReflushPos(GameObject* object, float x, float y, float z);
    /// Turns it to the yaw: 0 is +z, 90 is +x. Returns false for null.
    static bool SyncAngle(GameObject* object, float angle);

    /// A point of the object's own space in the world.
    static Vector3 localToGameSpacePos(GameObject& object, const Vector3& local);
    static Vector3 localToGameSpacePosWithoutScaleEffect(GameObject& object, const Vector3& local);

    // These three add a CurveChargeComponent where there is none, and do nothing for null.

    /// Starts a charge along the curves that `action` has under these names.
    static void PlayCurveAnimation(GameObject* object, ActionComponent* action, std::string_view curve_forward,
                                   std::string_view curve_side, std::string_view curve_up, bool using_up,
                                   float time_offset, float fallAtRate);
    static void PauseCurveAnimation(GameObject* object, bool isPause);
    static void StopCurveAnimation(GameObject* object);

    /// Swings the object about its z axis and shakes it, there and back. After twice `duration` of real time it is
    /// where it was, without any rotation.
    static void StartSwingingAndShaking(GameObject& object, float duration, float swingAngle, float shakeStrength);
};

}   // namespace entities
