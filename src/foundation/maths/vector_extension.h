/*
 * Offers vector arithmetic in two styles. The first struct compares with a tolerance and guards
 * its division, and leaves turning and yaw to functions defined elsewhere; the second does bare
 * arithmetic on components, so a zero divisor there follows the usual floating-point rules.
 * Neither keeps any state.
 */
#pragma once

#include "engine/maths/vector.h"
#include "foundation/maths/float_extension.h"

namespace foundation {

/// What `FloatExtension` says, component by component.
struct Vector3Extension
{
    static bool IsZero(Vector2 a) { return FloatExtension::IsZero(a.x) && FloatExtension::IsZero(a.y); }
    static bool IsZero(const Vector3& a) { return IsEqual(a, {}); }
    // The tolerance holds for each axis alone, so two equal vectors may lie slightly more than
    // 1e-4 apart in a straight line.
    static bool IsEqual(const Vector3& a, const Vector3& b)
    {
        return FloatExtension::IsEqual(a.x, b.x) && FloatExtension::IsEqual(a.y, b.y) &&
               FloatExtension::IsEqual(a.z, b.z);
    }
    static Vector3 Div(const Vector3& v, float divNumber)
    {
        // A divisor within 1e-6 of 0 gives the zero vector, and so does not-a-number, since its
        // comparison fails.
        return std::abs(divNumber) > EPS::STRONG ? v / divNumber : Vector3();
    }

    static constexpr Vector3 RemoveX(const Vector3& a) { return {0, a.y, a.z}; }
    static constexpr Vector3 RemoveY(const Vector3& a) { return {a.x, 0, a.z}; }
    static constexpr Vector3 RemoveZ(const Vector3& a) { return {a.x, a.y, 0}; }

    /// Whether `b` lies clockwise of `a`, seen from above.
    static bool IsClockwiseTo(const Vector3& a, const Vector3& b);
    // Here y stands for the world's z, as GetXZ delivers it.
    static bool IsClockwiseTo(Vector2 a, Vector2 b);
    /// Yaw in degrees to a direction, 0 being +z and 90 +x, and back; the height is left out.
    static Vector3 FloatToAngle(float angle);
    static float AngleToFloat(const Vector3& dir);
};

/// Component by component, without a guard against 0.
struct VectorHelpers
{
    static constexpr Vector2 GetXY(const Vector4& v) { return {v.x, v.y}; }
    static constexpr Vector2 GetZW(const Vector4& v) { return {v.z, v.w}; }
    // Ground coordinates: the result's y is the world's z.
    static constexpr Vector2 GetXZ(const Vector3& v) { return {v.x, v.z}; }

    static constexpr Vector2 Mul(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    static constexpr Vector4 Mul(const Vector4& a, const Vector4& b)
    {
        return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w};
    }
    static constexpr Vector4 Div(const Vector4& a, const Vector4& b)
    {
        return {a.x / b.x, a.y / b.y, a.z / b.z, a.w / b.w};
    }
    static Vector4 Sin(const Vector4& v) { return {std::sin(v.x), std::sin(v.y), std::sin(v.z), std::sin(v.w)}; }
    static Vector4 Pow(const Vector4& v, const Vector4& exp)
    {
        // A negative base with a fractional exponent gives not-a-number in that component.
        return {std::pow(v.x, exp.x), std::pow(v.y, exp.y), std::pow(v.z, exp.z), std::pow(v.w, exp.w)};
    }
    static constexpr float Sum(const Vector4& v) { return v.x + v.y + v.z + v.w; }
};

}   // namespace foundation
