/*
 * Links cells across their shared sides, keeps their outlines and rectangles in local space, and
 * finds the cell at a point. The corners and rectangles follow from the placement and are made
 * anew with it. A lookup takes the quickest way the grid allows: a formula for plain hexagons, a
 * window of nearby cells for regular grids, else a search through all cells by size. Remove and
 * Join change the layout and then switch off or renew what the lookups rest on.
 */
#include "grid/model/cell_mesh.h"

#include "grid/geometry/polygon_clipper.h"

#include <algorithm>
#include <numeric>

namespace grid {

CellMesh::CellMesh(CellLayout layout, const GridSettings& settings, const Placement& placement)
    : m_layout(std::move(layout)),
      m_topology(settings.IsIrregular() ? GRID_TOPOLOGY::Irregular : settings.gridTopology),
      m_columns(settings.columnCount), m_rows(settings.rowCount), m_evenLayout(settings.evenLayout),
      m_isPlainHexagons(m_topology == GRID_TOPOLOGY::Hexagonal && !(settings.goodGridCurvature() > 0))
{
    CellsFindNeighbours();
    CellsUpdateBounds(placement);
}

void CellMesh::CellsFindNeighbours()
{
    // m_across runs parallel to `sidesOfCells`. A cell has no more links than sides, so its
    // neighbours fit into a run of the same place and size, packed to the front.
    m_across.assign(m_layout.sidesOfCells.size(), -1);
    m_neighbours.resize(m_across.size());
    m_neighbourRanges.clear();
    for (const CellShape& shape : m_layout.shapes)
        m_neighbourRanges.push_back({shape.sides.first, 0});

    struct FirstUse
    {
        int cell = -1;
        int place = 0;   // in `sidesOfCells`
    };
    std::vector<FirstUse> firstUses(m_layout.sides.size());
    auto link = [&](int cell, int place, int other) {
        IndexRange& range = m_neighbourRanges[cell];
        m_neighbours[range.first + range.count++] = m_across[place] = other;
    };
    for (int cell = 0; cell < std::ssize(m_layout.cells); ++cell) {
        const IndexRange sides = m_layout.shapes[cell].sides;
        for (int place = sides.first; place < sides.first + sides.count; ++place) {
            // The first cell to use a side leaves its mark, the second links both ways, and later
            // ones find the side taken.
            FirstUse& first = firstUses[m_layout.sidesOfCells[place]];
            if (first.cell < 0) {
                first = {cell, place};
            } else if (first.cell != cell && m_across[first.place] < 0) {
                link(cell, place, first.cell);
                link(first.cell, first.place, cell);
            }
        }
    }
}

void CellMesh::CellsUpdateBounds(const Placement& placement)
{
    m_placement = placement;
    // Counted in quarter widths and half heights, as FindByFormula needs it: columns lie 3 apart
    // and are 4 wide, so 10 of them span 31.
    const Vector2 size{float(3 * m_columns + 1), float(2 * m_rows + 1)}, origin = placement.GetUnscaledVector({});
    m_toLattice = {{(origin.x + 0.5f) * size.x, (origin.y + 0.5f) * size.y},
                   {size.x / placement.scale.x, size.y / placement.scale.y}};
    m_scaledCorners.resize(m_layout.corners.size());
    std::ranges::transform(m_layout.corners, m_scaledCorners.begin(),
                           [&](Point corner) { return placement.GetScaledPoint(corner).vector2(); });
    m_rects.resize(m_layout.cells.size());
    for (int cell = 0; cell < std::ssize(m_rects); ++cell)
        CellUpdateBounds(cell);
    // The order by area is out of date; FindAmongAll makes it again on demand.
    m_sortedCells.clear();
}

void CellMesh::CellUpdateBounds(int cell)
{
    m_layout.cells[cell].scaledCenter = m_placement.GetScaledVector(m_layout.cells[cell].center);
    const std::span<const int> outline = m_layout.OutlineOf(cell);
    Vector2 low = outline.empty() ? Vector2() : m_scaledCorners[outline[0]], high = low;
    for (int corner : outline) {
        const Vector2 point = m_scaledCorners[corner];
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    m_rects[cell] = {low.x, low.y, high.x - low.x, high.y - low.y};
}

Contour CellMesh::ContourOf(int cell) const
{
    Contour contour;
    for (int corner : m_layout.OutlineOf(cell))
        contour.points.push_back(m_layout.corners[corner]);
    return contour;
}

Region CellMesh::RegionOf(int cell) const
{
    Region region{ContourOf(cell), {}, {}};
    region.Place(m_placement);
    return region;
}

bool CellMesh::Contains(int cell, Vector2 local) const
{
    // The rectangle rules out distant cells cheaply. For a box it is the cell itself, so the
    // outline isn't needed.
    if (!PointInBox(m_rects[cell], local) || m_layout.cells[cell].removed)
        return false;
    const std::span<const int> outline = m_layout.OutlineOf(cell);
    return m_layout.shapes[cell].isBox ||
           PointInPolygon(
               int(outline.size()), [&](int i) { return m_scaledCorners[outline[i]]; }, local);
}

int CellMesh::Find(Vector2 local) const
{
    if (m_isPlainHexagons) {
        // A miss isn't final, as the formula leaves out a thin rim along the edges; the window
        // search below settles it.
        if (const int cell = FindByFormula(local); cell >= 0)
            return cell;
    }
    const Vector2 unit = m_placement.GetUnscaledVector(local);
    if (IsIrregular())
        return FindAmongAll(local);
    // Slightly more than 0.5 leaves room for rounding at the rim, and the negation turns NaN away.
    if (!(std::abs(unit.x) < 0.501f && std::abs(unit.y) < 0.501f))
        return -1;
    const int cell = FindInWindow(local, unit);
    // A merged cell can reach beyond the window around its own row and column.
    return cell < 0 && m_hasMerged ? FindAmongAll(local) : cell;
}

inline int CellMesh::FindByFormula(Vector2 local) const
{
    // In quarter widths and half heights from the lower left corner, a hexagon is |dy| < 1 and |dx| + |dy| < 2. The point
    // lies in the last column that begins left of it, or in the one before. Which, no processor guesses: no branches.
    const float x = local.x * m_toLattice.scale.x + m_toLattice.center.x;
    const float y = local.y * m_toLattice.scale.y + m_toLattice.center.y;
    // Casting NaN or a huge float to int is undefined, so these leave first.
    if (!(std::abs(x) < 1e4f && std::abs(y) < 1e4f))
        return -1;
    auto tryColumn = [&](int column) {
        // Takes off the half height by which a column that isn't low is raised.
        const float above = y - float(~(column ^ int(m_evenLayout)) & 1);
        const int row = static_cast<int>(above * 0.5f);
        const float dx = std::abs(x - float(3 * column + 2)), dy = std::abs(above - float(2 * row + 1));
        // The margins keep neighbouring hexagons apart, so two columns can't both claim a point.
        // As unsigned, a negative row or column becomes huge and fails.
        const int holds = int(dy < 0.998f) & int(dx + dy < 1.998f) & int(unsigned(row) < unsigned(m_rows)) &
                          int(unsigned(column) < unsigned(m_columns));
        // A hit ORs with 0 and keeps the number; a miss ORs with -1 and becomes -1.
        return (row * m_columns + column) | (holds - 1);
    };
    // For x = 6.5, column 2 spans 6 to 10 and column 1 spans 3 to 7. With y = 2 and no even
    // layout, column 2 has dx = 1.5, dy = 0 and holds; column 1 has dy = 1 and fails.
    const int last = static_cast<int>(x * (1.0f / 3));
    return tryColumn(last) & tryColumn(last - 1);   // -1 has all bits
}

int CellMesh::FindInWindow(Vector2 local, Vector2 unit) const
{
    // A guess that treats cells as equal rectangles, so the cells around it are tried as well:
    // with 10 rows, y = 0.27 gives 7, and rows 6 to 8 are tried.
    const int middleRow = static_cast<int>((unit.y + 0.5f) * float(m_rows));
    const int middleColumn = static_cast<int>((unit.x + 0.5f) * float(m_columns));
    for (int row = std::max(middleRow - 1, 0); row <= std::min(middleRow + 1, m_rows - 1); ++row) {
        for (int column = std::max(middleColumn - 1, 0); column <= std::min(middleColumn + 1, m_columns - 1);
             ++column) {
            if (Contains(row * m_columns + column, local))
                return row * m_columns + column;
        }
    }
    return -1;
}

void CellMesh::ResortCells() const
{
    m_sortedCells.resize(m_rects.size());
    std::iota(m_sortedCells.begin(), m_sortedCells.end(), 0);
    // Where outlines overlap, the smaller cell is found first; equal areas keep the order of their
    // indices.
    std::ranges::stable_sort(m_sortedCells, {}, [&](int cell) { return m_rects[cell].width * m_rects[cell].height; });
}

int CellMesh::FindAmongAll(Vector2 local) const
{
    if (m_sortedCells.empty())
        ResortCells();
    const auto found = std::ranges::find_if(m_sortedCells, [&](int cell) { return Contains(cell, local); });
    return found == m_sortedCells.end() ? -1 : *found;
}

void CellMesh::Remove(int cell)
{
    // Clears the links that lead here and closes the gaps in the neighbours' lists. Their ranges
    // are apart from this cell's, so the loop can change them; this cell's own is emptied after
    // it.
    for (int other : Neighbours(cell)) {
        const IndexRange sides = m_layout.shapes[other].sides;
        std::replace(&m_across[sides.first], &m_across[sides.first] + sides.count, cell, -1);
        IndexRange& range = m_neighbourRanges[other];
        int* first = &m_neighbours[range.first];
        range.count = static_cast<int>(std::remove(first, first + range.count, cell) - first);
    }
    m_layout.cells[cell].removed = true;
    // The formula goes by the point alone and would still name the removed cell.
    m_isPlainHexagons = false;
    m_layout.shapes[cell] = {};
    m_neighbourRanges[cell] = {};
}

void CellMesh::Join(int cell, int other)
{
    const Polygon both = PolygonClipper::Compute({{ContourOf(cell)}}, {{ContourOf(other)}}, PolygonOp::UNION);
    if (both.IsEmpty())
        return;
    std::vector<int> oldSides, sides, outline;
    for (int owner : {cell, other})
        oldSides.insert(oldSides.end(), m_layout.SidesOf(owner).begin(), m_layout.SidesOf(owner).end());

    // Matches the union's edges to existing sides in either direction, so sides and corners keep
    // their numbers and neighbours can still be linked. Sides between the two cells aren't on the
    // outline and drop out.
    for (int i = 0; i < both.contours[0].Count(); ++i) {
        const Segment edge = both.contours[0].GetSegment(i);
        for (int side : oldSides) {
            const Segment old = m_layout.SegmentOf(side);
            const bool isForward = Point::EqualsBoth(old.start, edge.start) && Point::EqualsBoth(old.end, edge.end);
            if (isForward || (Point::EqualsBoth(old.end, edge.start) && Point::EqualsBoth(old.start, edge.end))) {
                sides.push_back(side);
                outline.push_back(isForward ? m_layout.sides[side].start : m_layout.sides[side].end);
                break;
            }
        }
    }
    m_layout.cells[cell].center = (m_layout.cells[cell].center + m_layout.cells[other].center) / 2;
    m_layout.SetShape(cell, sides, outline);
    // Otherwise the other cell would still count as a user of sides that have passed to the joined
    // one.
    m_layout.shapes[other].sides = {};
    m_hasMerged = true;
    CellsUpdateNeighbours();
    CellUpdateBounds(cell);
    // The joined cell's area has changed, and with it the order by size.
    m_sortedCells.clear();
}

}   // namespace grid
