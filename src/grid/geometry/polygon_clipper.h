#pragma once

#include "grid/geometry/polygon.h"

namespace grid {

enum class PolygonOp
{
    UNION = 0,
    INTERSECTION = 1,
    DIFFERENCE = 2,
    XOR = 3
};

class PolygonClipper
{
public:
    /// Outer contours run counter-clockwise and holes clockwise, the largest first. Corners that lie on a straight line
    /// are kept. Exact to 1e-12; coordinates beyond a million count as that.
    static Polygon Compute(const Polygon& subject, const Polygon& clipping, PolygonOp operation);
};

}   // namespace grid
