/*
 * Cuts a segment into a run of pieces whose inner joints may swing sideways in one arc.
 */
#include "grid/geometry/point.h"

#include <numbers>

namespace grid {

std::vector<Segment> Segment::Subdivide(int divisions, double waveAmount, Random& random) const
{
    Point swing;
    if (divisions > 1 && waveAmount > 0 && !border)
        swing = Point{start.y - end.y, end.x - start.x} * (random.Fraction() > 0.5f ? -waveAmount : waveAmount);

    std::vector<Segment> pieces;
    Point from = start;
    const double half = divisions / 2.0;
    for (int i = 1; i < divisions; ++i) {
        const double along = double(i) / divisions;
        // With 4 divisions the shares are about 0.35, 1 and 0.35.
        const double share = std::sin(along * std::numbers::pi) * (1 - std::abs(i - half) / half);
        const Point to = Point::Lerp(start, end, along) + swing * share;
        pieces.push_back({from, to, border});
        from = to;
    }
    // Uses the exact end, so neighbouring segments still meet; below 2 divisions this is the whole
    // segment.
    pieces.push_back({from, end, border});
    return pieces;
}

}   // namespace grid
