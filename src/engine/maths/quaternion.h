#pragma once

#include "engine/maths/vector.h"

// Rotations. Angles are degrees; a positive yaw turns +z toward +x.
namespace engine {

/// The default value, four zeros, says that no rotation was given; it turns nothing. `Normalized` makes it a real one.
struct Quaternion
{
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    static constexpr Quaternion Identity() { return {0, 0, 0, 1}; }
    /// Turns by z, then by x, then by y.
    static Quaternion Euler(const Vector3& degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    /// Identity for an axis without length.
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    /// Turns +z to `forward` and +y as near to `up` as that allows. A `forward` without length gives `unchanged`; one
    /// parallel to `up`, some valid rotation.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up(),
                                   const Quaternion& unchanged = Identity());
    /// The shortest turn from one direction to the other.
    static Quaternion FromTo(const Vector3& from, const Vector3& to);

    /// Each 0 to 360, such that `Euler` gives the same rotation again.
    Vector3 EulerAngles() const;
    /// Identity when it has no length.
    Quaternion Normalized() const;
};

constexpr float Dot(const Quaternion& a, const Quaternion& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

/// Equal but for rounding: less than 0.2 degrees apart. A rotation and its negative turn alike, yet are not equal.
constexpr bool operator==(const Quaternion& a, const Quaternion& b)
{
    const Quaternion d{a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
    return Dot(d, d) < 2e-6f;
}

/// First `b`, then `a`.
constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b)
{
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

/// The turned vector.
constexpr Vector3 operator*(const Quaternion& q, const Vector3& v)
{
    const Vector3 axis{q.x, q.y, q.z};
    const Vector3 t = Cross(axis, v) * 2;
    return v + t * q.w + Cross(axis, t);
}

/// Of a rotation of length 1.
constexpr Quaternion Inverse(const Quaternion& q)
{
    return {-q.x, -q.y, -q.z, q.w};
}

/// Degrees between two rotations, 0 to 180.
float Angle(const Quaternion& a, const Quaternion& b);
/// Blends take the shorter way, with the factor clamped to 0..1, and give a rotation of length 1. `Lerp` is the faster,
/// `Slerp` turns evenly.
Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
Quaternion RotateTowards(const Quaternion& from, const Quaternion& goal, float degrees);

}   // namespace engine
