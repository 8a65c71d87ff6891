/*
 * Measures contours, tests points against them and sets their direction, treating the last point
 * as joined to the first.
 */
#include "grid/geometry/polygon.h"

#include <algorithm>

namespace grid {

double Contour::SignedArea() const
{
    double twice = 0;
    // Adds up a fan of triangles around the first point; fewer than 3 points give 0.
    for (int i = 2; i < Count(); ++i)
        twice += Turn(points[i - 1] - points[0], points[i] - points[0]);
    return twice / 2;
}

Rectangle Contour::BoundingBox() const
{
    if (points.empty())
        return {};
    const auto [left, right] = std::ranges::minmax(points, {}, &Point::x);
    const auto [bottom, top] = std::ranges::minmax(points, {}, &Point::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

bool Contour::Contains(Point point) const
{
    bool inside = false;
    // Starting with the last point as `before` includes the closing edge.
    for (int i = 0, before = Count() - 1; i < Count(); before = i++)
        inside ^= RayCrosses(point, points[i], points[before]);
    return inside;
}

void Contour::SetCounterClockwise()
{
    if (SignedArea() < 0)
        std::ranges::reverse(points);
}

}   // namespace grid
