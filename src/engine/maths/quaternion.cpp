#include "engine/maths/quaternion.h"

namespace engine {

namespace {

/// The rotation whose axes, as seen from outside, are these three; each of length 1, at right angles.
Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward)
{
    // The largest of the four squares is computed first; the others follow without loss of digits.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    }
    if (right.x >= up.y && right.x >= forward.z) {
        const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
        return {s / 4, (right.y + up.x) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y >= forward.z) {
        const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
        return {(right.y + up.x) / s, s / 4, (up.z + forward.y) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
    return {(forward.x + right.z) / s, (up.z + forward.y) / s, s / 4, (right.y - up.x) / s};
}

/// By the shorter way: a rotation and its negative are the same.
Quaternion Mixed(const Quaternion& a, const Quaternion& b, float ofA, float ofB)
{
    if (Dot(a, b) < 0)
        ofA = -ofA;
    return Quaternion{a.x * ofA + b.x * ofB, a.y * ofA + b.y * ofB, a.z * ofA + b.z * ofB, a.w * ofA + b.w * ofB}
        .Normalized();
}

}   // namespace

Quaternion Quaternion::Euler(const Vector3& degrees)
{
    const Vector3 half = degrees * (DegToRad / 2);
    const float sx = std::sin(half.x), cx = std::cos(half.x);
    const float sy = std::sin(half.y), cy = std::cos(half.y);
    const float sz = std::sin(half.z), cz = std::cos(half.z);
    return {cy * sx * cz + sy * cx * sz, sy * cx * cz - cy * sx * sz, cy * cx * sz - sy * sx * cz,
            cy * cx * cz + sy * sx * sz};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis)
{
    const Vector3 unit = axis.Normalized();
    if (Identical(unit, {}))
        return Identity();
    const Vector3 v = unit * std::sin(degrees * (DegToRad / 2));
    return {v.x, v.y, v.z, std::cos(degrees * (DegToRad / 2))};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up, const Quaternion& unchanged)
{
    const Vector3 f = forward.Normalized();
    if (Identical(f, {}))
        return unchanged;
    Vector3 right = Cross(up.Normalized(), f).Normalized();
    if (Identical(right, {}))
        return FromTo(Vector3::Forward(), f);
    right = (right - f * Dot(f, right)).Normalized();   // near `up`, the first product has few exact digits
    return FromAxes(right, Cross(f, right), f);
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to)
{
    const Vector3 a = from.Normalized();
    const Vector3 b = to.Normalized();
    if (Identical(a, {}) || Identical(b, {}))
        return Identity();
    const Vector3 sum = a + b;
    if (sum.SquaredLength() > 1e-7f) {
        const Vector3 middle = sum.Normalized();
        const Vector3 axis = Cross(a, middle);
        return {axis.x, axis.y, axis.z, Dot(a, middle)};
    }
    // Opposite: half a turn, about the axis nearest to up.
    Vector3 axis = (Vector3::Up() - a * a.y).Normalized();
    if (Identical(axis, {}))
        axis = Vector3::Right();
    return {axis.x, axis.y, axis.z, 0};
}

Quaternion Quaternion::Normalized() const
{
    const float length = std::sqrt(Dot(*this, *this));
    return length > 1e-5f ? Quaternion{x / length, y / length, z / length, w / length} : Identity();
}

Vector3 Quaternion::EulerAngles() const
{
    // With the half angles a, b, c about x, y, z:
    //   w + x = (cos a + sin a) cos(b - c)    w - x = (cos a - sin a) cos(b + c)
    //   y - z = (cos a + sin a) sin(b - c)    y + z = (cos a - sin a) sin(b + c)
    // Looking straight up or down, one of the two factors vanishes and with it only the sum or only the difference of
    // yaw and roll: the roll is 0 then.
    const Quaternion q = Normalized();
    const float plus = std::hypot(q.w + q.x, q.y - q.z);
    const float minus = std::hypot(q.w - q.x, q.y + q.z);
    float difference = std::atan2(q.y - q.z, q.w + q.x);
    float sum = std::atan2(q.y + q.z, q.w - q.x);
    if (minus < 1e-5f)
        sum = difference;
    else if (plus < 1e-5f)
        difference = sum;

    auto turn = [](float degrees) {
        const float positive = degrees < 0 ? degrees + 360 : degrees;
        return positive < 359.9999f ? positive : 0;
    };
    return {turn(std::atan2(2 * (q.w * q.x - q.y * q.z), plus * minus) * RadToDeg), turn((sum + difference) * RadToDeg),
            turn((sum - difference) * RadToDeg)};
}

float Angle(const Quaternion& a, const Quaternion& b)
{
    const Quaternion way = Inverse(a) * b;
    return 2 * std::atan2(Vector3{way.x, way.y, way.z}.Length(), std::abs(way.w)) * RadToDeg;
}

Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t)
{
    return t >= 1 ? b.Normalized() : Mixed(a, b, 1 - Clamp01(t), Clamp01(t));
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t)
{
    const float cosine = std::abs(Dot(a, b));
    if (t >= 1 || cosine > 0.9995f)
        return Lerp(a, b, t);
    const float angle = std::acos(cosine);
    return Mixed(a, b, std::sin((1 - Clamp01(t)) * angle), std::sin(Clamp01(t) * angle));
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& goal, float degrees)
{
    const float angle = Angle(from, goal);
    return angle <= degrees ? goal : Slerp(from, goal, degrees / angle);
}

}   // namespace engine
