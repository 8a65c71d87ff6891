#pragma once

#include "grid/model/grid_event.h"
#include "grid/pathfinding/path_finder.h"

#include <climits>

namespace grid {

enum class CanCrossCheckType
{
    Default,
    IgnoreCanCrossCheckOnAllCells,   // but for the start and the end
    ignoreCanCrossCheckOnStartAndEndCells
};

using PathFindingEvent = GridEvent<int, int>;

struct PathOptions
{
    float maxSearchCost = 0;   // these two at 0 or less: the grid's setting
    int maxSteps = 0;
    int cellGroupMask = -1;   // a cell is entered when its group has one of these bits
    CanCrossCheckType canCrossCheckType = CanCrossCheckType::Default;
    bool ignoreCellCosts = false;
};

/// Ways over the cells. A way lists the cells after the start, the end last; it is empty when there is none.
class GridPaths
{
public:
    GridPaths(Velmorant& sender, const GridSettings& settings, const GridGround& ground, GridCells& cells)
        : m_sender(sender), m_settings(settings), m_ground(ground), m_cells(cells)
    {}

    /// Returns the way's length.
    int FindPath(int start, int end, std::vector<int>& cellIndices, float& totalCost, const PathOptions& options = {});
    std::vector<int> FindPath(int start, int end, const PathOptions& options = {});
    /// Only the cells of a way at which one must turn, and its end; just the end when that is the start. None when the
    /// end can't be crossed.
    std::optional<std::vector<int>> FindNicePath(int cellIndexStart, int cellIndexEnd);

    /// The cells that can be reached in `options.maxSteps` steps, from the outside in. Returns their number.
    int CellGetNeighbours(int index, std::vector<int>& cellIndices, const PathOptions& options,
                          int maxResultsCount = INT_MAX);
    std::vector<int> CellGetNeighbours(int index, const PathOptions& options, int maxResultsCount = INT_MAX);
    /// The cells no farther than `maxSteps` whose way has at least `minSteps`. None for a bad index.
    std::optional<std::vector<int>> CellGetNeighboursWithinRange(int index, int minSteps, int maxSteps,
                                                                 int cellGroupMask = -1, int maxCost = -1);

    /// For each cell its group when it is visible and can be crossed, else 0.
    std::vector<int> ComputeRouteMatrix() const;

    /// Returns the extra cost of entering the cell. A search from inside a handler finds nothing.
    PathFindingEvent OnPathFindingCrossCell;
    /// What the handlers of that event return for the cell; 1 without any.
    float FindRoutePositionValidator(int cellIndex) const
    {
        return OnPathFindingCrossCell.IsEmpty() ? 1 : float(OnPathFindingCrossCell(m_sender, cellIndex));
    }

private:
    void Configure(const PathOptions& options);
    /// The other cells within so many steps, whatever lies between; from the outside in.
    std::vector<int> CellsAround(int index, int steps) const;
    std::vector<int> CellsAroundIrregular(int index, int steps) const;
    bool IsStraightP2P(int from, int to, int startOfWay, float findMeter) const;

    Velmorant& m_sender;
    const GridSettings& m_settings;
    const GridGround& m_ground;
    GridCells& m_cells;
    std::unique_ptr<IPathFinder> m_finder;
    std::uint32_t m_finderGeneration = 0;
    bool m_isSearching = false;
};

}   // namespace grid
