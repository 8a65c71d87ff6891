#pragma once

#include "engine/core/event_list.h"

namespace grid {

enum class RedrawType
{
    None,
    Full,
    IncrementalTerritories   // only the territories marked dirty
};

/// How the grid's classes ask for work that isn't theirs: a flag for the grid's next late step, an event for now.
struct GridChanges
{
    bool isDirty = false;   // a setting has changed; for an editing tool
    bool needGenerateMap = false;
    bool recreateCells = true;
    bool recreateTerritories = true;
    bool needUpdateTerritories = false;   // their cells have changed
    bool refreshCellMesh = false;         // the visibility filters are due, and the borders
    bool gridNeedsUpdate = false;         // the terrain must be read again
    RedrawType issueRedraw = RedrawType::None;
    bool onlyDrawingIsLeft = false;   // of that redraw: it has run while the grid couldn't draw
    bool applyingChanges = false;
    bool redrawing = false;

    /// A full redraw always wins.
    void Request(RedrawType type)
    {
        onlyDrawingIsLeft = false;
        if (issueRedraw != RedrawType::Full)
            issueRedraw = type;
    }
    void MakeIssueRedrawFullForOuter() { Request(RedrawType::Full); }
    bool IsPending() const { return needGenerateMap || issueRedraw != RedrawType::None; }

    // Whoever raises one of these must expect that cells and territories are others afterwards, or that the grid is gone.
    engine::EventList<> applyNow;
    engine::EventList<int> cellHidden;   // or changed in shape; -1: any of them
    engine::EventList<int> territoryHidden;
    engine::EventList<int> cellGone;   // just before it is
    engine::EventList<> cellsMerged;
};

}   // namespace grid
