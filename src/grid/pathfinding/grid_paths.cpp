/*
 * Searches for ways between cells and builds other queries on that search. Every search runs
 * through the first FindPath, which configures one shared finder from the settings and the
 * caller's options. FindNicePath thins a way to its turning points, while the neighbour queries
 * gather candidates with CellsAround and keep those that a search confirms.
 */
#include "grid/pathfinding/grid_paths.h"

#include "engine/core/log.h"
#include "engine/core/meanwhile.h"

namespace grid {

int GridPaths::FindPath(int start, int end, std::vector<int>& cellIndices, float& totalCost, const PathOptions& options)
{
    totalCost = 0;
    cellIndices.clear();
    // m_isSearching refuses a search begun inside another, for example by a handler of
    // OnPathFindingCrossCell, because Configure would alter the finder in use. The outputs have
    // been reset by then.
    if (start == end || !m_cells.Get(start) || !m_cells.Get(end) || m_isSearching)
        return 0;
    if (options.canCrossCheckType != CanCrossCheckType::ignoreCanCrossCheckOnStartAndEndCells &&
        !(m_cells.CellGetCanCross(start) && m_cells.CellGetCanCross(end)))
        return 0;

    const Meanwhile searching(m_isSearching, true);
    Configure(options);
    const CellMesh& mesh = m_cells.Mesh();
    if (const std::vector<PathFinderNode>* nodes = m_finder->FindPath(start, end, totalCost, mesh.EvenLayout())) {
        // The nodes are read from last to first. With 10 columns, X 3 and Y 2 give cell 23.
        for (auto node = nodes->rbegin(); node != nodes->rend(); ++node)
            cellIndices.push_back(node->Y * mesh.Columns() + node->X);
    }
    return static_cast<int>(cellIndices.size());
}

std::vector<int> GridPaths::FindPath(int start, int end, const PathOptions& options)
{
    std::vector<int> way;
    float cost = 0;
    FindPath(start, end, way, cost, options);
    return way;
}

void GridPaths::Configure(const PathOptions& options)
{
    // The finder is kept between searches and made anew only when the cells' generation has
    // changed. Everything below is set each time, as settings and options may differ from call to
    // call.
    if (!m_finder || m_finderGeneration != m_cells.Generation()) {
        m_finder = IPathFinder::For(m_cells);
        m_finderGeneration = m_cells.Generation();
    }
    IPathFinder& finder = *m_finder;
    finder.Formula = m_settings.pathFindingHeuristicFormula;
    // An option above 0 wins over the setting; the same holds for the cost limit.
    finder.MaxSteps = options.maxSteps > 0 ? options.maxSteps : m_settings.pathFindingMaxSteps;
    finder.Diagonals = m_settings.pathFindingUseDiagonals;
    finder.HeavyDiagonalsCost = m_settings.pathFindingHeavyDiagonalsCost;
    finder.HexagonalGrid = m_cells.Mesh().Topology() == GRID_TOPOLOGY::Hexagonal;
    finder.MaxSearchCost = options.maxSearchCost > 0 ? options.maxSearchCost : m_settings.pathFindingMaxCost;
    finder.CellGroupMask = options.cellGroupMask;
    finder.IgnoreCanCrossCheck = options.canCrossCheckType == CanCrossCheckType::IgnoreCanCrossCheckOnAllCells;
    finder.IgnoreCanCrossAtEnd = options.canCrossCheckType == CanCrossCheckType::ignoreCanCrossCheckOnStartAndEndCells;
    finder.IgnoreCellCost = options.ignoreCellCosts;
    // Cleared first, because the finder is reused and would otherwise keep a callback after the
    // last handler has gone.
    finder.OnCellCross = nullptr;
    if (!OnPathFindingCrossCell.IsEmpty())
        finder.OnCellCross = [this](int cell) { return FindRoutePositionValidator(cell); };
}

std::vector<int> GridPaths::ComputeRouteMatrix() const
{
    std::vector<int> routeMatrix;
    // Removed and blocked cells get an entry of 0 instead of being skipped, so that positions
    // match cell indices.
    for (const Cell& cell : m_cells.All())
        routeMatrix.push_back(!cell.removed && cell.canCross && cell.visible() ? cell.group : 0);
    return routeMatrix;
}

// Gives nullopt for an end that exists but cannot be crossed, and an empty list when no way is
// found. Otherwise the list holds the turns followed by the end.
std::optional<std::vector<int>> GridPaths::FindNicePath(int cellIndexStart, int cellIndexEnd)
{
    if (m_cells.Get(cellIndexEnd) && !m_cells.CellGetCanCross(cellIndexEnd))
        return std::nullopt;
    if (cellIndexStart == cellIndexEnd)
        return std::vector{cellIndexEnd};
    const std::vector<int> way = FindPath(cellIndexStart, cellIndexEnd);
    if (way.empty())
        return way;

    // Half a cell, in the world: a longer step would jump over blocked cells. Irregular ones count as equal squares.
    const CellMesh& mesh = m_cells.Mesh();
    const Vector2 world = m_ground.WorldScale(), scale = mesh.GetPlacement().scale;
    const float side = std::sqrt(float(m_cells.Count()));
    const float columns = mesh.IsIrregular() ? side : float(mesh.Columns());
    const float rows = mesh.IsIrregular() ? side : float(mesh.Rows());
    // Ten columns and ten rows on a surface of 20 by 10 make cells of 2 by 1, so the step is 0.5.
    const float findMeter = 0.5f * std::min(world.x * scale.x / columns, world.y * scale.y / rows);
    std::vector<int> turns;
    int from = cellIndexStart, lastSeen = -1;
    for (int cell : way) {
        // Follows the way for as long as it can be seen from the last turn. If the line from 1 is
        // clear to 2 but blocked to 3, cell 2 becomes a turn and the next test runs from 2 to 4.
        if (!IsStraightP2P(from, cell, cellIndexStart, findMeter)) {
            if (lastSeen < 0)
                Log::Error("FindNicePath中最初始的两个点之间变得不可行走了，请检查逻辑！");
            else
                turns.push_back(from = lastSeen);
        }
        lastSeen = cell;
    }
    if (std::ranges::count(turns, lastSeen) > 0)
        Log::Error("FindNicePath中最后一个点被提前加入了路径中，请检查逻辑！");
    else
        turns.push_back(lastSeen);
    return turns;
}

bool GridPaths::IsStraightP2P(int from, int to, int startOfWay, float findMeter) const
{
    const Vector3 start = m_cells.CellGetPosition(from);
    Vector3 way = m_cells.CellGetPosition(to) - start;
    // Height is left out, so the distance and the steps are measured in the ground plane.
    way.y = 0;
    const Vector3 step = way.Normalized() * findMeter;
    // One sample more than the steps that fit, so the line is tested up to its end: length 1 with
    // steps of 0.5 is sampled at 0.5, 1 and 1.5. The limits prevent a division by a tiny step and
    // a count too large for int.
    const int samples = 1 + (findMeter > 1e-6f ? Narrow<int>(std::min(way.Length() / findMeter, 1e6f)) : 0);
    for (int i = 1; i <= samples; ++i) {
        const Cell* cell = m_cells.CellGetAtPosition(start + step * float(i), true);
        // Points off the grid do not block, nor does the cell where the whole way began.
        if (cell && !cell->canCross && cell->index != startOfWay)
            return false;
    }
    return true;
}

// Lists the outer rings first, which CellGetNeighbours benefits from, and leaves out the middle.
// The index must name an existing cell, as it is dereferenced unchecked.
std::vector<int> GridPaths::CellsAround(int index, int steps) const
{
    const CellMesh& mesh = m_cells.Mesh();
    if (mesh.IsIrregular())
        return CellsAroundIrregular(index, steps);

    std::vector<int> around;
    const Cell& middle = *m_cells.Get(index);
    auto visit = [&](int right, int up) {
        const int column = middle.column + right, row = middle.row + up, other = row * mesh.Columns() + column;
        // Column and row are checked separately, because the index alone would wrap round: with 10
        // columns, column 10 of row 2 would be cell 30, the first of row 3.
        if (column >= 0 && column < mesh.Columns() && row >= 0 && row < mesh.Rows() && m_cells.Get(other) &&
            (mesh.Topology() == GRID_TOPOLOGY::Box || m_cells.CellGetHexagonDistance(index, other) <= steps))
            around.push_back(other);
    };
    // Each square ring clockwise, from its lower right corner.
    for (int ring = std::min(steps, std::max(mesh.Columns(), mesh.Rows())); ring > 0; --ring) {
        // Four legs of 2 * ring cells each stop short of the next corner, so no cell is visited
        // twice; ring 1 has 8.
        for (CellStep at{ring, -ring}; CellStep direction : {CellStep{-1, 0}, {0, 1}, {1, 0}, {0, -1}}) {
            for (int i = 0; i < 2 * ring; ++i, at = {at.column + direction.column, at.row + direction.row})
                visit(at.column, at.row);
        }
    }
    return around;
}

std::vector<int> GridPaths::CellsAroundIrregular(int index, int steps) const
{
    std::vector<int> reached{index};
    std::vector<bool> isReached(m_cells.Count());
    isReached[index] = true;
    for (std::size_t next = 0; steps > 0 && next < reached.size(); --steps) {
        // The end is fixed before the list grows, so each round handles just the cells reached in
        // the one before and uses up one step.
        for (const std::size_t end = reached.size(); next < end; ++next) {
            for (int neighbour : m_cells.CellGetNeighbours(reached[next])) {
                if (!isReached[neighbour])
                    reached.push_back(neighbour);
                isReached[neighbour] = true;
            }
        }
    }
    // Reversed, to put the farthest first as for regular grids; the last element left out is the
    // cell itself.
    return {reached.rbegin(), reached.rend() - 1};
}

int GridPaths::CellGetNeighbours(int index, std::vector<int>& cellIndices, const PathOptions& options,
                                 int maxResultsCount)
{
    if (!m_cells.Get(index))
        return 0;
    cellIndices.clear();
    // The ways to the farthest cells mark most of the nearer ones, which then need no search.
    const int mark = m_cells.NextIteration();
    std::vector<int> way;
    float cost = 0;
    for (int target : CellsAround(index, options.maxSteps)) {
        if (std::ssize(cellIndices) >= maxResultsCount || !m_cells.Get(target))
            break;
        if (m_cells.Get(target)->iteration != mark) {
            // Cells without a way are dropped. A successful search marks its whole way, so nearer
            // cells on it are accepted later without a search of their own.
            if (FindPath(index, target, way, cost, options) == 0)
                continue;
            for (int cell : way)
                m_cells.All()[cell].iteration = mark;
        }
        cellIndices.push_back(target);
    }
    return static_cast<int>(cellIndices.size());
}

std::vector<int> GridPaths::CellGetNeighbours(int index, const PathOptions& options, int maxResultsCount)
{
    std::vector<int> cells;
    CellGetNeighbours(index, cells, options, maxResultsCount);
    return cells;
}

std::optional<std::vector<int>> GridPaths::CellGetNeighboursWithinRange(int index, int minSteps, int maxSteps,
                                                                        int cellGroupMask, int maxCost)
{
    if (!m_cells.Get(index))
        return std::nullopt;
    std::vector<int> cells = CellsAround(index, maxSteps);
    // Sorted by column, then by index: with 10 columns, 21, 12 and 11 become 11, 21, 12.
    std::ranges::sort(cells, {}, [&](int cell) { return std::pair(m_cells.CellGetColumn(cell), cell); });
    std::erase_if(cells, [&](int cell) {
        // Runs one search per candidate. A cell that cannot be reached has a way of length 0, so
        // it goes whenever minSteps is at least 1.
        return std::ssize(FindPath(index, cell, {float(maxCost), maxSteps, cellGroupMask})) < minSteps;
    });
    return cells;
}

}   // namespace grid
