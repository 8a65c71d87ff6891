/*
 * Plays a colour animation in timed cycles. Step turns the time since the cycle began into a share
 * from 0 to 1, which ColorAt maps to a colour by style. Finish swaps the running cycle for a last
 * one through the same start time, duration and count.
 */
#include "grid/drawing/surface_fader.h"

#include "engine/core/frame.h"

namespace grid {

SurfaceFader::SurfaceFader(const FaderOptions& options, AssetRef<Material> fadeMaterial)
    : m_fadeMaterial(std::move(fadeMaterial)), m_style(options.style), m_color(options.color),
      m_initialColor(m_fadeMaterial->MainColor()), m_startTime(Time::Now()), m_duration(options.duration + 0.0001f),
      m_repetitions(options.repetitions)
{}

void SurfaceFader::Finish(float fadeOutDuration)
{
    m_repetitions = 0;
    m_startTime = Time::Now();
    m_duration = fadeOutDuration;
    // At 0 the style stays, and the next Step finds the cycle over.
    if (fadeOutDuration > 0)
        m_style = FADER_STYLE::FadeOut;
}

Color SurfaceFader::Step()
{
    const float elapsed = Time::Now() - m_startTime;
    if (elapsed < m_duration)
        return ColorAt(elapsed / m_duration);
    // The count includes the running cycle: 3 goes to 2, then 1, and ends there.
    m_isOver = m_repetitions <= 1;
    m_repetitions -= !m_isOver;
    m_startTime = Time::Now();
    return m_isOver && !FadesOut() ? m_initialColor : ColorAt(1);
}

Color SurfaceFader::ColorAt(float share) const
{
    switch (m_style) {
    case FADER_STYLE::FadeOut:
        return {m_color.r, m_color.g, m_color.b, Clamp01(1 - share)};
    case FADER_STYLE::Blink:
        return Lerp(m_color, m_initialColor, std::abs(2 * share - 1));
    case FADER_STYLE::Flash:
        return Lerp(m_color, m_initialColor, share);
    default:
        return m_color;
    }
}

}   // namespace grid
