/*
 * Finds cheapest-first ways over the grid with an A* search. IPathFinder::For picks a finder by
 * the cells' layout; its FindPath hands Search two functions, one that offers a cell's neighbours
 * and one that writes places into the resulting nodes. Search owns the loop, the limits and the
 * checks on entering a cell. The finder keeps one record for each cell between searches, and the
 * queue of open cells orders itself by the F in those records. A finder therefore serves one
 * search at a time, and its settings must be in place before FindPath is called.
 */
#include "grid/pathfinding/path_finder.h"

#include "engine/core/meanwhile.h"

#include <bit>

namespace grid {

namespace {

using enum CELL_SIDE;

// The order in which neighbours are tried. The last four of a box are its diagonals.
constexpr CELL_SIDE boxOrder[] = {Bottom, Right, Top, Left, BottomRight, TopRight, TopLeft, BottomLeft};
// The order settles ties: a way that costs the same as a known one is dropped, so the neighbour
// tried first tends to win.
constexpr CELL_SIDE highHexagonOrder[] = {Bottom, BottomRight, Top, BottomLeft, TopRight, TopLeft};
constexpr CELL_SIDE lowHexagonOrder[] = {Bottom, TopRight, Top, TopLeft, BottomLeft, BottomRight};

/// Most estimates exceed the real cost, so the search comes back to a cell for each cheaper way: dozens of times
/// on a large map. After so many visits it begins anew with `Euclidean`, which takes about one a cell.
constexpr int mostVisits = 100000;

const GridCells* NotNull(const GridCells* cells)
{
    if (!cells)
        throw std::invalid_argument("Grid cannot be null");
    return cells;
}

}   // namespace

// Irregular cells have no rows to calculate with, so they are sorted out first. After that 16
// columns get the finder that uses shifts, and 20 the one that divides.
std::unique_ptr<IPathFinder> IPathFinder::For(const GridCells& cells)
{
    const CellMesh& mesh = cells.Mesh();
    if (mesh.IsIrregular())
        return std::make_unique<PathFinderFastIrregular>(&cells);
    if (std::has_single_bit(static_cast<unsigned>(mesh.Columns())))
        return std::make_unique<PathFinderFast>(&cells, mesh.Columns(), mesh.Rows());
    return std::make_unique<PathFinderFastNonSQR>(&cells, mesh.Columns(), mesh.Rows());
}

// The order of the members matters: `mGrid` is set first, so a null throws before Count() is
// called, and `mOpen` takes the address of a table that already has its full size.
IPathFinder::IPathFinder(const GridCells* cells)
    : mGrid(NotNull(cells)), mCalcGrid(cells->Count()), mOpen({mCalcGrid.data()})
{}

void IPathFinder::SetCalcMatrix(const GridCells* cells)
{
    // The queue points into `mCalcGrid`, so the table must never be resized; cells of another
    // number are refused and the records are reset in place.
    if (NotNull(cells)->Count() != std::ssize(mCalcGrid))
        throw std::invalid_argument(
            "SetCalcMatrix called with matrix with different dimensions. Call constructor instead.");
    mGrid = cells;
    std::ranges::fill(mCalcGrid, PathFinderNodeFast());
}

void IPathFinder::BeginSearch(int start)
{
    // New marks leave the entries of earlier searches untouched, until the numbers run out.
    if (mOpenNodeValue > 250) {
        // The marks go up in pairs, 3 and 4 for the first search, up to 251 and 252. The next pair
        // but one would no longer fit in a byte, so the records are wiped to status 0, which is
        // never a mark, and the pairs restart at 1 and 2.
        std::ranges::fill(mCalcGrid, PathFinderNodeFast());
        mOpenNodeValue = 1;
    } else {
        mOpenNodeValue += 2;
    }
    mCloseNodeValue = mOpenNodeValue + 1;
    mOpen.Clear();
    mClose.clear();
    // The start is its own parent, which is how the walk back at the end of Search knows where to
    // stop. Its F has no influence, as it is alone in the queue.
    mCalcGrid[start] = {HeuristicEstimate, 0, start, 0, mOpenNodeValue};
    mOpen.Push(start);
}

template <class Expand, class Describe>
const std::vector<PathFinderNode>* IPathFinder::Search(int start, int end, float& totalCost, Expand expand,
                                                       Describe describe)
{
    totalCost = 0;
    // Every later index relies on this check, as the table is read without bounds tests.
    // `totalCost` is already 0 when it fails.
    if (!mGrid->Get(start) || !mGrid->Get(end) || mGrid->Count() != std::ssize(mCalcGrid))
        return nullptr;
    const Meanwhile given(Formula, Formula);   // a long search changes it
    int visits = 0;
    BeginSearch(start);
    const std::uint32_t generation = mGrid->Generation();
    bool cellsAreGone = false;   // the callback has replaced them

    int at = start;
    // Tries to enter `next` from `at`. False tells the caller to stop offering neighbours; a cell
    // that is merely refused gives true. Only cells being entered are checked, so a start that
    // can't be crossed doesn't prevent a search.
    auto step = [&](int next, float cost, float factor, auto estimate) {
        if (cellsAreGone)
            return false;
        const Cell& cell = mGrid->All()[next];
        const bool isOpen = cell.canCross || IgnoreCanCrossCheck || (IgnoreCanCrossAtEnd && next == end);
        if (!isOpen || cell.removed || !(cell.group & CellGroupMask))
            return true;
        if (OnCellCross) {
            cost += OnCellCross(next);
            // Once the cells are replaced, `cell` and whatever the caller holds of them may
            // dangle. Nothing may touch them from here on, so the false ends the expansion, then
            // the loop, and the result is null.
            cellsAreGone = generation != mGrid->Generation();
            if (cellsAreGone)
                return false;
        }
        const PathFinderNodeFast& from = mCalcGrid[at];
        PathFinderNodeFast& to = mCalcGrid[next];
        // The extra cost is multiplied too: cost 1 plus 2 from the callback on a diagonal of 1.4
        // makes 4.2. Cutting negative steps to 0 keeps G from falling along a way, so the parents
        // can't form a loop.
        const float g = from.G + std::max(0.0f, cost * factor);
        const bool isKnown = to.Status == mOpenNodeValue || to.Status == mCloseNodeValue;
        // Both limits are inclusive: with MaxSteps 3 a way may have three cells after the start. A
        // closed cell that is reached more cheaply is opened again. The estimate is a function so
        // that refused steps don't pay for it.
        if (g <= MaxSearchCost && from.Steps < MaxSteps && !(isKnown && to.G <= g)) {
            to = {g + HeuristicEstimate * estimate(), g, at, from.Steps + 1, mOpenNodeValue};
            mOpen.Push(next);
        }
        return true;
    };
    while (mOpen.Count() > 0 && !cellsAreGone) {
        at = mOpen.Pop();
        // A cell is pushed once for each improvement, so it can be queued several times; entries
        // left over after it was closed are skipped.
        if (mCalcGrid[at].Status == mCloseNodeValue)
            continue;
        // The test for equality lets this happen once in a search. BeginSearch empties the queue
        // and changes the marks, so nothing found so far counts, and the second run has no limit
        // on visits.
        if (++visits == mostVisits && Formula != HeuristicFormula::Euclidean) {
            Formula = HeuristicFormula::Euclidean;
            BeginSearch(start);
            continue;
        }
        if (at != end) {
            expand(at, step);
            mCalcGrid[at].Status = mCloseNodeValue;
            continue;
        }
        totalCost = mCalcGrid[end].G;
        // Runs from the end to the start, which is left out. When both are the same cell the list
        // is empty, but the result isn't null.
        for (; mCalcGrid[at].Parent != at; at = mCalcGrid[at].Parent)
            describe(mClose.emplace_back(PathFinderNode{mCalcGrid[at].F, mCalcGrid[at].G}), at, mCalcGrid[at].Parent);
        return &mClose;
    }
    return nullptr;
}

PathFinderFastNonSQR::PathFinderFastNonSQR(const GridCells* cells, int columns, int rows)
    : IPathFinder(cells), mGridX(columns), mGridY(rows)
{
    // Multiplied in 64 bits, as 70000 times 70000 doesn't fit in an int. SearchRows turns columns
    // and rows into indices and relies on the product being exact.
    if (columns < 1 || std::int64_t(columns) * rows != cells->Count())
        throw std::invalid_argument("path finder: columns times rows is not the number of cells");
}

// For dx 3 and dy 4 the cases give 4, 5, 25, 11 and 7, in their order here. Both distances must
// come in as absolute values.
float PathFinderFastNonSQR::Estimate(int dx, int dy) const
{
    switch (Formula) {
    case HeuristicFormula::MaxDXDY:
        return float(std::max(dx, dy));
    case HeuristicFormula::Euclidean:
        return float(std::sqrt(double(dx * dx + dy * dy)));
    case HeuristicFormula::EuclideanNoSQR:
        return float(dx * dx + dy * dy);
    case HeuristicFormula::Custom1:
        return float(std::max(dx, dy) + dx + dy);
    default:   // DiagonalShortCut counts a diagonal as two steps, and so comes to the same
        return float(dx + dy);
    }
}

template <class F>
const std::vector<PathFinderNode>* PathFinderFastNonSQR::SearchRows(int start, int end, float& totalCost,
                                                                    bool evenLayout, F placeOf)
{
    const PathFindingPoint goal = placeOf(end);
    auto expand = [&](int cell, auto& step) {
        const PathFindingPoint place = placeOf(cell);
        const bool isLow = IsLowColumn(place.x, evenLayout);
        const SideSteps& steps = !HexagonalGrid ? BoxSteps : isLow ? LowHexagonSteps : HighHexagonSteps;
        const CELL_SIDE* order = !HexagonalGrid ? boxOrder : isLow ? lowHexagonOrder : highHexagonOrder;
        // Without diagonals only the first four entries of `boxOrder` are used. The factor for
        // diagonals below goes by the same split, so the straight sides must stay in front.
        const int count = HexagonalGrid ? 6 : Diagonals ? 8 : 4;
        const bool hasCosts = !IgnoreCellCost && mGrid->All()[cell].crossCost >= 0;
        for (int i = 0; i < count; ++i) {
            const int side = static_cast<int>(order[i]);
            const int x = place.x + steps[side].column, y = place.y + steps[side].row;
            // Must come before the index is formed: with 10 columns, column -1 of row 3 would
            // become 29, the last cell of row 2.
            if (x < 0 || x >= mGridX || y < 0 || y >= mGridY)
                continue;
            // The cost belongs to the side through which `cell` is left, not to the neighbour. A
            // cost of 0 or less counts as 1 in the call below.
            const float cost = hasCosts ? mGrid->CrossCostsOf(mGrid->All()[cell])[side] : 1;
            if (!step(y * mGridX + x, cost > 0 ? cost : 1, !HexagonalGrid && i >= 4 ? HeavyDiagonalsCost : 1,
                      [&] { return Estimate(std::abs(x - goal.x), std::abs(y - goal.y)); }))
                return;
        }
    };
    return Search(start, end, totalCost, expand, [&](PathFinderNode& node, int cell, int parent) {
        const PathFindingPoint own = placeOf(cell), before = placeOf(parent);
        node = {node.F, node.G, 0, own.x, own.y, before.x, before.y};
    });
}

const std::vector<PathFinderNode>* PathFinderFastNonSQR::FindPath(int start, int end, float& totalCost, bool evenLayout)
{
    return SearchRows(start, end, totalCost, evenLayout, [this](int cell) {
        return PathFindingPoint{cell % mGridX, cell / mGridX};
    });
}

PathFinderFast::PathFinderFast(const GridCells* cells, int columns, int rows)
    : PathFinderFastNonSQR(cells, columns, rows)
{
    if (!std::has_single_bit(static_cast<unsigned>(columns)))
        throw std::invalid_argument("Invalid Grid, size in X must be power of 2");
}

const std::vector<PathFinderNode>* PathFinderFast::FindPath(int start, int end, float& totalCost, bool evenLayout)
{
    // For 16 columns the mask is 15 and the shift 4, so cell 37 is column 5 of row 2. This holds
    // only for powers of two, hence the check in the constructor.
    const int mask = mGridX - 1, shift = std::countr_zero(static_cast<unsigned>(mGridX));
    return SearchRows(start, end, totalCost, evenLayout, [=](int cell) {
        return PathFindingPoint{cell & mask, cell >> shift};
    });
}

const std::vector<PathFinderNode>* PathFinderFastIrregular::FindPath(int start, int end, float& totalCost, bool)
{
    auto expand = [&](int cell, auto& step) {
        // By place: the callback may remove a neighbour.
        for (std::size_t i = 0; i < mGrid->Mesh().Neighbours(cell).size(); ++i) {
            const int next = mGrid->Mesh().Neighbours(cell)[i];
            const float squared = (mGrid->All()[next].center - mGrid->All()[cell].center).SquaredLength();
            // Each step costs 1, so without a callback `totalCost` is the number of cells in the
            // way.
            if (!step(next, 1, 1,
                      [&] { return Formula == HeuristicFormula::Euclidean ? std::sqrt(squared) : squared; }))
                return;
        }
    };
    // Y and PY stay 0, since the nodes are created with only F and G set.
    return Search(start, end, totalCost, expand, [](PathFinderNode& node, int cell, int parent) {
        node.X = cell;
        node.PX = parent;
    });
}

}   // namespace grid
