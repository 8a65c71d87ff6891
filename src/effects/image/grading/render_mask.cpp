/*
 * Draws the things on chosen layers into a texture with a replacement shader, and hands that
 * texture to the colour component as its mask. `Enabled` makes a child camera that is switched
 * off, `BeforeDrawing` fits it to the camera about to draw and renders once per layer entry, and
 * `Disabled` destroys camera and texture.
 */
#include "effects/image/grading/render_mask.h"

namespace effects {

void RenderLayer::Describe(ClassRecord<RenderLayer>& c)
{
    c.Name("RenderLayer", "TessaryColor.RenderLayer").Value().Constructor<>();
    c.Field("mask", &RenderLayer::mask);
    c.Field("color", &RenderLayer::color);
}

void TessaryColorRenderMaskBase::Describe(ClassRecord<TessaryColorRenderMaskBase>& c)
{
    c.Field("ClearColor", &TessaryColorRenderMaskBase::ClearColor);
    c.Field("RenderLayers", &TessaryColorRenderMaskBase::RenderLayers);
    c.Field("DebugMask", &TessaryColorRenderMaskBase::DebugMask);
}

void TessaryColorRenderMaskBase::Enabled()
{
    maskCamera = &GameObject::Create("Mask Camera", &Object()).Add<Camera>();
    maskCamera->SetEnabled(false);
    colorEffect = Object().Get<TessaryColorBase>();
    colorMaskShader = Shader::Find("Hidden/RenderMask");
}

void TessaryColorRenderMaskBase::Disabled()
{
    if (maskCamera)
        Destroy(&maskCamera->Object());
    if (maskTexture)
        maskTexture->Destroy();   // the colour component then has none
    maskCamera = nullptr;
    maskTexture = nullptr;
}

void TessaryColorRenderMaskBase::BeforeDrawing(Camera& referenceCamera)
{
    const Rect pixels = referenceCamera.PixelRect();
    const int width = Narrow<int>(pixels.width), height = Narrow<int>(pixels.height);
    if (!maskCamera || !colorEffect || !colorMaskShader || width < 1 || height < 1)
        return;
    // A change of size makes a new texture, and the colour component gets it in the same step.
    if (!maskTexture || maskTexture->Width() != width || maskTexture->Height() != height)
        colorEffect->MaskTexture = maskTexture = Make<RenderTexture>(width, height, 24);

    // The events of its drawing may switch this component off, or change the list.
    Camera& camera = *maskCamera;
    // Must come first, since it would overwrite the settings below.
    camera.CopySettings(referenceCamera);
    camera.target = maskTexture;
    camera.viewport = {0, 0, 1, 1};
    camera.depthTexture = camera.highRange = false;
    camera.clear = CameraClear::Color;
    camera.background = ClearColor;
    // An empty list still gets one turn: the default layer has mask 0, so that turn only clears
    // the texture to `ClearColor`. `Disabled` nulls `maskTexture`, which ends the loop.
    for (std::size_t i = 0; i < std::max<std::size_t>(RenderLayers.size(), 1) && maskTexture; ++i) {
        const RenderLayer layer = i < RenderLayers.size() ? RenderLayers[i] : RenderLayer();
        Shader::Globals().SetColor("_COLORMASK_Color", layer.color);
        camera.layerMask = layer.mask;
        camera.Render(colorMaskShader.Get(), "RenderType");
        // Only the first turn clears; later layers add to the same picture.
        camera.clear = CameraClear::Nothing;
    }
}

}   // namespace effects
