#pragma once

#include "grid/model/grid_cells.h"
#include "grid/pathfinding/priority_queue.h"

namespace grid {

/// A cell of a way and the one before it, by column and row; in an irregular grid X and PX are their indices.
struct PathFinderNode
{
    float F, G, H;
    int X, Y, PX, PY;
};

/// For a PriorityQueueB of nodes.
struct ComparePFNode
{
    bool operator()(const PathFinderNode& a, const PathFinderNode& b) const { return a.F < b.F; }
};

/// A cell's column and row.
struct PathFindingPoint
{
    int x;
    int y;

    std::string ToString() const { return std::to_string(x) + ", " + std::to_string(y); }
};

/// An A* search over the cells, hidden ones too. It reads their state as it is, so a changed cell needs no refresh.
class IPathFinder
{
public:
    /// The finder that fits the cells' topology and width.
    static std::unique_ptr<IPathFinder> For(const GridCells& cells);
    IPathFinder(const IPathFinder&) = delete;
    virtual ~IPathFinder() = default;

    /// The way from the end back to the cell after the start; null when there is none. Valid until the next search.
    virtual const std::vector<PathFinderNode>* FindPath(int start, int end, float& totalCost, bool evenLayout) = 0;
    /// Takes other cells of the same number. Throws std::invalid_argument otherwise.
    void SetCalcMatrix(const GridCells* cells);

    HeuristicFormula Formula = HeuristicFormula::Manhattan;
    float HeuristicEstimate = 1;   // the estimate's weight
    bool HexagonalGrid = false;    // these three: not for irregular cells
    bool Diagonals = true;
    float HeavyDiagonalsCost = 1.4f;
    int MaxSteps = 2000;
    float MaxSearchCost = 100000;
    int CellGroupMask = -1;
    bool IgnoreCanCrossCheck = false;
    bool IgnoreCanCrossAtEnd = false;
    bool IgnoreCellCost = false;
    std::function<float(int cellIndex)> OnCellCross;   // the extra cost of entering it

protected:
    /// Throws std::invalid_argument without cells.
    explicit IPathFinder(const GridCells* cells);

    struct PathFinderNodeFast
    {
        float F = 0;
        float G = 0;
        int Parent = 0;
        int Steps = 0;
        std::uint8_t Status = 0;   // counts only while it is one of this search's two marks
    };

    /// `expand(cell, step)` calls `step(neighbour, cost, factor of the cost, its estimate as a function)` for each
    /// neighbour; `describe(node, cell, parent)` fills in the places.
    template <class Expand, class Describe>
    const std::vector<PathFinderNode>* Search(int start, int end, float& totalCost, Expand expand, Describe describe);

    const GridCells* mGrid;

private:
    struct ComparePFNodeMatrix
    {
        const PathFinderNodeFast* table;
        bool operator()(int a, int b) const { return table[a].F < table[b].F; }
    };

    void BeginSearch(int start);

    std::vector<PathFinderNodeFast> mCalcGrid;
    PriorityQueueB<int, ComparePFNodeMatrix> mOpen;
    std::vector<PathFinderNode> mClose;
    std::uint8_t mOpenNodeValue = 1;
    std::uint8_t mCloseNodeValue = 2;
};

/// For boxes and hexagons in any number of columns.
class PathFinderFastNonSQR : public IPathFinder
{
public:
    PathFinderFastNonSQR(const GridCells* cells, int columns, int rows);
    const std::vector<PathFinderNode>* FindPath(int start, int end, float& totalCost, bool evenLayout) override;

protected:
    /// `placeOf(cell)` returns its PathFindingPoint.
    template <class F>
    const std::vector<PathFinderNode>* SearchRows(int start, int end, float& totalCost, bool evenLayout, F placeOf);

    int mGridX;
    int mGridY;

private:
    float Estimate(int dx, int dy) const;
};

/// The same without divisions. Throws std::invalid_argument unless `columns` is a power of two.
class PathFinderFast final : public PathFinderFastNonSQR
{
public:
    PathFinderFast(const GridCells* cells, int columns, int rows);
    const std::vector<PathFinderNode>* FindPath(int start, int end, float& totalCost, bool evenLayout) override;
};

/// Goes by the cells' lists of neighbours; sides cost nothing.
class PathFinderFastIrregular final : public IPathFinder
{
public:
    explicit PathFinderFastIrregular(const GridCells* cells) : IPathFinder(cells) {}
    const std::vector<PathFinderNode>* FindPath(int start, int end, float& totalCost, bool evenLayout) override;
};

}   // namespace grid
