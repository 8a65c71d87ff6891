#pragma once

#include "grid/drawing/grid_surfaces.h"
#include "grid/model/grid_event.h"

namespace grid {

// Each handler gets the grid and an index; then a button (0 is the left one, 1 the right), or a flag that it may set to
// cancel the highlight.
using CellEvent = GridEvent<void, int>;
using CellClickEvent = GridEvent<void, int, int>;
using CellHighlightEvent = GridEvent<void, int, bool&>;
using TerritoryEvent = CellEvent;
using TerritoryClickEvent = CellClickEvent;
using TerritoryHighlightEvent = CellHighlightEvent;
using OnRectangleSelectionEvent = GridEvent<void, Vector2, Vector2>;

/// Follows the pointer over the grid, highlights what lies under it, and raises the events. Territories are followed
/// unless the highlight mode is `None`, cells only in mode `Cells`; a territory's events come before a cell's. A handler
/// may change or destroy the grid.
class GridPointer
{
public:
    GridPointer(Velmorant& sender, const GridSettings& settings, const GridGround& ground, const GridCells& cells,
                const GridTerritories& territories, GridSurfaces& surfaces)
        : m_sender(sender), m_settings(settings), m_ground(ground), m_cells(cells), m_territories(territories),
          m_surfaces(surfaces)
    {}

    CellEvent OnCellEnter;
    CellEvent OnCellExit;
    CellClickEvent OnCellMouseDown;
    CellClickEvent OnCellClick;   // released over the cell on which it was pressed; before OnCellMouseUp
    CellClickEvent OnCellMouseUp;
    CellHighlightEvent OnCellHighlight;   // before it shows
    TerritoryEvent OnTerritoryEnter;
    TerritoryEvent OnTerritoryExit;
    TerritoryClickEvent OnTerritoryMouseDown;
    TerritoryClickEvent OnTerritoryClick;
    TerritoryClickEvent OnTerritoryMouseUp;
    TerritoryHighlightEvent OnTerritoryHighlight;
    /// The corners of a dragged rectangle, in local space; see RectangleSelection.
    OnRectangleSelectionEvent OnRectangleSelection;

    /// The pointer is over the grid's or its terrain's collider.
    bool mouseIsOver = false;
    // Kept for an editing tool. In the client the pointer's own ray always counts.
    bool useEditorRay = false;
    Ray editorRay;

    /// Once a frame.
    void Update();
    /// Finds what lies under the pointer now. False when that is not the grid.
    bool CheckMousePos();
    /// Stores the editor's ray, and does the same.
    bool CheckRay(const Ray& ray);
    /// Raises the exit events for what lies under the pointer.
    void NotifyExitingEntities();
    /// Raises the exit events, and forgets what lay under the pointer.
    void ClearLastOver();
    /// In local space; none without a camera, and beside the grid.
    std::optional<Vector3> GetLocalHitFromMousePos() const;
    /// Where the ray meets the grid's plane, in local space; none without a terrain, and beside it.
    std::optional<Vector3> GetBaseLocalHitFromMousePos(const Ray& ray) const;

    // -1 for none.
    int cellLastOverIndex() const { return m_cell.lastOver; }
    int territoryLastOverIndex() const { return m_territory.lastOver; }
    int cellLastClickedIndex() const { return m_cell.lastClicked; }
    int territoryLastClickedIndex() const { return m_territory.lastClicked; }
    int cellHighlightedIndex() const { return m_surfaces.HighlightedIndex(SurfaceType::Cell); }
    int territoryHighlightedIndex() const { return m_surfaces.HighlightedIndex(SurfaceType::Territory); }
    // Null for none.
    const Cell* cellLastOver() const { return m_cells.Get(cellLastOverIndex()); }
    const Cell* cellHighlighted() const { return m_cells.Get(cellHighlightedIndex()); }
    const Territory* territoryHighlighted() const { return m_territories.Get(territoryHighlightedIndex()); }

    /// Null when a handler cancels it, or the highlight effect is `None`.
    GameObject* HighlightCellRegion(int index, bool refreshGeometry = false)
    {
        return Highlight(m_cell, index, refreshGeometry);
    }
    GameObject* HighlightTerritoryRegion(int index, bool refreshGeometry = false)
    {
        return Highlight(m_territory, index, refreshGeometry);
    }
    void HideCellRegionHighlight() { m_surfaces.HideHighlight(SurfaceType::Cell); }
    /// Hides a cell's too.
    void HideTerritoryRegionHighlight() { m_surfaces.HideHighlight(SurfaceType::Territory); }
    void HideHighlightedRegions() { HideTerritoryRegionHighlight(); }
    /// When the object shows the highlight: forgets that, and what lay under the pointer.
    void HideHighlightedObject(const GameObject* object);

private:
    /// The pointer over cells, or over territories.
    struct Track
    {
        SurfaceType type;
        CellEvent &enter, &exit;
        CellClickEvent &mouseDown, &click, &mouseUp;
        CellHighlightEvent& highlight;
        int lastOver = -1;
        int lastClicked = -1;
    };

    /// False while the pointer belongs to the user interface.
    bool MayInteract(bool isMobile, bool touchBegan);
    void TriggerEvents();
    int TerritoryAt(Vector2 point) const;
    /// Whether that is a change.
    bool MoveTo(Track& track, int index);
    GameObject* Highlight(Track& track, int index, bool refreshGeometry);
    std::optional<Vector3> FindColliderHit(const Ray& ray) const;

    Velmorant& m_sender;
    const GridSettings& m_settings;
    const GridGround& m_ground;
    const GridCells& m_cells;
    const GridTerritories& m_territories;
    GridSurfaces& m_surfaces;
    Track m_cell{SurfaceType::Cell, OnCellEnter,   OnCellExit,     OnCellMouseDown,
                 OnCellClick,       OnCellMouseUp, OnCellHighlight};
    Track m_territory{SurfaceType::Territory, OnTerritoryEnter,   OnTerritoryExit,     OnTerritoryMouseDown,
                      OnTerritoryClick,       OnTerritoryMouseUp, OnTerritoryHighlight};
    bool m_canInteract = false;
};

}   // namespace grid
