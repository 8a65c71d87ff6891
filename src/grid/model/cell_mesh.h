#pragma once

#include "grid/model/cell_layout.h"

namespace grid {

/// The cells of one generation with all that follows from their geometry: who touches whom, where they lie in local
/// space, and which one holds a point. Knows no scene and raises no event. Indices must be those of cells.
class CellMesh
{
public:
    CellMesh() = default;
    /// Takes topology, size and layout from the settings, which may change afterwards.
    CellMesh(CellLayout layout, const GridSettings& settings, const Placement& placement);

    GRID_TOPOLOGY Topology() const { return m_topology; }
    bool IsIrregular() const { return m_topology == GRID_TOPOLOGY::Irregular; }
    int Columns() const { return m_columns; }
    int Rows() const { return m_rows; }
    bool EvenLayout() const { return m_evenLayout; }
    const CellLayout& Layout() const { return m_layout; }
    /// Removed ones too.
    std::span<Cell> Cells() { return m_layout.cells; }
    std::span<const Cell> Cells() const { return m_layout.cells; }

    /// For each of the cell's sides, the cell beyond it or -1.
    std::span<const int> Across(int cell) const { return CellLayout::Part(m_across, m_layout.shapes[cell].sides); }
    /// Once for each shared side: first the earlier cells by the order of the sides, then the later ones.
    std::span<const int> Neighbours(int cell) const { return CellLayout::Part(m_neighbours, m_neighbourRanges[cell]); }

    const Placement& GetPlacement() const { return m_placement; }
    void CellsUpdateBounds(const Placement& placement);
    Vector2 ScaledCorner(int corner) const { return m_scaledCorners[corner]; }
    const Rect& RectOf(int cell) const { return m_rects[cell]; }
    Contour ContourOf(int cell) const;
    Region RegionOf(int cell) const;

    bool Contains(int cell, Vector2 local) const;
    /// The cell that holds the point, or -1. On an edge the earlier one; among irregular cells the smaller one.
    int Find(Vector2 local) const;

    /// Find does that by itself when it needs the order.
    void ResortCells() const;

    /// Finds them anew from the shared sides.
    void CellsUpdateNeighbours() { CellsFindNeighbours(); }
    void Remove(int cell);
    /// Gives the first cell the outline of both. The second is to be removed.
    void Join(int cell, int other);

private:
    void CellsFindNeighbours();
    void CellUpdateBounds(int cell);
    /// -1 unless the point lies well inside a plain hexagon.
    int FindByFormula(Vector2 local) const;
    int FindInWindow(Vector2 local, Vector2 unit) const;
    int FindAmongAll(Vector2 local) const;

    CellLayout m_layout;
    GRID_TOPOLOGY m_topology = GRID_TOPOLOGY::Irregular;
    int m_columns = 0;
    int m_rows = 0;
    bool m_evenLayout = false;
    bool m_isPlainHexagons = false;   // straight, and none is missing
    bool m_hasMerged = false;

    std::vector<int> m_across;   // beside the layout's `sidesOfCells`
    std::vector<int> m_neighbours;
    std::vector<IndexRange> m_neighbourRanges;

    Placement m_placement;
    Placement m_toLattice;   // from local space, for FindByFormula
    std::vector<Vector2> m_scaledCorners;
    std::vector<Rect> m_rects;
    mutable std::vector<int> m_sortedCells;   // by the area of their rectangles; empty until needed
};

}   // namespace grid
