#pragma once

#include "foundation/movement/placing.h"

// What all cameras compute. Angles are degrees.
namespace world {

using namespace engine;

using foundation::Face;
using foundation::Horizontal;
using foundation::Place;

/// From the point that a camera looks at to the camera: yaw 0 is the +x side, yaw 90 the +z side, a positive pitch above.
inline Vector3 Orbit(float yaw, float pitch, float distance)
{
    const float y = yaw * DegToRad, p = pitch * DegToRad;
    return Vector3{std::cos(y) * std::cos(p), std::sin(p), std::sin(y) * std::cos(p)} * distance;
}

/// One step of smoothing, of a number or a vector: covers the fraction `factor` (rate times frame time) of the way, and
/// arrives exactly from 1 on. What is not finite never sticks: such a goal is ignored, such a value is replaced.
template <class T>
T Approach(const T& value, const T& goal, float factor)
{
    if (!IsFinite(goal))
        return value;
    return IsFinite(value) ? Lerp(value, goal, factor) : goal;
}

}   // namespace world
