#pragma once

#include "grid/geometry/point_set.h"
#include "grid/geometry/polygon.h"

namespace grid {

/// Joins segments, given in any order and direction, into chains. Where a ring touches itself in a point, as the outline
/// of boxes may, it comes out as several rings that don't.
class Connector
{
public:
    void Clear() { m_ends.clear(); }
    void Add(Point start, Point end)
    {
        m_ends.push_back(start);
        m_ends.push_back(end);
    }
    void Add(const Segment& segment) { Add(segment.start, segment.end); }

    /// A contour for each chain, the closed ones first.
    Polygon ToPolygon();
    Polygon ToPolygonFromAllClosedPolygons();
    /// The chain with the most points, counter-clockwise; a closed one wins a tie. Empty below 3 points.
    Polygon ToPolygonFromLargestLineStrip();

private:
    struct Joint
    {
        int firstEnd = -1;   // in the list through `m_nextEnd`
        int unused = 0;      // how many of its segments are in no chain yet
        int placeInChain = -1;
    };

    void Join(Polygon& closed, Polygon& open);
    void Walk(int from, Polygon& closed, Polygon& open);
    /// The end by which to leave a joint that was reached from `before` (-1: from nowhere).
    int Leave(int joint, int before) const;
    Contour ChainFrom(int place) const;

    // Ends 2i and 2i + 1 are those of segment i.
    std::vector<Point> m_ends;
    std::vector<int> m_jointOfEnd;
    std::vector<int> m_nextEnd;
    std::vector<char> m_used;   // by segment
    PointSet m_places;          // of the joints
    std::vector<Joint> m_joints;
    std::vector<int> m_chain;
};

}   // namespace grid
