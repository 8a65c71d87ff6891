#pragma once

#include "engine/core/scene/transform.h"
#include "engine/tweens/tweens.h"

// Tweens of a transform. Angles are degrees.
namespace engine {

std::shared_ptr<Tweener> TweenWorldPosition(Transform& transform, const Vector3& end, float seconds);
std::shared_ptr<Tweener> TweenLocalPosition(Transform& transform, const Vector3& end, float seconds);
std::shared_ptr<Tweener> TweenLocalScale(Transform& transform, const Vector3& end, float seconds);
/// Leaves x and z to others.
std::shared_ptr<Tweener> TweenLocalScaleY(Transform& transform, float end, float seconds);

/// To Euler angles in the world, the shortest way.
std::shared_ptr<Tweener> TweenWorldRotation(Transform& transform, const Vector3& end, float seconds);
/// By Euler angles about its own axes; they may be more than a turn.
std::shared_ptr<Tweener> TweenLocalTurn(Transform& transform, const Vector3& angles, float seconds);

/// To a place in the world at an even pace, in so many arcs (at least one) that rise `height` above the straight way.
std::shared_ptr<Tweener> TweenJump(Transform& transform, const Vector3& end, float height, int jumps, float seconds);

/// Swings to and fro at random, less and less, and ends where it began.
struct Shake
{
    Vector3 strength;        // the farthest swing along, or about, each axis
    int vibrato = 10;        // swings a second
    float randomness = 90;   // 0 to 180: by how much a swing may differ from straight back
};
std::shared_ptr<Tweener> TweenShakePosition(Transform& transform, const Shake& shake, float seconds);
std::shared_ptr<Tweener> TweenShakeRotation(Transform& transform, const Shake& shake, float seconds);

}   // namespace engine
