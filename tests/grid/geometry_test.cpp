/*
 * Checks the geometry beneath the grid: splitting areas into triangles, joining loose segments
 * into rings, combining polygons, and reading and writing baked cells. Shapes are mostly judged by
 * area, which does not depend on how the result was cut up or where a ring starts. Random input
 * covers tangled outlines and shuffled segments, while a byte string built by hand pins down the
 * baked format.
 */
#include "fuzz.h"
#include "grid/geometry/connector.h"
#include "grid/geometry/polygon_clipper.h"
#include "grid/geometry/triangulate.h"
#include "grid/geometry/voronoi.h"

#include <algorithm>
#include <cstring>

namespace grid {
namespace {

Contour Square(double x, double y, double side)
{
    // Counter-clockwise for a positive side, which gives a positive signed area.
    return {{{x, y}, {x + side, y}, {x + side, y + side}, {x, y + side}}};
}

/// The sum of the triangles' areas.
double Covered(const Area& area)
{
    // The triangles' corners count through one list: outline, then the holes in order, then inner
    // points. With a square and one square hole, 4 to 7 are the hole and inner points start at 8.
    // Another order here would measure the wrong triangles.
    std::vector<Point> points = area.outline.points;
    for (const Contour& hole : area.holes)
        points.insert(points.end(), hole.points.begin(), hole.points.end());
    points.insert(points.end(), area.interior.begin(), area.interior.end());
    const std::vector<std::uint32_t> corners = Triangulate(area);
    double sum = 0;
    // The areas are signed, so a triangle turned the wrong way lowers the sum; at() throws on a
    // corner beyond the list.
    for (std::size_t i = 0; i < corners.size(); i += 3)
        sum += Contour{{points.at(corners[i]), points.at(corners[i + 1]), points.at(corners[i + 2])}}.SignedArea();
    return sum;
}

TEST(Triangulate, CoversTheAreaAndLeavesOutWhatIsBad)
{
    const Contour whole = Square(0, 0, 1), hole = Square(0.2, 0.2, 0.2);
    // The good hole takes 0.2 * 0.2 = 0.04 from the unit square, hence 0.96. Holes that cross the
    // outline or an earlier hole, or lie outside, take nothing, and one inside a larger hole makes
    // no difference. An outline that cannot be used gives no triangles.
    const struct
    {
        const char* what;
        Area area;
        double expected;
    } cases[] = {
        {"concave, with points in line", {{{{0, 0}, {0.5, 0}, {1, 0}, {1, 0.5}, {0.5, 0.5}, {0.5, 1}, {0, 1}}}}, 0.75},
        {"a hole", {whole, {hole}}, 0.96},
        {"a hole across the outline", {whole, {Square(0.9, 0.4, 0.2), hole}}, 0.96},
        {"a hole across an earlier one", {whole, {hole, Square(0.3, 0.3, 0.3)}}, 0.96},
        {"a hole in a later one", {whole, {Square(0.25, 0.25, 0.1), hole}}, 0.96},
        {"a hole outside", {whole, {Square(2, 2, 1)}}, 1},
        {"inner points on edges, in the hole, outside",
         {whole, {hole}, {{0.5, 0}, {0.3, 0.3}, {0.4, 0.3}, {3, 0.5}, {0.7, 0.7}}},
         0.96},
        {"crossing itself", {{{{0, 0}, {1, 1}, {1, 0}, {0, 2}}}}, 0},
        {"a repeated point", {{{{0, 0}, {1, 0}, {1, 0}, {1, 1}}}}, 0},
        {"a line", {{{{0, 0}, {1, 1}, {2, 2}}}}, 0},
        {"no number", {{{{0, 0}, {1, 0}, {NAN, 1}}}}, 0},
        {"nothing", {}, 0},
    };
    for (const auto& [what, area, expected] : cases)
        EXPECT_NEAR(Covered(area), expected, 1e-9) << what;
}

TEST(Triangulate, SurvivesTangledOutlines)
{
    Fuzz fuzz(3000);
    // Only 6 by 6 places, from 0 to 0.5, so that repeated points, points in line and crossings
    // turn up often.
    auto point = [&] { return Point{double(fuzz.Below(6)), double(fuzz.Below(6))} / 10; };
    auto ring = [&] {
        Contour contour;
        std::generate_n(std::back_inserter(contour.points), 3 + fuzz.Below(4), point);
        return contour;
    };
    while (fuzz.NextRound()) {
        // Braces evaluate their parts from left to right, so a seed gives the same rings
        // everywhere.
        const Area area{ring(), {ring(), ring()}, ring().points};
        EXPECT_LE(Covered(area), std::abs(area.outline.SignedArea()) + 1e-5);
    }
}

TEST(Connector, JoinsSegmentsInAnyOrderAndPartsRingsThatTouch)
{
    Fuzz fuzz(50);
    while (fuzz.NextRound()) {
        // Two squares that touch in a corner, and an open line of five points.
        std::vector<Segment> segments;
        // The squares meet in (1, 1), where four segments end. Joined wrongly they would make a
        // single ring.
        for (const Contour& square : {Square(0, 0, 1), Square(1, 1, 1)}) {
            for (int i = 0; i < 4; ++i)
                segments.push_back(square.GetSegment(i));
        }
        for (double x = 5; x < 9; ++x)
            segments.push_back({{x, x * x}, {x + 1, (x + 1) * (x + 1)}});
        std::ranges::shuffle(segments, fuzz.Random());
        Connector connector;
        // About half of the segments go in reversed with one end moved by 3e-9, so ends have to be
        // matched with some tolerance.
        for (const Segment& segment : segments)
            fuzz.Below(2) ? connector.Add(segment) : connector.Add(segment.end.Offset(3e-9, -3e-9), segment.start);

        const Polygon closed = connector.ToPolygonFromAllClosedPolygons();
        ASSERT_EQ(closed.contours.size(), 2u);
        // The sign is dropped, since the direction of a ring depends on the order of the segments.
        for (const Contour& contour : closed.contours)
            EXPECT_NEAR(std::abs(contour.SignedArea()), 1, 1e-6);
        // The open line wins with five points against the squares' four. It comes from the same
        // connector, so the call above must not have used up the segments.
        const Contour largest = connector.ToPolygonFromLargestLineStrip().contours.at(0);
        EXPECT_EQ(largest.Count(), 5);
        EXPECT_GT(largest.SignedArea(), 0);
    }
}

TEST(PolygonClipper, GivesEachOperationsArea)
{
    using enum PolygonOp;
    // The unit squares overlap in 0.5 * 0.5 = 0.25. The union is 2 - 0.25, the difference 1 -
    // 0.25, and XOR the union less the overlap, 1.5.
    for (const auto& [operation, expected] :
         {std::pair(UNION, 1.75), {INTERSECTION, 0.25}, {DIFFERENCE, 0.75}, {XOR, 1.5}}) {
        double area = 0;
        for (const Contour& contour :
             PolygonClipper::Compute({{Square(0, 0, 1)}}, {{Square(0.5, 0.5, 1)}}, operation).contours)
            area += contour.SignedArea();
        EXPECT_NEAR(area, expected, 1e-9);
    }
}

/// Two cells that share a segment, and one without any.
std::vector<std::uint8_t> BakedByHand()
{
    std::vector<std::uint8_t> bytes;
    // Appends the raw bytes of each value, so the type of a literal sets its width: 3 takes four
    // bytes, 0.0 eight, a Short two and a bool one. Writing 0 for 0.0 would shift all that
    // follows.
    auto put = [&](auto... values) {
        ((bytes.resize(bytes.size() + sizeof(values)),
          std::memcpy(&*(bytes.end() - sizeof(values)), &values, sizeof(values))),
         ...);
    };
    using Short = std::int16_t;
    put(3);
    put(-0.25, 0.0, Short(2));
    // -1 announces a new segment, with its two ends and two flags after it.
    put(-1, -0.5, -0.5, 0.0, -0.5, true, false);
    put(-1, 0.0, -0.5, 0.0, 0.5, false, false);
    put(0.25, 0.0, Short(2));
    // Not -1, so this is the index of a segment already read: the second one, which the two cells
    // share.
    put(1);
    put(-1, 0.0, 0.5, 0.5, 0.5, true, true);
    put(0.4, 0.4, Short(0));
    return bytes;
}

TEST(BakedCells, AreReadAndWrittenByteForByte)
{
    const VoronoiDiagram diagram = VoronoiDeserializeData(BakedByHand());
    ASSERT_EQ(diagram.cells.size(), 3u);
    EXPECT_EQ(diagram.cells[0].segments[1], diagram.cells[1].segments[0]);
    const Segment& last = diagram.segments.at(diagram.cells[1].segments[1]);
    EXPECT_TRUE(last.border && last.deleted && last.end == (Point{0.5, 0.5}));
    EXPECT_EQ(VoronoiSerializeData(diagram), BakedByHand());

    const std::vector<std::uint8_t> whole = BakedByHand();
    // Each shorter length, including none at all, must be refused with an exception and not read
    // past the end.
    for (std::size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(VoronoiDeserializeData(std::span(whole).first(length)), std::runtime_error) << length;
}

}   // namespace
}   // namespace grid
