#pragma once

#include "grid/model/grid_cells.h"

namespace grid {

struct SightOptions
{
    int cellGroupMask = -1;         // sight passes cells whose group has one of these bits
    int lineResolution = 2;         // samples a cell
    bool exhaustiveCheck = false;   // seeing one of the end's corners will do
    bool ignoreCanCrossCheck = false;
    bool checkLastCell = false;   // the end itself must let sight pass
};

/// A straight line from a cell's centre; both lists leave out its start.
struct CellLine
{
    std::vector<int> cellIndices;
    std::vector<Vector3> worldPositions;   // the samples
};

/// Straight lines over the cells, and who sees whom. Cells that can't be crossed block sight, and so do marked sides.
class GridSight
{
public:
    GridSight(const GridSettings& settings, GridCells& cells) : m_settings(settings), m_cells(cells) {}

    /// For the cell and for its neighbour there.
    void CellSetSideBlocksLOS(int index, CELL_SIDE side, bool blocks);
    bool CellGetSideBlocksLOS(int index, CELL_SIDE side) const;
    /// Whether a side of `to` that faces `from` is marked.
    bool LOSIsBlocked(const Cell& from, const Cell& to) const;

    void CellGetLine(int start, int end, CellLine& line, int lineResolution = 2) const;
    /// When the end is out of sight, the line stops before what blocks it.
    bool CellGetLineOfSight(int start, int end, CellLine& line, const SightOptions& options = {}) const;
    /// Between the cells under two points of the world.
    bool CellGetLineOfSight(const Vector3& start, const Vector3& end, CellLine& line,
                            const SightOptions& options = {}) const;
    /// Removes the targets that are out of sight.
    void CellTestLineOfSight(int start, std::vector<int>& targetCellIndices, const SightOptions& options = {});

private:
    /// `irregular`: the samples for each unit of resolution where cells have no rows.
    int SampleCount(int start, int end, int resolution, float irregular) const;
    bool Sees(const Cell& start, const Cell& end, const Vector3& target, CellLine& line,
              const SightOptions& options) const;

    const GridSettings& m_settings;
    GridCells& m_cells;
};

}   // namespace grid
