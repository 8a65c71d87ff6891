#pragma once

#include "grid/geometry/voronoi.h"
#include "grid/model/cell.h"
#include "grid/model/grid_settings.h"

namespace grid {

/// A part of one of the flat lists below.
struct IndexRange
{
    int first = 0;
    int count = 0;
};

/// Between two corners. One that two cells share is there once.
struct CellSide
{
    int start;
    int end;
    bool border;   // on the outer edge of the grid
};

struct CellShape
{
    IndexRange sides;     // in `sidesOfCells`
    IndexRange outline;   // in `cornersOfCells`
    bool isBox = false;
};

/// The geometry of all cells, in unit space: flat lists, joined by indices.
struct CellLayout
{
    std::vector<Cell> cells;
    std::vector<CellShape> shapes;   // by cell
    std::vector<Point> corners;
    std::vector<CellSide> sides;
    std::vector<int> sidesOfCells;
    std::vector<int> cornersOfCells;   // each outline counter-clockwise

    std::span<const int> SidesOf(int cell) const { return Part(sidesOfCells, shapes[cell].sides); }
    std::span<const int> OutlineOf(int cell) const { return Part(cornersOfCells, shapes[cell].outline); }
    Segment SegmentOf(int side) const
    {
        return {corners[sides[side].start], corners[sides[side].end], sides[side].border};
    }

    void Reserve(int cellCount, int cornersEach);
    int AddSide(int start, int end, bool border);
    Cell& AddCell(Point center, std::span<const int> cellSides, std::span<const int> outline);
    void SetShape(int cell, std::span<const int> cellSides, std::span<const int> outline);
    /// Replaces each side by three pieces that swing out.
    void Curve(float curvature, Random& random);

    static std::span<const int> Part(const std::vector<int>& list, IndexRange range)
    {
        return {list.data() + range.first, static_cast<std::size_t>(range.count)};
    }
};

// A source file for each topology. Regular ones give their cells row by row, from the bottom.

/// Flat-topped, stretched to fill the square. Sides: from the top one clockwise. Outline: from the left corner.
CellLayout SetupHexagonalGrid(int columns, int rows, bool evenLayout);
/// Sides: from the top one clockwise. Outline: from the lower left corner.
CellLayout SetupBoxGrid(int columns, int rows);
/// The baked cells of the settings, else those around their sites and random ones. Throws for bad baked cells.
VoronoiDiagram MakeVoronoiCells(const GridSettings& settings, Random& random);
/// A cell for each of the diagram's that has an outline.
CellLayout SetupIrregularGrid(const VoronoiDiagram& diagram);

}   // namespace grid
