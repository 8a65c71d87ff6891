#pragma once

#include "engine/core/scene/transform.h"
#include "engine/render/shaders/material.h"

namespace skills {

using namespace engine;

struct ColorFadeContext
{
    Color startColor = Color::White();
    Color endColor = Color::White();
    float startTime = -1;   // game seconds; not above 0: there is no fade
};

/// What round warnings share: they fade the alpha of a material's "_Color", and turn about the vertical.
class FadeAndSpin
{
public:
    /// From the present colour; at once when `fadeTime` (seconds) isn't above 0. The material may be null.
    void FadeColorAlpha(Material* material, float alphaVal, float fadeTime);
    /// One frame of both.
    void Step(Material* material, Transform& transform, float dt);

    float m_fRotateDegSpeed = 0;   // degrees a second

private:
    void EndFade(Material& material);

    float m_fColorFadeTime = 2;   // seconds
    ColorFadeContext m_stColorFadeCtx;
};

}   // namespace skills
