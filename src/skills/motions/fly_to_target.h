#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Lifts its object, then homes in on a target ever faster, as a pick-up does. On arrival it calls the script with the
/// object's instance id as text, and destroys itself. When the target is destroyed it stops and never reports.
class FlyToTarget final : public Component
{
public:
    static void Describe(ClassRecord<FlyToTarget>& c);

    /// The rise blends into the homing within 1 / `factorSpeed` seconds; the homing grows with (seconds + 1) to the
    /// power of `lerpSppedIncreaseExp`.
    void FlyTo(engine::Transform* target, float moveSpeed, float factorSpeed, float lerpSppedIncreaseExp,
               float stopDistance, const Vector3& targetOffset);
    void RegisterOnFlyToEnd(script::LUACALLBACKFUNC callBack) { _OnFlyToEnd = std::move(callBack); }

private:
    void Update(float dt) override;

    Handle<engine::Transform> _target;   // none: it doesn't fly
    Vector3 _targetOffset;
    float _moveSpeed = 3;
    float _stopDistanceSqr = 1;
    float _factorSpeed = 1.5f;
    float _lerpSppedIncreaseExp = 2;
    float _flyDuration = 0;   // seconds so far
    script::LUACALLBACKFUNC _OnFlyToEnd;
};

}   // namespace skills
