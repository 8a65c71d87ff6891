#include "grid/model/cell_layout.h"

namespace grid {

CellLayout SetupHexagonalGrid(int columns, int rows, bool evenLayout)
{
    CellLayout layout;
    layout.Reserve(columns * rows, 6);

    // Corners lie on a lattice of quarter widths and half heights. Two of three lattice columns hold corners, each in
    // every second row.
    const double quarterWidth = 0.25 / ((columns - 1) * 0.75 + 1), halfHeight = 0.5 / (rows + 0.5);
    auto place = [&](int x, int y) { return Point{x * quarterWidth - 0.5, y * halfHeight - 0.5}; };
    layout.corners.resize(2 * (columns + 1) * (rows + 1));
    auto corner = [&](int x, int y) {
        const int index = y / 2 * 2 * (columns + 1) + x / 3 * 2 + x % 3;
        layout.corners[index] = place(x, y);
        return index;
    };

    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const bool isLow = IsLowColumn(column, evenLayout);
            const int x = 3 * column + 2, y = 2 * row + 2 - isLow;
            // Side n runs from corner n to the next: left, upper left, upper right, right, lower right, lower left.
            const int ring[] = {corner(x - 2, y), corner(x - 1, y + 1), corner(x + 1, y + 1),
                                corner(x + 2, y), corner(x + 1, y - 1), corner(x - 1, y - 1)};
            // A cell lists its sides from side 1 on.
            auto placeOf = [](int side) { return (side + 5) % 6; };
            int sides[6];
            for (int side = 0; side < 6; ++side) {
                const CellStep step = (isLow ? LowHexagonSteps : HighHexagonSteps)[side];
                const int otherColumn = column + step.column, otherRow = row + step.row;
                const bool isBorder = otherColumn < 0 || otherColumn >= columns || otherRow < 0 || otherRow >= rows;
                const int other = otherRow * columns + otherColumn;
                sides[placeOf(side)] = !isBorder && other < std::ssize(layout.cells)
                                           ? layout.SidesOf(other)[placeOf((side + 3) % 6)]
                                           : layout.AddSide(ring[side], ring[(side + 1) % 6], isBorder);
            }
            const int outline[] = {ring[0], ring[5], ring[4], ring[3], ring[2], ring[1]};
            Cell& cell = layout.AddCell(place(x, y), sides, outline);
            cell.row = row;
            cell.column = column;
        }
    }
    return layout;
}

}   // namespace grid
