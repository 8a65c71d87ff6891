#pragma once

#include "engine/maths/matrix.h"

#include <algorithm>
#include <array>

// Shapes. Their positions and directions are in whatever space their user says.
namespace engine {

struct Rect
{
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    /// The lower edges belong to it, the upper ones don't; a negative size contains nothing.
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    /// Whether a circle touches it; all edges belong to it.
    bool Touches(Vector2 center, float radius) const
    {
        const Vector2 nearest{std::min(std::max(center.x, x), x + width), std::min(std::max(center.y, y), y + height)};
        return Distance(center, nearest) <= radius;
    }

    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

struct Ray
{
    Vector3 origin;
    Vector3 direction;   // of length 1

    constexpr Vector3 PointAt(float distance) const { return origin + direction * distance; }
};

struct Sphere
{
    Vector3 center;
    float radius = 0;
};

/// A box along the axes.
struct Bounds
{
    Vector3 center;
    Vector3 extents;   // half its size

    static constexpr Bounds FromMinMax(const Vector3& min, const Vector3& max)
    {
        return {(min + max) / 2, (max - min) / 2};
    }
    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }

    /// The faces belong to it.
    bool Contains(const Vector3& point) const;
    /// Grows until it encloses the point or the other box.
    void Grow(const Vector3& point) { Grow(Bounds{point, {}}); }
    void Grow(const Bounds& other);
    /// The box around this one after an affine transform.
    Bounds Transformed(const Matrix& matrix) const;

    friend constexpr bool operator==(const Bounds&, const Bounds&) = default;
};

/// All points p with Dot(normal, p) + distance = 0.
struct Plane
{
    Vector3 normal;   // of length 1
    float distance = 0;

    static constexpr Plane Through(const Vector3& point, const Vector3& normal)
    {
        return {normal, -Dot(normal, point)};
    }
    /// Positive on the side to which the normal points.
    constexpr float DistanceTo(const Vector3& point) const { return Dot(normal, point) + distance; }
    /// Whether anything of the box lies on that side.
    bool Touches(const Bounds& bounds) const;
};

/// Tells whether the ray meets the plane ahead of its origin. `distance` is signed: negative when the plane lies
/// behind, 0 when the ray runs along it.
bool Raycast(const Plane& plane, const Ray& ray, float& distance);

/// What a camera sees.
struct Frustum
{
    Plane planes[6];   // left, right, bottom, top, near, far; their normals point inwards

    /// In the space that `projection` starts from: the world for projection * view.
    explicit Frustum(const Matrix& projection);

    /// False only for what is surely outside.
    bool Touches(const Sphere& sphere) const;
    bool Touches(const Bounds& bounds) const;
};

/// Lower left, upper left, upper right, lower right at the near plane, then the same at the far plane; in the space
/// that `projection` starts from.
std::array<Vector3, 8> FrustumCorners(const Matrix& projection);

}   // namespace engine
