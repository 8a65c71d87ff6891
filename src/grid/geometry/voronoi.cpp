// Each cell is the square, cut by the bisectors between its site and the others. The others are taken from buckets, in
// growing rings around the site, until none is near enough to cut.
#include "grid/geometry/voronoi.h"

#include "engine/maths/numbers.h"
#include "grid/geometry/point_set.h"

#include <algorithm>
#include <map>

namespace grid {

namespace {

/// Keeps the part of a convex ring that is nearer to `site` than to `other`.
void CutByBisector(std::vector<Point>& ring, std::vector<Point>& scratch, Point site, Point other)
{
    const Point middle = (site + other) / 2, away = other - site;
    // Negative on the side of `site`, zero on the bisector, positive beyond it.
    auto beyond = [&](Point p) { return (p.x - middle.x) * away.x + (p.y - middle.y) * away.y; };
    scratch.clear();
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const Point a = ring[i], b = ring[(i + 1) % ring.size()];
        const double aBeyond = beyond(a), bBeyond = beyond(b);
        if (aBeyond <= 0)
            scratch.push_back(a);
        // The edge crosses the bisector: values of -1 and 3 put the new corner at -1 / (-1 - 3) =
        // 0.25 of the way. Just one of the two is above zero, so the divisor can't be zero.
        if ((aBeyond <= 0) != (bBeyond <= 0))
            scratch.push_back(Point::Lerp(a, b, aBeyond / (aBeyond - bBeyond)));
    }
    ring.swap(scratch);
}

// Views the sites, which must outlive it, and uses one scratch ring for all calls of Outline.
class SiteBuckets
{
public:
    // Aims at two sites a bucket or fewer on average: 200 sites give a side of 10 + 1.
    explicit SiteBuckets(std::span<const Point> sites)
        : m_sites(sites), m_side(static_cast<int>(std::sqrt(sites.size() / 2.0)) + 1), m_buckets(m_side * m_side),
          m_isUsed(sites.size())
    {
        PointSet distinct;
        for (int i = 0; i < std::ssize(sites); ++i) {
            const std::size_t before = distinct.Points().size();
            // Weld numbers a new point by the old count, so another result means a repeat. An
            // exact repeat would cut nothing off its twin and leave two cells on one area.
            m_isUsed[i] = IsFinite(sites[i].SquaredMagnitude()) && distinct.Weld(sites[i]) == int(before);
            if (m_isUsed[i])
                m_buckets[Along(sites[i].y) * m_side + Along(sites[i].x)].push_back(i);
        }
    }

    /// Counter-clockwise.
    std::vector<Point> Outline(int index)
    {
        if (!m_isUsed[index])
            return {};
        const Point site = m_sites[index];
        std::vector<Point> outline{{-0.5, -0.5}, {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}};
        for (int ring = 0; ring < m_side; ++ring) {
            VisitRing(Along(site.x), Along(site.y), ring, [&](int other) {
                if (other != index)
                    CutByBisector(outline, m_scratch, site, m_sites[other]);
            });
            // A site not yet visited is more than `ring` buckets away along x or y, and so at
            // least ring / m_side. With 10 buckets a side, ring 2 settles corners up to 0.1 away.
            // An outline cut down to nothing stops here too.
            const double safe = 0.5 * ring / m_side;   // half the distance to any site that is left
            if (std::ranges::all_of(outline, [&](Point corner) { return Point::Distance(corner, site) <= safe; }))
                break;
        }
        return outline;
    }

private:
    int Along(double coordinate) const
    {
        // The clamp puts sites outside the square, and those at 0.5, into the outermost buckets.
        return static_cast<int>(std::clamp((coordinate + 0.5) * m_side, 0.0, m_side - 1.0));
    }

    template <class F>
    void VisitRing(int column, int row, int ring, F visit) const
    {
        for (int y = std::max(row - ring, 0); y <= std::min(row + ring, m_side - 1); ++y) {
            // The top and bottom rows are visited in full, those between just at their two ends.
            // Ring 0 is a full row, so the step is never 0.
            const int step = std::abs(y - row) == ring ? 1 : 2 * ring;
            for (int x = column - ring; x <= column + ring; x += step) {
                if (x >= 0 && x < m_side)
                    std::ranges::for_each(m_buckets[y * m_side + x], visit);
            }
        }
    }

    std::span<const Point> m_sites;
    int m_side;
    std::vector<std::vector<int>> m_buckets;
    std::vector<bool> m_isUsed;
    std::vector<Point> m_scratch;
};

bool LiesOnTheSquare(Point a, Point b)
{
    // Coordinates stay within 0.5, so the sum nears 1 just when both ends lie on one edge; 0.5 and
    // 0.4 give 0.9.
    auto both = [](double u, double v) { return std::abs(u + v) > 1 - Point::PRECISION; };
    return both(a.x, b.x) || both(a.y, b.y);
}

}   // namespace

VoronoiDiagram VoronoiDiagram::Compute(std::span<const Point> sites)
{
    VoronoiDiagram diagram;
    SiteBuckets buckets(sites);
    PointSet corners;
    std::map<std::pair<int, int>, int> segmentBetween;
    for (int i = 0; i < std::ssize(sites); ++i) {
        VoronoiCell& cell = diagram.cells.emplace_back(VoronoiCell{sites[i], {}});
        const std::vector<Point> outline = buckets.Outline(i);
        for (std::size_t k = 0; k < outline.size(); ++k) {
            // Welding gives corners computed for different cells one number, by which the cells
            // find their common segment.
            const int from = corners.Weld(outline[k]), to = corners.Weld(outline[(k + 1) % outline.size()]);
            if (from == to)
                continue;
            // Neighbours run along an edge in opposite directions, hence minmax. The count is the
            // index of a new segment, as that is appended next.
            const auto [known, isNew] = segmentBetween.emplace(std::minmax(from, to), diagram.segments.size());
            const Point start = corners.Points()[from], end = corners.Points()[to];
            if (isNew)
                diagram.segments.push_back({start, end, LiesOnTheSquare(start, end)});
            cell.segments.push_back(known->second);
        }
    }
    return diagram;
}

Point VoronoiDiagram::Centroid(const VoronoiCell& cell) const
{
    Point sum;
    int count = 0;
    for (int index : cell.segments) {
        if (!segments[index].deleted) {
            // In a closed cell a corner ends two segments, so the corners weigh equally.
            sum = sum + segments[index].start + segments[index].end;
            count += 2;
        }
    }
    return count > 0 ? sum / count : cell.center;
}

}   // namespace grid
