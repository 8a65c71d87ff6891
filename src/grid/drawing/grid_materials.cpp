/*
 * Makes the materials for surfaces, highlights and lines and keeps them in step with the settings.
 * `Init()` must run before surface or highlight materials are asked for, since those getters
 * dereference the sets it fills; line materials are made at first use. `Update()` writes depth,
 * blending, highlight effect and fades into the kept materials and the live copies of surfaces and
 * frontiers, while `UpdateColors()` writes the colours from the settings. Supplied materials are
 * copied first, so their originals stay unchanged.
 */
#include "grid/drawing/grid_materials.h"

namespace grid {

namespace {

constexpr SurfaceType surfaceTypes[] = {SurfaceType::Cell, SurfaceType::Territory};
constexpr LineKind lineKinds[] = {LineKind::Cells, LineKind::Territories, LineKind::Disputed};

/// By HIGHLIGHT_EFFECT.
constexpr std::string_view effectKeywords[] = {
    "", SKW_TEX_HIGHLIGHT_ADDITIVE, SKW_TEX_HIGHLIGHT_MULTIPLY, SKW_TEX_HIGHLIGHT_COLOR, SKW_TEX_HIGHLIGHT_SCALE,
    "", SKW_TEX_DUAL_COLORS};

AssetRef<Material> MaterialOfShader(const std::string& shader)
{
    AssetRef<Material> material = Make<Material>(Shader::Find(shader));
    material->SetName(shader);
    return material;
}

}   // namespace

void GridMaterials::Init()
{
    // The highlight material is the last thing set for each type and form, so the first one tells
    // whether the sets were already made.
    if (m_surfaces[0][0].hud)
        return;
    for (SurfaceType type : surfaceTypes) {
        for (bool overlay : {false, true})
            InitSurfaceMaterials(type, overlay);
    }
}

AssetRef<Material> GridMaterials::CopyOfSupplied(const std::string& field) const
{
    const auto found = supplied.find(field);
    // A field that is absent and one that holds no material both give null, which tells the caller
    // to use the built-in one.
    return found != supplied.end() && found->second ? Make<Material>(*found->second) : AssetRef<Material>();
}

void GridMaterials::InitSurfaceMaterials(SurfaceType type, bool overlay)
{
    const std::string form = overlay ? "Overlay" : "Ground", of = type == SurfaceType::Cell ? "Cell" : "Territory";
    // For a cell overlay, "coloredMat" looks for the supplied "coloredMatOverlayCell" and falls
    // back to "Materials/ColorizedRegionOverlay". The highlight field below has its parts the
    // other way round: "hudMatCellOverlay".
    auto make = [&](const std::string& field, const std::string& name) {
        AssetRef<Material> material = CopyOfSupplied(field + form + of);
        if (!material) {
            material = CopyOfResource("Materials/" + name + form);
            // The comparison adds 1 for cells and 0 for territories. A supplied material keeps its
            // own queue.
            material->SetRenderQueue(material->RenderQueue() + (type == SurfaceType::Cell));   // cells lie on top
        }
        return material;
    };
    SurfaceMaterials& set = m_surfaces[int(type)][overlay];
    set.colored = make("coloredMat", "ColorizedRegion");
    set.texturized = make("texturizedMat", "TexturizedRegion");
    set.hud = CopyOfSupplied("hudMat" + of + form);
    if (!set.hud) {
        set.hud = MaterialOfShader("Velmorant/Unlit Highlight Ground Texture");
        set.hud->SetFloat("_Cull", overlay ? 0 : 2);
        set.hud->SetFloat("_ZTest", overlay ? 8 : 4);
    }
}

void GridMaterials::Update()
{
    for (SurfaceType type : surfaceTypes) {
        const auto offset = float(type == SurfaceType::Cell ? m_settings.gridSurfaceDepthOffset
                                                            : m_settings.gridSurfaceDepthOffsetTerritory);
        for (bool overlay : {false, true}) {
            SurfaceMaterials& set = m_surfaces[int(type)][overlay];
            // Before `Init()` the whole set is null, so this check also guards the two materials
            // dereferenced below.
            if (!set.hud)
                continue;
            auto update = [&](Material& material) {
                UpdateMaterialDepthOffset(material, offset);
                SetBlend(material);
            };
            update(*set.colored);
            update(*set.texturized);
            set.coloredCopies.Visit(update);
            // Handles of ended copies must go first, because the loop dereferences each one.
            std::erase(set.texturizedCopies, nullptr);
            for (const Handle<Material>& copy : set.texturizedCopies)
                update(*copy);
            // On the ground the highlight gets one step less than the surface, which brings it in
            // front of the surface it covers.
            UpdateMaterialDepthOffset(*set.hud, overlay ? offset : offset - 1);
            UpdateHighlightEffect(*set.hud);
        }
    }
    for (LineMaterials& line : m_lines) {
        for (Material* material : {line.thin.Get(), line.geo.Get()}) {
            if (material)
                UpdateLine(*material);
        }
    }
    m_frontierColorCache.Visit([&](Material& material) { UpdateLine(material); });
    // Called for its side effect: it sets the depth offset again on its way.
    if (m_triangleMeshMat)
        TriangleMeshMat();
}

void GridMaterials::UpdateColors()
{
    for (bool overlay : {false, true}) {
        if (Material* cell = m_surfaces[int(SurfaceType::Cell)][overlay].hud.Get()) {
            cell->SetMainColor(m_settings.cellHighlightColor);
            cell->SetColor("_Color2", m_settings.cellHighlightColor2);
        }
        if (Material* territory = m_surfaces[int(SurfaceType::Territory)][overlay].hud.Get()) {
            territory->SetMainColor(m_settings.territoryHighlightColor);
            territory->SetColor("_Color2", m_settings.territoryHighlightColor2);
        }
    }
    for (LineKind kind : lineKinds) {
        // Frontier copies are left out, because each is stored under its own colour and must keep
        // it.
        for (Material* material : {m_lines[int(kind)].thin.Get(), m_lines[int(kind)].geo.Get()}) {
            if (material)
                material->SetMainColor(ColorSetting(kind));
        }
    }
}

void GridMaterials::LoadGeometryShaders()
{
    // Dropping the thick materials makes `LineMaterial()` choose their shader anew at the next
    // use. The frontier copies go too, since they may have been made from the old ones.
    for (LineMaterials& line : m_lines)
        line.geo = nullptr;
    ClearFrontierColors();
}

void GridMaterials::UpdateMaterialDepthOffset(Material& material, float steps, float stepsPerOffset) const
{
    // A step of -1 overcomes twice the depth at which an outline may lie under the ground.
    const float step = std::max(2 * m_ground.maxRoughnessWorldSpace(), 0.05f);
    // The two values multiply to steps * step whatever `stepsPerOffset` is. With a step of 0.05,
    // -5 steps and 10000 steps per offset they are -0.0005 and 500, together -0.25.
    material.SetFloat("_Offset", steps / stepsPerOffset);
    material.SetFloat("_OffsetDistance", step * stepsPerOffset);
    // From afar an engine terrain is drawn coarser, by up to 5 pixels: about 0.01 of half the picture's height.
    const bool isCoarse = steps < 0 && m_ground.terrain() && m_ground.terrain()->terrainData();
    material.SetFloat("_Coarseness", isCoarse ? 0.01f : 0);
}

void GridMaterials::SetBlend(Material& material) const
{
    material.SetFloat("_ZWrite", 0);
    material.SetFloat("_SrcBlend", float(BlendFactor::SourceAlpha));
    material.SetFloat("_DstBlend", float(BlendFactor::OneMinusSourceAlpha));
    const int queue = material.RenderQueue();
    // Moves the queue across 3000 only when it is on the wrong side, so repeated calls do not add
    // up. A queue of 2001 becomes 3001 for a transparent background and 2001 again without it,
    // which keeps the order among materials.
    if (m_settings.transparentBackground != (queue >= 3000))
        material.SetRenderQueue(m_settings.transparentBackground ? queue + 1000 : queue - 1000);
}

void GridMaterials::SetBlendHighlight(Material& material) const
{
    SetBlend(material);
    // Must follow `SetBlend()`, which would overwrite these factors. They give source + background
    // * source alpha, so here a higher alpha lets more of the background through.
    if (!m_settings.transparentBackground) {
        material.SetFloat("_SrcBlend", float(BlendFactor::One));
        material.SetFloat("_DstBlend", float(BlendFactor::SourceAlpha));
    }
}

void GridMaterials::UpdateHighlightEffect(Material& material) const
{
    // Removes the keyword of the effect chosen before, which would otherwise stay on beside the
    // new one. The transparency keyword goes as well and so has to be set after this.
    material.SetKeywords({});
    const auto effect = static_cast<std::size_t>(m_settings.highlightEffect);
    // Effects with an empty entry or beyond the table switch on no keyword.
    if (effect < std::size(effectKeywords) && !effectKeywords[effect].empty())
        material.EnableKeyword(effectKeywords[effect]);
    material.SetKeyword(SKW_TRANSPARENT, m_settings.transparentBackground);
    SetBlendHighlight(material);
}

void GridMaterials::UpdateMaterialNearClipFade(Material& material) const
{
    // The fade needs both the setting and a terrain; the distances are written either way and have
    // their effect once the keyword is on.
    material.SetKeyword(SKW_NEAR_CLIP_FADE, m_settings.nearClipFadeEnabled && m_ground.terrain());
    material.SetFloat("_NearClip", m_settings.nearClipFade);
    material.SetFloat("_FallOff", m_settings.nearClipFadeFallOff);
}

void GridMaterials::UpdateMaterialFarFade(Material& material) const
{
    material.SetKeyword(SKW_FAR_FADE, m_settings.farFadeEnabled && m_ground.terrain());
    material.SetFloat("_FarFadeDistance", m_settings.farFadeDistance);
    material.SetFloat("_FarFadeFallOff", m_settings.farFadeFallOff);
}

void GridMaterials::UpdateLine(Material& material) const
{
    UpdateMaterialDepthOffset(material, float(m_settings.gridMeshDepthOffset), 10000);
    SetBlend(material);
    UpdateMaterialNearClipFade(material);
    UpdateMaterialFarFade(material);
}

float GridMaterials::Thickness(LineKind kind) const
{
    return kind == LineKind::Cells ? m_settings.cellBorderThickness : m_settings.territoryFrontiersThickness;
}

const Color& GridMaterials::ColorSetting(LineKind kind) const
{
    return kind == LineKind::Cells         ? m_settings.cellBorderColor
           : kind == LineKind::Territories ? m_settings.territoryFrontiersColor
                                           : m_settings.territoryDisputedFrontierColor;
}

AssetRef<Material> GridMaterials::MakeLineMaterial(LineKind kind, bool isThick) const
{
    const std::string of = kind == LineKind::Cells ? "Cell" : "Territory";
    const std::string form = isThick ? "GeoMat" : "ThinMat";
    AssetRef<Material> material;
    // Disputed lines try their own supplied material first, then the one for territories, then the
    // built-in one: "territoriesDisputedThinMat", "territoriesThinMat", "Materials/Territory".
    if (kind == LineKind::Disputed)
        material = CopyOfSupplied("territoriesDisputed" + form);
    if (!material)
        material = CopyOfSupplied((kind == LineKind::Cells ? "cells" : "territories") + form);
    if (!material) {
        material = isThick ? MaterialOfShader("Velmorant/Unlit Single Color " + of +
                                              (canUseGeometryShaders() ? " Geo" : " Thick Hack"))
                           : CopyOfResource("Materials/" + of);
    }
    // Also applies to a supplied material, whose own colour gives way to the setting.
    material->SetMainColor(ColorSetting(kind));
    UpdateLine(*material);
    return material;
}

Material& GridMaterials::LineMaterial(LineKind kind)
{
    const bool isThick = Thickness(kind) > 1;
    AssetRef<Material>& material = isThick ? m_lines[int(kind)].geo : m_lines[int(kind)].thin;
    if (!material)
        material = MakeLineMaterial(kind, isThick);
    // Written at each call, as the thickness or the grid's scale may have changed since the
    // material was made. A thickness of 2 at a world scale of 10 gives 1.2 * 10 / 500 = 0.024.
    material->SetFloat("_Thickness", (Thickness(kind) - 0.8f) * m_ground.WorldScale().x / 500);
    return *material;
}

Color GridMaterials::LineColor(LineKind kind) const
{
    // Reads the colour without making a material; until one exists the setting stands in for it.
    const AssetRef<Material>& material = Thickness(kind) > 1 ? m_lines[int(kind)].geo : m_lines[int(kind)].thin;
    return material ? material->MainColor() : ColorSetting(kind);
}

AssetRef<Material> GridMaterials::GetFrontierColorMaterial(const Color& color)
{
    Material& base = LineMaterial(LineKind::Territories);
    // The shared material already has this colour, so no copy is made.
    if (color == base.MainColor())
        return &base;
    AssetRef<Material> copy = m_frontierColorCache.Get(base, color);
    // A copy from the cache may still hold an older thickness, whereas `LineMaterial()` has just
    // refreshed that of the base.
    copy->SetFloat("_Thickness", base.GetFloat("_Thickness"));
    return copy;
}

Material& GridMaterials::TriangleMeshMat()
{
    if (!m_triangleMeshMat)
        m_triangleMeshMat = MaterialOfShader("Q7/VMR_FrontierLine");
    UpdateMaterialDepthOffset(*m_triangleMeshMat, float(m_settings.gridSurfaceDepthOffsetTerritory));
    return *m_triangleMeshMat;
}

AssetRef<Material> GridMaterials::MakeCellLineMaterial(const Color& color)
{
    if (!m_cellLineMat)
        m_cellLineMat = CopyOfResource("Materials/CellLine");
    AssetRef<Material> material = Make<Material>(*m_cellLineMat);
    material->SetMainColor(color);
    // The manager holds only a weak handle, so the returned reference is what keeps the material
    // alive.
    disposalManager.MarkForDisposal(material.Get());
    return material;
}

AssetRef<Material> GridMaterials::GetColoredTexturedMaterial(SurfaceType type, const Color& color, Texture* texture,
                                                             bool overlay)
{
    SurfaceMaterials& set = m_surfaces[int(type)][overlay];
    // Surfaces of one colour without a texture share a single copy, so a change to it shows on all
    // of them. Textured ones get a new material at each call.
    if (!texture)
        return set.coloredCopies.Get(*set.colored, color);
    AssetRef<Material> material = Make<Material>(*set.texturized);
    material->SetMainColor(color);
    material->SetMainTexture(texture);
    // Cleans up only when the list is full and would have to grow, so that most calls do not scan
    // it and ended copies cannot pile up without limit.
    if (set.texturizedCopies.size() == set.texturizedCopies.capacity())
        std::erase(set.texturizedCopies, nullptr);
    // Remembered so that `Update()` can reach the copy while something else keeps it alive.
    set.texturizedCopies.emplace_back(material.Get());
    return material;
}

Material& GridMaterials::HudMaterial(SurfaceType type) const
{
    // Any overlay mode other than Ground picks the overlay form, as true indexes the second entry.
    return *m_surfaces[int(type)][m_settings.overlayMode != OVERLAY_MODE::Ground].hud;
}

}   // namespace grid
