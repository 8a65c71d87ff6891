/*
 * Carries tweened values to the local position, scale or rotation of the transform that
 * CachedTransform picks. The setters drop a value that isn't finite, so the transform keeps its
 * last good one.
 */
#include "engine/toolkit/tweens/transform_tweens.h"

namespace engine {

void TweenPosition::Describe(ClassRecord<TweenPosition>& c)
{
    DescribeTransformTween(c);
    DescribeValue(c);
    DescribeBegin(c);
}

TweenPosition& TweenPosition::Begin(GameObject& go, float duration, const Vector3& position)
{
    return BeginTo<TweenPosition>(go, duration, position);
}

void TweenPosition::SetValue(const Vector3& position)
{
    if (IsFinite(position))
        CachedTransform().SetLocalPosition(position);
}

void TweenScale::Describe(ClassRecord<TweenScale>& c)
{
    DescribeTransformTween(c);
    DescribeValue(c);
    DescribeBegin(c);
}

TweenScale& TweenScale::Begin(GameObject& go, float duration, const Vector3& scale)
{
    return BeginTo<TweenScale>(go, duration, scale);
}

void TweenScale::SetValue(const Vector3& scale)
{
    if (IsFinite(scale))
        CachedTransform().SetLocalScale(scale);
}

void TweenRotation::Describe(ClassRecord<TweenRotation>& c)
{
    // This also describes the value and Begin, which take rotations here instead of the vectors of
    // the other two.
    DescribeRotationTween(c);
}

TweenRotation& TweenRotation::Begin(GameObject& go, float duration, const Quaternion& rotation)
{
    // The ends are stored as Euler angles, so the target is converted before the tween starts.
    return BeginTo<TweenRotation>(go, duration, rotation.EulerAngles());
}

void TweenRotation::SetValue(const Vector3& degrees)
{
    // Goes through SetRotation so that angles and rotations pass the same check.
    SetRotation(Quaternion::Euler(degrees));
}

void TweenRotation::SetRotation(const Quaternion& rotation)
{
    if (IsFinite(rotation.x + rotation.y + rotation.z + rotation.w))
        CachedTransform().SetLocalRotation(rotation);
}

}   // namespace engine
