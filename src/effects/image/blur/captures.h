#pragma once

#include "effects/image/game_image_effect.h"
#include "engine/render/cameras/camera.h"

// Two effects for cameras that exist only to feed a texture: while one is enabled, its camera's picture doesn't reach the
// screen.
namespace effects {

/// Takes a blurred picture of half the size, once for each request, for windows to lie on. It switches itself off at its
/// start, unless a capture was asked for before.
class ImageEffectUIBlur final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<ImageEffectUIBlur>& c);

    ImageEffectUIBlur() : GameImageEffect("Q7/MobileUIBlur") {}

    /// The scripts' `tempRtLowB`. Asks for a capture of the next picture, and returns the texture that will hold it: null
    /// before the first.
    RenderTexture* RequestCapture();
    /// Takes the request back, and keeps the texture.
    void CancelCapture() { EnableUIBlur = isOpen = false; }
    void SetGray(bool gray);
    void SetCamera(Camera* camera) { cam = camera; }

    void ImageStep(RenderTexture&, const ImageTarget&) override {}

    bool EnableUIBlur = false;   // a capture is wanted
    AssetRef<RenderTexture> TempRtLowB;

    // Only stored.
    bool isOpen = false;
    Handle<Camera> cam;

private:
    void Start() override;
    void Quitting() override;
    bool WantsCapture() const override { return !TempRtLowB || (EnableUIBlur && m_material.GetShader()); }
    void Capture(RenderTexture& source) override;

    bool m_wasRequested = false;
};

/// Takes a picture of an eighth of the size, at its start and for each request. Shaders find it as "_MYGrabTextures".
class ImageGrab final : public ImageEffect
{
public:
    static void Describe(ClassRecord<ImageGrab>& c);

    /// The scripts' `tempRtLowB`. Asks for a grab of the next picture, and returns the texture: null before the first.
    RenderTexture* RequestGrab();
    /// Takes the request back, and gives up the texture.
    void CancelGrab();

    void ImageStep(RenderTexture&, const ImageTarget&) override {}

    bool EnableGrab = false;
    AssetRef<RenderTexture> TempRtLowB;
    Handle<Camera> cam;   // only stored

private:
    void Created() override;
    void Start() override { EnableGrab = true; }
    void Quitting() override { CancelGrab(); }
    bool WantsCapture() const override { return EnableGrab; }
    void Capture(RenderTexture& source) override;
};

}   // namespace effects
