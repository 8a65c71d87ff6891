/*
 * Turns a region's outline, and the holes in it, into meshes laid on the ground. Begin starts a
 * new area and GetPolygon gives it an outline cut at the terrain's bends; holes and then inner
 * points follow, and MakeMeshes lifts the triangulated result to its heights. The area and its
 * heights are members shared by these steps: heights are appended in the order outline, holes,
 * inner points, and MakeMeshes numbers the points in that same order. A step that adds points
 * elsewhere or out of turn would give vertices the wrong heights.
 */
#include "grid/drawing/surface_builder.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"

namespace grid {

namespace {

// Ready triangles for corners numbered along the outline. They all turn against that numbering,
// such as 0 2 1 and 0 3 2 for the box.
constexpr std::uint32_t hexIndices[] = {0, 5, 1, 1, 5, 2, 5, 4, 2, 2, 4, 3};
constexpr std::uint32_t quadIndices[] = {0, 2, 1, 0, 3, 2};
constexpr std::size_t mostInteriorPoints = 80000;

/// So that a hole doesn't touch the outline around it.
void Shrink(Contour& contour)
{
    Point centroid;
    for (Point point : contour.points)
        centroid = centroid + point / contour.Count();
    // Moves each point by a ten-thousandth of its way to the mean of the points: one that is 0.5
    // away moves by 0.00005.
    for (Point& point : contour.points)
        point = Point::Lerp(point, centroid, 0.0001);
}

}   // namespace

bool SurfaceBuilder::Begin(const Region& region)
{
    // Must come before GetPolygon, which appends the outline's heights as the first ones.
    m_heights.clear();
    m_area.holes.clear();
    m_area.interior.clear();
    m_area.outline = GetPolygon(region);
    return m_area.outline.Count() > 0;
}

std::vector<SurfaceMesh> SurfaceBuilder::Build(const Region& region, std::span<const Region* const> holes)
{
    if (!Begin(region))
        return {};
    // A hole that is no area adds neither points nor heights, so the numbering stays in step.
    for (const Region* hole : holes) {
        if (Contour contour = GetPolygon(*hole); contour.Count() > 0)
            Shrink(m_area.holes.emplace_back(std::move(contour)));
    }

    // Holes rule out the ready triangles, and so does any extra point on the outline: a box with
    // one bend in a side has 5 corners and is triangulated.
    const int corners = m_area.holes.empty() ? m_area.outline.Count() : 0;
    const bool isHexagon = corners == 6 && m_settings.gridTopology == GRID_TOPOLOGY::Hexagonal;
    if (isHexagon || (corners == 4 && m_settings.gridTopology == GRID_TOPOLOGY::Box)) {
        const std::span<const std::uint32_t> indices = isHexagon ? std::span(hexIndices, 12) : quadIndices;
        SurfaceMesh simple{{}, {indices.begin(), indices.end()}};
        for (int i = 0; i < corners; ++i)
            simple.points.push_back(m_ground.VertexAt(m_area.outline.points[i].vector2(), m_heights[i]));
        return {std::move(simple)};
    }
    AddInteriorPoints(region.rect2D);
    return MakeMeshes(Triangulate(m_area), MostTriangles);
}

SurfaceMesh SurfaceBuilder::BuildWhole(const Region& region)
{
    if (!Begin(region))
        return {};
    AddInteriorPoints(region.rect2D);
    const std::vector<std::uint32_t> triangles = Triangulate(m_area);
    // Without triangles MakeMeshes returns no mesh to take. Otherwise the limit is the number of
    // indices, three times the number of triangles, so a second mesh is never begun.
    return triangles.empty() ? SurfaceMesh() : std::move(MakeMeshes(triangles, triangles.size())[0]);
}

Contour SurfaceBuilder::GetPolygon(const Region& region)
{
    const Placement placement = m_ground.GetPlacement();
    m_kept.Clear(region.contour.points.size());
    std::vector<Point> bends;
    for (int i = 0; i < region.contour.Count(); ++i) {
        const Segment side = region.contour.GetSegment(i);
        const Point start = placement.GetScaledPoint(side.start), end = placement.GetScaledPoint(side.end);
        // Only the start is added, since the end of this side is the start of the next one.
        m_kept.Weld(start);
        if (!m_ground.terrain())
            continue;
        // Always from the same end, so that the regions on both sides of it get the same points and leave no gap.
        const Point from = std::min(start, end), to = std::max(start, end);
        bends.clear();
        m_ground.FindBends(from.vector2(), to.vector2(), Point::Distance(from, to) / GridGround::MIN_VERTEX_DISTANCE,
                           [&](double share, float) { bends.push_back(Point::Lerp(from, to, share)); });
        // The bends were gathered from the smaller end to the larger; a side that runs the other
        // way needs them reversed to keep the outline in order.
        if (from != start)
            std::ranges::reverse(bends);
        for (Point bend : bends)
            m_kept.Weld(bend);
    }
    if (m_kept.Points().size() < 3)
        return {};
    for (Point point : m_kept.Points())
        m_heights.push_back(m_ground.HeightAt(point.vector2()));
    return {m_kept.Points()};
}

std::pair<double, double> SurfaceBuilder::GetFirstAndLastPointInRow(double y) const
{
    // A row that the outline doesn't cross keeps these values, with first above last, so the
    // caller's loop over x doesn't run.
    double first = HUGE_VAL, last = -HUGE_VAL;
    const std::vector<Point>& points = m_area.outline.points;
    for (std::size_t i = 0, before = points.size() - 1; i < points.size(); before = i++) {
        const Point a = points[before], b = points[i];
        // One end must be at or below the row and the other above it. Level sides are thus left
        // out and the division is never by zero. From (0, 0) to (1, 2), the row 0.5 is crossed at
        // x = 0.25.
        if ((a.y <= y) != (b.y <= y)) {
            const double x = a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y);
            first = std::min(first, x);
            last = std::max(last, x);
        }
    }
    return {first, last};
}

void SurfaceBuilder::AddInteriorPoints(const Rect& rect)
{
    if (!m_ground.terrain())
        return;
    const RoughnessMap& roughness = m_ground.Roughness();
    const float step = 1 / float(roughness.HeightMapWidth());
    // Local coordinates run from -0.5 to 0.5 over the terrain. With 8 blocks, 0.5 would give block
    // 8 and is clamped to 7.
    auto blockAt = [](double coordinate, int count) {
        return std::clamp(int((coordinate + 0.5) * count), 0, count - 1);
    };
    m_area.clearance = step / 4;
    std::vector<float> acumY(roughness.Width());   // by column of blocks: the way since its last row of points

    // Beside the terrain the ground is level and needs none.
    for (double y = std::max(rect.y, -0.5f) + step; y < std::min(rect.y + rect.height, 0.5f) - step; y += step) {
        const auto [first, last] = GetFirstAndLastPointInRow(y);
        int lastColumn = -1;
        for (double x = std::max(first, -0.5) + step; x < std::min(last, 0.5) - step;) {
            const int column = blockAt(x, roughness.Width());
            const float spacing = roughness.Spacing(blockAt(y, roughness.Height()), column);
            // Counts a row once for each column of blocks, when x enters it, and starts again
            // after a row with points. With a spacing of 2.5 steps the sums are 1, 2 and 3 steps,
            // so every third row gets points.
            if (std::exchange(lastColumn, column) != column)
                acumY[column] = (acumY[column] >= spacing ? 0 : acumY[column]) + step;
            if (acumY[column] >= spacing) {
                // The highest of the point and its four diagonal neighbours, one step away, so
                // that a rise right beside the point counts too.
                float highest = m_ground.HeightAt({float(x), float(y)});
                for (Vector2 way : {Vector2{-step, step}, {step, step}, {step, -step}, {-step, -step}})
                    highest = std::max(highest, m_ground.HeightAt(Vector2{float(x), float(y)} + way));
                m_area.interior.push_back({x, y});
                m_heights.push_back(highest);
            }
            x += spacing;
        }
        // Checked after a whole row, so the limit can be passed by up to one row. The points found
        // so far are kept and the surface is still built.
        if (m_area.interior.size() > mostInteriorPoints) {
            // Not at once: a script that hears of it may destroy the grid or load another map.
            MainThread::Post([] {
                Log::Warning(
                    "Velmorant: number of adaptation points exceeded. Try increasing the Roughness or the number of "
                    "points in polygon.");
            });
            return;
        }
    }
}

std::vector<SurfaceMesh> SurfaceBuilder::MakeMeshes(std::span<const std::uint32_t> triangles,
                                                    std::size_t mostTriangles) const
{
    std::vector<Point> points = m_area.outline.points;
    for (const Contour& hole : m_area.holes)
        points.insert(points.end(), hole.points.begin(), hole.points.end());
    points.insert(points.end(), m_area.interior.begin(), m_area.interior.end());

    std::vector<SurfaceMesh> meshes;
    std::vector<int> vertexOf;
    for (std::size_t first = 0; first < triangles.size(); first += 3) {
        if (first / 3 % mostTriangles == 0) {
            meshes.emplace_back();
            // Each mesh numbers its own vertices from 0, so a point used in two meshes is added to
            // both.
            vertexOf.assign(points.size(), -1);
        }
        SurfaceMesh& mesh = meshes.back();
        // The last two corners change places, which turns the triangle the other way round.
        for (std::uint32_t point : {triangles[first], triangles[first + 2], triangles[first + 1]}) {
            if (vertexOf[point] < 0) {
                vertexOf[point] = static_cast<int>(mesh.points.size());
                mesh.points.push_back(m_ground.VertexAt(points[point].vector2(), m_heights[point]));
            }
            mesh.indices.push_back(vertexOf[point]);
        }
    }
    for (SurfaceMesh& mesh : meshes)
        m_ground.ClampAltitudes(mesh.points);
    return meshes;
}

}   // namespace grid
