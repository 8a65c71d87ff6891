#pragma once

#include "engine/core/classes/value.h"
#include "engine/maths/color.h"
#include "grid/model/region.h"

#include <map>

namespace grid {

/// Rows grow toward the top, columns to the right. Hexagons have the first six sides.
enum class CELL_SIDE
{
    TopLeft,
    Top,
    TopRight,
    BottomRight,
    Bottom,
    BottomLeft,
    Left,
    Right
};
inline constexpr int SideCount = 8;

/// The side of the neighbour that faces back.
constexpr CELL_SIDE Opposite(CELL_SIDE side)
{
    const int number = static_cast<int>(side);
    return static_cast<CELL_SIDE>(number < 6 ? (number + 3) % 6 : number ^ 1);
}

struct CellStep
{
    int column;
    int row;
};

/// To the neighbour across each side.
using SideSteps = std::array<CellStep, SideCount>;
inline constexpr SideSteps BoxSteps{{{-1, 1}, {0, 1}, {1, 1}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {1, 0}}};
inline constexpr SideSteps HighHexagonSteps{{{-1, 1}, {0, 1}, {1, 1}, {1, 0}, {0, -1}, {-1, 0}}};
inline constexpr SideSteps LowHexagonSteps{{{-1, 0}, {0, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}}};

/// Whether a column of hexagons lies half a cell lower than its neighbours.
constexpr bool IsLowColumn(int column, bool evenLayout)
{
    return (column % 2 != 0) != evenLayout;
}

/// What cells and territories have in common.
struct AdminEntity
{
    int index = 0;
    Vector2 center;         // in unit space
    Vector2 scaledCenter;   // in local space
    bool borderVisible = true;
    bool isDirty = false;   // its surface is made anew by the next incremental redraw
};

/// Whatever a game wants to keep with a cell or a territory.
struct Description
{
    std::string name;
    std::map<std::string, Value, std::less<>> attrib;
};

/// Its outline, neighbours and costs are kept by GridCells.
struct Cell : AdminEntity
{
    bool removed = false;
    bool visibleSelf = true;
    bool visibleByRules = true;
    bool canCross = true;
    std::uint8_t blocksLOS = 0;   // a bit for each side
    int group = 1;                // bits, for searches
    int crossCost = -1;           // its place among the costs of GridCells, if it has any
    int territoryIndex = -1;
    int placeInTerritory = -1;   // in that one's list of cells, if it is there
    int tag = 0;
    int row = 0;   // both 0 in an irregular grid
    int column = 0;
    int iteration = 0;   // the mark of the last search that reached it

    bool visible() const { return visibleSelf && visibleByRules; }
    bool GetSideBlocksLOS(CELL_SIDE side) const { return blocksLOS >> int(side) & 1; }
    void SetSideBlocksLOS(CELL_SIDE side, bool blocks)
    {
        blocksLOS = static_cast<std::uint8_t>((blocksLOS & ~(1 << int(side))) | blocks << int(side));
    }
};

struct Territory : AdminEntity, Description
{
    std::vector<int> cells;        // the visible ones
    std::vector<int> neighbours;   // territories; none are neutral
    Region region;                 // the piece whose outline has the most points
    Color fillColor{0.5f, 0.5f, 0.5f};
    Color frontierColor;    // all zero: the grid's
    bool neutral = false;   // its frontiers belong to its neighbours
    bool visible = true;
};

}   // namespace grid
