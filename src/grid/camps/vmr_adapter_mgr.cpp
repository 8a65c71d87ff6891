// VMRAdapterMgr: what scripts tell it.
#include "grid/camps/vmr_adapter_mgr.h"

#include "engine/core/log.h"

namespace grid {

namespace {

// White with alpha 0: a territory without a known camp is not seen.
constexpr Color noCampColor{1, 1, 1, 0};

void LogUnknownCamp(const std::string& operation, int campID)
{
    Log::Error(operation +
               " 传入了一个不存在的campID，可能是这个阵营不存在对应的国家信息，请检查全局配置中基本数值结构的国家配置表"
               "，campID = " +
               std::to_string(campID));
}

}   // namespace

void VMRAdapterMgr::Describe(ClassRecord<VMRAdapterMgr>& c)
{
    c.Order(Step::Late, -30);   // after the grid
    // The setter goes through the change handler, as the flags of LogicRegions must follow and the
    // map be drawn anew.
    c.Property(
        "FrontierLineUseTriangleMesh", [](VMRAdapterMgr& self) { return self.FrontierLineUseTriangleMesh; },
        [](VMRAdapterMgr& self, bool use) {
            self.FrontierLineUseTriangleMesh = use;
            self.OnFrontierLineUseTriangleMeshChange();
        });
    // Registered because CallLater finds the end of a blink by this name.
    c.Method("FinishBlinkState", &VMRAdapterMgr::FinishBlinkState);
}

void VMRAdapterMgr::BuildTerrain(GameObject* terrain)
{
    // A null terrain is turned away before the exchange, so it does not use up the one build that
    // is allowed.
    if (!terrain || std::exchange(m_terrainWasBuilt, true))
        return;
    m_stTerrain = &Instantiate(*terrain, &Object(), true);
    m_stTerrain->SetName("VMRSingleTerrain");
    // A grid that is already there is kept. The terrain has been created by then, but gets no
    // second grid.
    if (GetVMR())
        return Log::Error("VMR: 生成单例Terrain的时候发现了事先存在的VMR，请检查逻辑。");
    if (Velmorant* grid = Velmorant::InstantiateTemplate()) {
        grid->Set(&GridSettings::gridTopology, GRID_TOPOLOGY::Hexagonal);
        grid->Set(&GridSettings::terrainObject, m_stTerrain);
    }
}

void VMRAdapterMgr::SetTerrainPos(const Vector3& position)
{
    if (m_stTerrain)
        m_stTerrain->SetPosition(position);
}

// Switches the component and its terrain together; without a terrain only the component.
void VMRAdapterMgr::SwitchEnable(bool enable)
{
    SetEnabled(enable);
    SwitchTerrainActive(enable);
}

void VMRAdapterMgr::SwitchTerrainActive(bool active)
{
    if (m_stTerrain)
        m_stTerrain->SetActive(active);
}

void VMRAdapterMgr::Init()
{
    Clear();
    // Makes the next NotifyDataIsInit set up the grid anew. Until then the cleared m_bDataIsInit
    // holds back Late and SetTerritoryToCamp.
    m_isNewLoad = true;
    m_bDataIsInit = false;
}

void VMRAdapterMgr::Clear()
{
    // The list of territories must go together with the places and the notes of members: an old
    // place would point to an entry that is gone, and an old note would have a cell of the new map
    // dropped as a repeat.
    m_mapInitTerritories.clear();
    m_placeOfTerritory.clear();
    m_firstTerritoryOfCell.clear();
    m_furtherMembers.clear();
    m_loadedTerritories.clear();
    m_mapCampToColor.clear();
    m_mapTerritoryToCamp.clear();
    m_mapTerritoryToCamp_InMiniMap.clear();
    m_mapTerritoryWalkable.clear();
    m_iHostCampID = -1;
    m_mapCampRegionCfg.clear();
    m_arrNeutralRegionID.clear();
    m_bShowTerritoryColor = true;
}

// The answer points into a vector, so it is good only until the next new territory is added or the
// data is cleared.
const VMRAdapterMgr::InitialCells* VMRAdapterMgr::InitialCellsOf(int territoryID) const
{
    const auto found = m_placeOfTerritory.find(territoryID);
    return found == m_placeOfTerritory.end() ? nullptr : &m_mapInitTerritories[found->second];
}

// Answers whether this pair of cell and territory is new. A cell's first territory sits in a
// vector by cell, which is quick for the usual case; others go into a set. For cell 7, territory 3
// gives true, 3 again gives false, and 4 goes into the set and gives true.
bool VMRAdapterMgr::NoteMember(int cellID, int territoryID)
{
    // Ids outside the largest grid go straight to the set, so a wild one cannot make the vector
    // huge.
    if (cellID >= 0 && cellID < MAX_ROWS_OR_COLUMNS * MAX_ROWS_OR_COLUMNS) {
        if (cellID >= std::ssize(m_firstTerritoryOfCell))
            m_firstTerritoryOfCell.resize(cellID + 1);
        std::optional<int>& first = m_firstTerritoryOfCell[cellID];
        // Holds when the place is empty or has the same territory. The exchange hands back the old
        // content, so the answer is true only for the empty one.
        if (first.value_or(territoryID) == territoryID)
            return !std::exchange(first, territoryID);
    }
    // The cell fills the upper 32 bits and the territory the lower. Going through 32 bits without
    // sign keeps a negative territory from spilling into the cell's half.
    return m_furtherMembers.insert(std::uint64_t(std::uint32_t(cellID)) << 32 | std::uint32_t(territoryID)).second;
}

void VMRAdapterMgr::CellInitTerritory(int cellID, int territoryID)
{
    // The present size is the place that a new territory is about to take. For a known one nothing
    // is inserted and its old place comes back.
    const auto [place, isNew] = m_placeOfTerritory.try_emplace(territoryID, m_mapInitTerritories.size());
    if (isNew)
        m_mapInitTerritories.push_back({territoryID, {}});
    if (NoteMember(cellID, territoryID))
        m_mapInitTerritories[place->second].cells.push_back(cellID);
}

void VMRAdapterMgr::RecoverCellsToInitState(Velmorant& grid) const
{
    for (const auto& [territory, cells] : m_mapInitTerritories) {
        for (int cell : cells) {
            // Cells that are already right are left alone. One that was named for two territories
            // ends in the later of them in the list.
            if (grid.Cells().CellGetTerritoryIndex(cell) != territory)
                grid.Territories().CellSetTerritory(cell, territory);
        }
    }
}

// Puts the loaded data into effect. All ids are checked before anything changes, so one bad id
// leaves the former state untouched: with 10 territories, 0 to 9 are allowed.
void VMRAdapterMgr::NotifyDataIsInit()
{
    Velmorant* grid = GetVMR();
    if (!grid)
        return Log::Message("On NotifyDataIsInit VMR系统并不存在！");
    const int count = grid->Settings().numTerritories;
    for (const auto& [territory, cells] : m_mapInitTerritories) {
        if (territory < 0 || territory >= count)
            return Log::Message("On NotifyDataIsInit 存在一个非法的领土ID " + ToText(territory) + ", " + ToText(count));
    }

    m_loadedTerritories.clear();
    for (const auto& [territory, cells] : m_mapInitTerritories) {
        m_loadedTerritories.push_back(territory);
        // All land starts out neutral and walkable, whatever was set before. Drawing relies on an
        // owner being there for each loaded territory.
        m_mapTerritoryToCamp[territory] = m_mapTerritoryToCamp_InMiniMap[territory] = 0;
        m_mapTerritoryWalkable[territory] = true;
    }
    // Camp 0 needs a colour, because SetTerritoryToCamp turns away camps without one. This
    // replaces any colour that was given to it earlier.
    m_mapCampToColor[0] = {0.5f, 0.5f, 0.5f};
    m_bDataIsInit = m_bDirty = true;
    grid->WithoutDrawing([&] {
        // Once after each Init; a repeated notice leaves the grid's set-up as it is.
        if (std::exchange(m_isNewLoad, false))
            SetUpGrid(*grid);
        SwitchTerritoryShowStateInner(m_bShowTerritoryColor);
        CustomVMRNeed(*grid);
    });
}

void VMRAdapterMgr::SetUpGrid(Velmorant& grid)
{
    // The map is generated once in this manager's life, whereas the steps below run for each new
    // load.
    if (!std::exchange(m_bVMRCoreIsInit, true))
        grid.GenerateMap(true);
    // Removes the blocks of the last map, in keeping with the walkable marks that NotifyDataIsInit
    // has just set.
    for (Cell& cell : grid.Cells().All())
        cell.canCross = true;
    RecoverCellsToInitState(grid);
    // Must follow the restoring of the cells, since frontiers depend on which territory each cell
    // is in. The neighbours are copied after it, by place, which FillRegions uses as the
    // territory's id.
    grid.Territories().FindTerritoryFrontiers();
    m_mapTerritoryNeighbors.clear();
    for (const Territory& territory : grid.Territories().All())
        m_mapTerritoryNeighbors.push_back(territory.neighbours);
}

void VMRAdapterMgr::CustomVMRNeed(Velmorant& grid)
{
    grid.Set(&GridSettings::colorizeTerritories, true);
    // Leaves the surfaces hidden after a load until a script shows them. Forced, so that the layer
    // is also set when the setting was false already.
    SwitchTerritoryShowState(false, true);
    grid.Set(&GridSettings::showTerritoriesOuterBorders, false);
    grid.Set(&GridSettings::showCells, false);
    grid.Set(&GridSettings::showTerritories, false);
    grid.Set(&GridSettings::highlightMode, HIGHLIGHT_MODE::None);
    grid.Set(&GridSettings::territoryFrontiersColor, {1, 1, 1, 0});
    grid.Set(&GridSettings::transparentBackground, true);
    if (FrontierLineUseTriangleMesh)
        grid.Set(&GridSettings::territoryFrontiersThickness, 4);
}

// Changes only the owner and the mark; Late does the drawing. Ignored until the data is in effect.
void VMRAdapterMgr::SetTerritoryToCamp(int territoryID, int campID)
{
    if (!m_bDataIsInit)
        return;
    // Territory 0 stays neutral whichever camp is asked for.
    campID = territoryID == 0 ? 0 : campID;
    if (!m_mapCampToColor.contains(campID))
        return LogUnknownCamp("SetTerritoryToCamp", campID);
    // Only a territory that was given cells can have an owner. Of 10 territories, 4 without cells
    // and 12 are both refused, each with its own reason in the log.
    if (InitialCellsOf(territoryID)) {
        m_mapTerritoryToCamp[territoryID] = campID;
        m_bDirty = true;
        return;
    }
    const int count = GetVMR() ? GetVMR()->Settings().numTerritories : 0;
    const std::string reason = territoryID < count ? "使用了一块不拥有任何Cell的地块，请检查逻辑"
                                                   : "使用了超出范围的地块ID，范围为0 ~ " + ToText(count - 1);
    Log::Error("SetTerritoryToCamp 出错，原因为" + reason + "，当前地块ID = " + ToText(territoryID) +
               "，campID = " + ToText(campID));
}

void VMRAdapterMgr::SetTerritoryToCamp_InMiniMap(int territoryID, int campID)
{
    if (!m_bDataIsInit)
        return;
    campID = territoryID == 0 ? 0 : campID;
    // Unlike on the world map, an unknown camp is noted all the same and only reported; its region
    // is then drawn white.
    m_mapTerritoryToCamp_InMiniMap[territoryID] = campID;
    m_bMiniMapIsDirty = true;
    if (!m_mapCampToColor.contains(campID))
        LogUnknownCamp("SetTerritoryToCamp_InMiniMap", campID);
}

void VMRAdapterMgr::SetTerritoryWalkable(int territoryID, bool walkable)
{
    // To be called after NotifyDataIsInit, which marks all loaded territories walkable. The map
    // decides how land is drawn, the cells whether a position can be crossed, so both are set.
    m_mapTerritoryWalkable[territoryID] = walkable;
    SetTerritoryCanCrossState(territoryID, walkable);
    m_bDirty = true;
}

void VMRAdapterMgr::SetTerritoryCanCrossState(int territoryID, bool canCross) const
{
    Velmorant* grid = GetVMR();
    if (const InitialCells* initial = grid ? InitialCellsOf(territoryID) : nullptr) {
        for (int cell : initial->cells)
            grid->Cells().CellSetCanCross(cell, canCross);
    }
}

bool VMRAdapterMgr::GetTerritoryCanCrossState(int territoryID) const
{
    // A territory that nobody has told of counts as blocked.
    const auto found = m_mapTerritoryWalkable.find(territoryID);
    return found != m_mapTerritoryWalkable.end() && found->second;
}

Color VMRAdapterMgr::CampColorOr(int campID, const Color& otherwise) const
{
    const auto found = m_mapCampToColor.find(campID);
    return found == m_mapCampToColor.end() ? otherwise : found->second;
}

Color VMRAdapterMgr::GetColorByTerritoryId(int territoryID) const
{
    const auto owner = m_mapTerritoryToCamp.find(territoryID);
    return owner == m_mapTerritoryToCamp.end() ? noCampColor : CampColorOr(owner->second, noCampColor);
}

Color VMRAdapterMgr::GetColorByCamp(int campID) const
{
    if (!m_mapCampToColor.contains(campID))
        Log::Error("cannot find color, camp value is error!");
    return CampColorOr(campID, noCampColor);
}

void VMRAdapterMgr::SetHostCamp(int campID)
{
    // -1 is the value for no host after Clear, so it is ignored here and the former host stays.
    if (campID != -1)
        m_iHostCampID = campID;
}

void VMRAdapterMgr::SetRegionPartCampInfo(int campID, int innerTerritoryID, int middleTerritoryID)
{
    // The camp's colour must have been given first, as that is how a camp is known.
    if (m_mapCampToColor.contains(campID))
        m_mapCampRegionCfg[campID] = {innerTerritoryID, middleTerritoryID};
    else
        Log::Error("SetRegionPartCampInfo中找不到对应的campID " + ToText(campID) +
                   "，请检查场景VMR篇配置或者查询逻辑中VMR初始化顺序。");
}

void VMRAdapterMgr::SetRegionPartOtherCfg(std::vector<int> neutralIDs, const Color& inner, const Color& middle,
                                          const Color& neutral, const Color& enemy)
{
    m_arrNeutralRegionID = std::move(neutralIDs);
    m_stInnerRegionColor = inner;
    m_stMiddleRegionColor = middle;
    m_stNeutralRegionColor = neutral;
    m_stEnemyRegionColor = enemy;
}

void VMRAdapterMgr::SwitchTerritoryShowState(bool show, bool force)
{
    // The exchange stands first so that the wish is noted even when forced or during a blink;
    // FinishBlinkState then applies it.
    if ((std::exchange(m_bShowTerritoryColor, show) != show || force) && !m_bInBlinkState)
        SwitchTerritoryShowStateInner(show);
}

void VMRAdapterMgr::SwitchTerritoryShowStateInner(bool show) const
{
    // Hides the surfaces by shrinking their layer to nothing; they keep their colours for when
    // they are shown again.
    if (Velmorant* grid = GetVMR())
        grid->Surfaces().surfacesLayer().Transform().SetLocalScale(show ? Vector3::One() : Vector3::Zero());
}

// Lets owned and blocked land blink, and shows the surfaces meanwhile even if they are set to be
// hidden. A second call during a blink is ignored.
void VMRAdapterMgr::BlinkAllTerritoryExceptCampNeutral(float duration, int repetitions)
{
    Velmorant* grid = GetVMR();
    if (m_bInBlinkState || !grid)
        return;
    // A blink starts from the tint, so that must be there. The recolouring itself stays due.
    if (m_bDataIsInit && m_bDirty)
        ColorSurfaces(*grid);
    const Owners owners = m_mapTerritoryToCamp;   // a message of the log may have scripts load anew
    for (int territory : std::vector(m_loadedTerritories)) {
        const int camp = owners.at(territory);
        if (camp != 0 || !GetTerritoryCanCrossState(territory))
            grid->Surfaces().TerritoryBlink(territory, CampColorOr(camp, {}), duration, repetitions);
    }
    m_bInBlinkState = true;
    SwitchTerritoryShowStateInner(true);
    // 3 repetitions of 0.5 seconds end after 1.5; a negative product ends it without delay.
    CallLater("FinishBlinkState", std::max(0.0f, float(repetitions) * duration));
}

void VMRAdapterMgr::FinishBlinkState()
{
    m_bInBlinkState = false;
    SwitchTerritoryShowStateInner(m_bShowTerritoryColor);
}

void VMRAdapterMgr::OnFrontierLineUseTriangleMeshChange()
{
    // One of the two flags is on at a time. They are static, so they hold for all regions, and the
    // mark has the lines drawn in the new way.
    LogicRegions::DRAW_Q7_CROSS_OR_NOT_LINES = !FrontierLineUseTriangleMesh;
    LogicRegions::DRAW_Q7_CROSS_OR_NOT_LINES_TRIANGLE_MESH = FrontierLineUseTriangleMesh;
    m_bDirty = true;
}

// Puts the manager's own copy of the terrain where the given one stands. The position is read
// first, the original is switched off, and the copy is switched on and moved. When a terrain was
// built before, no new one is made, but the old one still moves here.
void VMRSingleTerrainSpawner::Start()
{
    if (!terrain)
        return Log::Error("VMRSingleTerrainSpawner 找不到对应生成的Terrain，请检查资源。");
    VMRAdapterMgr* manager = VMRAdapterMgr::Instance();
    if (!manager)
        return;
    const Vector3 position = terrain->Position();
    terrain->SetActive(false);
    manager->BuildTerrain(terrain.Get());
    manager->SwitchEnable(true);
    manager->SetTerrainPos(position);
}

}   // namespace grid
