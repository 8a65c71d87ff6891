// GridSurfaces: animations and the highlight.
#include "engine/core/frame.h"
#include "grid/drawing/grid_surfaces.h"

namespace grid {

namespace {

/// From 0 up to `length` and back.
float PingPong(float value, float length)
{
    // The remainder lies between -length and length, and its absolute value rises and falls
    // evenly: for length 2, the value 3 leaves -1 and gives 1. A negative length swings from 0
    // down to it and back, and 0 is caught because the remainder would be no number.
    return length != 0 ? std::abs(std::remainder(value, 2 * length)) * (length < 0 ? -1.0f : 1.0f) : 0;
}

}   // namespace

void GridSurfaces::CellAnimate(CellIndices cells, const FaderOptions& options)
{
    // Each cell gets a fader of its own; an index that is listed twice has its first animation
    // ended and a new one started.
    for (int index : cells)
        Animate({SurfaceType::Cell, index}, options);
}

void GridSurfaces::CellFadeOut(CellIndices cells, const Color& color, float duration, int repetitions)
{
    CellAnimate(std::move(cells), {FADER_STYLE::FadeOut, color, duration, repetitions});
}

void GridSurfaces::CellColorTemp(CellIndices cells, const Color& color, float duration, int repetitions)
{
    CellAnimate(std::move(cells), {FADER_STYLE::ColorTemp, color, duration, repetitions});
}

void GridSurfaces::CellFlash(CellIndices cells, const Color& color, float duration, int repetitions,
                             const Color& initialColor)
{
    // If `initialColor` has alpha 0 and the cell has a custom material, Animate starts from that
    // material's colour instead.
    CellAnimate(std::move(cells), {FADER_STYLE::Flash, color, duration, repetitions, initialColor});
}

void GridSurfaces::CellBlink(CellIndices cells, const Color& color, float duration, int repetitions,
                             const Color& initialColor)
{
    CellAnimate(std::move(cells), {FADER_STYLE::Blink, color, duration, repetitions, initialColor});
}

void GridSurfaces::TerritoryFadeOut(int index, const Color& color, float duration, int repetitions)
{
    TerritoryAnimate(index, {FADER_STYLE::FadeOut, color, duration, repetitions});
}

void GridSurfaces::TerritoryColorTemp(int index, const Color& color, float duration)
{
    TerritoryAnimate(index, {FADER_STYLE::ColorTemp, color, duration});
}

void GridSurfaces::TerritoryFlash(int index, const Color& color, float duration, int repetitions)
{
    TerritoryAnimate(index, {FADER_STYLE::Flash, color, duration, repetitions});
}

void GridSurfaces::TerritoryBlink(int index, const Color& color, float duration, int repetitions)
{
    TerritoryAnimate(index, {FADER_STYLE::Blink, color, duration, repetitions});
}

void GridSurfaces::Animate(SurfaceId id, const FaderOptions& options)
{
    if (!ApplyPendingChanges(id))
        return;
    Surface& surface = Entry(id);
    // A running animation is ended before the surface's material and colours are read below, so
    // that the new one doesn't take them from the middle of the old one.
    FinishFader(&surface, 0);
    if (!surface.renderer) {
        Show(id, options.color);
        surface.customMaterial = nullptr;   // the animation's colour is not its own
    }
    const Material* shown = surface.renderer ? surface.renderer->SharedMaterial() : nullptr;
    if (!shown)
        return;

    const bool isCell = id.type == SurfaceType::Cell;
    Color initial = isCell ? options.initialColor : shown->MainColor();
    // A custom colour is the start, unless a cell was given an initial colour that isn't fully
    // transparent. A territory without a custom material starts from the colour it shows.
    if (surface.customMaterial && !(isCell && initial.a != 0))
        initial = surface.customMaterial->MainColor();
    // A copy, because StepFader writes its colour and texture at every step and the HUD material
    // is shared by the surfaces of this type.
    AssetRef<Material> material = Make<Material>(m_materials.HudMaterial(id.type));
    // UpdateHighlightFade keeps changing this value on the shared material, so the copy may have
    // started with any of them.
    material->SetFloat("_FadeAmount", 0);
    material->SetMainColor(initial);
    material->SetMainTexture(shown->MainTexture());
    surface.Object()->SetActive(true);
    surface.ApplyMaterialToSurface(material.Get());
    surface.fader.emplace(options, std::move(material));
    // The flag keeps a surface from being listed twice when a new animation replaces one that is
    // still in the list.
    if (!surface.isListedAsFading)
        m_fading.push_back(id.CacheIndex());
    surface.isListedAsFading = true;
}

void GridSurfaces::StepFader(Surface& surface)
{
    SurfaceFader& fader = *surface.fader;
    const Color color = fader.Step();
    // A lit surface isn't touched by a fade-out, whose time still runs on, as Step was called
    // before.
    if (surface.renderer && !(fader.FadesOut() && IsLit(surface.id))) {
        Material& material = *fader.fadeMaterial();
        material.SetMainColor(color);
        // If something else has put its material on the surface since the last step, its texture
        // is taken over before the fader's material goes back on.
        if (const Material* shown = surface.renderer->SharedMaterial(); shown && shown != &material)
            material.SetMainTexture(shown->MainTexture());
        surface.ApplyMaterialToSurface(&material);
        surface.Object()->SetActive(color.a > 0);
    }
    // A surface that has lost its renderer ends its animation early, as there is nothing left to
    // draw it on.
    if (!fader.IsOver() && surface.renderer)
        return;
    if (fader.FadesOut())
        surface.customMaterial = nullptr;
    // Removed before UpdateLook, which thus finds a surface without an animation. `fader` refers
    // to nothing from here on.
    surface.fader.reset();
    UpdateLook(surface);
}

void GridSurfaces::StepFaders()
{
    // The list holds keys, not pointers, so a surface that was removed in the meantime is simply
    // not found and its key is dropped. Animate adds to this list and must not be called during
    // the walk.
    std::erase_if(m_fading, [&](int key) {
        const auto found = m_surfaces.find(key);
        if (found == m_surfaces.end() || !found->second.isListedAsFading)
            return true;
        Surface& surface = found->second;
        if (surface.fader)
            StepFader(surface);
        surface.isListedAsFading = surface.fader.has_value();
        return !surface.isListedAsFading;
    });
}

void GridSurfaces::FinishFader(Surface* surface, float fadeOutDuration)
{
    if (!surface || !surface->fader)
        return;
    surface->fader->Finish(fadeOutDuration);
    // With no time to fade, the step is taken now instead of at the next StepFaders. A positive
    // duration leaves the fader running there.
    if (!(fadeOutDuration > 0))
        StepFader(*surface);
}

void GridSurfaces::CellCancelAnimations(CellIndices cells, float fadeOutDuration)
{
    for (int index : cells)
        FinishFader(Find({SurfaceType::Cell, index}), fadeOutDuration);
}

void GridSurfaces::TerritoryCancelAnimations(int index, float fadeOutDuration)
{
    FinishFader(Find({SurfaceType::Territory, index}), fadeOutDuration);
}

void GridSurfaces::CancelAnimations(float fadeOutDuration)
{
    for (auto& [key, surface] : m_surfaces)
        FinishFader(&surface, fadeOutDuration);
}

GameObject* GridSurfaces::Highlight(SurfaceId id, bool refreshGeometry)
{
    // Asked for with Territory, this clears a highlighted cell as well, so at most one surface is
    // highlighted.
    HideHighlight(SurfaceType::Territory);
    if (!Entity(id))
        return nullptr;
    m_highlighted = id;
    // Remembered, so that HideHighlight acts on what was really shown even if the setting changes
    // in between.
    m_highlightShows = m_settings.highlightEffect != HIGHLIGHT_EFFECT::None;
    if (!m_highlightShows)
        return nullptr;

    Surface& surface = Entry(id);
    if (!surface.renderer || refreshGeometry)
        GenerateRegionSurface(surface);
    UpdateLook(surface);
    m_highlightFadeStart = Time::Now();
    return surface.Object();
}

void GridSurfaces::HideHighlight(SurfaceType type)
{
    // A request for cells leaves a highlighted territory alone, while one for territories clears
    // either kind.
    if (!m_highlighted || (type == SurfaceType::Cell && m_highlighted->type != type))
        return;
    // Cleared before UpdateLook, so that the look is chosen for a surface that is no longer
    // highlighted.
    const SurfaceId id = *std::exchange(m_highlighted, std::nullopt);
    Surface* surface = m_highlightShows ? Find(id) : nullptr;
    if (!surface || !surface->renderer)
        return;
    UpdateLook(*surface);
    // A cell or territory that is not visible may have been shown just for the highlight, so its
    // object is switched off again.
    const bool isVisible =
        id.type == SurfaceType::Cell ? m_cells.CellIsVisible(id.index) : m_territories.TerritoryIsVisible(id.index);
    if (!isVisible)
        surface->Object()->SetActive(false);
}

GameObject* GridSurfaces::highlightedObj() const
{
    const Surface* surface = m_highlighted && m_highlightShows ? Find(*m_highlighted) : nullptr;
    return surface ? surface->Object() : nullptr;
}

void GridSurfaces::UpdateHighlightFade()
{
    if (m_settings.highlightFadeAmount == 0 || !highlightedObj())
        return;
    static const ShaderName fadeAmount = "_FadeAmount", scale = "_Scale";
    const GridSettings& s = m_settings;
    const float time = Time::Now() * s.highlightFadeSpeed;
    Material& material = m_materials.HudMaterial(m_highlighted->type);
    // With a minimum of 0.2 and an amount of 0.8 the length is 0.6, and the value swings between
    // 0.2 and 0.8.
    material.SetFloat(fadeAmount, s.highlightFadeMin + PingPong(time - m_highlightFadeStart,
                                                                s.highlightFadeAmount - s.highlightFadeMin));
    // The small addend keeps the divisor above zero when the minimum and the swing are both 0.
    // Scales from 1 to 1.25 give values from about 1 down to 0.8.
    material.SetFloat(scale,
                      1 / (s.highlightScaleMin + PingPong(time, s.highlightScaleMax - s.highlightScaleMin) + 0.0001f));
    // Find can't fail here, since highlightedObj has already found this surface.
    Find(*m_highlighted)->ApplyMaterialToSurface(&material);
}

}   // namespace grid
