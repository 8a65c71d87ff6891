#pragma once

#include "foundation/containers/singleton.h"
#include "grid/component/velmorant.h"

#include <unordered_set>

namespace grid {

/// The game's layer over the grid: which cells form each territory, which camp owns it on the map and on the minimap, and
/// whether it can be walked. Scripts load all that between Init and NotifyDataIsInit and change it afterwards; the late
/// step then recolours what has changed. Camp 0 is neutral, and territory 0 is always its.
class VMRAdapterMgr final : public foundation::Singleton<VMRAdapterMgr>
{
public:
    static void Describe(ClassRecord<VMRAdapterMgr>& c);

    /// Null when the scene has no grid.
    static Velmorant* GetVMR() { return Velmorant::instance(); }

    // The terrain.

    /// Copies the terrain, the first time only, and lays a new grid of hexagons on the copy.
    void BuildTerrain(GameObject* terrain);
    void SetTerrainPos(const Vector3& position);
    /// Off: the terrain is hidden, and changes wait.
    void SwitchEnable(bool enable);
    void SwitchTerrainActive(bool active);

    // Loading.

    /// Clears, and ignores changes of owner until NotifyDataIsInit.
    void Init();
    /// Forgets the territories, the camps and their regions.
    void Clear();
    void CellInitTerritory(int cellID, int territoryID);
    void CampInitColor(int campID, const Color& color) { m_mapCampToColor[campID] = color; }
    /// All territories become neutral and walkable, and their colours hidden.
    void NotifyDataIsInit();

    // Owners.

    void SetTerritoryToCamp(int territoryID, int campID);
    void SetTerritoryToCamp_InMiniMap(int territoryID, int campID);
    void SetTerritoryWalkable(int territoryID, bool walkable);
    /// Of its cells only; its colour and its own flag stay.
    void SetTerritoryCanCrossState(int territoryID, bool canCross) const;
    bool GetTerritoryCanCrossState(int territoryID) const;
    /// Both are transparent white when there is none; the second logs that.
    Color GetColorByTerritoryId(int territoryID) const;
    Color GetColorByCamp(int campID) const;

    // The map as the player's own camp sees it, when that has regions. These show with the next recolouring.

    /// -1 changes nothing.
    void SetHostCamp(int campID);
    /// The camp needs its colour first.
    void SetRegionPartCampInfo(int campID, int innerTerritoryID, int middleTerritoryID);
    void SetRegionPartOtherCfg(std::vector<int> neutralIDs, const Color& inner, const Color& middle,
                               const Color& neutral, const Color& enemy);

    // Showing.

    /// During a blink it is only noted.
    void SwitchTerritoryShowState(bool show, bool force = false);
    /// Between their tint and their camp's full colour; all but walkable neutral ones.
    void BlinkAllTerritoryExceptCampNeutral(float duration, int repetitions);
    /// A cube over each cell that can't be crossed.
    void SwitchDebugMode(bool on) { m_bInDebugMode = on; }
    void OnFrontierLineUseTriangleMeshChange();

    bool FrontierLineUseTriangleMesh = true;   // the rim of blocked ground is a band, not a line
    /// After each recolouring of the minimap, while the grid's logic regions are the minimap's.
    EventList<> DrawMiniMapTerritoriesFrontierDoubleLinesCallBack;

private:
    struct InitialCells
    {
        int territory;
        std::vector<int> cells;
    };
    struct RegionTerritories
    {
        int inner;
        int middle;
    };
    using Owners = std::unordered_map<int, int>;   // from territory to camp

    void Late(float dt) override;

    const InitialCells* InitialCellsOf(int territoryID) const;
    /// Whether the cell is new to that territory's list.
    bool NoteMember(int cellID, int territoryID);
    void RecoverCellsToInitState(Velmorant& grid) const;
    void SetUpGrid(Velmorant& grid);
    void CustomVMRNeed(Velmorant& grid);
    void SwitchTerritoryShowStateInner(bool show) const;
    void FinishBlinkState();
    Color CampColorOr(int campID, const Color& otherwise) const;

    void RecolorWorldMap(Velmorant& grid);
    void ColorSurfaces(Velmorant& grid) const;
    void RecolorMiniMap(Velmorant& grid);
    Color SurfaceColor(int territoryID) const;
    /// Gives the grid a logic region for each connected group of one camp; on the world map blocked neutral ground is a
    /// group of its own.
    void FillRegions(Velmorant& grid, const Owners& owners, bool isWorldMap) const;
    void DebugCanCross(Velmorant& grid);

    std::vector<InitialCells> m_mapInitTerritories;    // in the order in which they got their first cell
    std::unordered_map<int, int> m_placeOfTerritory;   // in that list
    std::vector<std::optional<int>> m_firstTerritoryOfCell;
    std::unordered_set<std::uint64_t> m_furtherMembers;   // cell and territory, where the list above has no room
    std::vector<int> m_loadedTerritories;                 // those that NotifyDataIsInit found
    std::unordered_map<int, Color> m_mapCampToColor;
    Owners m_mapTerritoryToCamp;
    Owners m_mapTerritoryToCamp_InMiniMap;
    std::unordered_map<int, bool> m_mapTerritoryWalkable;
    std::vector<std::vector<int>> m_mapTerritoryNeighbors;

    int m_iHostCampID = -1;
    std::unordered_map<int, RegionTerritories> m_mapCampRegionCfg;
    std::vector<int> m_arrNeutralRegionID;
    Color m_stInnerRegionColor;
    Color m_stMiddleRegionColor;
    Color m_stNeutralRegionColor;
    Color m_stEnemyRegionColor;

    bool m_bVMRCoreIsInit = false;   // the grid was generated for the first load
    bool m_isNewLoad = true;         // no NotifyDataIsInit has followed the last Init
    bool m_bDataIsInit = false;
    bool m_bDirty = false;
    bool m_bMiniMapIsDirty = false;
    bool m_bShowTerritoryColor = true;
    bool m_bInBlinkState = false;
    bool m_bInDebugMode = false;
    bool m_terrainWasBuilt = false;
    Handle<GameObject> m_stTerrain;
    Handle<GameObject> m_stDebugRoot;
    std::vector<Handle<GameObject>> m_mapDebugCanCrossCubeMap;   // by cell
};

/// Has the manager build its terrain from one in the scene, which it switches off.
class VMRSingleTerrainSpawner final : public Component
{
public:
    static void Describe(ClassRecord<VMRSingleTerrainSpawner>& c)
    {
        c.Field("terrain", &VMRSingleTerrainSpawner::terrain);
    }

    Handle<GameObject> terrain;

private:
    void Start() override;
};

}   // namespace grid
