#pragma once

#include "engine/canvas/graphics/image.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/image/image_effect.h"

namespace ui {

using namespace engine;

/// Beside a camera: each time it is enabled, gives a raw image one blurred snapshot of what the camera drew, and
/// disables itself. The picture itself stays as it is.
class UIGaussianBlurLayer final : public ImageEffect
{
public:
    static void Describe(ClassRecord<UIGaussianBlurLayer>& c);

    UIGaussianBlurLayer() : ImageEffect("AAA_Q7/UI/q7_ui_gaussian_blur") {}

    Handle<RawImage> rImg;      // with the snapshot it gets its first colour back, opaque
    int DownSampleNum = 2;      // how often the size is halved
    float BlurSpreadSize = 3;   // pixels of the screen between samples
    int BlurIterations = 3;     // each blurs wider than the one before
    Handle<Camera> m_camera;    // none: the main camera. Without either it takes no snapshot

private:
    void Start() override { SetUp(); }
    void Enabled() override { m_material.Drop(); }
    bool IsIdle() const override { return true; }
    bool WantsCapture() const override { return true; }
    void Capture(RenderTexture& source) override;

    /// Disables it, and returns false, when something is missing.
    bool SetUp();

    std::optional<Color> m_color;
};

/// Beside a camera: raises each channel of its picture to the power of 1 / 2.2.
class UIGammaCorrection final : public ImageEffect
{
public:
    static void Describe(ClassRecord<UIGammaCorrection>& c);

    UIGammaCorrection() : ImageEffect("UI/Gamma Correction") {}
};

}   // namespace ui
