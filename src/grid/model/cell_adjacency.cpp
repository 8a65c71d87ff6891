// GridCells: neighbours, distances and the costs of crossing sides.
#include "grid/model/grid_cells.h"

namespace grid {

std::span<const int> GridCells::CellGetNeighbours(int index) const
{
    return Get(index) ? m_mesh.Neighbours(index) : std::span<const int>();
}

// Directions rest on rows and columns, which cells of an irregular grid don't have.
int GridCells::CellGetNeighbour(int index, CELL_SIDE side) const
{
    return m_mesh.IsIrregular() ? -1 : GetAdjacentCell(index, side);
}

int GridCells::GetAdjacentCell(int index, CELL_SIDE side) const
{
    const Cell* cell = Get(index);
    if (!cell)
        return -1;
    // A low column meets its neighbours one row lower: top left of a low cell is the same row, of
    // a high one the next row up.
    const SideSteps& steps = m_mesh.Topology() != GRID_TOPOLOGY::Hexagonal    ? BoxSteps
                             : IsLowColumn(cell->column, m_mesh.EvenLayout()) ? LowHexagonSteps
                                                                              : HighHexagonSteps;
    const int column = cell->column + steps[int(side)].column, row = cell->row + steps[int(side)].row;
    const bool isInside = column >= 0 && column < m_mesh.Columns() && row >= 0 && row < m_mesh.Rows();
    const Cell* other = isInside ? CellGetAtPosition(column, row) : nullptr;
    // Left and Right have zero steps for hexagons and lead back to the cell itself, which counts
    // as no neighbour.
    return other && other != cell ? other->index : -1;
}

int GridCells::CellGetHexagonDistance(int start, int end) const
{
    const Cell *a = Get(start), *b = Get(end);
    if (!a || !b)
        return -1;
    // Takes out the shift of the low columns, so that a step changes the numbers alike from any
    // column.
    auto axialRow = [&](const Cell& cell) { return cell.row - (cell.column + !m_mesh.EvenLayout()) / 2; };
    const int dq = b->column - a->column, dr = axialRow(*b) - axialRow(*a);
    // Without even layout, from column 0, row 0 to column 3, row 0: dq = 3, dr = 0 - (3 + 1) / 2 =
    // -2, so the distance is 3.
    return std::max({std::abs(dq), std::abs(dr), std::abs(dq + dr)});
}

int GridCells::CellGetBoxDistance(int start, int end) const
{
    const Cell *a = Get(start), *b = Get(end);
    // A diagonal step counts as one.
    return a && b ? std::max(std::abs(a->column - b->column), std::abs(a->row - b->row)) : -1;
}

// Gives the side that faces against the direction: (3, 1) gives Left for boxes and BottomLeft for
// hexagons. For boxes a tie between x and y goes to Top or Bottom, and a zero vector gives Bottom.
CELL_SIDE GridCells::GetSideByVector(Vector2 direction) const
{
    using enum CELL_SIDE;
    const bool isBox = m_mesh.Topology() == GRID_TOPOLOGY::Box, isDown = direction.y < 0;
    if (isBox && std::abs(direction.x) > std::abs(direction.y))
        return direction.x < 0 ? Right : Left;
    if (isBox || direction.x == 0)
        return isDown ? Top : Bottom;
    if (direction.x < 0)
        return isDown ? TopRight : BottomRight;
    return isDown ? TopLeft : BottomLeft;
}

float GridCells::GetSideCrossCost(int index, CELL_SIDE side) const
{
    const float* costs = Get(index) ? CrossCostsOf(*Get(index)) : nullptr;
    return costs ? costs[int(side)] : 0;
}

void GridCells::SetSideCrossCost(int index, CELL_SIDE side, float cost)
{
    Cell* cell = Get(index);
    if (!cell)
        return;
    // Costs get an entry when first set; the size before the append is its place.
    if (cell->crossCost < 0) {
        cell->crossCost = static_cast<int>(m_crossCosts.size());
        m_crossCosts.emplace_back();
    }
    m_crossCosts[cell->crossCost][int(side)] = cost;
}

// A cost is kept with the cell that is left. Entering through Top is therefore the Bottom cost of
// the cell above. A direction that is neither Entering nor Exiting sets both.
void GridCells::CellSetSideCrossCost(int index, CELL_SIDE side, float cost, CELL_DIRECTION direction)
{
    if (direction != CELL_DIRECTION::Exiting)
        SetSideCrossCost(CellGetNeighbour(index, side), Opposite(side), cost);
    if (direction != CELL_DIRECTION::Entering)
        SetSideCrossCost(index, side, cost);
}

// Reads a single value: for a direction other than Exiting, the neighbour's.
float GridCells::CellGetSideCrossCost(int index, CELL_SIDE side, CELL_DIRECTION direction) const
{
    return direction == CELL_DIRECTION::Exiting ? GetSideCrossCost(index, side)
                                                : GetSideCrossCost(CellGetNeighbour(index, side), Opposite(side));
}

void GridCells::CellSetCrossCost(int index, float cost, CELL_DIRECTION direction)
{
    for (int side = 0; side < SideCount; ++side)
        CellSetSideCrossCost(index, CELL_SIDE(side), cost, direction);
}

// Top speaks for the whole cell, which fits costs that were set for all sides alike.
float GridCells::CellGetCrossCost(int index, CELL_DIRECTION direction) const
{
    return CellGetSideCrossCost(index, CELL_SIDE::Top, direction);
}

std::optional<CELL_SIDE> GridCells::SideToward(int start, int end) const
{
    // A missing neighbour is -1 too, so a negative `end` would match it without this test.
    for (int side = 0; side < SideCount && end >= 0; ++side) {
        if (CellGetNeighbour(start, CELL_SIDE(side)) == end)
            return CELL_SIDE(side);
    }
    return std::nullopt;
}

// The way back from end to start keeps its cost, and cells without a common side change nothing.
void GridCells::CellSetCrossCost(int start, int end, float cost)
{
    if (const std::optional<CELL_SIDE> side = SideToward(start, end))
        CellSetSideCrossCost(start, *side, cost, CELL_DIRECTION::Exiting);
}

float GridCells::CellGetCrossCost(int start, int end) const
{
    const std::optional<CELL_SIDE> side = SideToward(start, end);
    // 0 can mean that no cost is set or that the cells aren't neighbours.
    return side ? CellGetSideCrossCost(start, *side, CELL_DIRECTION::Exiting) : 0;
}

}   // namespace grid
