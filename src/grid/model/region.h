#pragma once

#include "engine/maths/geometry.h"
#include "grid/geometry/polygon.h"

namespace grid {

/// Takes unit space into local space.
struct Placement
{
    Vector2 center;
    Vector2 scale{1, 1};

    Point GetScaledPoint(Point p) const { return {p.x * scale.x + center.x, p.y * scale.y + center.y}; }
    Vector2 GetScaledVector(Vector2 p) const { return {p.x * scale.x + center.x, p.y * scale.y + center.y}; }
    Vector2 GetUnscaledVector(Vector2 p) const { return {(p.x - center.x) / scale.x, (p.y - center.y) / scale.y}; }
    bool IsSame(const Placement& other) const
    {
        return Identical(center, other.center) && Identical(scale, other.scale);
    }
};

/// All edges belong to it.
inline bool PointInBox(const Rect& box, Vector2 point)
{
    return point.x >= box.x && point.x <= box.x + box.width && point.y >= box.y && point.y <= box.y + box.height;
}

/// By the even-odd rule. `pointAt(i)` is point i of the outline.
template <class F>
bool PointInPolygon(int count, F pointAt, Vector2 point)
{
    bool inside = false;
    for (int i = 0, before = count - 1; i < count; before = i++) {
        // From its lower end, so that the two regions beside an edge round alike.
        const Vector2 a = pointAt(i), b = pointAt(before);
        inside ^= a.y < b.y ? RayCrosses(point, a, b) : RayCrosses(point, b, a);
    }
    return inside;
}

/// Widens the rectangle until it holds the point.
void Encapsulate(Rect& rect, Vector2 point);

/// The outline of a territory or a cell.
struct Region
{
    Contour contour;               // in unit space, counter-clockwise; empty when there is none
    std::vector<Vector2> points;   // the same in local space
    Rect rect2D;                   // around `points`

    /// Makes the last two from the contour.
    void Place(const Placement& placement);

    float rect2DArea() const { return rect2D.width * rect2D.height; }
    bool Contains(Vector2 point) const;
    /// Whether the rectangles overlap.
    bool Intersects(const Region& other) const;
    /// Whether it holds the other's outline and the corners of its rectangle.
    bool ContainsRegion(const Region& other) const;
};

}   // namespace grid
