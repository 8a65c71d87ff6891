#pragma once

#include "engine/physics/colliders.h"

// Rays and moving balls against single shapes. These are exact where the library's own casts round off edges by a
// margin, which would make a flat widget many times too large.
namespace engine {

inline Vector3 AbsOf(const Vector3& v)
{
    return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

/// The part of a ray that lies inside a box.
struct RaySpan
{
    float enter;
    float leave;
    int axis = -1;   // across the face by which it enters; -1 when it starts inside
};

/// `direction` may have any length, in which distances are then counted.
inline std::optional<RaySpan> ClipRay(const Vector3& origin, const Vector3& direction, float reach, const Vector3& min,
                                      const Vector3& max)
{
    RaySpan span{0, reach};
    int axis = 0;
    for (float Vector3::*part : {&Vector3::x, &Vector3::y, &Vector3::z}) {
        if (direction.*part != 0) {
            const float a = (min.*part - origin.*part) / direction.*part;
            const float b = (max.*part - origin.*part) / direction.*part;
            if (std::min(a, b) >= span.enter) {
                span.enter = std::min(a, b);
                span.axis = axis;
            }
            span.leave = std::min(span.leave, std::max(a, b));
        } else if (origin.*part < min.*part || origin.*part > max.*part) {
            return {};
        }
        ++axis;
    }
    return span.enter <= span.leave ? std::optional(span) : std::nullopt;
}

inline Vector3 NearestOnSegment(const Vector3& point, const Vector3& a, const Vector3& b)
{
    return Lerp(a, b, Dot(point - a, b - a) / (b - a).SquaredLength());
}

inline Vector3 NearestOnTriangle(const Vector3& point, const Vector3& a, const Vector3& b, const Vector3& c)
{
    const Vector3 normal = Cross(b - a, c - a);
    const auto isInsideOf = [&](const Vector3& from, const Vector3& to) {
        return Dot(Cross(to - from, point - from), normal) > 0;
    };
    if (isInsideOf(a, b) && isInsideOf(b, c) && isInsideOf(c, a))
        return point - normal * (Dot(point - a, normal) / normal.SquaredLength());
    return std::min(
        {NearestOnSegment(point, a, b), NearestOnSegment(point, b, c), NearestOnSegment(point, c, a)},
        [&](const Vector3& p, const Vector3& q) { return (p - point).SquaredLength() < (q - point).SquaredLength(); });
}

/// A ball against all points within `thickness` of a convex core; `nearest` projects a point onto the core.
///
/// The distance to a convex shape is a convex function along the ray, so Newton's method closes in on the first touch
/// from before it, in one step for a face.
template <class Nearest>
std::optional<RaycastHit> SweepConvex(const Ray& ray, float radius, float reach, float thickness, Nearest nearest)
{
    const float apart = radius + thickness;
    const float tolerance = 1e-5f * std::max(apart, 0.1f);
    RaycastHit hit;
    for (int step = 0; step < 32; ++step) {
        const Vector3 center = ray.PointAt(hit.distance);
        const Vector3 core = nearest(center);
        const float distance = Distance(center, core);
        if (step == 0 && !(distance > 0 && distance >= apart))
            return {};
        if (distance > 0)
            hit.normal = (center - core) / distance;
        hit.point = core + hit.normal * thickness;

        const float approach = -Dot(hit.normal, ray.direction);
        if (distance - apart <= tolerance && (step > 0 || approach > 0))
            break;
        const float next = hit.distance + (distance - apart) / approach;
        if (!(approach > 0 && next <= reach && next < 1e12f))
            return {};
        if (next == hit.distance)
            break;
        hit.distance = next;
    }
    return hit;
}

}   // namespace engine
