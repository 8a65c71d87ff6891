#pragma once

#include "engine/core/log.h"
#include "engine/maths/numbers.h"

#include <algorithm>

// Comparisons that forgive rounding. For plain rounding, clamping and narrowing there is engine/maths/numbers.h.
namespace foundation {

using namespace engine;

/// How far apart numbers may be and still count as equal.
struct EPS
{
    static constexpr float SLIGHT = 0.01f;
    static constexpr float NORMAL = 1e-4f;
    static constexpr float STRONG = 1e-6f;
};

/// Not-a-number is never equal, less or greater, and so always "less or equal" and "greater or equal".
struct FloatExtension
{
    static bool IsEqual(float a, float b, float eps = EPS::NORMAL) { return std::abs(a - b) <= eps; }
    static bool IsLess(float a, float b, float eps = EPS::NORMAL) { return std::abs(a - b) > eps && a < b; }
    static bool IsGreater(float a, float b, float eps = EPS::NORMAL) { return IsLess(b, a, eps); }
    static bool IsLessOrEqual(float a, float b, float eps = EPS::NORMAL) { return IsEqual(a, b, eps) || !(a > b); }
    static bool IsGreaterOrEqual(float a, float b, float eps = EPS::NORMAL) { return IsLessOrEqual(b, a, eps); }
    static bool IsZero(float a) { return IsEqual(a, 0); }

    static float ToFloat(int a) { return static_cast<float>(a); }
    /// Toward zero.
    static int ToInt(float a) { return Narrow<int>(a); }
    static int FloorToInt(float a) { return Narrow<int>(std::floor(a)); }
    static float ClampToAboveZero(float a) { return a > 0 ? a : 0; }

    /// 1 for 0, too.
    static float Sign(float a) { return a >= 0 ? 1 : -1; }
    /// What lies within the tolerance of a bound stays as it is; an upper bound below the lower one counts as that.
    static float ClampBetween(float val, float a, float b)
    {
        const float highest = IsLess(b, a) ? a : b;
        const float raised = IsLess(val, a) ? a : val;
        return IsGreater(raised, highest) ? highest : raised;
    }
    template <std::integral T>
    static T ClampBetween(T val, T a, T b)
    {
        return std::clamp(val, a, std::max(a, b));
    }
    /// 0 for a divisor within 1e-6 of 0.
    static float Div(float a, float b, bool LogError = false)
    {
        if (std::abs(b) > EPS::STRONG)
            return a / b;
        if (LogError)
            Log::Error("除数为0！请检查逻辑");
        return 0;
    }
};

/// Skills count time in ticks, 30 a second.
struct SkillBasicHelper
{
    static float TickToTime(int tick) { return static_cast<float>(tick) / 30; }
    /// Whole ticks; a time that rounding left just below one counts as that.
    static int TimeToTick(float time) { return Narrow<int>(time * 30 + EPS::NORMAL); }
};

}   // namespace foundation
