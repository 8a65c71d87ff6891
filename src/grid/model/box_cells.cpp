/*
 * Lays out a rectangular grid: first the corners, row by row from the bottom, then the cells in
 * the same order, which take their bottom and left sides from cells made before them.
 */
#include "grid/model/cell_layout.h"

namespace grid {

CellLayout SetupBoxGrid(int columns, int rows)
{
    CellLayout layout;
    layout.Reserve(columns * rows, 4);
    auto place = [&](double column, double row) { return Point{column / columns - 0.5, row / rows - 0.5}; };
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column)
            layout.corners.push_back(place(column, row));
    }

    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const int index = row * columns + column;
            // A row has one more corner than cells. With 3 columns, the cell at row 1, column 1
            // has its lower corners at 5 and 6, its upper ones at 9 and 10.
            const int lowerLeft = row * (columns + 1) + column, lowerRight = lowerLeft + 1;
            const int upperLeft = lowerLeft + columns + 1, upperRight = upperLeft + 1;
            // The order matters: the cell above looks up place 0, the cell to the right place 1.
            const int sides[] = {
                layout.AddSide(upperLeft, upperRight, row == rows - 1),
                layout.AddSide(upperRight, lowerRight, column == columns - 1),
                row > 0 ? layout.SidesOf(index - columns)[0] : layout.AddSide(lowerRight, lowerLeft, true),
                column > 0 ? layout.SidesOf(index - 1)[1] : layout.AddSide(lowerLeft, upperLeft, true)};
            const int outline[] = {lowerLeft, lowerRight, upperRight, upperLeft};
            Cell& cell = layout.AddCell(place(column + 0.5, row + 0.5), sides, outline);
            cell.row = row;
            cell.column = column;
            layout.shapes.back().isBox = true;
        }
    }
    return layout;
}

}   // namespace grid
