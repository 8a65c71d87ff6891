#pragma once

#include "engine/render/shaders/material.h"

#include <optional>

namespace grid {

using namespace engine;

enum class FADER_STYLE
{
    FadeOut,    // the colour, from opaque to nothing
    Blink,      // to the colour and back
    Flash,      // from the colour back
    ColorTemp   // the colour, for the time
};

struct FaderOptions
{
    FADER_STYLE style = FADER_STYLE::Blink;
    Color color;
    float duration = 2;   // seconds of one cycle
    int repetitions = 1;
    Color initialColor;   // of a cell; without alpha: its present one
};

/// One animation of a surface's colour. The grid steps it, also while the surface is switched off.
class SurfaceFader
{
public:
    /// Starts now, from the material's colour.
    SurfaceFader(const FaderOptions& options, AssetRef<Material> fadeMaterial);

    /// Ends it with the next step, or after fading out over so many seconds.
    void Finish(float fadeOutDuration);
    /// The colour to show now.
    Color Step();

    bool IsOver() const { return m_isOver; }
    bool FadesOut() const { return m_style == FADER_STYLE::FadeOut; }
    Material* fadeMaterial() const { return m_fadeMaterial.Get(); }

private:
    Color ColorAt(float share) const;

    AssetRef<Material> m_fadeMaterial;
    FADER_STYLE m_style;
    Color m_color;
    Color m_initialColor;
    float m_startTime;   // of this cycle
    float m_duration;
    int m_repetitions;
    bool m_isOver = false;
};

}   // namespace grid
