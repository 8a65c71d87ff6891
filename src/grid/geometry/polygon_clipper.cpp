/*
 * Combines two polygons with the Clipper library. Coordinates are scaled to whole numbers on the
 * way in and back on the way out, and the resulting contours are sorted by signed area.
 */
#include "grid/geometry/polygon_clipper.h"

#include "engine/maths/numbers.h"

#include <clipper.hpp>

#include <algorithm>

namespace grid {

namespace {

constexpr double clipperUnits = 0x1p40;   // the library counts in whole numbers

ClipperLib::Paths ToPaths(const Polygon& polygon)
{
    auto whole = [](double value) {
        // The clamp comes before the scaling: a million times 2^40 is about 1.1e18, which still
        // fits in 64 bits.
        return Narrow<ClipperLib::cInt>(std::round(std::clamp(value, -1e6, 1e6) * clipperUnits));
    };
    ClipperLib::Paths paths;
    for (const Contour& contour : polygon.contours) {
        ClipperLib::Path& path = paths.emplace_back();
        for (Point point : contour.points)
            path.emplace_back(whole(point.x), whole(point.y));
    }
    return paths;
}

}   // namespace

Polygon PolygonClipper::Compute(const Polygon& subject, const Polygon& clipping, PolygonOp operation)
{
    // Indexed by the value of PolygonOp, so the two orders must change together.
    constexpr ClipperLib::ClipType types[] = {ClipperLib::ctUnion, ClipperLib::ctIntersection, ClipperLib::ctDifference,
                                              ClipperLib::ctXor};
    ClipperLib::Clipper clipper(ClipperLib::ioPreserveCollinear);
    clipper.AddPaths(ToPaths(subject), ClipperLib::ptSubject, true);
    clipper.AddPaths(ToPaths(clipping), ClipperLib::ptClip, true);
    ClipperLib::Paths paths;
    clipper.Execute(types[static_cast<int>(operation)], paths);

    Polygon result;
    for (const ClipperLib::Path& path : paths) {
        Contour& contour = result.contours.emplace_back();
        for (const ClipperLib::IntPoint& point : path)
            contour.points.push_back(Point{double(point.X), double(point.Y)} / clipperUnits);
    }
    // Holes have negative areas and so follow the outer contours: 4, -1 and 9 become 9, 4 and -1.
    std::ranges::sort(result.contours, std::greater(), &Contour::SignedArea);
    return result;
}

}   // namespace grid
