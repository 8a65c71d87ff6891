// GridSurfaces: the store, and colours.
#include "grid/drawing/grid_surfaces.h"

#include "engine/core/log.h"

namespace grid {

// Puts one material on the first piece and on every split piece. Empty handles are passed over,
// and a piece that has the material already is not set again. Null is allowed: DestroySurface uses
// it to take the material off.
void GridSurfaces::Surface::ApplyMaterialToSurface(Material* material) const
{
    auto apply = [&](const Handle<MeshRenderer>& piece) {
        if (piece && piece->SharedMaterial() != material)
            piece->SetSharedMaterial(material);
    };
    apply(renderer);
    std::ranges::for_each(childrenSurfaces, apply);
}

// Ends the mesh and the animation but leaves customMaterial, so ShowAgain can rebuild the surface
// in its old colour. Split pieces hang below the first one, so destroying that object takes them
// along. For a surface that was not built yet, Object() is null here.
void GridSurfaces::Surface::DestroySurface()
{
    ApplyMaterialToSurface(nullptr);
    DestroyNow(Object());
    childrenSurfaces.clear();
    fader.reset();
}

AdminEntity* GridSurfaces::Entity(SurfaceId id)
{
    if (id.type == SurfaceType::Cell)
        return m_cells.Get(id.index);
    return m_territories.Get(id.index);
}

const GridSurfaces::Surface* GridSurfaces::Find(SurfaceId id) const
{
    // The range check keeps the two kinds of key apart in the one map. Cell 5 has key 1000005,
    // which a territory with index 1000005 would share, and cell -1 would give 999999, a
    // territory's key.
    const auto found = id.index >= 0 && id.index < 1000000 ? m_surfaces.find(id.CacheIndex()) : m_surfaces.end();
    return found == m_surfaces.end() ? nullptr : &found->second;
}

// Makes the entry when there is none, and does not check the index as Find does. Callers therefore
// make sure first that the index names a cell or territory.
GridSurfaces::Surface& GridSurfaces::Entry(SurfaceId id)
{
    Surface& surface = m_surfaces[id.CacheIndex()];
    surface.id = id;
    return surface;
}

void GridSurfaces::ApplyPendingChanges()
{
    // The redraw itself calls into this class, so changes are not applied again while it runs.
    if (m_changes.IsPending() && !m_changes.redrawing)
        m_changes.applyNow();
}

bool GridSurfaces::ApplyPendingChanges(SurfaceId id)
{
    // An index that names nothing leaves the changes pending. The entity is looked up a second
    // time below because the redraw may have removed it.
    if (Entity(id))
        ApplyPendingChanges();
    return Entity(id) != nullptr;
}

GameObject& GridSurfaces::surfacesLayer()
{
    if (!m_surfacesLayer)
        CreateSurfacesLayer();
    return *m_surfacesLayer;
}

void GridSurfaces::CreateSurfacesLayer()
{
    if (Transform* stale = m_ground.Object().Transform().Find("Surfaces"))
        DestroyNow(&stale->Object());
    // The new layer takes the scale that DestroySurfaces saved from the last one, or one if there
    // was none.
    m_surfacesLayer = &Drawing::CreateChild("Surfaces", m_ground.Object());
    m_surfacesLayer->Transform().SetLocalScale(m_layerScale);
    m_materials.disposalManager.MarkForDisposal(m_surfacesLayer.Get());
}

// The pointers lead into the territories' own regions, so the list must be used before the
// territories change.
std::vector<const Region*> GridSurfaces::HolesOf(const Territory& territory) const
{
    std::vector<const Region*> holes;
    if (!m_settings.allowTerritoriesInsideTerritories)
        return holes;
    for (const Territory& other : m_territories.All()) {
        if (&other != &territory && territory.region.ContainsRegion(other.region))
            holes.push_back(&other.region);
    }
    return holes;
}

void GridSurfaces::GenerateRegionSurface(Surface& surface)
{
    // Also ends a running animation, and empties the list of split pieces that the loop below
    // fills again.
    surface.DestroySurface();
    // Without a colour of its own, as when WarmCells builds ahead, the surface gets a plain
    // material so that its pieces have one.
    const AssetRef<Material> material =
        surface.customMaterial ? surface.customMaterial
                               : m_materials.GetColoredTexturedMaterial(surface.id.type, {}, nullptr, false);
    const Territory* territory =
        surface.id.type == SurfaceType::Territory ? m_territories.Get(surface.id.index) : nullptr;
    // A territory keeps its region, while a cell's is worked out here. This local holds it so that
    // the reference below stays valid to the end of the method.
    const Region ofCell = territory ? Region() : m_cells.Mesh().RegionOf(surface.id.index);
    const Region& region = territory ? territory->region : ofCell;
    const std::vector<const Region*> holes = territory ? HolesOf(*territory) : std::vector<const Region*>();

    constexpr Rect canvasRect{-0.5f, -0.5f, 1, 1};
    // With the canvas texture, all surfaces take their coordinates from the same rectangle instead
    // of their own bounds, so the picture runs on from one surface to the next.
    const bool isCanvas = m_settings.canvasTexture && material->MainTexture() == m_settings.canvasTexture.Get();
    GameObject* before = nullptr;
    // The first mesh becomes a child of the layer, named by its key, such as "1000005" for cell 5.
    // Further ones are each hung below the piece before. If there are no meshes, the renderer
    // stays empty, which is why callers test it.
    for (const SurfaceMesh& mesh : m_builder.Build(region, holes)) {
        MeshRenderer& piece = Drawing::CreateSurface(
            before ? "splitMesh" : std::to_string(surface.id.CacheIndex()), before ? *before : surfacesLayer(), mesh,
            material.Get(), m_settings.sortingOrder, isCanvas ? canvasRect : region.rect2D, surface.placement);
        piece.Object().SetLayer(m_ground.Object().Layer());
        (before ? surface.childrenSurfaces.emplace_back() : surface.renderer) = &piece;
        before = &piece.Object();
        // Added as doubles because the sum of two ints could overflow before Narrow sees it.
        m_lastVertexCount = Narrow<int>(double(m_lastVertexCount) + double(mesh.points.size()));
    }
    // Show reads this to tell whether a texture can go on the mesh as it is.
    surface.hasTextureCoordinates = material->MainTexture() != nullptr;
}

void GridSurfaces::UpdateLook(Surface& surface)
{
    if (!surface.renderer)
        return;
    Material* material = surface.customMaterial.Get();
    if (IsLit(surface.id)) {
        Material& highlight = m_materials.HudMaterial(surface.id.type);
        // The highlight material is shared by the surfaces of a type, so it takes over this
        // surface's texture, or none, each time.
        highlight.SetMainTexture(material ? material->MainTexture() : nullptr);
        material = &highlight;
    }
    if (material)
        surface.ApplyMaterialToSurface(material);
    // With neither highlight nor colour the object is switched off, unless an animation is
    // running: then its state is left alone.
    if (material || !surface.fader)
        surface.Object()->SetActive(material);
}

// Hiding works on the stored surface without applying pending changes, and gives null. Showing
// applies them first and gives null if the entity is gone afterwards.
GameObject* GridSurfaces::Toggle(SurfaceId id, bool visible, const Color& color, const SurfaceOptions& options)
{
    const AssetRef<Texture> kept = options.texture;   // a redraw may end its only other holder
    if (!visible)
        Hide(id);
    return visible && ApplyPendingChanges(id) ? Show(id, color, options) : nullptr;
}

GameObject* GridSurfaces::Show(SurfaceId id, const Color& color, const SurfaceOptions& options)
{
    Texture* texture = options.texture;
    Surface& surface = Entry(id);
    const Material* own = surface.customMaterial.Get();
    // A new material is fetched only when colour, texture or overlay differs. Textured materials
    // are not shared, so without this test every repeated call would make another one.
    if (!own || own->MainColor() != color || own->MainTexture() != texture || surface.isOverlay != options.overlay)
        surface.customMaterial = m_materials.GetColoredTexturedMaterial(id.type, color, texture, options.overlay);
    surface.isOverlay = options.overlay;
    // A plain colour fits any mesh. A texture needs coordinates made for the same placement: a
    // surface built in plain red is rebuilt when it first gets a texture, but going back to red
    // keeps the mesh.
    const bool textureFits = !texture || (surface.hasTextureCoordinates && surface.placement == options.placement);
    if (!surface.renderer || options.refreshGeometry || !textureFits) {
        // Material and placement must both be set before the mesh is built, since building reads
        // them.
        surface.placement = options.placement;
        GenerateRegionSurface(surface);
    }
    UpdateLook(surface);
    return surface.Object();
}

void GridSurfaces::Hide(SurfaceId id)
{
    Surface* surface = Find(id);
    if (!surface)
        return;
    FinishFader(surface, 0);   // its next step would show the surface again
    // Having no material is what marks a surface as hidden; its mesh stays for the next use. A lit
    // surface goes on showing the highlight.
    surface->customMaterial = nullptr;
    if (!IsLit(id))
        UpdateLook(*surface);
}

void GridSurfaces::HideAll(SurfaceType type)
{
    for (auto& [key, surface] : m_surfaces) {
        if (surface.id.type == type)
            Hide(surface.id);
    }
}

GameObject* GridSurfaces::GetGameObject(SurfaceId id)
{
    if (!ApplyPendingChanges(id))
        return nullptr;
    if (!Entry(id).renderer) {
        // Showing builds the mesh, and hiding at once takes the colour away again, so the caller
        // gets an object that is switched off unless it is lit.
        Show(id, {});
        Hide(id);
    }
    return Entry(id).Object();
}

void GridSurfaces::ScaleSurface(SurfaceId id, float scale)
{
    if (Find(id) && Entity(id))
        Drawing::ScaleSurface(Find(id)->Object(), Entity(id)->scaledCenter, scale);
}

GameObject* GridSurfaces::CellToggleRegionSurface(int index, bool visible, const Color& color,
                                                  const SurfaceOptions& options)
{
    GameObject* object = Toggle({SurfaceType::Cell, index}, visible, color, options);
    // With an alpha of 0 the object is still returned although the cell is hidden, so its mesh is
    // ready for later.
    if (!object || color.a <= 0)
        CellHideRegionSurface(index);
    return object;
}

GameObject* GridSurfaces::CellToggleRegionSurface(int index, bool visible, const Color& color, bool refreshGeometry,
                                                  int textureIndex)
{
    // An index outside the list gives a plain colour instead of failing.
    const bool isListed = textureIndex >= 0 && textureIndex < std::ssize(m_settings.textures);
    return CellToggleRegionSurface(index, visible, color,
                                   {refreshGeometry, isListed ? m_settings.textures[textureIndex].Get() : nullptr});
}

void GridSurfaces::CellSetColor(CellIndices cells, const Color& color)
{
    // Without alpha the cells are hidden and nothing is built, unlike in the overload for one
    // index, which builds first.
    for (int index : cells)
        CellToggleRegionSurface(index, color.a > 0, color);
}

void GridSurfaces::CellSetTexture(int index, Texture* texture)
{
    if (texture)
        CellToggleRegionSurface(index, true, Color::White(), {.texture = texture});
    else
        CellClear(index);
}

void GridSurfaces::CellClear(CellIndices cells)
{
    for (int index : cells) {
        CellHideRegionSurface(index);
        // Hiding leaves a lit surface switched on, so it is switched off here directly.
        if (const Surface* surface = Find({SurfaceType::Cell, index}); surface && surface->renderer)
            surface->Object()->SetActive(false);   // its highlight, too
    }
}

// Reads the cell's own material rather than the one on the renderer, so the highlight does not
// change the answer. A hidden cell gives the default colour.
Color GridSurfaces::CellGetColor(int index) const
{
    const Surface* surface = Find({SurfaceType::Cell, index});
    return surface && surface->customMaterial ? surface->customMaterial->MainColor() : Color();
}

Texture* GridSurfaces::CellGetTexture(int index) const
{
    const Surface* surface = Find({SurfaceType::Cell, index});
    return surface && surface->customMaterial ? surface->customMaterial->MainTexture() : nullptr;
}

int GridSurfaces::CellGetTextureIndex(int index) const
{
    const Surface* surface = Find({SurfaceType::Cell, index});
    // Place 0 is not searched, so a texture found only there gives 0, the same as no texture. If
    // place 1 holds a texture and place 2 is empty, a plain colour gives 2.
    for (int place = 1; surface && surface->customMaterial && place < std::ssize(m_settings.textures); ++place) {
        if (m_settings.textures[place].Get() == surface->customMaterial->MainTexture())
            return place;
    }
    return 0;
}

void GridSurfaces::WarmCells()
{
    ApplyPendingChanges();
    for (int index = 0; index < m_cells.Count(); ++index) {
        const SurfaceId id{SurfaceType::Cell, index};
        if (!Entity(id) || Entry(id).renderer)
            continue;
        Surface& surface = Entry(id);
        GenerateRegionSurface(surface);
        // Building can yield no mesh, and then there is no object to switch off.
        if (surface.renderer)
            surface.Object()->SetActive(false);
    }
}

GameObject* GridSurfaces::TerritoryToggleRegionSurface(int index, bool visible, const Color& color,
                                                       const SurfaceOptions& options)
{
    return Toggle({SurfaceType::Territory, index}, visible, color, options);
}

Color GridSurfaces::GetTerritoryColor(int index) const
{
    const Surface* surface = Find({SurfaceType::Territory, index});
    // Reads the renderer, so a lit territory gives the highlight's colour. Hiding does not change
    // the renderer's material, so a hidden territory still gives the last colour it showed.
    const Material* material = surface && surface->renderer ? surface->renderer->SharedMaterial() : nullptr;
    return material ? material->MainColor() : Color::White();
}

GameObject* GridSurfaces::ExportTerritoryMesh(int index)
{
    const GameObject* surface = TerritoryGetGameObject(index);
    if (!surface)
        return nullptr;
    AssetRef<Mesh> mesh = Make<Mesh>(*surface->Get<MeshRenderer>()->SharedMesh());
    mesh->SetName("Territory " + std::to_string(index));
    // A surface built without a texture has no coordinates, so they are added to the copy, leaving
    // the grid's own mesh as it was.
    if (!Find({SurfaceType::Territory, index})->hasTextureCoordinates)
        Drawing::SetTextureCoordinates(*mesh, m_territories.Get(index)->region.rect2D, {});

    GameObject& copy = GameObject::Create("Copy of territory " + std::to_string(index));
    const Transform& grid = m_ground.Object().Transform();
    // The copy is not placed below the grid, so it is given the grid's position, rotation and
    // scale directly.
    copy.Transform().SetPositionAndRotation(grid.Position(), grid.Rotation());
    copy.Transform().SetLocalScale(grid.LocalScale());
    auto& renderer = copy.Add<MeshRenderer>();
    renderer.SetSharedMesh(std::move(mesh));
    renderer.SetSharedMaterial(Make<Material>(Shader::Find("Lit")));
    return &copy;
}

SurfaceMesh GridSurfaces::GetSurfMeshPointAndindices(int territoryIndex)
{
    if (!ApplyPendingChanges({SurfaceType::Territory, territoryIndex}))
        return {};
    SurfaceMesh mesh = m_builder.BuildWhole(m_territories.Get(territoryIndex)->region);
    // Three indices make a triangle, so 300 indices count as 100. Reaching the limit is only
    // logged; the mesh is returned in full.
    if (mesh.indices.size() / 3 >= SurfaceBuilder::MostTriangles)
        Log::Error("VMR传三角形数据给小地图的时候三角形数目超过了65500！");
    return mesh;
}

void GridSurfaces::ClearAll()
{
    DestroySurfaces();
    m_surfaces.clear();
}

void GridSurfaces::DestroySurfaces()
{
    HideHighlight(SurfaceType::Territory);
    for (auto& [key, surface] : m_surfaces)
        surface.fader.reset();
    // Entries without a colour have nothing to be shown again, so they go. The others stay with
    // their material but without a mesh.
    std::erase_if(m_surfaces, [](const auto& entry) { return !entry.second.customMaterial; });
    // The scale must be read before the layer is destroyed, for CreateSurfacesLayer to use.
    if (m_surfacesLayer)
        m_layerScale = m_surfacesLayer->Transform().LocalScale();
    // The surfaces are children of the layer and end with it. ShowAgain then finds their renderers
    // empty and builds them anew.
    DestroyNow(m_surfacesLayer.Get());
}

void GridSurfaces::DestroyTerritorySurfaces()
{
    HideHighlight(SurfaceType::Territory);
    for (auto& [key, surface] : m_surfaces) {
        if (surface.id.type == SurfaceType::Territory)
            surface.DestroySurface();
    }
}

void GridSurfaces::DestroySurfacesDirty()
{
    for (auto& [key, surface] : m_surfaces) {
        if (AdminEntity* entity = Entity(surface.id); entity && entity->isDirty) {
            surface.DestroySurface();
            // A cell's mark can go now, because DrawColorizedCells looks for a missing renderer
            // instead. A territory's must stay, because DrawColorizedTerritories picks by it.
            entity->isDirty = surface.id.type == SurfaceType::Territory;   // until it is drawn again
        }
    }
}

void GridSurfaces::End(SurfaceId id)
{
    // The highlight is taken off while the surface is still in the store.
    if (m_highlighted == id)
        HideHighlight(id.type);
    if (Surface* surface = Find(id)) {
        surface->DestroySurface();
        m_surfaces.erase(id.CacheIndex());
    }
}

void GridSurfaces::EndAll(SurfaceType type)
{
    HideHighlight(type);
    for (auto& [key, surface] : m_surfaces) {
        if (surface.id.type == type)
            surface.DestroySurface();
    }
    // Erased after the loop, since removing entries inside it would invalidate its iterator.
    std::erase_if(m_surfaces, [&](const auto& entry) { return entry.second.id.type == type; });
}

void GridSurfaces::ShowAgain(Surface& surface)
{
    // A surface that still has its mesh is left as it is, so a partial redraw rebuilds just what
    // was destroyed.
    if (!surface.renderer)
        GenerateRegionSurface(surface);
}

void GridSurfaces::DrawColorizedCells()
{
    for (auto& [key, surface] : m_surfaces) {
        // Hidden cells have no material and are skipped. A cell that isn't visible keeps its
        // colour in the store for a later redraw.
        if (surface.id.type == SurfaceType::Cell && surface.customMaterial && m_cells.CellIsVisible(surface.id.index))
            ShowAgain(surface);
    }
}

void GridSurfaces::DrawColorizedTerritories(bool onlyDirty)
{
    for (int index = 0; index < m_territories.Count(); ++index) {
        const Territory& territory = *m_territories.Get(index);
        if (onlyDirty && !territory.isDirty)
            continue;
        Color fill = territory.fillColor;
        // A fill alpha of 0.8 with a setting of 0.5 is drawn at 0.4.
        fill.a *= m_settings.colorizedTerritoriesAlpha;
        // A colour already kept for the territory takes precedence over its fill. One that was
        // hidden has none, so it gets its fill again here.
        if (Surface& surface = Entry({SurfaceType::Territory, index}); surface.customMaterial)
            ShowAgain(surface);
        else
            Show(surface.id, fill);
    }
}

void GridSurfaces::UpdateColorizedTerritoriesAlpha()
{
    for (const Territory& territory : m_territories.All()) {
        Surface* surface = Find({SurfaceType::Territory, territory.index});
        if (!surface || !surface->renderer || !surface->customMaterial)
            continue;
        Color color = surface->customMaterial->MainColor();
        // Worked out from the fill and not from the present alpha, so repeated calls don't add up:
        // 0.8 at 0.5 stays 0.4 and does not sink to 0.2. Red, green and blue stay those of the
        // current material.
        color.a = territory.fillColor.a * m_settings.colorizedTerritoriesAlpha;
        surface->customMaterial = m_materials.GetColoredTexturedMaterial(
            surface->id.type, color, surface->customMaterial->MainTexture(), surface->isOverlay);
        // A lit territory keeps the highlight on its pieces; the new material is stored for when
        // the highlight ends.
        if (!IsLit(surface->id))
            surface->ApplyMaterialToSurface(surface->customMaterial.Get());
    }
}

}   // namespace grid
