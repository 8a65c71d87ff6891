#pragma once

#include "engine/render/cameras/draw_events.h"
#include "engine/render/image/command_buffer.h"
#include "engine/render/image/image_effect.h"

// Three components that scenes put on a camera for the look of the whole world.
namespace effects {

using namespace engine;

/// A bloom with one colour for the scene and another for what is brighter than white. Its textures follow the size that
/// the screen had when it was enabled.
class QXV_HDRBloom final : public ImageEffect
{
public:
    static void Describe(ClassRecord<QXV_HDRBloom>& c);

    /// Sets `range`, too.
    void SetBloomRange(float value);

    void ImageStep(RenderTexture& source, const ImageTarget& destination) override;

    float threshold = 0.3f;   // brightness, 1 is white
    float bloomRange = 3;
    // Their alpha is the strength.
    Color sceneBloomColor{114 / 255.0f, 173 / 255.0f, 51 / 255.0f, 15 / 255.0f};
    Color effectBloomColor{1, 1, 1, 0.5f};
    float range = 1;   // the blur's radius

private:
    void Enabled() override;
    void Disabled() override;
    bool WantsHighRange() const override { return true; }

    EffectMaterial gaussianBlur_Material{"Hidden/QXV/GaussianBlur"};
    EffectMaterial bloom_Material{"Hidden/QXV/Bloom"};
    EffectMaterial DownSample_Material{"Hidden/QXV/DownSample"};
    BorrowedTexture downRT, bloomRT;    // half the screen
    BorrowedTexture tempRT1, tempRT2;   // a quarter
};

/// Colour adjustment and a colour table. Draws nothing until `colorGradingShader` is set: "Hidden/QXV/ColorGrading".
class QXV_ColorGrading final : public ImageEffect
{
public:
    static void Describe(ClassRecord<QXV_ColorGrading>& c);

    bool useColorAdjustment = false;
    float hue = 0;          // degrees
    float saturation = 1;   // factors
    float contrast = 1;
    float brightness = 1;
    bool useLut = false;
    float lutScale = 1;           // 0 to 1
    AssetRef<Texture2D> lutTex;   // without a valid one, the table is off

private:
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !m_material.GetShader(); }
};

/// Copies the picture after the opaque things into the global texture "_ScreenTex", for transparent things to sample.
class QXVScreenGain final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<QXVScreenGain>& c);

    int downSample = 1;   // divides the screen's size, from the next enabling on

private:
    void Enabled() override;
    void Disabled() override;
    void BeforeDrawing(Camera& camera) override;

    CommandBuffer opaqueBuffer{"Opaque Buffer"};
    BorrowedTexture opaqueRT;
};

}   // namespace effects
