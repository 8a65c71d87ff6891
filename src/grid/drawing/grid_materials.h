#pragma once

#include "grid/drawing/color_materials.h"
#include "grid/drawing/disposal_manager.h"
#include "grid/model/grid_ground.h"

namespace grid {

enum class SurfaceType
{
    Cell,
    Territory
};

enum class LineKind
{
    Cells,
    Territories,
    Disputed
};

// The keywords of the grid's shaders.
inline constexpr std::string_view SKW_NEAR_CLIP_FADE = "NEAR_CLIP_FADE";
inline constexpr std::string_view SKW_FAR_FADE = "FAR_FADE";
inline constexpr std::string_view SKW_TEX_HIGHLIGHT_ADDITIVE = "VMR_TEX_HIGHLIGHT_ADDITIVE";
inline constexpr std::string_view SKW_TEX_HIGHLIGHT_MULTIPLY = "VMR_TEX_HIGHLIGHT_MULTIPLY";
inline constexpr std::string_view SKW_TEX_HIGHLIGHT_COLOR = "VMR_TEX_HIGHLIGHT_COLOR";
inline constexpr std::string_view SKW_TEX_HIGHLIGHT_SCALE = "VMR_TEX_HIGHLIGHT_SCALE";
inline constexpr std::string_view SKW_TEX_DUAL_COLORS = "VMR_TEX_DUAL_COLORS";
inline constexpr std::string_view SKW_TRANSPARENT = "VMR_TRANSPARENT";

/// The grid's materials, kept in step with its settings. Those of lines are made when they are first asked for.
class GridMaterials
{
public:
    GridMaterials(const GridSettings& settings, const GridGround& ground) : m_settings(settings), m_ground(ground) {}

    /// Makes those of surfaces and highlights, unless they are there.
    void Init();
    /// Gives all materials what the settings say of depth offsets, blending, fades and the highlight effect.
    void Update();
    /// Gives lines and highlights the colours of the settings.
    void UpdateColors();
    /// Forgets the thick line materials, so that they are made anew.
    void LoadGeometryShaders();
    /// Starts the graphics side.
    bool canUseGeometryShaders() const { return m_settings.useGeometryShaders && Shader::HasGeometryStage(); }

    /// The thick one when such lines are set to be thicker than 1, with their width.
    Material& LineMaterial(LineKind kind);
    /// That of the material in use, else that of the settings.
    Color LineColor(LineKind kind) const;
    /// The territories' line material in another colour.
    AssetRef<Material> GetFrontierColorMaterial(const Color& color);
    void ClearFrontierColors() { m_frontierColorCache.Clear(); }
    /// For the band around blocked ground.
    Material& TriangleMeshMat();
    /// A new one for a single line, which ends with the grid.
    AssetRef<Material> MakeCellLineMaterial(const Color& color);

    /// Shared by all of one colour; a textured one is always new.
    AssetRef<Material> GetColoredTexturedMaterial(SurfaceType type, const Color& color, Texture* texture, bool overlay);
    /// The highlight's, for the present overlay mode.
    Material& HudMaterial(SurfaceType type) const;
    Material& hudMatCell() const { return HudMaterial(SurfaceType::Cell); }
    Material& hudMatTerritory() const { return HudMaterial(SurfaceType::Territory); }

    /// The fields in which a template may supply materials.
    static constexpr const char* SuppliedFields[] = {"cellsThinMat",
                                                     "territoriesThinMat",
                                                     "territoriesDisputedThinMat",
                                                     "cellsGeoMat",
                                                     "territoriesGeoMat",
                                                     "territoriesDisputedGeoMat",
                                                     "coloredMatGroundCell",
                                                     "coloredMatOverlayCell",
                                                     "coloredMatGroundTerritory",
                                                     "coloredMatOverlayTerritory",
                                                     "texturizedMatGroundCell",
                                                     "texturizedMatOverlayCell",
                                                     "texturizedMatGroundTerritory",
                                                     "texturizedMatOverlayTerritory",
                                                     "hudMatCellGround",
                                                     "hudMatCellOverlay",
                                                     "hudMatTerritoryGround",
                                                     "hudMatTerritoryOverlay"};
    /// By those fields. The grid works on copies of them, in place of the built-in materials.
    std::map<std::string, AssetRef<Material>> supplied;
    DisposalManager disposalManager;

private:
    /// Of one type of surface, on the ground or as an overlay.
    struct SurfaceMaterials
    {
        AssetRef<Material> colored;
        AssetRef<Material> texturized;
        AssetRef<Material> hud;
        ColorMaterials coloredCopies;
        std::vector<Handle<Material>> texturizedCopies;
    };
    struct LineMaterials
    {
        AssetRef<Material> thin;
        AssetRef<Material> geo;   // thick
    };

    /// Null when the template has none in that field.
    AssetRef<Material> CopyOfSupplied(const std::string& field) const;
    void InitSurfaceMaterials(SurfaceType type, bool overlay);
    float Thickness(LineKind kind) const;
    const Color& ColorSetting(LineKind kind) const;
    AssetRef<Material> MakeLineMaterial(LineKind kind, bool isThick) const;
    void UpdateLine(Material& material) const;
    void UpdateMaterialDepthOffset(Material& material, float steps, float stepsPerOffset = 1) const;
    void UpdateMaterialNearClipFade(Material& material) const;
    void UpdateMaterialFarFade(Material& material) const;
    void UpdateHighlightEffect(Material& material) const;
    void SetBlend(Material& material) const;
    void SetBlendHighlight(Material& material) const;

    const GridSettings& m_settings;
    const GridGround& m_ground;
    SurfaceMaterials m_surfaces[2][2];   // by type, then whether it is an overlay
    LineMaterials m_lines[3];            // by kind
    ColorMaterials m_frontierColorCache;
    AssetRef<Material> m_triangleMeshMat;
    AssetRef<Material> m_cellLineMat;
};

}   // namespace grid
