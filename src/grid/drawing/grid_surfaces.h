#pragma once

#include "grid/drawing/grid_materials.h"
#include "grid/drawing/surface_builder.h"
#include "grid/drawing/surface_fader.h"
#include "grid/model/grid_territories.h"

namespace grid {

constexpr int GetCacheIndexForCellRegion(int cellIndex)
{
    return cellIndex + 1000000;
}
constexpr int GetCacheIndexForTerritoryRegion(int territoryIndex)
{
    return territoryIndex;
}

/// A cell or a territory.
struct SurfaceId
{
    SurfaceType type;
    int index;

    /// Its key in the store, and the name of its object.
    int CacheIndex() const
    {
        return type == SurfaceType::Cell ? GetCacheIndexForCellRegion(index) : GetCacheIndexForTerritoryRegion(index);
    }
    bool operator==(const SurfaceId&) const = default;
};

/// One cell's index or a list of them. It is a copy: a redraw may replace the caller's list.
struct CellIndices : std::vector<int>
{
    CellIndices(int index) : vector{index} {}
    CellIndices(std::initializer_list<int> indices) : vector(indices) {}
    template <std::ranges::common_range R>
    CellIndices(const R& indices) : vector(std::begin(indices), std::end(indices))
    {}
};

struct SurfaceOptions
{
    bool refreshGeometry = false;   // builds the mesh anew
    Texture* texture = nullptr;
    TexturePlacement placement;
    bool overlay = false;   // hidden by nothing
};

/// The filled areas of cells and territories, with their colours, their highlight and their animations. A surface is
/// built when it is first shown, and kept while it is hidden. An index that names nothing does nothing.
class GridSurfaces
{
public:
    GridSurfaces(const GridSettings& settings, GridChanges& changes, GridGround& ground, GridCells& cells,
                 GridTerritories& territories, GridMaterials& materials, int& lastVertexCount)
        : m_settings(settings), m_changes(changes), m_ground(ground), m_cells(cells), m_territories(territories),
          m_materials(materials), m_lastVertexCount(lastVertexCount), m_builder(settings, ground)
    {}

    // Colours. The toggles apply the grid's pending changes first, and return the surface's object when they show it.

    /// A colour without alpha builds the surface and hides it.
    GameObject* CellToggleRegionSurface(int index, bool visible, const Color& color,
                                        const SurfaceOptions& options = {});
    /// With one of the settings' `textures`.
    GameObject* CellToggleRegionSurface(int index, bool visible, const Color& color, bool refreshGeometry,
                                        int textureIndex);
    void CellHideRegionSurface(int index) { Hide({SurfaceType::Cell, index}); }
    void CellHideRegionSurfaces() { HideAll(SurfaceType::Cell); }
    void CellSetColor(int index, const Color& color) { CellToggleRegionSurface(index, true, color); }
    void CellSetColor(CellIndices cells, const Color& color);
    /// Null clears the cell.
    void CellSetTexture(int index, Texture* texture);
    /// Also ends their animations.
    void CellClear(CellIndices cells);
    Color CellGetColor(int index) const;
    Texture* CellGetTexture(int index) const;
    /// Its place in `textures`, from 1; a plain colour gives the first empty place. 0 without either.
    int CellGetTextureIndex(int index) const;
    /// Built, but not shown, when there was none.
    GameObject* CellGetGameObject(int index) { return GetGameObject({SurfaceType::Cell, index}); }
    void CellScaleSurface(int index, float scale) { ScaleSurface({SurfaceType::Cell, index}, scale); }
    /// Builds the surface of every cell ahead of its use, without showing it.
    void WarmCells();

    GameObject* TerritoryToggleRegionSurface(int index, bool visible, const Color& color,
                                             const SurfaceOptions& options = {});
    void TerritoryHideRegionSurface(int index) { Hide({SurfaceType::Territory, index}); }
    void TerritoryHideRegionSurfaces() { HideAll(SurfaceType::Territory); }
    /// As it is shown; white without a surface.
    Color GetTerritoryColor(int index) const;
    GameObject* TerritoryGetGameObject(int index) { return GetGameObject({SurfaceType::Territory, index}); }
    void TerritoryScaleSurface(int index, float scale) { ScaleSurface({SurfaceType::Territory, index}, scale); }
    /// A new object of the scene with a copy of the mesh, which the caller owns.
    GameObject* ExportTerritoryMesh(int index);
    /// The territory's triangles in one piece and without holes, for a minimap. Applies pending changes first.
    SurfaceMesh GetSurfMeshPointAndindices(int territoryIndex);
    /// Forgets all colours and ends all surfaces.
    void ClearAll();

    // Animations. A new one ends the surface's last, and so does hiding the surface. A duration is that of one cycle, in
    // seconds. A cell starts from `initialColor`, or from its own colour when that has no alpha.

    void CellAnimate(CellIndices cells, const FaderOptions& options);
    void CellFadeOut(CellIndices cells, const Color& color, float duration = 2, int repetitions = 1);
    void CellColorTemp(CellIndices cells, const Color& color, float duration = 2, int repetitions = 1);
    void CellFlash(CellIndices cells, const Color& color, float duration = 2, int repetitions = 1,
                   const Color& initialColor = {});
    void CellBlink(CellIndices cells, const Color& color, float duration = 2, int repetitions = 1,
                   const Color& initialColor = {});
    void TerritoryAnimate(int index, const FaderOptions& options) { Animate({SurfaceType::Territory, index}, options); }
    void TerritoryFadeOut(int index, const Color& color, float duration, int repetitions = 1);
    void TerritoryColorTemp(int index, const Color& color, float duration);
    void TerritoryFlash(int index, const Color& color, float duration, int repetitions = 1);
    void TerritoryBlink(int index, const Color& color, float duration, int repetitions = 1);

    /// These end animations at once, or fade them out over so many seconds. Each goes by two names.
    void CellCancelAnimations(CellIndices cells, float fadeOutDuration = 0);
    void TerritoryCancelAnimations(int index, float fadeOutDuration = 0);
    void CancelAnimations(float fadeOutDuration = 0);
    void CellCancelAnimation(int index, float seconds = 0) { CellCancelAnimations(index, seconds); }
    void TerritoryCancelAnimation(int index, float seconds = 0) { TerritoryCancelAnimations(index, seconds); }
    void CancelAnimationAll(float seconds = 0) { CancelAnimations(seconds); }
    /// Once a frame.
    void StepFaders();

    // The highlight: of one cell or one territory at a time.

    /// Null when the highlight effect is `None`.
    GameObject* Highlight(SurfaceId id, bool refreshGeometry = false);
    /// Hiding a territory's hides a cell's too.
    void HideHighlight(SurfaceType type);
    /// Leaves the surface as it looks.
    void ForgetHighlight() { m_highlighted.reset(); }
    /// -1 for none.
    int HighlightedIndex(SurfaceType type) const
    {
        return m_highlighted && m_highlighted->type == type ? m_highlighted->index : -1;
    }
    GameObject* highlightedObj() const;
    /// Once a frame.
    void UpdateHighlightFade();

    // For the redraw.

    /// The child "Surfaces", which holds them all; made when it is missing, with the scale of the one before.
    GameObject& surfacesLayer();
    /// In place of a child of that name.
    void CreateSurfacesLayer();
    bool HasSurfacesLayer() const { return bool(m_surfacesLayer); }
    /// These three keep the colours, which the next two show again.
    void DestroySurfaces();
    void DestroyTerritorySurfaces();
    void DestroySurfacesDirty();
    void DrawColorizedCells();
    void DrawColorizedTerritories(bool onlyDirty);
    void UpdateColorizedTerritoriesAlpha();
    /// With its colour.
    void End(SurfaceId id);
    void EndAll(SurfaceType type);

private:
    struct Surface
    {
        SurfaceId id;
        Handle<MeshRenderer> renderer;                        // of the first piece; none while it isn't built
        std::vector<Handle<MeshRenderer>> childrenSurfaces;   // each below the one before
        AssetRef<Material> customMaterial;                    // its colour and texture; none while it is hidden
        bool isOverlay = false;
        TexturePlacement placement;
        bool hasTextureCoordinates = false;
        std::optional<SurfaceFader> fader;
        bool isListedAsFading = false;

        GameObject* Object() const { return renderer ? &renderer->Object() : nullptr; }
        void ApplyMaterialToSurface(Material* material) const;
        void DestroySurface();
    };

    AdminEntity* Entity(SurfaceId id);
    /// Null when nothing is kept for it.
    const Surface* Find(SurfaceId id) const;
    Surface* Find(SurfaceId id) { return const_cast<Surface*>(std::as_const(*this).Find(id)); }
    Surface& Entry(SurfaceId id);
    void ApplyPendingChanges();
    /// False when the entity isn't there afterwards.
    bool ApplyPendingChanges(SurfaceId id);
    /// Whether it shows the highlight.
    bool IsLit(SurfaceId id) const { return m_highlighted == id && m_highlightShows; }

    GameObject* Toggle(SurfaceId id, bool visible, const Color& color, const SurfaceOptions& options);
    GameObject* Show(SurfaceId id, const Color& color, const SurfaceOptions& options = {});
    void ShowAgain(Surface& surface);
    void Hide(SurfaceId id);
    void HideAll(SurfaceType type);
    GameObject* GetGameObject(SurfaceId id);
    void ScaleSurface(SurfaceId id, float scale);
    /// Builds its mesh anew, for its texture and its placement.
    void GenerateRegionSurface(Surface& surface);
    /// Shows the highlight, else its own colour, else nothing: call it after each change of these. An animation goes on
    /// with its next step.
    void UpdateLook(Surface& surface);
    std::vector<const Region*> HolesOf(const Territory& territory) const;
    void Animate(SurfaceId id, const FaderOptions& options);
    void StepFader(Surface& surface);
    void FinishFader(Surface* surface, float fadeOutDuration);

    const GridSettings& m_settings;
    GridChanges& m_changes;
    GridGround& m_ground;
    GridCells& m_cells;
    GridTerritories& m_territories;
    GridMaterials& m_materials;
    int& m_lastVertexCount;
    SurfaceBuilder m_builder;

    std::map<int, Surface> m_surfaces;   // by cache index
    std::vector<int> m_fading;           // the cache indices of those that may have a fader
    Handle<GameObject> m_surfacesLayer;
    Vector3 m_layerScale = Vector3::One();   // of the last one
    std::optional<SurfaceId> m_highlighted;
    bool m_highlightShows = false;
    float m_highlightFadeStart = 0;
};

}   // namespace grid
