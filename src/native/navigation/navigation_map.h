#pragma once

#include "native/navigation/obstacle.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <optional>
#include <span>

namespace native {

/// Where a straight walk ends.
struct WalkEnd
{
    Point position;
    Point normal{};   // of the wall that stops it, horizontal and towards the walker; zero when none does
    bool arrived = false;
};

/// The walkable polygons of a map, and its bitmap.
///
/// The polygons say where one can walk; how high the ground is there is read from the cells that they were made of,
/// since a flat polygon may lie far below the top of a hill. Any coordinates may be asked for, also what is no number.
class NavigationMap
{
public:
    /// Throws std::runtime_error when no polygons can be made of the file's cells.
    explicit NavigationMap(MapFile file);

    /// Whether a polygon covers the point's x and z, at most 1 unit above or below it.
    bool IsOnMesh(const Point& point) const { return Locate(point, 1).has_value(); }
    /// The bitmap; false outside it.
    bool IsFree(float x, float z) const;

    /// Along the ground, on the floor of the start. From a start that is off the mesh one gets nowhere.
    WalkEnd Walk(const Point& start, const Point& end) const;
    /// The start, every corner and the end; when the end can't be reached, the nearest place that can. Both may lie up
    /// to 2 units beside the mesh; there are no points otherwise.
    std::vector<Point> FindPath(const Point& start, const Point& end) const;

    /// Makes the polygons anew wherever one of `changed` is or was, with `present` cut out.
    void Rebuild(std::span<const Obstacle> changed, std::span<const Obstacle> present);
    /// Queries see the polygons that have one of these flags.
    void SetIncludeFlags(std::uint16_t flags) { m_filter.setIncludeFlags(flags); }

    /// Three corners for each triangle.
    std::vector<Point> Triangles() const;
    const dtNavMeshQuery& Query() const { return m_query; }

private:
    /// A point on the ground, and its polygon.
    struct Place
    {
        dtPolyRef polygon;
        Point point;
    };

    /// The ground below or above the point that is nearest to it, within `reach`.
    std::optional<Place> Locate(const Point& point, float reach) const;
    /// The same, or else the nearest place beside it.
    std::optional<Place> LocateNear(const Point& point) const;
    /// The point's x and z at the height of the polygon's ground.
    Point OnGround(dtPolyRef polygon, const Point& point) const;
    WalkEnd WalkFrom(Place from, const Point& end) const;
    void CutCorners(std::vector<Point>& path) const;

    MapFile m_file;
    std::vector<int> m_levels;   // of each layer: how many of its tile come before it
    dtNavMesh m_mesh;
    dtNavMeshQuery m_query;
    dtQueryFilter m_filter;
};

}   // namespace native
