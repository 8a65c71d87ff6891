#pragma once

#include "engine/render/image/image_effect.h"

namespace engine {

/// A halo around what is bright: the bright part is shrunk level by level from half size on, grown back with each level
/// added, and added to the picture.
struct BloomPyramid
{
    static constexpr int MostLevels = 16;
    /// Of a shader that includes bloom_pyramid.glsl.
    enum Pass
    {
        Prefilter4 = 0,
        Downsample4 = 1,
        UpsampleBox = 2,
        UpBloomBlent = 3
    };

    float threshold = 1;     // the brightness from which on things glow, as the picture has it
    float softKnee = 0.5f;   // 0 to 1: how far below the threshold the glow fades in
    float diffusion = 5;     // up to 10, where the halo spans the picture; each 1 less halves it
    float strength = 1;      // a factor
    Color tint = Color::White();
    Texture* exposure = nullptr;   // its red multiplies the picture before the threshold; none: 1
    RenderFormat format = RenderFormat::Default;

    /// For a picture whose longer side has so many pixels: the whole part is the number of levels (1 to 16), the rest
    /// widens the samples.
    float Levels(int longerSide) const;
    void Draw(RenderTexture& source, const ImageTarget& destination, Material& material) const;
};

/// The plain bloom of a camera.
class CameraBloom final : public ImageEffect
{
public:
    static void Describe(ClassRecord<CameraBloom>& c);

    CameraBloom() : ImageEffect("Hidden/Bloom") {}

    float threshold = 0.9f;    // brightness, 1 is white
    float softKnee = 0.5f;     // 0 to 1
    float radius = 2.5f;       // 1 to 7; each 1 more doubles the halo
    float intensity = 0.7f;    // a factor
    bool highQuality = true;   // more samples, against flicker of small bright things

private:
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return intensity <= 0; }
    bool WantsHighRange() const override { return threshold >= 1; }
    bool ReadsDepth() const override { return false; }
};

}   // namespace engine
