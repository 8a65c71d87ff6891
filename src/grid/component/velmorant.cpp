// Velmorant: its life, and the order of a redraw.
#include "grid/component/velmorant.h"

#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/log.h"
#include "engine/core/meanwhile.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/scene.h"
#include "engine/terrain/terrain.h"
#include "grid/component/vmr_config.h"
#include "grid/geometry/misc.h"

namespace grid {

namespace {

// Init pads the list of textures to this length and never shortens it: 5 become 32, 40 stay 40.
constexpr std::size_t leastTextures = 32;

/// In the order of their construction; those of templates too.
std::vector<Handle<Velmorant>> allGrids;

// A grid stored in a template has a root as well, but not one of the scene's.
bool IsInScene(const Component& component)
{
    return ArrayExtensions::Contains(Scene::Roots(), &component.Transform().Root());
}

}   // namespace

// Initialises a grid that was never enabled before handing it out. The recursion ends because each
// round changes something: Enabled either initialises the grid, replaces it, or, with neither a
// quad nor a terrain, just uses up m_newInHierarchy, so that the next round initialises it.
Velmorant* Velmorant::instance()
{
    const auto found = std::ranges::find_if(
        allGrids, [](const Handle<Velmorant>& grid) { return grid && (grid->m_isInitialised || IsInScene(*grid)); });
    Velmorant* grid = found == allGrids.end() ? nullptr : found->Get();
    if (!grid || grid->m_isInitialised)
        return grid;
    grid->Enabled();
    return instance();   // that may have replaced it, or ended it
}

Velmorant* Velmorant::InstantiateTemplate()
{
    const AssetRef<Template> source = Resources::Load<Template>("Prefabs/Velmorant");
    const Velmorant* stored = source && source->Root() ? source->Root()->Get<Velmorant>() : nullptr;
    // The quad is checked before copying, since a copy without one would take its own object for a
    // terrain when first enabled.
    if (!stored || !stored->HasOwnQuad()) {
        Log::Error(
            "Velmorant: the built-in template Prefabs/Velmorant is missing, or is no grid with a mesh of 4 vertices");
        return nullptr;
    }
    GameObject& copy = Instantiate(*source->Root());
    copy.SetName("Velmorant");
    return copy.Get<Velmorant>();
}

Velmorant::Velmorant()
{
    // Not in Created: a grid that has never been active is found and used all the same.
    std::erase(allGrids, nullptr);
    allGrids.emplace_back(this);
    m_changes.applyNow.Add(this, &Velmorant::CheckChanges);
    // A negative index stands for no single cell and clears the pointer's last cell whatever it
    // was.
    m_changes.cellHidden.Add([this](int index) {
        if (index < 0 || index == m_pointer.cellLastOverIndex())
            m_pointer.ClearLastOver();
    });
    m_changes.territoryHidden.Add([this](int index) {
        if (index == m_pointer.territoryLastOverIndex())
            m_pointer.ClearLastOver();
    });
    // The surface and the territory's list both refer to the cell by its index, so both must let
    // go of it.
    m_changes.cellGone.Add([this](int index) {
        m_surfaces.End({SurfaceType::Cell, index});
        m_territories.Unlist(index);
    });
    m_changes.cellsMerged.Add([this] {
        if (m_settings.territoriesAreUsed())
            m_territories.FindTerritoryFrontiers();
    });
}

// Runs at each enabling, but Init only at the first. The zero width and the null colour mean "not
// set" and are filled from other settings: a hexSize of 2 on a world scale of 3 gives a width of
// 6.
void Velmorant::Enabled()
{
    if (std::exchange(m_newInHierarchy, false) && !HasOwnQuad())
        return AttachToTerrain();
    if (m_settings.regularHexagonsWidth == 0)
        m_settings.regularHexagonsWidth = m_settings.hexSize * m_ground.WorldScale().x;
    if (m_settings.territoryDisputedFrontierColor == Misc::ColorNull)
        m_settings.territoryDisputedFrontierColor = m_settings.territoryFrontiersColor;
    // Set before Init, because CheckChanges and RunRedraw return at once on a grid that isn't
    // initialised.
    const bool isFirst = !std::exchange(m_isInitialised, true);
    m_materials.Init();   // before anything is logged: a listener of the log may use the grid
    FindCamera();
    if (isFirst && !IsDestroyed())
        Init();
    m_materials.UpdateColors();
}

bool Velmorant::HasOwnQuad() const
{
    const auto* renderer = Object().Get<MeshRenderer>();
    return renderer && renderer->SharedMesh() && renderer->SharedMesh()->Vertices().size() == 4;
}

// Replaces this component by a copy of the template that has this object as its terrain. Without a
// suitable terrain it does nothing, and the grid stays.
void Velmorant::AttachToTerrain()
{
    if (!TerrainWrapperProvider::GetSuitableTerrain(Object()))
        return;
    // Off the list before the copy is made: m_newInHierarchy is already false, so a call of
    // instance() in the meantime would initialise this grid on the terrain's own object.
    std::erase(allGrids, Handle(this));
    try {
        if (Velmorant* grid = InstantiateTemplate())
            grid->Set(&GridSettings::terrainObject, &Object());
    } catch (const std::exception& error) {
        Log::Error(std::string("Unexpected error while attaching Velmorant: ") + error.what());
    }
    // Reached after a failure too, so no half-attached grid stays behind. Nothing of this
    // component may be used after it.
    DestroyNow(this);
}

void Velmorant::SetTerrain(const engine::Terrain* terrain)
{
    Set(&GridSettings::terrainObject, terrain ? &terrain->Object() : nullptr);
}

// Keeps a camera that is already set, and then skips the check of its layers too. Otherwise it
// takes the main camera, or else the first that is active and enabled.
void Velmorant::FindCamera()
{
    if (m_settings.cameraMain)
        return;
    m_settings.cameraMain = Camera::Main();
    for (Camera* camera : Scene::FindComponents<Camera>()) {
        if (!m_settings.cameraMain && camera->IsActiveAndEnabled())
            m_settings.cameraMain = camera;
    }
    if (!m_settings.cameraMain)
        Log::Error("No cameras found in scene!");
    else if (!(m_settings.cameraMain->layerMask & LayerMask(Object().Layer())))
        Log::Warning(
            "Camera is culling Velmorant objects! Check the layer of Velmorant and the culling mask of the camera.");
}

// The mask is read before the first redraw, which filters the visible cells. Territories from the
// texture come last, as they group cells which that redraw makes.
void Velmorant::Init()
{
    m_settings.textures.resize(std::max(m_settings.textures.size(), leastTextures));
    m_cells.ReadMaskContents();
    Redraw();
    CreateTerritories(m_settings.territoriesTexture.Get(), m_settings.territoriesTextureNeutralColor);
}

void Velmorant::Update(float)
{
    m_surfaces.StepFaders();
}

// Changes go first, so that the pointer is tested against the cells as they now are.
void Velmorant::Late(float)
{
    CheckChanges();
    m_pointer.Update();
}

void Velmorant::Destroyed()
{
    // Without cells and territories, whatever was running when a handler destroyed it finds nothing left to do.
    ClearMap();
    m_ground.DropTerrainWrapper();
    m_materials.disposalManager.DisposeAll();
    DestroyNow(m_rectangleSelection.Get());
}

void Velmorant::PointerEntered()
{
    m_pointer.mouseIsOver = true;
    m_pointer.ClearLastOver();
}

// A terrain's trigger under the pointer means that it is still over the grid, so leaving the
// grid's own collider doesn't count then.
void Velmorant::PointerLeft()
{
    if (TerrainTrigger::IsUnderPointer(Object(), m_settings.cameraMain.Get()))
        return;
    m_pointer.mouseIsOver = false;
    m_pointer.ClearLastOver();
}

// The callbacks hold a handle instead of `this`, so that they can outlast the grid: the camera is
// then null and the pointer's state is ignored.
TerrainUser Velmorant::AsTerrainUser()
{
    const Handle<Velmorant> grid = this;
    return {[grid] { return grid ? grid->m_settings.cameraMain.Get() : nullptr; },
            [grid](bool isOver) {
                if (grid)
                    grid->m_pointer.mouseIsOver = isOver;
            }};
}

// Applies what is pending, map first. A call from inside a redraw or from another CheckChanges
// returns at once, and its requests stay set for a later call.
void Velmorant::CheckChanges()
{
    if (m_changes.applyingChanges || m_changes.redrawing || !m_isInitialised || IsDestroyed())
        return;
    const Meanwhile applying(m_changes.applyingChanges, true);
    if (m_changes.needGenerateMap)
        GenerateMap(true);
    m_ground.FitToTerrain();
    // A request is cleared only in Draw. Without the second condition a grid that may not draw
    // would work through its cells and territories again at each call.
    if (m_changes.issueRedraw != RedrawType::None && (CanDraw() || !m_changes.onlyDrawingIsLeft))
        RunRedraw(m_changes.issueRedraw == RedrawType::IncrementalTerritories);
}

void Velmorant::Redraw()
{
    m_changes.Request(RedrawType::Full);
    CheckChanges();
}

// Goes straight to RunRedraw, past the guard for changes being applied. GenerateMap depends on
// this, since CheckChanges calls it with that guard set.
void Velmorant::Redraw(bool reuseTerrainData)
{
    m_changes.Request(RedrawType::Full);
    RunRedraw(reuseTerrainData);
}

void Velmorant::GenerateMap(bool reuseTerrainData)
{
    // From inside a redraw it has to wait for the next.
    m_changes.needGenerateMap = m_changes.redrawing || !m_isInitialised;
    if (m_changes.needGenerateMap)
        return;
    m_changes.recreateCells = m_changes.recreateTerritories = true;
    Redraw(reuseTerrainData);
    CreateTerritories(m_settings.territoriesTexture.Get(), m_settings.territoriesTextureNeutralColor);
    // Loading a configuration may change the components or destroy the grid, so both are checked
    // again at each turn and no iterator is kept.
    for (std::size_t i = 0; !IsDestroyed() && i < Object().Components().size(); ++i) {
        auto* config = dynamic_cast<VMRConfig*>(Object().Components()[i]);
        if (config && config->IsEnabled())
            config->LoadConfiguration();
    }
}

// Does nothing during a redraw or when no territories were made. Otherwise the surfaces of the old
// ones end before the redraw shows the new.
void Velmorant::CreateTerritories(const Texture2D* texture, const Color& neutral)
{
    if (m_changes.redrawing || !m_territories.CreateTerritories(texture, neutral))
        return;
    m_surfaces.EndAll(SurfaceType::Territory);
    Redraw(true);
}

void Velmorant::WithoutDrawing(const std::function<void()>& work)
{
    const Meanwhile waiting(m_drawingWaits, true);
    work();
}

// Terrain first, then scale, cells, territories and drawing, each built on the one before. An
// incremental run skips scale and cells.
void Velmorant::RunRedraw(bool reuseTerrainData)
{
    if (m_changes.redrawing || !m_isInitialised)
        return;
    const Meanwhile redrawing(m_changes.redrawing, true);
    m_pointer.ClearLastOver();   // the only step that calls handlers
    if (IsDestroyed())
        return;

    // Read only now, because a handler called by ClearLastOver may have asked for a full redraw.
    const bool isIncremental = m_changes.issueRedraw == RedrawType::IncrementalTerritories;
    m_ground.BuildTerrainWrapper();
    m_ground.UpdateTerrainReference(reuseTerrainData, AsTerrainUser());
    if (!isIncremental) {
        m_changes.refreshCellMesh = true;
        m_ground.ComputeGridScale();
        CheckCells();
    }
    CheckTerritories();
    m_changes.onlyDrawingIsLeft = !CanDraw();
    if (CanDraw())
        Draw(isIncremental);
}

// Surfaces and lines go before the territories and cells they show. Territories list cells by
// index, so new cells always call for new territories.
void Velmorant::ClearMap()
{
    m_surfaces.ClearAll();
    m_lines.CellsChanged();
    m_lines.TerritoriesChanged();
    m_territories.Clear();
    m_cells.Clear();
    m_changes.recreateTerritories = true;
}

// Makes the cells, moves them when only the placement changed, or just refreshes them. When no
// cells are used the flags stay set, so the first redraw that needs cells still makes them.
void Velmorant::CheckCells()
{
    if (m_changes.recreateCells)
        ClearMap();
    if (!m_settings.CellsAreUsed())
        return;
    if (m_changes.recreateCells) {
        m_cells.CreateCells();
    } else if (!m_cells.Mesh().GetPlacement().IsSame(m_ground.GetPlacement())) {
        m_cells.CellsUpdateBounds();
        m_territories.UpdateTerritoryBoundaries();
    } else if (!m_changes.refreshCellMesh) {
        return;
    }
    m_changes.refreshCellMesh = false;
    m_cells.CellsApplyVisibilityFilters(m_territories.All());
    m_changes.needUpdateTerritories = true;   // they list their visible cells
    m_lines.CellsChanged();
}

// Must follow CheckCells, which may set either of the two flags read here.
void Velmorant::CheckTerritories()
{
    if (!m_settings.territoriesAreUsed())
        return;
    if (m_changes.recreateTerritories) {
        m_surfaces.EndAll(SurfaceType::Territory);
        m_territories.CreateTerritories();
    } else if (m_changes.needUpdateTerritories) {
        m_territories.FindTerritoryFrontiers();
    }
    m_lines.TerritoriesChanged();
}

void Velmorant::Draw(bool isIncremental)
{
    // Cleared before the work, so that a request made while drawing isn't lost.
    m_changes.issueRedraw = RedrawType::None;
    m_materials.Update();
    if (isIncremental) {
        m_surfaces.DestroySurfacesDirty();
    } else {
        m_surfaces.DestroySurfaces();
        // Only a full redraw starts the count again; an incremental one adds to it.
        m_lastVertexCount = 0;
        m_lines.DrawCellBorders();
    }
    m_surfaces.DrawColorizedCells();
    m_lines.DrawTerritoryFrontiers();
    if (m_settings.colorizeTerritories)
        m_surfaces.DrawColorizedTerritories(isIncremental);
    for (Territory& territory : m_territories.All())
        territory.isDirty = false;
}

void Velmorant::ForceUpdateTerritoryFrontiers()
{
    m_changes.needUpdateTerritories = true;
    CheckTerritories();
    m_lines.DrawTerritoryFrontiers();
}

void Velmorant::UpdateTerritoryColor(int index, const Color& color, bool isNeutralAndBlocked)
{
    // A frontier is either opaque or practically invisible: an alpha of 0.3 becomes 1, while 0.005
    // stays.
    const Color frontier{color.r, color.g, color.b, color.a > 0.01f ? 1 : color.a};
    m_surfaces.TerritoryToggleRegionSurface(index, true, isNeutralAndBlocked ? Color{1, 1, 1, 0} : color);
    m_lines.TerritorySetFrontierColor(index, isNeutralAndBlocked ? Color::Black() : frontier);
}

Velmorant* VMRHelper::AddVelmorant(GameObject* object)
{
    if (!object)
        return nullptr;
    object->Add<Velmorant>();
    // Searched for anew, as the component just added may have ended and left a copy of the
    // template in its place.
    return object->GetInChildren<Velmorant>(true);
}

}   // namespace grid
