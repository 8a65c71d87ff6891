/*
 * Tests boxes, spheres, rays and camera views against each other. Boxes are kept as centre and
 * half size, so how far one reaches along a direction is a sum of absolute products, used both to
 * transform a box and to hold it against a plane. A frustum is six such planes taken from a
 * projection matrix, and its corners come from the inverse.
 */
#include "engine/maths/geometry.h"

#include "engine/maths/limits.h"

#include <algorithm>

namespace engine {

bool Bounds::Contains(const Vector3& point) const
{
    const Vector3 d = point - center;
    return std::abs(d.x) <= extents.x && std::abs(d.y) <= extents.y && std::abs(d.z) <= extents.z;
}

void Bounds::Grow(const Bounds& other)
{
    // All four corners are read before the box is overwritten.
    const Vector3 a = Min(), b = other.Min(), c = Max(), d = other.Max();
    *this = FromMinMax(Lowest(a, b), Highest(c, d));
}

Bounds Bounds::Transformed(const Matrix& matrix) const
{
    // Absolute values give the furthest corner whatever the signs. A quarter turn about z makes
    // extents (1, 2, 3) into (2, 1, 3).
    auto reach = [&](int row) {
        return std::abs(matrix(row, 0)) * extents.x + std::abs(matrix(row, 1)) * extents.y +
               std::abs(matrix(row, 2)) * extents.z;
    };
    return {matrix.TransformPoint(center), {reach(0), reach(1), reach(2)}};
}

bool Plane::Touches(const Bounds& bounds) const
{
    const float reach = std::abs(normal.x) * bounds.extents.x + std::abs(normal.y) * bounds.extents.y +
                        std::abs(normal.z) * bounds.extents.z;
    return !(DistanceTo(bounds.center) < -reach);   // true for what isn't a number
}

bool Raycast(const Plane& plane, const Ray& ray, float& distance)
{
    const float approach = -Dot(plane.normal, ray.direction);
    // From 5 above a floor, looking straight down, the approach is 1 and the distance 5; looking
    // up, it is -5. A ray almost parallel gets 0, which counts as a miss.
    distance = std::abs(approach) > 1e-6f ? plane.DistanceTo(ray.origin) / approach : 0;
    return distance > 0;
}

Frustum::Frustum(const Matrix& projection)
{
    // Inside, -w <= x <= w and so on: each plane is the last row plus or minus one of the others.
    for (int i = 0; i < 6; ++i) {
        const float sign = i % 2 == 0 ? 1.0f : -1.0f;
        // `i / 2` picks the row for x, y or z and the sign picks the side: 3 is row 1 with minus,
        // the top.
        auto sum = [&](int column) { return projection(3, column) + sign * projection(i / 2, column); };
        const Vector3 normal{sum(0), sum(1), sum(2)};
        const float length = normal.Length();
        // Scaled to a normal of length 1, so that distances compare with a sphere's radius.
        planes[i] = {normal / length, sum(3) / length};
    }
}

bool Frustum::Touches(const Sphere& sphere) const
{
    // Outside means wholly behind a single plane, so a sphere just off a corner can still pass.
    for (const Plane& plane : planes) {
        if (plane.DistanceTo(sphere.center) < -sphere.radius)
            return false;
    }
    return true;
}

bool Frustum::Touches(const Bounds& bounds) const
{
    return std::all_of(std::begin(planes), std::end(planes), [&](const Plane& plane) { return plane.Touches(bounds); });
}

std::array<Vector3, 8> FrustumCorners(const Matrix& projection)
{
    const Matrix back = projection.Inverse();
    std::array<Vector3, 8> corners;
    for (int i = 0; i < 8; ++i) {
        // Runs around the face: (-1, -1), (-1, 1), (1, 1), (1, -1). So 6 is the upper right corner
        // at the far plane.
        const float x = i % 4 < 2 ? -1 : 1;
        const float y = i % 4 == 0 || i % 4 == 3 ? -1 : 1;
        corners[i] = back.ProjectPoint({x, y, i < 4 ? -1.0f : 1.0f});
    }
    return corners;
}

}   // namespace engine
