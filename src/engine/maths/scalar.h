#pragma once

#include <cmath>
#include <numbers>

// Numbers of one float: the clamped blends and the degrees that everything else here is written in.
namespace engine {

inline constexpr float DegToRad = std::numbers::pi_v<float> / 180;
inline constexpr float RadToDeg = 180 / std::numbers::pi_v<float>;

/// Not-a-number gives 0.
constexpr float Clamp01(float v)
{
    return v > 0 ? (v < 1 ? v : 1) : 0;
}

/// From `a` to `b` by the factor `t`, clamped to 0..1; factor 1 gives `b` exactly.
constexpr float Lerp(float a, float b, float t)
{
    return t >= 1 ? b : a + (b - a) * Clamp01(t);
}

} // namespace engine
