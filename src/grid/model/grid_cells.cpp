/*
 * Builds the cells from the settings, finds them by place, index, tag, group or area, and edits or
 * removes them. CreateCells clears the old generation, has MakeLayout build the outlines and hands
 * them to CellMesh, which then answers the geometric questions. Tags, descriptions and crossing
 * costs are kept beside the mesh and must be dropped together with it. Edits raise events through
 * m_changes while they run, so they compare m_generation before and after to notice that a
 * listener has replaced the cells.
 */
#include "grid/model/grid_cells.h"

#include "engine/core/log.h"

namespace grid {

void GridCells::Clear()
{
    m_mesh = {};
    // These refer to cells of the old mesh and would otherwise attach themselves to new cells with
    // the same indices.
    m_cellTagged.clear();
    m_descriptions.clear();
    m_crossCosts.clear();
    ++m_generation;
}

void GridCells::CreateCells()
{
    Clear();
    m_changes.recreateCells = false;
    // Raises the number to at least 2 and at least one cell for each territory: 12 territories and
    // a count of 5 give 12.
    m_settings.numCells = std::max({m_settings.numTerritories, 2, m_settings.cellCount()});
    try {
        // If this throws, the assignment doesn't happen and the empty mesh left by Clear remains.
        m_mesh = CellMesh(MakeLayout(), m_settings, m_ground.GetPlacement());
    } catch (const std::runtime_error& error) {
        Log::Error(error.what());
    }
}

CellLayout GridCells::MakeLayout()
{
    // One generator serves the Voronoi cells first and the curvature after them, so a change in
    // how many numbers the first draws also alters the second.
    Random random(static_cast<std::uint32_t>(m_settings.seed));
    CellLayout layout;
    if (m_settings.gridTopology == GRID_TOPOLOGY::Hexagonal) {
        layout = SetupHexagonalGrid(m_settings.columnCount, m_settings.rowCount, m_settings.evenLayout);
    } else if (m_settings.gridTopology == GRID_TOPOLOGY::Box) {
        layout = SetupBoxGrid(m_settings.columnCount, m_settings.rowCount);
    } else {
        // Kept as a member for VoronoiSerializeData. Clear and the regular topologies leave it
        // alone.
        m_lastComputedVoronoiCells = MakeVoronoiCells(m_settings, random);
        layout = SetupIrregularGrid(m_lastComputedVoronoiCells);
    }
    if (m_settings.goodGridCurvature() > 0)
        layout.Curve(m_settings.goodGridCurvature(), random);
    return layout;
}

void GridCells::VoronoiSerializeData()
{
    // Without this check, baked data in the settings would be overwritten by an empty diagram.
    if (!m_lastComputedVoronoiCells.cells.empty())
        m_settings.voronoiSerializationData = grid::VoronoiSerializeData(m_lastComputedVoronoiCells);
}

const Cell* GridCells::CellGetAtPosition(Vector3 position, bool worldSpace) const
{
    // The guess is tried first; only if it falls outside the unit square is the exact hit
    // computed, which may also fail. A local position is used as it is, without its z.
    Vector2 local = worldSpace ? m_ground.GuessLocalHit(position) : Vector2{position.x, position.y};
    if (worldSpace && !GridGround::IsInUnitSquare(local)) [[unlikely]] {
        Vector3 hit = position;
        if (!m_ground.GetLocalHitFromWorldPosition(hit))
            return nullptr;
        local = {hit.x, hit.y};
    }
    const int index = m_mesh.Find(local);
    return index < 0 ? nullptr : &All()[index];
}

const Cell* GridCells::CellGetAtPosition(int column, int row) const
{
    // Computed in 64 bits, so that large arguments can't overflow before the range check. With 10
    // columns, column 12 of row 3 gives 42, which is column 2 of row 4.
    const std::int64_t index = std::int64_t(row) * m_mesh.Columns() + column;
    return index >= 0 && index < Count() ? Get(static_cast<int>(index)) : nullptr;
}

int GridCells::CellGetIndex(int row, int column, bool clampToBorders) const
{
    if (m_settings.IsIrregular()) {
        Log::Warning("Grid topology does not support row/column indexing.");
        return -1;
    }
    const int rows = m_settings.rowCount, columns = m_settings.columnCount;
    if (clampToBorders)
        return std::clamp(column, 0, columns - 1) + columns * std::clamp(row, 0, rows - 1);
    // Adding the size once before the remainder makes -1 the last one. With 10 columns and 5 rows,
    // row -1 and column 12 wrap to row 4 and column 2, index 42; clamped they give 9.
    return static_cast<int>((std::int64_t(column) + columns) % columns + columns * ((std::int64_t(row) + rows) % rows));
}

const Cell* GridCells::CellGetWithTag(int tag) const
{
    const auto found = m_cellTagged.find(tag);
    return found == m_cellTagged.end() ? nullptr : Get(found->second);
}

void GridCells::CellSetTag(int index, int tag)
{
    if (Cell* cell = Get(index)) {
        // The old entry goes before the new one is written, so setting the same tag again keeps
        // it. Another cell that had this tag keeps its field, but the map no longer leads to it.
        m_cellTagged.erase(cell->tag);
        m_cellTagged[tag] = index;
        cell->tag = tag;
    }
}

int GridCells::CellGetFromGroup(int group, std::span<int> indices) const
{
    int written = 0;
    // At most one index is written per cell looked at, so the bound on the array's length also
    // protects the write. Entries past the returned number are left as they were.
    for (int index = 0; index < Count() && index < std::ssize(indices); ++index) {
        if (Get(index) && Get(index)->group == group)
            indices[written++] = index;
    }
    return written;
}

int GridCells::CellGetFromGroup(int group, std::vector<int>& indices) const
{
    for (const Cell& cell : All()) {
        if (!cell.removed && cell.group == group)
            indices.push_back(cell.index);
    }
    return static_cast<int>(indices.size());
}

int GridCells::CellGetInArea(const Bounds& world, std::vector<int>* cellIndices, float padding) const
{
    // The box around the transformed bounds is used, so on a turned grid it can take in more than
    // the bounds themselves.
    const Bounds local = world.Transformed(m_ground.Object().Transform().WorldToLocal());
    return GetCellInArea({local.Min().x, local.Min().y, local.Size().x, local.Size().y}, cellIndices, padding);
}

int GridCells::CellGetInArea(Vector2 localStart, Vector2 localEnd, std::vector<int>* cellIndices, float padding) const
{
    // Starts as a point and grows to the second corner, so the corners may come in either order.
    Rect rect{localStart.x, localStart.y, 0, 0};
    Encapsulate(rect, localEnd);
    return GetCellInArea(rect, cellIndices, padding);
}

int GridCells::GetCellInArea(Rect rect, std::vector<int>* cellIndices, float padding) const
{
    if (!cellIndices) {
        Log::Error("CellGetInArea: cellIndices must be initialized.");
        return 0;
    }
    // The padding is added on every side: x = 0.1 with width 0.2 and padding 0.05 covers 0.05 to
    // 0.35.
    rect = {rect.x - padding, rect.y - padding, rect.width + 2 * padding, rect.height + 2 * padding};
    cellIndices->clear();
    for (const Cell& cell : All()) {
        if (!cell.removed && PointInBox(rect, cell.scaledCenter))
            cellIndices->push_back(cell.index);
    }
    return static_cast<int>(cellIndices->size());
}

Vector3 GridCells::SnapToCell(Vector3 position, bool worldSpace, bool snapToCenter) const
{
    const Transform& transform = m_ground.Object().Transform();
    if (worldSpace)
        position = transform.InverseTransformPoint(position);
    // Removes rounding noise from the transform, which could push a position on a border into the
    // wrong cell when floored.
    position.x = static_cast<float>(Round(position.x, 6));
    position.y = static_cast<float>(Round(position.y, 6));

    const Vector2 scale = m_settings.gridScale, center = m_settings.gridCenter;
    const int columns = m_settings.columnCount, rows = m_settings.rowCount;
    if (m_settings.gridTopology == GRID_TOPOLOGY::Box) {
        // With an odd count the grid's middle is a cell's centre, with an even one a border. For
        // length 1 around 0, 4 cells take 0.3 to 0.375 and 5 cells take 0.25 to 0.2. Without
        // snapToCenter it is whole steps from the middle in both cases.
        auto snap = [&](float coordinate, float middle, float length, int count) {
            const float step = length / float(count), t = (coordinate - middle) / step;
            return step * (count % 2 == 1 || !snapToCenter ? std::floor(t + 0.5f) : std::floor(t) + 0.5f) + middle;
        };
        position.x = snap(position.x, center.x, scale.x, columns);
        position.y = snap(position.y, center.y, scale.y, rows);
    } else if (m_settings.gridTopology == GRID_TOPOLOGY::Hexagonal && !snapToCenter) {
        // Each column after the first adds three quarters of a hexagon's width, and the shift
        // between columns adds half a height. At scale 1, 5 columns give a width of 0.25 and 2
        // rows a height of 0.4.
        const float width = scale.x / (float(columns - 1) * 0.75f + 1), height = scale.y / (float(rows) + 0.5f);
        const float column = std::floor(position.x * float(columns) / scale.x);
        const float row = std::floor(position.y * float(rows) / scale.y);
        position.x = 0.75f * width * column;
        position.y = height * (std::fmod(column, 2.0f) == (m_settings.evenLayout ? 1 : 0) ? row : row - 0.5f);
    } else if (const Cell* cell = CellGetAtPosition(position)) {
        position = {cell->scaledCenter.x, cell->scaledCenter.y, 0};
    }
    return worldSpace ? transform.TransformPoint(position) : position;
}

// Goes by row and column, so a cell beside a removed one doesn't become a border cell.
bool GridCells::CellIsBorder(int index) const
{
    const Cell* cell = Get(index);
    return cell && (cell->column == 0 || cell->column == m_mesh.Columns() - 1 || cell->row == 0 ||
                    cell->row == m_mesh.Rows() - 1);
}

Vector3 GridCells::CellGetPosition(int index, bool worldSpace) const
{
    if (!Get(index))
        return {};
    const Vector2 center = Get(index)->scaledCenter;
    return worldSpace ? m_ground.GetWorldSpacePosition(center) : Vector3{center.x, center.y, 0};
}

Vector3 GridCells::CellGetNormal(int index) const
{
    if (!Get(index) || !m_ground.terrain())
        return {};
    const Vector2 center = Get(index)->scaledCenter;
    // The terrain expects 0 to 1 where local space has -0.5 to 0.5.
    return m_ground.terrain()->GetInterpolatedNormal(center.x + 0.5f, center.y + 0.5f);
}

Bounds GridCells::CellGetRectWorldSpace(int index) const
{
    return Get(index) ? m_ground.GetWorldSpaceBounds(m_mesh.RectOf(index)) : Bounds();
}

Vector2 GridCells::CellGetViewportSize(int index) const
{
    const Camera* camera = m_settings.cameraMain.Get();
    if (!Get(index) || !camera)
        return {};
    const Transform& transform = m_ground.Object().Transform();
    const float distance = Dot(transform.Position() - camera->Transform().Position(), transform.Forward());
    // Puts the eye straight behind the cell's centre, as far off as the camera is along the grid's
    // forward axis. The camera's own rotation and sideways offset thus have no effect.
    const Vector3 way = transform.Forward() * std::abs(distance);
    const Quaternion rotation = Quaternion::LookRotation(way, transform.Up());
    const Matrix toPicture = camera->Projection() * Matrix::View(CellGetPosition(index) - way, rotation);

    const Rect& rect = m_mesh.RectOf(index);
    auto seen = [&](float x, float y) { return toPicture.ProjectPoint(transform.TransformPoint({x, y, 0})); };
    // Projected coordinates span 2 from edge to edge, so half of the difference is a part of the
    // viewport.
    const Vector3 size = (seen(rect.x + rect.width, rect.y + rect.height) - seen(rect.x, rect.y)) / 2;
    return {std::abs(size.x), std::abs(size.y)};
}

int GridCells::CellGetVertexCount(int index) const
{
    return Get(index) ? m_mesh.Layout().shapes[index].outline.count : 0;
}

Vector3 GridCells::CellGetVertexPosition(int index, int vertex) const
{
    // The count is 0 for a missing or removed cell, so this also rejects a bad index.
    if (vertex < 0 || vertex >= CellGetVertexCount(index))
        return {};
    return m_ground.GetWorldSpacePosition(m_mesh.ScaledCorner(m_mesh.Layout().OutlineOf(index)[vertex]));
}

void GridCells::CellSetBorderVisible(int index, bool visible)
{
    if (Cell* cell = Get(index)) {
        cell->borderVisible = visible;
        m_changes.Request(RedrawType::Full);
    }
}

bool GridCells::CellMerge(int index, int other)
{
    auto touch = [&] { return std::ranges::count(CellGetNeighbours(index), other) > 0; };
    if (!touch())
        return false;
    // Listeners to cellHidden may replace the cells or alter these two, so both the generation and
    // the contact are checked again before the merge.
    const std::uint32_t generation = m_generation;
    m_changes.cellHidden(index);
    m_changes.cellHidden(other);
    if (generation != m_generation || !touch())
        return false;
    // Must come before CellRemove, while the second cell still has its outline to give.
    m_mesh.Join(index, other);
    CellRemove(other);
    m_changes.cellsMerged();
    return true;
}

void GridCells::CellRemove(int index)
{
    if (!Get(index))
        return;
    const std::uint32_t generation = m_generation;
    m_changes.cellHidden(index);
    if (generation != m_generation || !Get(index))
        return;
    // Raised while the cell is still in place, so listeners can read it.
    m_changes.cellGone(index);
    // The tag may since have passed to another cell, whose entry must stay.
    if (CellGetWithTag(Get(index)->tag) == Get(index))
        m_cellTagged.erase(Get(index)->tag);
    m_descriptions.erase(index);
    // Comes after the tag lookup, because Get returns null for a removed cell.
    m_mesh.Remove(index);
    m_changes.needUpdateTerritories = true;
}

}   // namespace grid
