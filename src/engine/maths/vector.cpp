#include "engine/maths/vector.h"

#include "engine/maths/quaternion.h"

#include <algorithm>
#include <cstdio>

namespace engine {

Vector3 SphericalLerp(const Vector3& a, const Vector3& b, float t)
{
    if (t >= 1)
        return b;
    const Vector3 from = a.Normalized();
    const Vector3 to = b.Normalized();
    if (Identical(from, {}) || Identical(to, {}))
        return Lerp(a, b, t);
    const Quaternion turn = Slerp(Quaternion::Identity(), Quaternion::FromTo(from, to), t);
    return turn * from * Lerp(a.Length(), b.Length(), t);
}

// The arc tangent stays exact for small angles, where the cosine is flat.

float Angle(Vector2 a, Vector2 b)
{
    return std::atan2(std::abs(a.x * b.y - a.y * b.x), Dot(a, b)) * RadToDeg;
}

float Angle(const Vector3& a, const Vector3& b)
{
    return std::atan2(Cross(a, b).Length(), Dot(a, b)) * RadToDeg;
}

Vector3 RotateTowards(const Vector3& from, const Vector3& goal, float degrees, float lengthStep)
{
    const float angle = Angle(from, goal);
    const float length = from.Length();
    const float goalLength = goal.Length();
    const float reached = length + std::clamp(goalLength - length, -lengthStep, lengthStep);
    if (angle <= degrees)
        return reached == goalLength ? goal : goal.Normalized() * reached;
    return SphericalLerp(from.Normalized(), goal.Normalized(), degrees / angle) * reached;
}

namespace {

template <int N> std::string TupleText(const float (&values)[N])
{
    std::string text = "(";
    for (float v : values) {
        char number[64];
        std::snprintf(number, sizeof number, "%.1f", v);
        text += text.size() > 1 ? ", " : "";
        text += number;
    }
    return text + ")";
}

} // namespace

std::string ToText(Vector2 v) { return TupleText({v.x, v.y}); }
std::string ToText(const Vector3& v) { return TupleText({v.x, v.y, v.z}); }
std::string ToText(const Vector4& v) { return TupleText({v.x, v.y, v.z, v.w}); }

} // namespace engine
