#pragma once

#include "grid/geometry/point.h"

#include <cstdint>
#include <span>

namespace grid {

struct VoronoiCell
{
    Point center;                // its site
    std::vector<int> segments;   // indices into the diagram's
};

/// The square from -0.5 to 0.5, shared out among sites: each gets what is nearest to it.
struct VoronoiDiagram
{
    std::vector<VoronoiCell> cells;
    std::vector<Segment> segments;   // one between two cells is there once

    /// A cell for each site. One that repeats an earlier site, or to which nothing of the square is nearest, has no
    /// segments.
    static VoronoiDiagram Compute(std::span<const Point> sites);

    /// The mean of the ends of the cell's segments; its site when it has none.
    Point Centroid(const VoronoiCell& cell) const;
};

// Baked cells, little-endian and without a header:
//
//     int32 cell count
//     a cell:      double x, y; int16 segment count; its segments
//     a segment:   int32 -1; double start x, y, end x, y; byte border; byte deleted
//             or   int32 n: the same segment as record n, counting all segment records from 0
std::vector<std::uint8_t> VoronoiSerializeData(const VoronoiDiagram& diagram);
/// Throws std::runtime_error for data that end early or make no sense.
VoronoiDiagram VoronoiDeserializeData(std::span<const std::uint8_t> data);

}   // namespace grid
