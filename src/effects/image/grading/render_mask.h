#pragma once

#include "effects/image/grading/color_effect.h"
#include "engine/render/cameras/draw_events.h"

namespace effects {

/// The things on some layers, and their colour in the mask.
struct RenderLayer
{
    static void Describe(ClassRecord<RenderLayer>& c);

    std::uint32_t mask = 0;
    Color color{0, 0, 0, 0};
};

/// Draws the `MaskTexture` of the colour component beside it, before each picture of their camera.
class TessaryColorRenderMaskBase : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<TessaryColorRenderMaskBase>& c);

    Color ClearColor = Color::Black();
    std::vector<RenderLayer> RenderLayers;
    bool DebugMask = false;   // only stored

private:
    void Enabled() override;
    void Disabled() override;
    void BeforeDrawing(Camera& referenceCamera) override;

    Handle<Camera> maskCamera;   // on a child; it draws only by hand
    Handle<TessaryColorBase> colorEffect;
    AssetRef<RenderTexture> maskTexture;
    AssetRef<Shader> colorMaskShader;
};

class TessaryColorRenderMask final : public TessaryColorRenderMaskBase
{
public:
    static void Describe(ClassRecord<TessaryColorRenderMask>& c) { c.Parent<TessaryColorRenderMaskBase>(); }
};

}   // namespace effects
