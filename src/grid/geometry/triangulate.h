#pragma once

#include "grid/geometry/polygon.h"

#include <cstdint>

namespace grid {

/// An area to fill with triangles. Its points are numbered through: the outline's, each hole's, the interior ones.
struct Area
{
    Contour outline;
    std::vector<Contour> holes;
    std::vector<Point> interior;   // further corners for the triangles
    double clearance = 0;          // that an interior point must keep from every edge
};

/// Constrained Delaunay triangles, counter-clockwise, as three point numbers each. Safe for any input: an outline that
/// crosses itself gives none; a hole that crosses the outline or an earlier hole, or lies in another, is left out, and so
/// is an interior point that doesn't lie in the area.
std::vector<std::uint32_t> Triangulate(const Area& area);

/// How many areas have been triangulated so far, for tests and benchmarks.
std::uint64_t TriangulationCount();

}   // namespace grid
