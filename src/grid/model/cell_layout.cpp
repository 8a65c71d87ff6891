/*
 * Builds and changes the flat lists that hold the cells' geometry. Cells and shapes are added in
 * pairs, so an index means the same in both. A changed shape gets new runs at the end of the lists
 * and its old ones stay behind unused, so the ranges of other cells remain valid.
 */
#include "grid/model/cell_layout.h"

#include <algorithm>

namespace grid {

void CellLayout::Reserve(int cellCount, int cornersEach)
{
    cells.reserve(cellCount);
    shapes.reserve(cellCount);
    // Sides between two cells are there once, hence the half; the rest is room for the outer edge.
    sides.reserve(cellCount * cornersEach / 2 + 8 * MAX_ROWS_OR_COLUMNS);
    sidesOfCells.reserve(cellCount * cornersEach);
    cornersOfCells.reserve(cellCount * cornersEach);
}

int CellLayout::AddSide(int start, int end, bool border)
{
    sides.push_back({start, end, border});
    return static_cast<int>(sides.size()) - 1;
}

// The reference holds until `cells` has to grow.
Cell& CellLayout::AddCell(Point center, std::span<const int> cellSides, std::span<const int> outline)
{
    Cell& cell = cells.emplace_back();
    cell.index = static_cast<int>(shapes.size());
    cell.center = center.vector2();
    shapes.emplace_back();
    SetShape(cell.index, cellSides, outline);
    return cell;
}

// The parts must not be views of these lists, since an insert may move their memory. The new shape
// has isBox false, so a box is marked after this call.
void CellLayout::SetShape(int cell, std::span<const int> cellSides, std::span<const int> outline)
{
    auto append = [](std::vector<int>& list, std::span<const int> part) {
        list.insert(list.end(), part.begin(), part.end());
        return IndexRange{static_cast<int>(list.size() - part.size()), static_cast<int>(part.size())};
    };
    shapes[cell] = {append(sidesOfCells, cellSides), append(cornersOfCells, outline)};
}

void CellLayout::Curve(float curvature, Random& random)
{
    // Side s becomes sides 3s to 3s + 2.
    const std::vector<CellSide> straight = std::exchange(sides, {});
    for (const CellSide& side : straight) {
        const Segment whole{corners[side.start], corners[side.end], side.border};
        const std::vector<Segment> pieces = whole.Subdivide(3, curvature, random);
        // Old corners keep their numbers, so the outlines still hold while sides are replaced.
        const int joint = static_cast<int>(corners.size());
        corners.insert(corners.end(), {pieces[1].start, pieces[1].end});
        AddSide(side.start, joint, side.border);
        AddSide(joint, joint + 1, side.border);
        AddSide(joint + 1, side.end, side.border);
    }

    for (int cell = 0; cell < std::ssize(cells); ++cell) {
        std::vector<int> pieces, outline;
        for (int side : SidesOf(cell))
            pieces.insert(pieces.end(), {3 * side, 3 * side + 1, 3 * side + 2});
        const std::span<const int> ring = OutlineOf(cell);
        // Puts the two joints of a side between its ends, reversed when the outline runs against
        // it: a side from 2 to 7 with joints 20 and 21 gives 2, 20, 21 or 7, 21, 20.
        for (std::size_t i = 0; i < ring.size(); ++i) {
            const int from = ring[i], to = ring[(i + 1) % ring.size()];
            outline.push_back(from);
            for (int side : SidesOf(cell)) {
                const CellSide& middle = sides[3 * side + 1];
                const bool isForward = straight[side].start == from && straight[side].end == to;
                if (isForward || (straight[side].start == to && straight[side].end == from)) {
                    outline.push_back(isForward ? middle.start : middle.end);
                    outline.push_back(isForward ? middle.end : middle.start);
                    break;
                }
            }
        }
        // Comes last, since `ring` is a view of a list that this extends.
        SetShape(cell, pieces, outline);
    }
}

}   // namespace grid
