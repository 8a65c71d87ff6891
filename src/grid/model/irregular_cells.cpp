/*
 * Produces a Voronoi diagram, either from baked data or from sites that are computed and relaxed,
 * and turns such a diagram into a cell layout. Segments become sides, and their ends are welded
 * into corners that the cells share.
 */
#include "grid/geometry/connector.h"
#include "grid/model/cell_layout.h"

namespace grid {

VoronoiDiagram MakeVoronoiCells(const GridSettings& settings, Random& random)
{
    if (settings.hasBakedVoronoi())
        return VoronoiDeserializeData(settings.voronoiSerializationData);

    std::vector<Point> sites;
    for (int i = 0; i < settings.numCells; ++i) {
        // Given sites come first and random ones fill up the rest: numCells 5 with two given sites
        // draws three. Given sites beyond numCells are ignored.
        if (i < std::ssize(settings.voronoiSites))
            sites.push_back({settings.voronoiSites[i].x, settings.voronoiSites[i].y});
        else
            sites.push_back({random.Float(-0.49f, 0.49f), random.Float(-0.49f, 0.49f)});
    }
    VoronoiDiagram diagram = VoronoiDiagram::Compute(sites);
    constexpr int mostPasses = 1000;   // by then nothing moves any more
    // Counting starts at 1, so a relaxation of 1 moves nothing and 3 makes two passes.
    for (int pass = 1; pass < std::min(settings.goodGridRelaxation(), mostPasses); ++pass) {
        // Each site goes halfway to the centroid of its cell: 0.2 with a centroid at 0.4 becomes
        // 0.3. All move by the same diagram, which is computed anew only afterwards, so their
        // order does not matter.
        for (std::size_t i = 0; i < sites.size(); ++i)
            sites[i] = (sites[i] + diagram.Centroid(diagram.cells[i])) / 2;
        diagram = VoronoiDiagram::Compute(sites);
    }
    return diagram;
}

CellLayout SetupIrregularGrid(const VoronoiDiagram& diagram)
{
    CellLayout layout;
    PointSet corners;
    for (const Segment& segment : diagram.segments) {
        // Welded in a statement of its own, because the order in which arguments are evaluated is
        // not fixed and corner numbers would depend on it. Deleted segments get a side too, so
        // that a segment's index serves as its side's number below.
        const int start = corners.Weld(segment.start);
        layout.AddSide(start, corners.Weld(segment.end), segment.border);
    }

    Connector connector;
    std::vector<int> sides, outline;
    for (const VoronoiCell& cell : diagram.cells) {
        connector.Clear();
        sides.clear();
        for (int index : cell.segments) {
            if (!diagram.segments[index].deleted) {
                connector.Add(diagram.segments[index]);
                sides.push_back(index);
            }
        }
        const Polygon polygon = connector.ToPolygonFromLargestLineStrip();
        // A cell without an outline is left out, so later cells may have a lower index in the
        // layout than in the diagram.
        if (polygon.IsEmpty())
            continue;
        outline.clear();
        for (Point point : polygon.contours[0].points)
            outline.push_back(corners.Weld(point));
        layout.AddCell(cell.center, sides, outline);
    }
    // Taken last, since welding the outlines may still add corners.
    layout.corners = corners.Points();
    return layout;
}

}   // namespace grid
