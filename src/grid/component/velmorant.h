#pragma once

#include "grid/component/settings_table.h"
#include "grid/drawing/logic_regions.h"
#include "grid/pathfinding/grid_paths.h"
#include "grid/pathfinding/grid_sight.h"
#include "grid/pointer/grid_pointer.h"

namespace engine {
class Terrain;
}

namespace grid {

/// A grid of cells over a terrain, grouped into territories. It owns the classes that do the work and tells them when:
///
///     grid.Set(&GridSettings::rowCount, 40);
///     grid.Cells().CellSetCanCross(17, false);
///     std::vector<int> way = grid.Paths().FindPath(0, 99);
///
/// Changes are applied in its late step, or by whoever first asks for a surface. Cells and territories are made also while
/// its object is inactive; only the drawing waits. Its object carries a mesh of 4 vertices, the background; put on any
/// other, the component takes that for a terrain, lays a copy of "Prefabs/Velmorant" on it and ends.
class Velmorant final : public Component, public ColliderPointerEvents
{
public:
    Velmorant();
    static void Describe(ClassRecord<Velmorant>& c);

    /// The scene's first grid, active or not; null when there is none.
    static Velmorant* instance();
    /// A copy of the built-in template; null, with an error in the log, when that is missing.
    static Velmorant* InstantiateTemplate();

    const GridSettings& Settings() const { return m_settings; }
    GridChanges& Changes() { return m_changes; }
    GridGround& Ground() { return m_ground; }
    GridCells& Cells() { return m_cells; }
    GridTerritories& Territories() { return m_territories; }
    GridPaths& Paths() { return m_paths; }
    GridSight& Sight() { return m_sight; }
    GridMaterials& Materials() { return m_materials; }
    GridLines& Lines() { return m_lines; }
    GridSurfaces& Surfaces() { return m_surfaces; }
    LogicRegions& Regions() { return m_regions; }
    GridPointer& Pointer() { return m_pointer; }
    /// Of all meshes drawn since the last full redraw.
    int lastVertexCount() const { return m_lastVertexCount; }

    // Settings.

    /// Stores a value that differs, within its limits, and does what the settings table says of it.
    template <class V>
    void Set(V GridSettings::*setting, std::type_identity_t<V> value)
    {
        const SettingRow& row = SettingRow::Of(setting);
        if (row.Store(m_settings.*setting, std::move(value)))
            SettingChanged(row);
    }
    /// Sets `terrainObject` to the terrain's object, or to none.
    void SetTerrain(const Terrain* terrain);
    /// The map is generated with the next changes, not at once.
    void SetDimensions(int rows, int columns);
    /// Without a terrain this moves the grid's object.
    void SetGridCenterWorldPosition(Vector3 position, bool snapToGrid = false);
    Vector3 gridCenterWorldPosition() const { return m_ground.GetWorldSpacePosition(m_settings.gridCenter); }
    void SetCellBorderAlpha(float alpha);
    /// Of the disputed frontiers too. Shows when the frontiers are next drawn.
    void SetTerritoryFrontiersAlpha(float alpha);
    /// Reads the mask's pixels again, and makes the territories anew.
    void ReloadGridMask();

    // Applying changes.

    void CheckChanges();
    /// Everything, now, reading the terrain again.
    void Redraw();
    void Redraw(bool reuseTerrainData);
    /// New cells and territories, now.
    void GenerateMap(bool reuseTerrainData = false);
    /// A territory for each colour of the texture.
    void CreateTerritories(const Texture2D* texture, const Color& neutral);
    /// Finds the frontiers and draws them again.
    void ForceUpdateTerritoryFrontiers();
    /// Shows the territory and its frontier in a camp's colour; neutral ground that can't be crossed only with a black
    /// frontier.
    void UpdateTerritoryColor(int index, const Color& color, bool isNeutralAndBlocked);
    /// Within `work` cells and territories change as ever, but what there is to draw is left to the late step.
    void WithoutDrawing(const std::function<void()>& work);

    // For an editing tool. The client keeps no data for one, and hides no object from it.

    std::string GetMapData() const { return {}; }
    void MakeAllCellsShow() {}
    void MakeAllSurfacesShow() {}
    void MakeAllTerritoriesShow() {}

private:
    void Enabled() override;
    void Update(float dt) override;
    void Late(float dt) override;
    void Destroyed() override;
    void PointerEntered() override;
    void PointerLeft() override;

    bool HasOwnQuad() const;
    void AttachToTerrain();
    void FindCamera();
    void Init();
    void SettingChanged(const SettingRow& row);
    void ShowLayer(GameObject* layer, bool show, bool redrawsWithout);

    void RunRedraw(bool reuseTerrainData);
    void CheckCells();
    void CheckTerritories();
    bool CanDraw() const { return !m_drawingWaits && Object().IsActive() && !IsDestroyed(); }
    void Draw(bool isIncremental);
    /// With all that refers to cells and territories.
    void ClearMap();
    TerrainUser AsTerrainUser();

    GridSettings m_settings;
    GridChanges m_changes;
    int m_lastVertexCount = 0;
    GridGround m_ground{*this, m_settings, m_changes};
    GridCells m_cells{m_settings, m_changes, m_ground};
    GridTerritories m_territories{m_settings, m_changes, m_ground, m_cells};
    GridPaths m_paths{*this, m_settings, m_ground, m_cells};
    GridSight m_sight{m_settings, m_cells};
    GridMaterials m_materials{m_settings, m_ground};
    GridLines m_lines{m_settings, m_ground, m_cells, m_territories, m_materials, m_lastVertexCount};
    GridSurfaces m_surfaces{m_settings, m_changes, m_ground, m_cells, m_territories, m_materials, m_lastVertexCount};
    LogicRegions m_regions{m_settings, m_ground, m_cells, m_territories, m_materials, m_lines};
    GridPointer m_pointer{*this, m_settings, m_ground, m_cells, m_territories, m_surfaces};

    bool m_newInHierarchy = true;
    bool m_isInitialised = false;
    bool m_drawingWaits = false;
    Handle<GameObject> m_rectangleSelection;   // the top object of its copy
};

class VMRHelper
{
public:
    /// Lays a grid on the object, which is a terrain. Null for none.
    static Velmorant* AddVelmorant(GameObject* object);
};

}   // namespace grid
