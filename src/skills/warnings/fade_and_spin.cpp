/*
 * Fades the alpha of a material and turns a transform, a step each frame. A fade request stores
 * both colours and the start time. While the fade runs, each step works out the alpha from the
 * time passed, until the end colour is set and the start time marks the fade as over.
 */
#include "skills/warnings/fade_and_spin.h"

#include "engine/core/frame.h"
#include "foundation/maths/float_extension.h"

namespace skills {

using foundation::FloatExtension;

void FadeAndSpin::FadeColorAlpha(Material* material, float alphaVal, float fadeTime)
{
    const Color start = material ? material->MainColor() : Color::White();
    m_stColorFadeCtx = {start, {start.r, start.g, start.b, alphaVal}, Time::Now()};
    m_fColorFadeTime = fadeTime;
    if (material && FloatExtension::IsLessOrEqual(fadeTime, 0))
        EndFade(*material);
}

void FadeAndSpin::Step(Material* material, Transform& transform, float dt)
{
    const auto& [start, end, startTime] = m_stColorFadeCtx;
    if (material && FloatExtension::IsGreater(startTime, 0)) {
        const float elapsed = Time::Now() - startTime;
        if (elapsed < m_fColorFadeTime) {
            // From alpha 1 to 0 in 2 s, 0.5 s is 0.25 of the way and gives 0.75.
            const float alpha = Lerp(start.a, end.a, FloatExtension::Div(elapsed, m_fColorFadeTime));
            material->SetMainColor({end.r, end.g, end.b, alpha});
        } else {
            EndFade(*material);
        }
    }
    const float turn = dt * m_fRotateDegSpeed;
    if (!FloatExtension::IsZero(m_fRotateDegSpeed) && IsFinite(turn))
        transform.Rotate({0, turn, 0}, true);
}

void FadeAndSpin::EndFade(Material& material)
{
    material.SetMainColor(m_stColorFadeCtx.endColor);
    // Fails the test for above 0 in Step, which then leaves the colour alone.
    m_stColorFadeCtx.startTime = -1;
}

}   // namespace skills
