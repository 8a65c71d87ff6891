/*
 * Offers the grid and its camp manager to scripts as functions of the table GameUtil. Most calls
 * go through Camps or CellAt, so without a grid they do nothing or answer with nothing, false or
 * -1. A map is loaded in order: InitVMR empties the manager, VMRCellInitTerritory and
 * VMRCampInitColor fill it, and VMRNotifyDataIsInit puts the data into effect; camps can be given
 * to territories only after that.
 */
#include "grid/camps/grid_functions.h"

#include "engine/core/log.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/subtree.h"
#include "grid/camps/vmr_surface_ui_plugin.h"
#include "grid/component/rectangle_selection.h"
#include "grid/component/snippets.h"
#include "grid/component/vmr_config.h"
#include "world/camera/main_camera.h"

namespace grid {

namespace {

/// Null while the scene has no grid.
VMRAdapterMgr* Camps()
{
    return Velmorant::instance() ? VMRAdapterMgr::Instance() : nullptr;
}

/// A function that passes its arguments to the manager, when the scene has a grid.
template <class... A>
auto ToCamps(void (VMRAdapterMgr::*operation)(A...))
{
    // Only the member pointer is captured. The manager is looked up at each call, so the function
    // outlasts a change of scene.
    return [operation](A... arguments) {
        if (VMRAdapterMgr* camps = Camps())
            (camps->*operation)(arguments...);
    };
}

const Cell* CellAt(const Vector3& position)
{
    Velmorant* grid = Velmorant::instance();
    return grid ? grid->Cells().CellGetAtPosition(position, true) : nullptr;
}

void InitVMR(int rows, int columns, int territories)
{
    VMRAdapterMgr* camps = Camps();
    if (!camps)
        return Log::Error("InitVMR: 找不到VMR组件，请检查资源。");
    // Must come before the cells and camps are told, as it clears what the manager knew of the
    // last map.
    camps->Init();
    // Camps has already made sure that there is a grid.
    Velmorant& grid = *Velmorant::instance();
    SetLayerOfTree(grid.Object(), Layers::Terrain, true);
    if (const world::MainCamera* rig = world::MainCamera::Current(); rig && rig->camera)
        grid.Set(&GridSettings::cameraMain, rig->camera);

    // A grid that already has this size is not given its dimensions again.
    if (rows != grid.Settings().rowCount || columns != grid.Settings().columnCount)
        grid.SetDimensions(rows, columns);
    grid.Set(&GridSettings::numTerritories, territories);
    grid.WithoutDrawing([&] { grid.CheckChanges(); });
}

void VMRCellInitTerritory(int cellID, int territoryID)
{
    if (VMRAdapterMgr* camps = Camps()) {
        // Told to both: the grid takes the territory at once, while the manager's record is what
        // the cells are later restored from.
        camps->CellInitTerritory(cellID, territoryID);
        Velmorant::instance()->Territories().CellSetTerritory(cellID, territoryID);
    }
}

void VMRCampInitColor(int campID, float r, float g, float b, float a)
{
    if (VMRAdapterMgr* camps = Camps())
        camps->CampInitColor(campID, {r, g, b, a});
}

/// The centres of the cells at which the way turns, and last the end itself.
OrNothing<std::vector<Vector3>> VMRGetPathPosList(const Vector3& start, const Vector3& end)
{
    const Cell *first = CellAt(start), *last = CellAt(end);
    if (!first || !last)
        return {};
    Velmorant& grid = *Velmorant::instance();
    std::vector<Vector3> positions;
    // Without a way the list stays empty, and the script gets nothing instead of an empty list.
    for (int cell : grid.Paths().FindNicePath(first->index, last->index).value_or(std::vector<int>()))
        positions.push_back(grid.Cells().CellGetPosition(cell));
    if (positions.empty())
        return {};
    // The last centre gives way to the exact target, so the way ends at the point asked for. For a
    // way of one cell, only the target is left.
    positions.back() = end;
    return {std::move(positions)};
}

int VMRGetTerritoryID(const Vector3& position)
{
    const Cell* cell = CellAt(position);
    // -1 stands for a position without a cell as well as for a scene without a grid.
    return cell ? cell->territoryIndex : -1;
}

bool VMRNowTouchCellIsCanCross(const Vector3& position)
{
    const Cell* cell = CellAt(position);
    return cell && cell->canCross;
}

void VMRSwitchEnable(bool enable)
{
    // Asks for the manager alone, because its terrain can be switched without a grid.
    if (VMRAdapterMgr* camps = VMRAdapterMgr::Instance())
        camps->SwitchEnable(enable);
}

void VMRNotifyDataIsInit()
{
    // Not through Camps: the manager itself reports a missing grid, and that message would
    // otherwise be lost.
    if (VMRAdapterMgr* camps = VMRAdapterMgr::Instance())
        camps->NotifyDataIsInit();
}

void VMRSwitchTerritoryShowState(bool show)
{
    // Has a function of its own because the method also takes `force`; ToCamps would demand both
    // arguments from the script.
    if (VMRAdapterMgr* camps = Camps())
        camps->SwitchTerritoryShowState(show);
}

}   // namespace

void DescribeGrid(script::ScriptRegistry& r)
{
    r.Class<TerrainTrigger>().Class<Velmorant>().Class<VMRConfigEntry>().Class<VMRConfig>().Class<RectangleSelection>();
    r.Class<VMRSnippetBase>().Class<VMRDetectMovement>();
    r.Class<VMRAdapterMgr>().Class<VMRSingleTerrainSpawner>().Class<VMRSurfaceUIPlugin>();

    using M = VMRAdapterMgr;
    // ToCamps passes a script's arguments on unchanged; the named functions are for calls that
    // need a check, a conversion or an answer.
    r.Table("GameUtil")
        .Function("InitVMR", InitVMR)
        .Function("VMRSwitchEnable", VMRSwitchEnable)
        .Function("VMRCellInitTerritory", VMRCellInitTerritory)
        .Function("VMRCampInitColor", VMRCampInitColor)
        .Function("VMRNotifyDataIsInit", VMRNotifyDataIsInit)
        .Function("VMRSetTerritoryToCamp", ToCamps(&M::SetTerritoryToCamp))
        .Function("VMRSetTerritoryToCamp_InMiniMap", ToCamps(&M::SetTerritoryToCamp_InMiniMap))
        .Function("VMRGetPathPosList", VMRGetPathPosList)
        .Function("VMRSetHostCamp", ToCamps(&M::SetHostCamp))
        .Function("VMRSetTerritoryWalkable", ToCamps(&M::SetTerritoryWalkable))
        .Function("VMRBlinkAllTerritoryExceptCampNeutral", ToCamps(&M::BlinkAllTerritoryExceptCampNeutral))
        .Function("VMRIsTouchCell", [](const Vector3& p) { return CellAt(p) != nullptr; })
        .Function("VMRGetTerritoryID", VMRGetTerritoryID)
        .Function("VMRNowTouchCellIsCanCross", VMRNowTouchCellIsCanCross)
        .Function("VMRSwitchTerritoryShowState", VMRSwitchTerritoryShowState)
        .Function("VMRSwitchDebugMode", ToCamps(&M::SwitchDebugMode))
        .Function("VMRSetRegionPartCampInfo", ToCamps(&M::SetRegionPartCampInfo))
        .Function("SetRegionPartOtherCfg", ToCamps(&M::SetRegionPartOtherCfg));
}

}   // namespace grid
