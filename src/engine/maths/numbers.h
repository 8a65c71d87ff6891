#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <numbers>
#include <optional>
#include <string>
#include <string_view>

// Single numbers: blends, angles, rounding, narrowing, and their text, which never depends on the device's language.
namespace engine {

inline constexpr float DegToRad = std::numbers::pi_v<float> / 180;
inline constexpr float RadToDeg = 180 / std::numbers::pi_v<float>;

inline bool IsFinite(double number)
{
    return std::isfinite(number);
}

/// Not-a-number gives 0.
constexpr float Clamp01(float v)
{
    return v > 0 ? (v < 1 ? v : 1) : 0;
}

/// The factor is clamped to 0..1; factor 1 gives `b` exactly.
constexpr float Lerp(float a, float b, float t)
{
    return t >= 1 ? b : a + (b - a) * Clamp01(t);
}

/// In degrees, the shorter way round; the result may lie outside 0..360.
inline float LerpAngle(float a, float b, float t)
{
    const float way = b - a - 360 * std::floor((b - a) / 360);
    return a + (way > 180 ? way - 360 : way) * Clamp01(t);
}

/// Halves go to the even neighbour.
double Round(double value, int decimals = 0);

/// The one way from a number that may be anything to an integer: truncates toward zero to 64 bits and keeps the low
/// bits. Not-a-number and what exceeds 64 bits give 0.
template <std::integral T>
constexpr T Narrow(double value)
{
    if (value >= -0x1p63 && value < 0x1p63)
        return static_cast<T>(static_cast<std::int64_t>(value));
    if (value >= 0x1p63 && value < 0x1p64)
        return static_cast<T>(static_cast<std::uint64_t>(value));
    return 0;
}

/// "1.5", "1E+07", "NaN", "-Infinity": 7 significant digits of a float, 15 of a double.
std::string ToText(float value);
std::string ToText(double value);
/// "12", and "True" or "False" of a flag.
template <std::integral T>
std::string ToText(T value)
{
    if constexpr (std::same_as<T, bool>)
        return value ? "True" : "False";
    else
        return std::to_string(value);
}

/// The whole text as a decimal number; a sign and white space around it are allowed. None for any other text.
std::optional<int> ParseInt(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

/// After a pattern of one digit a character, `0` for one that is always written and `#` for one only where needed:
/// 0.5 is ".50" in ".00", ".5" in "###.##" and "0.5" in "0.0". Halves go away from zero.
std::string FormatNumber(float value, std::string_view pattern);
std::string FormatNumber(double value, std::string_view pattern);

}   // namespace engine
