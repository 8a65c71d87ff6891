#pragma once

#include "grid/drawing/drawing.h"
#include "grid/geometry/point_set.h"
#include "grid/geometry/triangulate.h"
#include "grid/model/grid_ground.h"

namespace grid {

/// Fills a region with triangles that follow the ground: its outline is cut where the terrain bends, and inner points are
/// as dense as the terrain is rough.
class SurfaceBuilder
{
public:
    static constexpr std::size_t MostTriangles = 65500;   // in one mesh
    /// An outline's point is dropped when its squared distance from an earlier one is less, in local units.
    static constexpr double SQR_MIN_VERTEX_DIST = 4e-8;

    SurfaceBuilder(const GridSettings& settings, GridGround& ground) : m_settings(settings), m_ground(ground) {}

    /// In pieces of at most MostTriangles; none for an outline that is no area. A plain hexagon or box gets no inner
    /// points.
    std::vector<SurfaceMesh> Build(const Region& region, std::span<const Region* const> holes = {});
    /// In one piece, however large.
    SurfaceMesh BuildWhole(const Region& region);
    /// The outline, holes and inner points of the last surface.
    const Area& LastArea() const { return m_area; }

private:
    /// False when the outline is no area.
    bool Begin(const Region& region);
    /// In local space; empty below 3 points. The heights of its points are appended.
    Contour GetPolygon(const Region& region);
    void AddInteriorPoints(const Rect& rect);
    /// The leftmost and the rightmost place where the outline crosses a row.
    std::pair<double, double> GetFirstAndLastPointInRow(double y) const;
    std::vector<SurfaceMesh> MakeMeshes(std::span<const std::uint32_t> triangles, std::size_t mostTriangles) const;

    const GridSettings& m_settings;
    GridGround& m_ground;
    Area m_area;
    std::vector<float> m_heights;   // by the area's point numbers
    PointSet m_kept{std::sqrt(SQR_MIN_VERTEX_DIST)};
};

}   // namespace grid
