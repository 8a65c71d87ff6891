// Velmorant: its settings, in files and when they change.
#include "grid/component/rectangle_selection.h"
#include "grid/component/velmorant.h"

namespace grid {

void Velmorant::Describe(ClassRecord<Velmorant>& c)
{
    c.Order(Step::Late, -40);   // after the scripts' late tick, before the camps' manager
    // A field is stored within its limits, and nothing follows from it until the next redraw.
    for (const SettingRow& row : SettingRow::All()) {
        // One lambda serves every type of setting: std::visit calls it with the pointer a row
        // holds, and V follows from that. `row` is a reference into the table, so the address kept
        // by the setter outlives the loop.
        auto describe = [&]<class V>(V GridSettings::*member) {
            c.Property(
                row.field, [member](Velmorant& self) { return self.m_settings.*member; },
                [member, row = &row](Velmorant& self, V value) {
                    // The old value is the fallback, so a float that is no number leaves the
                    // setting as it was. A `_cellRowCount` of 1 is stored as 2.
                    self.m_settings.*member = row->Limited(std::move(value), self.m_settings.*member);
                });
        };
        std::visit(describe, row.member);
    }
    for (const char* field : GridMaterials::SuppliedFields) {
        c.Property(
            field, [field](Velmorant& self) { return self.m_materials.supplied[field]; },
            [field](Velmorant& self, AssetRef<Material> material) { self.m_materials.supplied[field] = material; });
    }
}

// Called by Set once the new value is stored. Before initialisation only isDirty is noted, as Init
// later draws with whatever the settings then hold.
void Velmorant::SettingChanged(const SettingRow& row)
{
    m_changes.isDirty |= row.marksDirty;
    if (!m_isInitialised || IsDestroyed())
        return;
    switch (row.effect) {
    case SettingEffect::Nothing:
        return;
    case SettingEffect::CellSize:
        m_ground.SetScaleByCellSize();
        [[fallthrough]];
    // Only marked, so several such changes before the next CheckChanges cost one generation.
    case SettingEffect::Regenerate:
        m_changes.needGenerateMap = true;
        return;
    case SettingEffect::RegenerateNow:
        m_changes.needGenerateMap = true;
        return CheckChanges();
    // The wrapper belongs to the old terrain; the redraw builds one for the new.
    case SettingEffect::Terrain:
        m_ground.DropTerrainWrapper();
        [[fallthrough]];
    case SettingEffect::Redraw:
        return Redraw();
    case SettingEffect::Place:
        // The redraw doesn't look at cells of which nothing is shown, but look-ups do.
        m_ground.ComputeGridScale();
        // Bounds depend on the scale just computed, and those of territories on their cells, so
        // this order matters.
        m_cells.CellsUpdateBounds();
        m_territories.UpdateTerritoryBoundaries();
        return Redraw();
    case SettingEffect::GeometryShaders:
        m_materials.LoadGeometryShaders();
        return Redraw(true);
    case SettingEffect::Altitude:
        m_changes.recreateTerritories = true;
        [[fallthrough]];
    case SettingEffect::RedrawNow:
        return Redraw(true);
    case SettingEffect::Refit:
        return m_ground.FitToTerrain();
    case SettingEffect::Materials:
        return m_materials.Update();
    case SettingEffect::Colors:
        return m_materials.UpdateColors();
    // Only a terrain that supports a pivot has anything to update, and the work waits for a later
    // step.
    case SettingEffect::Pivot:
        m_changes.gridNeedsUpdate |= m_ground.terrain() && m_ground.terrain()->supportsPivot();
        return;
    case SettingEffect::Mask:
        return ReloadGridMask();
    case SettingEffect::HighlightMode:
        m_pointer.ClearLastOver();
        m_pointer.HideHighlightedRegions();
        // The new mode may be the first thing that needs cells or territories.
        if (m_changes.recreateCells || (m_changes.recreateTerritories && m_settings.territoriesAreUsed()))
            Redraw(true);
        return;
    case SettingEffect::ShowCells:
        return ShowLayer(m_lines.cellLayer(), m_settings.showCells, m_settings.showCells);
    case SettingEffect::ShowTerritories:
        return ShowLayer(m_lines.territoryLayer(), m_settings.showTerritories, true);
    case SettingEffect::CellThickness:
        m_lines.CellsChanged();
        return m_lines.DrawCellBorders();
    // Requested but not run here: the next CheckChanges filters the cells by the new slope and
    // finds the frontiers again.
    case SettingEffect::Slope:
        m_changes.needUpdateTerritories = true;
        return m_changes.Request(RedrawType::Full);
    case SettingEffect::Colorize:
        // Switching the colours off needs no redraw when there is a surfaces layer; removing the
        // territories' surfaces is enough.
        if (m_settings.colorizeTerritories || !m_surfaces.HasSurfacesLayer())
            return Redraw();
        return m_surfaces.DestroyTerritorySurfaces();
    case SettingEffect::ColorizedAlpha:
        return m_surfaces.UpdateColorizedTerritoriesAlpha();
    case SettingEffect::FrontierThickness:
        m_materials.ClearFrontierColors();
        m_lines.TerritoriesChanged();
        m_lines.DrawTerritoryFrontiers();
        return m_regions.Redraw();
    case SettingEffect::RegionOffset:
        return m_regions.DrawQ7FrontierDoubleLines();
    case SettingEffect::RectangleSelection:
        // Once the handle refers to a living object, further changes of the setting leave it in
        // place.
        if (!m_rectangleSelection)
            m_rectangleSelection = RectangleSelection::CheckRectangleSelectionObject();
        return;
    }
}

// Switches a layer that exists on or off without drawing anything. For a missing one,
// `redrawsWithout` decides: hiding cells that were never drawn costs no redraw.
void Velmorant::ShowLayer(GameObject* layer, bool show, bool redrawsWithout)
{
    if (layer) {
        layer->SetActive(show);
        m_pointer.ClearLastOver();
    } else if (redrawsWithout) {
        Redraw();
    }
}

// Writes both counts directly, because two calls of Set could generate the map twice. The limits
// repeat those in the settings table and must match them.
void Velmorant::SetDimensions(int rows, int columns)
{
    m_settings.rowCount = std::clamp(rows, 2, MAX_ROWS_OR_COLUMNS);
    m_settings.columnCount = std::clamp(columns, 2, MAX_ROWS_OR_COLUMNS);
    m_changes.isDirty = m_changes.needGenerateMap = true;
}

void Velmorant::SetGridCenterWorldPosition(Vector3 position, bool snapToGrid)
{
    if (snapToGrid)
        position = m_cells.SnapToCell(position, true, false);
    // On a terrain the centre is a setting, local to the footprint, and Set keeps the old one for
    // a value that isn't finite. Moving the object has no such guard, hence the check below.
    if (const ITerrainWrapper* terrain = m_ground.terrain())
        Set(&GridSettings::gridCenter, terrain->Footprint().LocalPoint(position));
    else if (IsFinite(position))
        Transform().SetPosition(position);
}

void Velmorant::SetCellBorderAlpha(float alpha)
{
    const Color& color = m_settings.cellBorderColor;
    // Through Set, so the materials take the colour at once. An alpha of 1.5 becomes 1.
    Set(&GridSettings::cellBorderColor, {color.r, color.g, color.b, Clamp01(alpha)});
}

void Velmorant::SetTerritoryFrontiersAlpha(float alpha)
{
    // Past Set, so no effect runs and isDirty stays as it was.
    m_settings.territoryFrontiersColor.a = m_settings.territoryDisputedFrontierColor.a = alpha;
}

// The cells are kept and only filtered again by the redraw. That redraw makes plain territories,
// so those of the texture have to be created after it.
void Velmorant::ReloadGridMask()
{
    m_cells.ReadMaskContents();
    m_changes.recreateTerritories = true;
    Redraw();
    CreateTerritories(m_settings.territoriesTexture.Get(), m_settings.territoriesTextureNeutralColor);
}

}   // namespace grid
