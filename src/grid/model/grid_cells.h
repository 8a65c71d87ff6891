#pragma once

#include "grid/model/cell_mesh.h"
#include "grid/model/grid_ground.h"

#include <unordered_map>

namespace engine {
class Collider;
class Renderer;
}   // namespace engine

namespace grid {

/// Which way over a side a cost applies.
enum class CELL_DIRECTION
{
    Exiting,
    Entering,   // kept by the neighbour, as its cost of leaving
    Both
};

/// The grid's cells. An index that names none, or a removed one, gets -1, 0, false or null and changes nothing. Indices
/// stay what they are until the next generation; pointers to cells last as long.
class GridCells
{
public:
    GridCells(GridSettings& settings, GridChanges& changes, GridGround& ground)
        : m_settings(settings), m_changes(changes), m_ground(ground)
    {}

    /// Makes them anew from the settings. Bad baked cells log an error and leave none.
    void CreateCells();
    void Clear();
    /// Grows whenever the cells are replaced.
    std::uint32_t Generation() const { return m_generation; }
    /// Bakes the cells of the last irregular generation into the settings.
    void VoronoiSerializeData();
    void CellsUpdateBounds() { m_mesh.CellsUpdateBounds(m_ground.GetPlacement()); }

    const CellMesh& Mesh() const { return m_mesh; }
    /// Removed ones too.
    int Count() const { return static_cast<int>(m_mesh.Cells().size()); }
    std::span<Cell> All() { return m_mesh.Cells(); }
    std::span<const Cell> All() const { return m_mesh.Cells(); }
    const Cell* Get(int index) const
    {
        return index >= 0 && index < Count() && !All()[index].removed ? &All()[index] : nullptr;
    }
    Cell* Get(int index) { return const_cast<Cell*>(std::as_const(*this).Get(index)); }
    /// A mark that no cell's `iteration` has yet.
    int NextIteration() { return ++m_cellIteration; }
    /// Made when it is first asked for.
    Description* DescriptionOf(int index) { return Get(index) ? &m_descriptions[index] : nullptr; }

    // Finding cells.

    const Cell* CellGetAtPosition(Vector3 position, bool worldSpace = false) const;
    /// A column beyond the last reaches into the next row.
    const Cell* CellGetAtPosition(int column, int row) const;
    /// Outside the grid it clamps, or wraps once. An irregular grid warns.
    int CellGetIndex(int row, int column, bool clampToBorders = true) const;
    int CellGetIndex(const Cell* cell) const { return cell ? cell->index : -1; }
    const Cell* CellGetWithTag(int tag) const;
    /// Looks at only as many cells as the array is long. Returns how many it wrote.
    int CellGetFromGroup(int group, std::span<int> indices) const;
    /// Appends. Returns the list's length.
    int CellGetFromGroup(int group, std::vector<int>& indices) const;
    /// By their centres, in place of what the list held. Returns their number.
    int CellGetInArea(const Bounds& world, std::vector<int>* cellIndices, float padding = 0) const;
    int CellGetInArea(Vector2 localStart, Vector2 localEnd, std::vector<int>* cellIndices, float padding = 0) const;
    /// The centre of the cell there, or the nearest place that moves the grid by whole cells.
    Vector3 SnapToCell(Vector3 position, bool worldSpace, bool snapToCenter) const;

    // Neighbours.

    std::span<const int> CellGetNeighbours(int index) const;
    /// By row and column; none in an irregular grid.
    int CellGetNeighbour(int index, CELL_SIDE side) const;
    /// The same, but an irregular grid counts as boxes.
    int GetAdjacentCell(int index, CELL_SIDE side) const;
    int CellGetHexagonDistance(int start, int end) const;
    int CellGetBoxDistance(int start, int end) const;
    /// The side through which a move in this direction enters a cell.
    CELL_SIDE GetSideByVector(Vector2 direction) const;

    // One cell's place.

    int CellGetRow(int index) const { return Read(index, &Cell::row, -1); }
    int CellGetColumn(int index) const { return Read(index, &Cell::column, -1); }
    bool CellIsBorder(int index) const;
    Vector3 CellGetPosition(int index, bool worldSpace = true) const;
    Vector3 CellGetNormal(int index) const;
    Rect CellGetRect(int index) const { return Get(index) ? m_mesh.RectOf(index) : Rect(); }
    Bounds CellGetRectWorldSpace(int index) const;
    /// As parts of the viewport, if the camera looked straight at it from its present distance to the grid.
    Vector2 CellGetViewportSize(int index) const;
    int CellGetVertexCount(int index) const;
    Vector3 CellGetVertexPosition(int index, int vertex) const;

    // One cell's state.

    int CellGetTerritoryIndex(int index) const { return Read(index, &Cell::territoryIndex, -1); }
    int CellGetTag(int index) const { return Read(index, &Cell::tag, 0); }
    /// A tag names one cell: the last to get it.
    void CellSetTag(int index, int tag);
    int CellGetGroup(int index) const { return Read(index, &Cell::group, -1); }
    void CellSetGroup(int index, int group) { Write(index, &Cell::group, group); }
    bool CellGetCanCross(int index) const { return Read(index, &Cell::canCross, false); }
    void CellSetCanCross(int index, bool canCross) { Write(index, &Cell::canCross, canCross); }
    bool CellHasBorderVisible(int index) const { return Read(index, &Cell::borderVisible, false); }
    void CellSetBorderVisible(int index, bool visible);

    // What a step over a side costs; 0 or less counts as 1.

    /// The cell's eight costs of leaving; null when it has none.
    const float* CrossCostsOf(const Cell& cell) const
    {
        return cell.crossCost < 0 ? nullptr : m_crossCosts[cell.crossCost].data();
    }
    /// These three are about the cell's own costs of leaving.
    float GetSideCrossCost(int index, CELL_SIDE side) const;
    void SetSideCrossCost(int index, CELL_SIDE side, float cost);
    void SetAllSidesCost(int index, float cost) { CellSetCrossCost(index, cost, CELL_DIRECTION::Exiting); }
    void CellSetSideCrossCost(int index, CELL_SIDE side, float cost, CELL_DIRECTION direction = CELL_DIRECTION::Both);
    float CellGetSideCrossCost(int index, CELL_SIDE side, CELL_DIRECTION direction = CELL_DIRECTION::Entering) const;
    /// For all sides.
    void CellSetCrossCost(int index, float cost, CELL_DIRECTION direction = CELL_DIRECTION::Entering);
    void CellSetAllSidesCrossCost(int index, float cost) { CellSetCrossCost(index, cost); }
    /// Of the top side.
    float CellGetCrossCost(int index, CELL_DIRECTION direction = CELL_DIRECTION::Entering) const;
    /// For the step from one cell to its neighbour.
    void CellSetCrossCost(int start, int end, float cost);
    float CellGetCrossCost(int start, int end) const;

    // Visibility. The forms for areas return false when a corner lies on no cell.

    bool CellIsVisible(int index) const { return Get(index) && Get(index)->visible(); }
    void CellSetVisible(int index, bool visible);
    bool CellSetVisible(Rect rect, bool visible, bool worldSpace = false);
    bool CellSetVisible(const Bounds& world, bool visible);
    /// By its collider, else its renderer.
    bool CellSetVisible(const GameObject* object, bool visible);
    bool CellSetVisible(const Renderer* renderer, bool visible);
    bool CellSetVisible(const Collider* collider, bool visible);
    /// Reads the pixels of `gridMask`.
    void ReadMaskContents();
    /// Hides cells by the mask, their territory, their slope and their altitude.
    void CellsApplyVisibilityFilters(std::span<const Territory> territories);

    // Edits. Nothing is redrawn.

    /// Joins the second cell to the first; false unless they touch.
    bool CellMerge(int index, int other);
    /// Its slot stays.
    void CellRemove(int index);

private:
    template <class V, class C>
    V Read(int index, V C::*field, V otherwise) const
    {
        return Get(index) ? Get(index)->*field : otherwise;
    }
    template <class V, class C>
    void Write(int index, V C::*field, V value)
    {
        if (Cell* cell = Get(index))
            cell->*field = value;
    }

    CellLayout MakeLayout();
    int GetCellInArea(Rect rect, std::vector<int>* cellIndices, float padding) const;
    std::optional<CELL_SIDE> SideToward(int start, int end) const;
    bool IsOnMask(int index) const;
    bool IsOnAllowedGround(const Cell& cell) const;
    void VisibilityChanged(int index);

    GridSettings& m_settings;
    GridChanges& m_changes;
    GridGround& m_ground;
    CellMesh m_mesh;
    std::uint32_t m_generation = 0;
    int m_cellIteration = 0;
    VoronoiDiagram m_lastComputedVoronoiCells;
    std::unordered_map<int, int> m_cellTagged;
    std::unordered_map<int, Description> m_descriptions;
    std::vector<std::array<float, SideCount>> m_crossCosts;
    std::vector<Color32> m_mask;
};

}   // namespace grid
