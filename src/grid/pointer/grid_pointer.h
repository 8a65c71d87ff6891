#pragma once

#include "grid/drawing/grid_surfaces.h"
#include "grid/model/grid_event.h"

namespace grid {

/// The events of the pointer over cells, or over territories. Each gets the grid and the index; a button is 0 for the
/// left one and 1 for the right.
struct PointerEvents
{
    GridEvent<void, int> Enter;
    GridEvent<void, int> Exit;
    GridEvent<void, int, int> MouseDown;
    GridEvent<void, int, int> Click;   // released over what it was pressed on; before MouseUp
    GridEvent<void, int, int> MouseUp;
    GridEvent<void, int, bool&> Highlight;   // before it shows; a handler sets the flag to cancel it
};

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

    PointerEvents OnCell;
    PointerEvents OnTerritory;
    /// The corners of a dragged rectangle, in local space; see RectangleSelection.
    GridEvent<void, Vector2, Vector2> OnRectangleSelection;

    /// The pointer is over the grid's or its terrain's collider.
    bool mouseIsOver = false;

    /// Once a frame.
    void Update();
    /// Finds what lies under the pointer now. False when that is not the grid.
    bool CheckMousePos();
    /// Raises the exit events, and forgets what lay under the pointer.
    void ClearLastOver();
    /// In local space; none without a camera, and beside the grid.
    std::optional<Vector3> GetLocalHitFromMousePos() const;

    // -1 for none.
    int cellLastOverIndex() const { return m_cell.lastOver; }
    int territoryLastOverIndex() const { return m_territory.lastOver; }
    int cellLastClickedIndex() const { return m_cell.lastClicked; }
    int territoryLastClickedIndex() const { return m_territory.lastClicked; }
    int cellHighlightedIndex() const { return m_surfaces.HighlightedIndex(SurfaceType::Cell); }
    int territoryHighlightedIndex() const { return m_surfaces.HighlightedIndex(SurfaceType::Territory); }

    /// Null when a handler cancels it, or the highlight effect is `None`.
    GameObject* HighlightCellRegion(int index, bool refreshGeometry = false)
    {
        return Highlight(m_cell, index, refreshGeometry);
    }
    GameObject* HighlightTerritoryRegion(int index, bool refreshGeometry = false)
    {
        return Highlight(m_territory, index, refreshGeometry);
    }
    void HideHighlightedRegions() { m_surfaces.HideHighlight(SurfaceType::Territory); }
    /// When the object shows the highlight: forgets that, and what lay under the pointer.
    void HideHighlightedObject(const GameObject* object);

private:
    struct Track
    {
        SurfaceType type;
        PointerEvents& events;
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
    Track m_cell{SurfaceType::Cell, OnCell};
    Track m_territory{SurfaceType::Territory, OnTerritory};
    bool m_canInteract = false;
};

}   // namespace grid
