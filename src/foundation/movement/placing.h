#pragma once

#include "engine/core/scene/transform.h"

// Steps of things that move. Huge speeds and times overflow: Place and Face then leave the transform as it is.
namespace foundation {

using namespace engine;

/// The direction on the ground plane, of length 1 or zero.
inline Vector3 Horizontal(const Vector3& v)
{
    return Vector3{v.x, 0, v.z}.Normalized();
}

inline void Place(Transform& transform, const Vector3& position)
{
    if (IsFinite(position))
        transform.SetPosition(position);
}
/// Nothing for the zero vector either.
inline void Face(Transform& transform, const Vector3& direction)
{
    if (IsFinite(direction))
        transform.SetForward(direction);
}

}   // namespace foundation
