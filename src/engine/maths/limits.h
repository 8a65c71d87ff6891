#pragma once

#include "engine/maths/vector.h"

#include <algorithm>
#include <type_traits>

// Limits for numbers that scripts and files give, which may be anything, and the corners of boxes.
namespace engine {

inline float FiniteOrZero(float number)
{
    return std::isfinite(number) ? number : 0;
}

/// As std::clamp, but not-a-number gives `low`.
template <std::floating_point T>
constexpr T Within(T value, std::type_identity_t<T> low, std::type_identity_t<T> high)
{
    return value > low ? std::min(value, high) : low;
}

/// Component by component.
constexpr Vector3 Lowest(const Vector3& a, const Vector3& b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}

constexpr Vector3 Highest(const Vector3& a, const Vector3& b)
{
    return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

}   // namespace engine
