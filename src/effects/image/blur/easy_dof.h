#pragma once

#include "effects/image/game_image_effect.h"
#include "engine/render/cameras/camera.h"

namespace effects {

/// Depth of field: blurs what is nearer or farther than the focus.
class EasyDof final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<EasyDof>& c);

    enum class BlurType
    {
        DiscBlur = 0
    };
    enum class BlurSampleCount
    {
        Low = 0,
        Medium = 1,
        High = 2
    };

    EasyDof() : GameImageEffect("Hidden/Dof/EasyDOFMax") {}

    bool visualizeFocus = false;                // shows the blur's size in place of the picture
    float focalLength = 10;                     // the focus's distance, in world units
    float focalSize = 0.05f;                    // 0 to 2; widens what is sharp
    float aperture = 0.5f;                      // 0 to 1: how fast the blur grows beside the focus
    Handle<engine::Transform> focalTransform;   // the focus follows it, in place of `focalLength`
    float maxBlurSize = 2;                      // from 0.1; a quarter of the largest radius in pixels
    bool highResolution = false;                // blurs at full size, else at half
    BlurType blurType = BlurType::DiscBlur;
    BlurSampleCount blurSampleCount = BlurSampleCount::High;
    bool nearBlur = false;         // the blur of near things reaches over sharp ones
    float foregroundOverlap = 1;   // a factor on that reach

private:
    void Created() override;
    void Start() override;
    void Quitting() override { m_material.Drop(); }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    /// As a share of the far plane's distance.
    float FocalDistance01() const;
    /// Into the picture's alpha.
    void WriteBlurSizes(RenderTexture& picture, Material& material) const;

    Handle<Camera> cachedCamera;
    float internalBlurWidth = 1;
};

}   // namespace effects
