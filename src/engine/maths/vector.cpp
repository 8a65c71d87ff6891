/*
 * Measures angles between vectors, turns them and writes them as text. Turning goes through
 * quaternions: one holds the whole turn between two directions, and a blend from the identity
 * takes the wanted part of it.
 */
#include "engine/maths/vector.h"

#include "engine/maths/quaternion.h"

#include <initializer_list>

namespace engine {

// The arc tangent stays exact for small angles, where the cosine is flat.

float Angle(Vector2 a, Vector2 b)
{
    return std::atan2(std::abs(a.x * b.y - a.y * b.x), Dot(a, b)) * RadToDeg;
}

float Angle(const Vector3& a, const Vector3& b)
{
    return std::atan2(Cross(a, b).Length(), Dot(a, b)) * RadToDeg;
}

Vector3 SphericalLerp(const Vector3& a, const Vector3& b, float t)
{
    const Vector3 from = a.Normalized();
    if (t >= 1 || Identical(from, {}) || Identical(b.Normalized(), {}))
        return Lerp(a, b, t);
    const Quaternion turn = Slerp(Quaternion::Identity(), Quaternion::FromTo(from, b), t);
    // Direction and length are blended apart: halfway between lengths 2 and 4 the result has
    // length 3.
    return turn * from * Lerp(a.Length(), b.Length(), t);
}

Vector3 RotateTowards(const Vector3& from, const Vector3& goal, float degrees)
{
    // The result keeps the length of `from`, even on arrival; `goal` gives only the direction.
    return RotateTowards(Quaternion::Identity(), Quaternion::FromTo(from, goal), degrees) * from;
}

void Orthonormalize(Vector3& first, Vector3& second)
{
    first = first.Normalized();
    second = (second - first * Dot(first, second)).Normalized();
    // Nothing is left of a `second` parallel to `first`, so the up axis, turned along with forward
    // onto `first`, takes its place at a right angle.
    if (Identical(second, {}))
        second = Quaternion::FromTo(Vector3::Forward(), first) * Vector3::Up();
}

namespace {

std::string TupleText(std::initializer_list<float> values)
{
    std::string text;
    for (float v : values)
        text += (text.empty() ? "(" : ", ") + FormatNumber(v, "0.0");
    return text + ")";
}

}   // namespace

std::string ToText(Vector2 v)
{
    return TupleText({v.x, v.y});
}
std::string ToText(const Vector3& v)
{
    return TupleText({v.x, v.y, v.z});
}
std::string ToText(const Vector4& v)
{
    return TupleText({v.x, v.y, v.z, v.w});
}

}   // namespace engine
