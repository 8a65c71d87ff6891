// VMRAdapterMgr: its late step.
#include "engine/render/meshes/primitives.h"
#include "grid/camps/vmr_adapter_mgr.h"

namespace grid {

// Does the drawing that the setters have only marked as due, so many changes within a frame cost
// one recolouring. Until NotifyDataIsInit has accepted the data nothing is drawn, and the marks
// stay set.
void VMRAdapterMgr::Late(float)
{
    const Handle<Velmorant> grid = m_bDataIsInit ? GetVMR() : nullptr;
    if (grid && m_bDirty)
        RecolorWorldMap(*grid);
    if (grid && m_bMiniMapIsDirty)
        RecolorMiniMap(*grid);
    if (grid)
        DebugCanCross(*grid);
}

void VMRAdapterMgr::ColorSurfaces(Velmorant& grid) const
{
    grid.CheckChanges();
    // Cells go back to their loaded territories before the surfaces are coloured, since each
    // surface is asked for by its territory.
    RecoverCellsToInitState(grid);
    for (int territory : std::vector(m_loadedTerritories))   // a message of the log may have scripts load anew
        grid.Surfaces().TerritoryToggleRegionSurface(territory, true, SurfaceColor(territory));
}

void VMRAdapterMgr::RecolorWorldMap(Velmorant& grid)
{
    // Cleared before the work, so that a change made by a script during it sets the mark again and
    // is drawn in the next step.
    m_bDirty = false;
    ColorSurfaces(grid);
    FillRegions(grid, m_mapTerritoryToCamp, true);
    if (FrontierLineUseTriangleMesh)
        grid.Regions().DrawQ7FrontierCrossOrNot_TriangleMesh();
    else
        grid.Regions().DrawQ7FrontierCrossOrNot();
    // A blink needs the surfaces visible, whatever the setting says; FinishBlinkState applies the
    // setting afterwards.
    if (!m_bInBlinkState)
        SwitchTerritoryShowStateInner(m_bShowTerritoryColor);
}

void VMRAdapterMgr::RecolorMiniMap(Velmorant& grid)
{
    // The small map has owners of its own and colours no surfaces. As in RecolorWorldMap, the mark
    // is cleared first.
    m_bMiniMapIsDirty = false;
    FillRegions(grid, m_mapTerritoryToCamp_InMiniMap, false);
    DrawMiniMapTerritoriesFrontierDoubleLinesCallBack();
}

// Chooses between two schemes. Once the host camp has its regions set, only the territory's part
// counts: inner before middle, then neutral, and enemy for all the rest. Otherwise the owner's
// colour is used.
Color VMRAdapterMgr::SurfaceColor(int territoryID) const
{
    if (const auto host = m_mapCampRegionCfg.find(m_iHostCampID); host != m_mapCampRegionCfg.end()) {
        if (territoryID == host->second.inner)
            return m_stInnerRegionColor;
        if (territoryID == host->second.middle)
            return m_stMiddleRegionColor;
        return std::ranges::count(m_arrNeutralRegionID, territoryID) > 0 ? m_stNeutralRegionColor
                                                                         : m_stEnemyRegionColor;
    }
    const auto owner = m_mapTerritoryToCamp.find(territoryID);
    const bool isNeutral = owner == m_mapTerritoryToCamp.end() || owner->second == 0;
    Color color = GetColorByTerritoryId(territoryID);
    // The condition covers both parts before the question mark. Territory 0 and neutral land that
    // can be crossed get alpha 0; blocked neutral land and owned land get 0.3.
    color.a = territoryID == 0 || (isNeutral && GetTerritoryCanCrossState(territoryID)) ? 0 : 0.3f;
    return color;
}

// Joins neighbouring territories of the same group into regions by a flood fill; a region bears
// the id of its first territory. If 1 and 2 are neighbours of camp 5 and 3 belongs to camp 6, then
// 1 and 2 get region 1, and 3 gets region 3.
void VMRAdapterMgr::FillRegions(Velmorant& grid, const Owners& owners, bool isWorldMap) const
{
    struct Group
    {
        int camp;
        bool isBlocked;
        bool operator==(const Group&) const = default;
    };
    // None for a territory that has its region, and for one that is left out.
    std::vector<std::optional<Group>> groups(MAX_TERRITORIES);
    for (int territory : m_loadedTerritories) {
        // NotifyDataIsInit gives each loaded territory an owner in both maps, without which `at`
        // would throw.
        const int camp = owners.at(territory);
        // Only the world map parts blocked neutral land from open neutral land; on the small map
        // all neutral neighbours join.
        groups[territory] = {camp, isWorldMap && camp == 0 && !GetTerritoryCanCrossState(territory)};
    }

    LogicRegions& regions = grid.Regions();
    regions.ClearLIDMap();
    std::vector<int> reached;
    for (int first : m_loadedTerritories) {
        // Taking the group out marks the territory as done, so each one lands in exactly one
        // region.
        const std::optional<Group> group = std::exchange(groups[first], std::nullopt);
        if (!group)
            continue;
        reached.assign(1, first);
        // By index, because the list grows while it is walked.
        for (std::size_t next = 0; next < reached.size(); ++next) {
            const int territory = reached[next];
            regions.SetLIDByTID(territory, first);
            // The neighbours were copied when the grid was set up; a territory beyond that copy
            // stays alone.
            if (territory >= std::ssize(m_mapTerritoryNeighbors))
                continue;
            for (int neighbour : m_mapTerritoryNeighbors[territory]) {
                // An empty entry never equals the group, so neighbours that are done or not loaded
                // are passed by.
                if (groups[neighbour] == group) {
                    groups[neighbour].reset();
                    reached.push_back(neighbour);
                }
            }
        }
        Color color = CampColorOr(group->camp, Color::White());
        // Open neutral regions become invisible. White is for a camp without a colour, which the
        // small map's owners may name.
        color.a = group->camp != 0 || group->isBlocked ? 1 : 0;
        regions.SetLIDColor(first, color);
    }
    regions.DrawQ7FrontierDoubleLines();
}

void VMRAdapterMgr::DebugCanCross(Velmorant& grid)
{
    std::vector<Handle<GameObject>>& cubes = m_mapDebugCanCrossCubeMap;
    // A count of 0 outside debug mode lets the loop below destroy all cubes; a smaller grid loses
    // only the surplus.
    const int count = m_bInDebugMode ? grid.Cells().Count() : 0;
    for (; std::ssize(cubes) > count; cubes.pop_back())
        Destroy(cubes.back().Get());
    if (!m_bInDebugMode)
        return;

    if (!m_stDebugRoot)
        m_stDebugRoot = &GameObject::Create("vmr_debug_root", &grid.Object());
    // Without the grid's scale, which is that of the whole map.
    const Vector2 scale = grid.Ground().WorldScale();
    // A scale of 200 by 100 becomes 0.005 by 0.01 here, which cancels it for the cubes. The test
    // avoids dividing by zero.
    if (scale.x * scale.y > 0)
        m_stDebugRoot->Transform().SetLocalScale({1 / scale.x, 1 / scale.y, 1});
    cubes.resize(count);
    for (int cell = 0; cell < count; ++cell) {
        if (!cubes[cell]) {
            cubes[cell] = &CreatePrimitive(Primitive::Cube);
            cubes[cell]->SetName("vmr_show_cancross_cube " + std::to_string(cell));
            cubes[cell]->Transform().SetParent(&m_stDebugRoot->Transform(), false);
            cubes[cell]->Transform().SetLocalScale({3, 3, 3});
        }
        const Vector3 center = grid.Cells().CellGetPosition(cell);
        // Set again in each step, so cubes follow changes: a blocked cell's cube stands at height
        // 3, that of an open one is sunk to -10.
        cubes[cell]->SetPosition({center.x, grid.Cells().CellGetCanCross(cell) ? -10.0f : 3.0f, center.z});
    }
}

}   // namespace grid
