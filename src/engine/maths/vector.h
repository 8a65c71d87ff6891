#pragma once

#include "engine/maths/numbers.h"

// Vectors of 32-bit floats. The world is left-handed: x right, y up, z forward; angles are degrees.
namespace engine {

/// Vectors count as equal when the squared length of their difference is below this.
inline constexpr float VectorTolerance = 9.9999994e-11f;

struct Vector2
{
    float x = 0;
    float y = 0;

    static constexpr Vector2 Zero() { return {}; }
    static constexpr Vector2 One() { return {1, 1}; }

    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Zero when shorter than 1e-5.
    Vector2 Normalized() const;
    constexpr Vector2& operator+=(Vector2 b) { return *this = {x + b.x, y + b.y}; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = {x - b.x, y - b.y}; }
    constexpr Vector2& operator*=(float s) { return *this = {x * s, y * s}; }
    constexpr Vector2& operator/=(float s) { return *this = {x / s, y / s}; }
};

struct Vector3
{
    float x = 0;
    float y = 0;
    float z = 0;

    static constexpr Vector3 Zero() { return {}; }
    static constexpr Vector3 One() { return {1, 1, 1}; }
    static constexpr Vector3 Right() { return {1, 0, 0}; }
    static constexpr Vector3 Up() { return {0, 1, 0}; }
    static constexpr Vector3 Forward() { return {0, 0, 1}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Zero when shorter than 1e-5.
    Vector3 Normalized() const;
    constexpr Vector3& operator+=(const Vector3& b) { return *this = {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3& operator-=(const Vector3& b) { return *this = {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3& operator*=(float s) { return *this = {x * s, y * s, z * s}; }
    constexpr Vector3& operator/=(float s) { return *this = {x / s, y / s, z / s}; }
};

struct Vector4
{
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 0;

    constexpr float SquaredLength() const { return x * x + y * y + z * z + w * w; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Zero when shorter than 1e-5.
    Vector4 Normalized() const;
    constexpr Vector4& operator+=(const Vector4& b) { return *this = {x + b.x, y + b.y, z + b.z, w + b.w}; }
    constexpr Vector4& operator-=(const Vector4& b) { return *this = {x - b.x, y - b.y, z - b.z, w - b.w}; }
    constexpr Vector4& operator*=(float s) { return *this = {x * s, y * s, z * s, w * s}; }
    constexpr Vector4& operator/=(float s) { return *this = {x / s, y / s, z / s, w / s}; }
};

template <class T>
concept AnyVector = std::same_as<T, Vector2> || std::same_as<T, Vector3> || std::same_as<T, Vector4>;

// What all three have in common.

template <AnyVector V>
constexpr V operator+(V a, const V& b)
{
    return a += b;
}
template <AnyVector V>
constexpr V operator-(V a, const V& b)
{
    return a -= b;
}
template <AnyVector V>
constexpr V operator*(V a, float s)
{
    return a *= s;
}
template <AnyVector V>
constexpr V operator*(float s, V a)
{
    return a *= s;
}
template <AnyVector V>
constexpr V operator/(V a, float s)
{
    return a /= s;
}
template <AnyVector V>
constexpr V operator-(const V& a)
{
    return a * -1;
}

/// Tolerant, see `VectorTolerance`. For exact equality there is `Identical`.
template <AnyVector V>
constexpr bool operator==(const V& a, const V& b)
{
    return (a - b).SquaredLength() < VectorTolerance;
}

constexpr bool Identical(Vector2 a, Vector2 b)
{
    return a.x == b.x && a.y == b.y;
}
constexpr bool Identical(const Vector3& a, const Vector3& b)
{
    return a.x == b.x && a.y == b.y && a.z == b.z;
}
constexpr bool Identical(const Vector4& a, const Vector4& b)
{
    return a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;
}

constexpr float Dot(Vector2 a, Vector2 b)
{
    return a.x * b.x + a.y * b.y;
}
constexpr float Dot(const Vector3& a, const Vector3& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr float Dot(const Vector4& a, const Vector4& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

constexpr Vector3 Cross(const Vector3& a, const Vector3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

template <AnyVector V>
float Distance(const V& a, const V& b)
{
    return (a - b).Length();
}

/// Straight from `a` to `b`, the factor clamped to 0..1; factor 1 gives `b` exactly.
template <AnyVector V>
constexpr V Lerp(const V& a, const V& b, float t)
{
    return t >= 1 ? b : a + (b - a) * Clamp01(t);
}

/// One step of at most `step` towards `goal`, never past it.
template <AnyVector V>
V MoveTowards(const V& from, const V& goal, float step)
{
    const V way = goal - from;
    const float distance = way.Length();
    return distance <= step || distance == 0 ? goal : from + way * (step / distance);
}

/// Component by component.
constexpr Vector3 Scale(const Vector3& a, const Vector3& b)
{
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

/// Unsigned, 0 to 180 degrees; 0 when one of them has no length.
float Angle(Vector2 a, Vector2 b);
float Angle(const Vector3& a, const Vector3& b);

/// The direction runs along the arc, the length changes evenly; the factor is clamped to 0..1. Opposite horizontal
/// directions turn in the horizontal plane.
Vector3 SphericalLerp(const Vector3& a, const Vector3& b, float t);

/// `from` turned by at most `degrees` towards the direction of `goal`, never past it; its length stays.
Vector3 RotateTowards(const Vector3& from, const Vector3& goal, float degrees);

/// Gives both length 1 and turns `second`, in their plane, to a right angle with `first`.
void Orthonormalize(Vector3& first, Vector3& second);

inline bool IsFinite(Vector2 v)
{
    return IsFinite(v.x) && IsFinite(v.y);
}
inline bool IsFinite(const Vector3& v)
{
    return IsFinite(v.x) && IsFinite(v.y) && IsFinite(v.z);
}

/// "(x, y, z)" with one decimal each.
std::string ToText(Vector2 v);
std::string ToText(const Vector3& v);
std::string ToText(const Vector4& v);

template <AnyVector V>
V NormalizedVector(const V& v)
{
    const float length = v.Length();
    return length > 1e-5f ? v / length : V{};
}
inline Vector2 Vector2::Normalized() const
{
    return NormalizedVector(*this);
}
inline Vector3 Vector3::Normalized() const
{
    return NormalizedVector(*this);
}
inline Vector4 Vector4::Normalized() const
{
    return NormalizedVector(*this);
}

}   // namespace engine
