#pragma once

#include "effects/image/game_image_effect.h"

namespace effects {

/// A cheap bloom at quarter size. It switches itself off at its start: enable it and set `EnableBloom` afterwards.
class ImageEffectBloom final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<ImageEffectBloom>& c);

    ImageEffectBloom() : GameImageEffect("Lumen Crest/MobileBloom") {}

    Color _color{0, 0, 0, 0};   // mixed into the halo
    float intensity = 0.35f;    // 0 to 1: what is brighter than 1 less this glows
    float colorMixBlend = 1;    // 0 to 4, where the halo has `_color` alone
    bool EnableBloom = false;

private:
    void Start() override;
    void Disabled() override { m_material.Drop(); }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !EnableBloom; }
    bool ReadsDepth() const override { return false; }
};

}   // namespace effects
