// The library crashes, hangs or errs on bad input, so it gets nothing but good input. Points in a straight line are its
// weak spot: every point is moved by a tiny scattered amount, and all tests are made on the moved points.
#include "grid/geometry/triangulate.h"

#include "engine/maths/numbers.h"

#include <poly2tri.h>

#include <algorithm>
#include <set>
#include <span>

namespace grid {

namespace {

std::uint64_t triangulations = 0;

/// A contour as the library will see it.
struct MovedRing
{
    Contour contour;
    int firstNumber;
};

struct RingEdge
{
    Point a;
    Point b;
    int ring;

    double Left() const { return std::min(a.x, b.x); }
    double Right() const { return std::max(a.x, b.x); }

    bool Meets(const RingEdge& other) const
    {
        auto separates = [](const RingEdge& line, const RingEdge& edge) {
            return Turn(line.b - line.a, edge.a - line.a) * Turn(line.b - line.a, edge.b - line.a) <= 0;
        };
        return separates(*this, other) && separates(other, *this);
    }

    bool IsNearerThan(double distance, Point point) const
    {
        const Point along = b - a, to = point - a;
        const double share = std::clamp((to.x * along.x + to.y * along.y) / along.SquaredMagnitude(), 0.0, 1.0);
        return (to - along * share).SquaredMagnitude() < distance * distance;
    }
};

/// The edges of rings, sorted into horizontal strips and within those from left to right.
class EdgeStrips
{
public:
    /// An edge is also listed in the strips that lie within `margin` of it.
    EdgeStrips(std::span<const MovedRing> rings, double margin) : m_margin(margin)
    {
        for (int ring = 0; ring < std::ssize(rings); ++ring) {
            for (int i = 0; i < rings[ring].contour.Count(); ++i) {
                const Segment segment = rings[ring].contour.GetSegment(i);
                m_edges.push_back({segment.start, segment.end, ring});
            }
        }
        std::ranges::sort(m_edges, {}, &RingEdge::Left);

        const Rectangle box = rings[0].contour.BoundingBox();
        m_strips.resize(std::clamp<std::size_t>(m_edges.size() / 8, 1, 1024));
        m_bottom = box.minY;
        m_stripsPerUnit = double(m_strips.size()) / box.height;
        for (const RingEdge& edge : m_edges) {
            const auto [low, high] = std::minmax(edge.a.y, edge.b.y);
            for (std::size_t strip = StripAt(low - margin); strip <= StripAt(high + margin); ++strip)
                m_strips[strip].push_back(&edge);
        }
    }

    /// The pairs of rings that cross or touch, the lower number first; a ring may cross itself.
    std::set<std::pair<int, int>> Crossings() const
    {
        std::set<std::pair<int, int>> crossings;
        for (const std::vector<const RingEdge*>& strip : m_strips) {
            for (std::size_t i = 0; i < strip.size(); ++i) {
                const RingEdge& edge = *strip[i];
                for (std::size_t j = i + 1; j < strip.size() && strip[j]->Left() <= edge.Right(); ++j) {
                    const RingEdge& other = *strip[j];
                    const bool follows = edge.ring == other.ring && (edge.b == other.a || edge.a == other.b);
                    if (!follows && edge.Meets(other))
                        crossings.insert(std::minmax(edge.ring, other.ring));
                }
            }
        }
        return crossings;
    }

    /// Inside by the even-odd rule, and the margin away from every edge.
    bool IsWellInside(Point point) const
    {
        bool inside = false;
        for (const RingEdge* edge : m_strips[StripAt(point.y)]) {
            const bool isBeside = point.x > edge->Left() - m_margin && point.x < edge->Right() + m_margin;
            if (isBeside && edge->IsNearerThan(m_margin, point))
                return false;
            inside ^= RayCrosses(point, edge->a, edge->b);
        }
        return inside;
    }

private:
    std::size_t StripAt(double y) const
    {
        const double strip = (y - m_bottom) * m_stripsPerUnit;
        return strip > 0 ? static_cast<std::size_t>(std::min(strip, double(m_strips.size() - 1))) : 0;
    }

    double m_margin;
    double m_bottom;
    double m_stripsPerUnit;
    std::vector<RingEdge> m_edges;
    std::vector<std::vector<const RingEdge*>> m_strips;
};

struct NumberedPoint : p2t::Point
{
    NumberedPoint(grid::Point point, int pointNumber) : p2t::Point(point.x, point.y), number(pointNumber) {}
    int number;
};

class Triangulation
{
public:
    explicit Triangulation(const Area& area)
    {
        if (!AddRing(area.outline))
            return;
        for (const Contour& hole : area.holes)
            AddRing(hole);
        const double margin = std::max(area.clearance, 1e-5);
        EdgeStrips strips(m_rings, margin);
        const std::size_t ringCount = m_rings.size();
        DropBadRings(strips.Crossings());
        if (m_rings.empty())
            return;
        if (m_rings.size() < ringCount)
            strips = EdgeStrips(m_rings, margin);
        for (Point point : area.interior) {
            point = Moved(point);
            if (strips.IsWellInside(point))
                m_interior.emplace_back(point, m_pointCount - 1);
        }
    }

    std::vector<std::uint32_t> Triangles()
    {
        while (!m_rings.empty()) {
            try {
                return AskLibrary();
            } catch (const std::exception&) {
                if (m_interior.empty())
                    break;
                m_interior.clear();
            }
        }
        return {};
    }

private:
    Point Moved(Point point)
    {
        ++m_pointCount;
        return point.Offset(m_scatter.Float(-1e-6f, 1e-6f), m_scatter.Float(-1e-6f, 1e-6f));
    }

    /// Refuses a ring without an area, or with a point that repeats the one before.
    bool AddRing(const Contour& contour)
    {
        MovedRing ring{{}, m_pointCount};
        bool isUsable = std::abs(contour.SignedArea()) > 0;
        for (int i = 0; i < contour.Count(); ++i) {
            isUsable &= contour.points[i].magnitude() < 1e6 && contour.GetSegment(i).magnitude() > 0;
            ring.contour.points.push_back(Moved(contour.points[i]));
        }
        if (isUsable)
            m_rings.push_back(std::move(ring));
        return isUsable;
    }

    void DropBadRings(const std::set<std::pair<int, int>>& crossings)
    {
        std::vector<bool> isBad(m_rings.size());
        for (int ring = 0; ring < std::ssize(m_rings); ++ring) {
            for (int earlier = 0; earlier <= ring; ++earlier)
                isBad[ring] = isBad[ring] || (!isBad[earlier] && crossings.contains({earlier, ring}));
        }
        std::vector<MovedRing> good;
        for (std::size_t ring = 0; ring < m_rings.size() && !isBad[0]; ++ring) {
            // A hole lies in the outline and in no other ring.
            bool isInPlace = !isBad[ring];
            for (std::size_t other = 0; ring > 0 && isInPlace && other < m_rings.size(); ++other) {
                if (other != ring && !isBad[other])
                    isInPlace = m_rings[other].contour.Contains(m_rings[ring].contour.points[0]) == (other == 0);
            }
            if (isInPlace)
                good.push_back(m_rings[ring]);
        }
        m_rings = std::move(good);
    }

    std::vector<std::uint32_t> AskLibrary()
    {
        // The library writes into the points of rings: each try has its own.
        std::vector<std::vector<NumberedPoint>> rings(m_rings.size());
        auto pointsOf = [&](std::size_t ring) {
            for (Point point : m_rings[ring].contour.points)
                rings[ring].emplace_back(point, m_rings[ring].firstNumber + int(rings[ring].size()));
            std::vector<p2t::Point*> pointers;
            for (NumberedPoint& point : rings[ring])
                pointers.push_back(&point);
            return pointers;
        };
        p2t::CDT library(pointsOf(0));
        for (std::size_t hole = 1; hole < m_rings.size(); ++hole)
            library.AddHole(pointsOf(hole));
        for (NumberedPoint& point : m_interior)
            library.AddPoint(&point);
        library.Triangulate();

        std::vector<std::uint32_t> corners;
        for (p2t::Triangle* triangle : library.GetTriangles()) {
            for (int i = 0; i < 3; ++i)
                corners.push_back(static_cast<NumberedPoint*>(triangle->GetPoint(i))->number);
        }
        return corners;
    }

    Random m_scatter{1};
    int m_pointCount = 0;
    std::vector<MovedRing> m_rings;   // the outline first; none when that is bad
    std::vector<NumberedPoint> m_interior;
};

}   // namespace

std::vector<std::uint32_t> Triangulate(const Area& area)
{
    ++triangulations;
    return Triangulation(area).Triangles();
}

std::uint64_t TriangulationCount()
{
    return triangulations;
}

}   // namespace grid
