/*
 * Each frame works out two candidate positions, a steady rise and a homing step, and blends from
 * the first to the second as the flight goes on. FlyTo sets the parameters and restarts the clock,
 * so a new call in mid-flight begins with the rise again.
 */
#include "skills/motions/fly_to_target.h"

#include "foundation/movement/placing.h"

namespace skills {

void FlyToTarget::Describe(ClassRecord<FlyToTarget>& c)
{
    c.Method("FlyTo", &FlyToTarget::FlyTo);
    c.Method("RegisterOnFlyToEnd", &FlyToTarget::RegisterOnFlyToEnd);
}

void FlyToTarget::FlyTo(engine::Transform* target, float moveSpeed, float factorSpeed, float lerpSppedIncreaseExp,
                        float stopDistance, const Vector3& targetOffset)
{
    _target = target;
    _moveSpeed = moveSpeed;
    _factorSpeed = factorSpeed;
    _lerpSppedIncreaseExp = lerpSppedIncreaseExp;
    _stopDistanceSqr = stopDistance * stopDistance;
    _targetOffset = targetOffset;
    _flyDuration = 0;
}

void FlyToTarget::Update(float dt)
{
    if (!_target)
        return;
    const Vector3 goal = _target->Position() + _targetOffset;
    const Vector3 position = Object().Position();
    const Vector3 rising = position + Vector3::Up() * (dt * _moveSpeed);
    // With speed 3, exponent 2 and a frame of 0.02 s, the homing after 1 s covers 0.02 * 3 * 2^2 =
    // 0.24 of the remaining way.
    const Vector3 homing = Lerp(position, goal, dt * _moveSpeed * std::pow(_flyDuration + 1, _lerpSppedIncreaseExp));
    const Vector3 next = Lerp(rising, homing, _flyDuration * _factorSpeed);
    foundation::Place(Transform(), next);
    _flyDuration += dt;

    // Both sides are squares; FlyTo has squared the stop distance.
    if ((next - goal).SquaredLength() <= _stopDistanceSqr) {
        _OnFlyToEnd.CallOnce(ToText(Object().InstanceId()));
        Destroy(this);
    }
}

}   // namespace skills
