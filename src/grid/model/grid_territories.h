#pragma once

#include "grid/model/frontier_pass.h"
#include "grid/model/grid_cells.h"

namespace grid {

/// The grid's territories. An index that names none gets 0, false or null and changes nothing.
class GridTerritories
{
public:
    static constexpr int Disputed = -1;

    GridTerritories(GridSettings& settings, GridChanges& changes, GridGround& ground, GridCells& cells)
        : m_settings(settings), m_changes(changes), m_ground(ground), m_cells(cells)
    {}

    void Clear();
    /// Grows `numTerritories` of them from random cells, until no visible cell can be reached any more.
    void CreateTerritories();
    /// One for each colour that the texture has under the cells' centres. False when nothing has changed.
    bool CreateTerritories(const Texture2D* texture, const Color& neutral);
    /// Stores `numTerritories` without a new map. Those that are missing for it are added, without cells.
    void SetCount(int count);
    /// Makes their cell lists, neighbours, frontiers and outlines from the cells' indices.
    void FindTerritoryFrontiers();
    /// Places the outlines in local space.
    void UpdateTerritoryBoundaries();
    /// Both of those, now.
    void UpdateTerritoryForOuter() { FindTerritoryFrontiers(); }
    /// Has nothing to do: a territory holds its index.
    void ForceMakeTerritoryLookupUpdate() {}

    int Count() const { return static_cast<int>(m_territories.size()); }
    std::span<Territory> All() { return m_territories; }
    std::span<const Territory> All() const { return m_territories; }
    const Territory* Get(int index) const { return index >= 0 && index < Count() ? &m_territories[index] : nullptr; }
    Territory* Get(int index) { return const_cast<Territory*>(std::as_const(*this).Get(index)); }
    /// -1 for null, and for one of another grid.
    int TerritoryGetIndex(const Territory* territory) const
    {
        return territory && Get(territory->index) == territory ? territory->index : -1;
    }
    /// By the area of their rectangles, the smallest first.
    std::span<const int> sortedTerritories() const { return m_sorted; }

    const std::vector<Frontier>& territoryFrontiers() const { return m_frontiers; }
    /// By frontier: the territory in whose colour it is drawn, or Disputed.
    const std::vector<int>& FrontierOwners() const { return m_owners; }

    /// Below 0: into none. False for a bad cell, or a territory past the last. Outlines follow in the late step.
    bool CellSetTerritory(int cellIndex, int territoryIndex);
    /// Moves all its cells into the other.
    void TerritorySetTerritory(int territoryID, int toID);
    /// Takes a cell out of its territory's list.
    void Unlist(int cellIndex);

    void TerritorySetBorderVisible(int index, bool visible);
    void TerritorySetVisible(int index, bool visible);
    bool TerritoryIsVisible(int index) const { return Get(index) && Get(index)->visible; }
    void TerritorySetNeutral(int index, bool neutral);
    bool TerritoryIsNeutral(int index) const { return Get(index) && Get(index)->neutral; }

    std::span<const int> TerritoryGetNeighbours(int index) const;
    /// Its cells that touch the other territory, or any other cell for -1, in place of what the list held.
    int TerritoryGetFrontierCells(int index, int otherIndex, std::vector<int>& cellIndices) const;
    int TerritoryGetFrontierCells(int index, std::vector<int>& cellIndices) const
    {
        return TerritoryGetFrontierCells(index, -1, cellIndices);
    }
    /// The first whose outline holds the point.
    const Territory* TerritoryGetAtPosition(Vector3 position, bool worldSpace = false) const;
    /// Among irregular cells, only those of the territory count; below 0: all do.
    const Cell* GetCellAtPoint(Vector3 position, bool worldSpace, int territoryIndex) const;
    Vector3 TerritoryGetPosition(int index) const;
    Bounds TerritoryGetRectWorldSpace(int index) const;
    int TerritoryGetVertexCount(int index) const;
    Vector3 TerritoryGetVertexPosition(int index, int vertex) const;

private:
    Territory& Add();
    void List(Cell& cell, Territory& territory);
    void Seed();
    void Grow();
    /// Whether the territory could claim a cell. `cursor`: the first of its cells that may have a free neighbour.
    bool GrowByOne(Territory& territory, std::size_t& cursor);
    /// Also makes neighbours of the two territories of a disputed one.
    int Assign(const Frontier& frontier);

    GridSettings& m_settings;
    GridChanges& m_changes;
    GridGround& m_ground;
    GridCells& m_cells;
    std::vector<Territory> m_territories;
    std::vector<int> m_sorted;
    FrontierPass m_pass;
    std::vector<Frontier> m_frontiers;
    std::vector<int> m_owners;
};

}   // namespace grid
