/*
 * Draws straight lines over the cells by taking evenly spaced samples from a cell's centre and
 * looking up the cell under each. The tests between two cells come down to Sees, which follows one
 * line and gives up at the first cell or marked side that blocks it. CellGetLineOfSight chooses
 * the points to aim at, and CellTestLineOfSight runs it for a list of targets, using marks in the
 * cells to save work. The caller owns the CellLine, which is cleared and refilled, so one object
 * can serve many calls.
 */
#include "grid/pathfinding/grid_sight.h"

namespace grid {

// Writes the mark on both cells that share the side. CellGetSideBlocksLOS reports it when either
// cell has it, so clearing just one would leave the side blocked.
void GridSight::CellSetSideBlocksLOS(int index, CELL_SIDE side, bool blocks)
{
    if (Cell* cell = m_cells.Get(index))
        cell->SetSideBlocksLOS(side, blocks);
    if (Cell* neighbour = m_cells.Get(m_cells.GetAdjacentCell(index, side)))
        neighbour->SetSideBlocksLOS(Opposite(side), blocks);
}

bool GridSight::CellGetSideBlocksLOS(int index, CELL_SIDE side) const
{
    const Cell *cell = m_cells.Get(index), *neighbour = m_cells.Get(m_cells.GetAdjacentCell(index, side));
    return (cell && cell->GetSideBlocksLOS(side)) || (neighbour && neighbour->GetSideBlocksLOS(Opposite(side)));
}

bool GridSight::LOSIsBlocked(const Cell& from, const Cell& to) const
{
    if (m_cells.Mesh().Topology() != GRID_TOPOLOGY::Box)
        return to.GetSideBlocksLOS(m_cells.GetSideByVector(to.center - from.center));
    // A diagonal step faces two sides, and one mark is enough to block. From row 2, column 3 to
    // row 3, column 4 these are the Bottom and Left of `to`.
    return (from.row != to.row && to.GetSideBlocksLOS(from.row < to.row ? CELL_SIDE::Bottom : CELL_SIDE::Top)) ||
           (from.column != to.column &&
            to.GetSideBlocksLOS(from.column < to.column ? CELL_SIDE::Left : CELL_SIDE::Right));
}

int GridSight::SampleCount(int start, int end, int resolution, float irregular) const
{
    resolution = std::min(resolution, 1000);
    switch (m_cells.Mesh().Topology()) {
    case GRID_TOPOLOGY::Box:   // odd, so that no sample falls on the corner in the middle of a diagonal
        // A distance of 3 at resolution 2 gives 6, made odd as 7; a distance of 0 still gives one
        // sample.
        return m_cells.CellGetBoxDistance(start, end) * std::max(2, resolution) | 1;
    case GRID_TOPOLOGY::Hexagonal:
        return m_cells.CellGetHexagonDistance(start, end) * std::max(2, resolution);
    default:
        return Narrow<int>(std::clamp(std::ceil(irregular * float(resolution)), 0.0f, 1e6f));
    }
}

void GridSight::CellGetLine(int start, int end, CellLine& line, int lineResolution) const
{
    line.cellIndices.clear();
    line.worldPositions.clear();
    if (!m_cells.Get(start) || !m_cells.Get(end))
        return;
    const Vector3 from = m_cells.CellGetPosition(start), to = m_cells.CellGetPosition(end);
    // Matters for irregular cells only. With 81 cells it is 2 / (9 + 1) = 0.2, so a distance of 30
    // at resolution 2 takes 12 samples.
    const float density = 2 / (std::sqrt(float(m_settings.numCells)) + 1);
    const int count = SampleCount(start, end, lineResolution, density * Distance(from, to));
    const Cell* before = m_cells.Get(start);
    for (int i = 1; i <= count; ++i) {
        const Vector3 sample = Lerp(from, to, float(i) / float(count));
        const Cell* cell = m_cells.CellGetAtPosition(sample, true);
        // Several samples fall in the same cell, so a cell is listed only when it differs from
        // that of the sample before.
        if (cell && cell != before)
            line.cellIndices.push_back(cell->index);
        line.worldPositions.push_back(sample);
        before = cell;
    }
}

bool GridSight::Sees(const Cell& start, const Cell& end, const Vector3& target, CellLine& line,
                     const SightOptions& options) const
{
    line.cellIndices.clear();
    line.worldPositions.clear();
    const Vector3 from = m_cells.CellGetPosition(start.index);
    const int count = SampleCount(start.index, end.index, options.lineResolution, Distance(from, target));
    const Cell* before = &start;
    for (int i = 1; i <= count; ++i) {
        const Vector3 sample = Lerp(from, target, float(i) / float(count));
        // The last sample counts as the end without a lookup, because `target` may be one of its
        // corners, where other cells can meet.
        const Cell* cell = i == count ? &end : m_cells.CellGetAtPosition(sample, true);
        if (cell && cell != before) {
            const bool isClear =
                (cell->canCross || options.ignoreCanCrossCheck) && (cell->group & options.cellGroupMask);
            // Asked in both directions, so a facing mark on either cell blocks. Without
            // `checkLastCell` an end that can't be crossed is still seen, but a marked side hides
            // it all the same.
            if ((!isClear && (options.checkLastCell || cell != &end)) || LOSIsBlocked(*before, *cell) ||
                LOSIsBlocked(*cell, *before))
                return false;
            line.cellIndices.push_back(cell->index);
            before = cell;
        }
        line.worldPositions.push_back(sample);
    }
    return true;
}

bool GridSight::CellGetLineOfSight(int start, int end, CellLine& line, const SightOptions& options) const
{
    line.cellIndices.clear();
    line.worldPositions.clear();
    const Cell *first = m_cells.Get(start), *last = m_cells.Get(end);
    if (!first || !last)
        return false;
    const int corners = options.exhaustiveCheck ? m_cells.CellGetVertexCount(end) : 0;
    // Corner -1 stands for the centre, which is tried first. Each try clears the line, so after a
    // failure it holds what the last try reached.
    for (int corner = -1; corner < corners; ++corner) {
        const Vector3 target = corner < 0 ? m_cells.CellGetPosition(end) : m_cells.CellGetVertexPosition(end, corner);
        if (!Sees(*first, *last, target, line, options))
            continue;
        // A line to a corner isn't the one to hand out, and for irregular cells Sees spaces its
        // samples differently from CellGetLine; in both cases the line is drawn again from centre
        // to centre.
        if (corner >= 0 || m_cells.Mesh().IsIrregular())
            CellGetLine(start, end, line, options.lineResolution);
        return true;
    }
    return false;
}

bool GridSight::CellGetLineOfSight(const Vector3& start, const Vector3& end, CellLine& line,
                                   const SightOptions& options) const
{
    line.cellIndices.clear();
    // The points only select cells; where they lie within those cells makes no difference to the
    // result.
    const Cell *first = m_cells.CellGetAtPosition(start, true), *last = m_cells.CellGetAtPosition(end, true);
    return first && last && CellGetLineOfSight(first->index, last->index, line, options);
}

void GridSight::CellTestLineOfSight(int start, std::vector<int>& targetCellIndices, const SightOptions& options)
{
    // What lies on a clear line needs no test of its own.
    const int mark = m_cells.NextIteration();
    CellLine line;
    // True means removal, which is also what a bad index gets. If the clear line to cell 9 passes
    // 5 and 7, either of them tested later is kept at once, and so is a second 9.
    std::erase_if(targetCellIndices, [&](int target) {
        if (m_cells.Get(target) && m_cells.Get(target)->iteration == mark)
            return false;
        if (!CellGetLineOfSight(start, target, line, options))
            return true;
        for (int cell : line.cellIndices)
            m_cells.All()[cell].iteration = mark;
        return false;
    });
}

}   // namespace grid
