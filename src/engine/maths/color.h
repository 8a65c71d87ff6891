#pragma once

#include "engine/maths/vector.h"

#include <compare>
#include <cstdint>

namespace engine {

/// The default is four zeros; a colour of three numbers is opaque. `==` is exact and `<` some fixed order, so that
/// colours serve as keys.
struct Color
{
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    constexpr Color() = default;
    constexpr Color(float red, float green, float blue, float alpha = 1) : r(red), g(green), b(blue), a(alpha) {}

    static constexpr Color White() { return {1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0}; }

    constexpr Vector4 ToVector() const { return {r, g, b, a}; }
    friend constexpr auto operator<=>(const Color&, const Color&) = default;
};

/// As far as vectors tell things apart: for "has this setting changed".
constexpr bool NearlyEqual(const Color& a, const Color& b)
{
    return a.ToVector() == b.ToVector();
}

constexpr Color Lerp(const Color& a, const Color& b, float t)
{
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

/// One value of a colour; alpha is linear always.
inline float GammaToLinear(float v)
{
    return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f);
}
inline float LinearToGamma(float v)
{
    return v <= 0.0031308f ? v * 12.92f : std::pow(v, 1 / 2.4f) * 1.055f - 0.055f;
}

/// The form of pictures and vertices.
struct Color32
{
    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;

    friend constexpr auto operator<=>(const Color32&, const Color32&) = default;
};

/// Clamped and rounded.
inline Color32 ToColor32(const Color& c)
{
    auto byte = [](float v) { return static_cast<std::uint8_t>(std::nearbyint(Clamp01(v) * 255)); };
    return {byte(c.r), byte(c.g), byte(c.b), byte(c.a)};
}
constexpr Color ToColor(Color32 c)
{
    return {c.r / 255.0f, c.g / 255.0f, c.b / 255.0f, c.a / 255.0f};
}

}   // namespace engine
