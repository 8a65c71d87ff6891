#pragma once

#include "engine/render/image/image_effect.h"

namespace engine {

/// A profile's bloom; see BloomPyramid.
struct PostBloom
{
    static void Describe(ClassRecord<PostBloom>& c);

    float intensity = 1;      // a factor
    float threshold = 0.9f;   // brightness, 1 is white
    float softKnee = 0.5f;    // 0 to 1
    float diffusion = 6;      // 1 to 10
    Color color = Color::White();
};

struct PostRadialBlur
{
    static void Describe(ClassRecord<PostRadialBlur>& c);

    float amount = 0;   // 0 to 1: the share of the way to the picture's middle that a pixel is smeared over
};

/// The settings that a volume brings.
class PostProfile final : public Asset
{
public:
    static void Describe(ClassRecord<PostProfile>& c);

    /// One with the usual values, unless it has one.
    void AddBloom();
    void RemoveBloom() { bloom.reset(); }

    std::optional<PostBloom> bloom;
    PostRadialBlur radialBlur;
};

/// While it is enabled and global, its profile holds for every PostLayer whose mask has its object's layer.
class PostVolume final : public Component
{
public:
    static void Describe(ClassRecord<PostVolume>& c);

    bool isGlobal = false;
    AssetRef<PostProfile> profile;

private:
    void Enabled() override;
    void Disabled() override;
};

/// Applies the volumes' profiles to its camera: the bloom of the one that was enabled last, and the strongest radial
/// blur. Without either it costs nothing.
class PostLayer final : public ImageEffect
{
public:
    static void Describe(ClassRecord<PostLayer>& c);

    PostLayer() : ImageEffect("Hidden/Bloom") {}

    std::uint32_t volumeLayers = 0;

    // Kept for scripts and scenes; they don't change the picture.
    Handle<engine::Transform> volumeTrigger;
    int antialiasing = 0;   // 0: none
    bool stopsNaN = true;

private:
    struct Settings
    {
        const PostBloom* bloom = nullptr;
        float blur = 0;
    };
    Settings Gather() const;

    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override;
    bool WantsHighRange() const override;
    void Blur(RenderTexture& source, const ImageTarget& destination, float amount);

    EffectMaterial m_blur{"Hidden/Post/RadialBlur"};
};

/// Grades a camera's picture by a colour table, see lookup.glsl.
class GradingEffect final : public ImageEffect
{
public:
    static void Describe(ClassRecord<GradingEffect>& c);

    GradingEffect() : ImageEffect("Hidden/Post/Grading") {}

    AssetRef<Texture> lut;    // one that is no strip of square slices changes nothing
    float contribution = 1;   // 0 to 1
    bool useLut = false;

private:
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !useLut || !lut || !IsColorTable(*lut) || !(contribution > 0); }
};

class EnhancementProfile final : public Asset
{
public:
    static void Describe(ClassRecord<EnhancementProfile>&) {}
};

/// Keeps what scripts set for a camera's screen enhancement; it doesn't change the picture.
class ScreenEnhancement final : public Component
{
public:
    static void Describe(ClassRecord<ScreenEnhancement>& c);

    enum class Quality
    {
        BestQuality = 0,
        BestPerformance = 1
    };

    AssetRef<EnhancementProfile> profile;
    Quality quality = Quality::BestQuality;
};

void DescribePost(Registry& registry);

}   // namespace engine
