#pragma once

#include "grid/geometry/point.h"

namespace grid {

struct Rectangle
{
    double minX = 0;
    double minY = 0;
    double width = 0;
    double height = 0;
};

/// A ring of points: the last is joined to the first.
struct Contour
{
    std::vector<Point> points;

    int Count() const { return static_cast<int>(points.size()); }
    /// From point `i` to the next.
    Segment GetSegment(int i) const { return {points[i], points[i + 1 < Count() ? i + 1 : 0]}; }
    /// Above 0 when it runs counter-clockwise.
    double SignedArea() const;
    Rectangle BoundingBox() const;
    /// By the even-odd rule.
    bool Contains(Point point) const;
    /// Turns it round unless it runs counter-clockwise already.
    void SetCounterClockwise();
};

/// Without contours it stands for none.
struct Polygon
{
    std::vector<Contour> contours;

    bool IsEmpty() const { return contours.empty(); }
};

/// Whether the ray from `point` toward +x crosses the edge. An edge has its lower end, not its upper one.
template <class P>
bool RayCrosses(const P& point, const P& a, const P& b)
{
    return (a.y <= point.y) != (b.y <= point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x;
}

}   // namespace grid
