/*
 * Places an outline in local space and answers overlap and containment questions about it. Place
 * must run first, and again after the contour or the placement changes, because the tests read
 * only the points and the rectangle it stores.
 */
#include "grid/model/region.h"

#include <algorithm>

namespace grid {

void Encapsulate(Rect& rect, Vector2 point)
{
    // Right and top are taken before x and y move. A rectangle from 0 to 2 with a point at -1
    // keeps its right edge at 2 and becomes 3 wide.
    const float right = std::max(rect.x + rect.width, point.x), top = std::max(rect.y + rect.height, point.y);
    rect.x = std::min(rect.x, point.x);
    rect.y = std::min(rect.y, point.y);
    rect.width = right - rect.x;
    rect.height = top - rect.y;
}

void Region::Place(const Placement& placement)
{
    points.clear();
    for (Point point : contour.points)
        points.push_back(placement.GetScaledPoint(point).vector2());
    // The box is measured in unit space and then scaled, so the scale must not be negative, or
    // width and height would be too.
    const Rectangle box = contour.BoundingBox();
    const Vector2 low = placement.GetScaledPoint({box.minX, box.minY}).vector2();
    rect2D = {low.x, low.y, float(box.width * placement.scale.x), float(box.height * placement.scale.y)};
}

bool Region::Contains(Vector2 point) const
{
    // The cheap box test spares most distant points the walk along the outline. A region without
    // points holds nothing.
    return PointInBox(rect2D, point) && PointInPolygon(
                                            int(points.size()), [&](int i) { return points[i]; }, point);
}

bool Region::Intersects(const Region& other) const
{
    const Rect &a = rect2D, &b = other.rect2D;
    // Strict comparisons: rectangles that merely share an edge, such as 0 to 2 and 2 to 4, do not
    // overlap.
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

bool Region::ContainsRegion(const Region& other) const
{
    const auto [x, y, width, height] = other.rect2D;
    const Vector2 corners[] = {{x, y}, {x + width, y}, {x, y + height}, {x + width, y + height}};
    auto holds = [&](Vector2 point) { return Contains(point); };
    return Intersects(other) && std::ranges::all_of(corners, holds) && std::ranges::all_of(other.points, holds);
}

}   // namespace grid
