#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"

namespace effects {

using namespace engine;

/// Scrolls the main texture of the renderer beside it with the game time. It disables itself when there is none.
class UVAnim final : public Component
{
public:
    static void Describe(ClassRecord<UVAnim>& c);

    float scrollSpeed_X = 0.5f;   // textures a second
    float scrollSpeed_Y = 0.5f;

private:
    void Start() override;
    void Update(float dt) override;

    AssetRef<Material> mat;
};

/// Plays the cells of a sheet, row by row from the top, on the renderer beside it; see "Lumen Crest/SpriteSheet". A sheet
/// without cells or speed doesn't play.
class AssistSpriteShaderaa final : public Component
{
public:
    static void Describe(ClassRecord<AssistSpriteShaderaa>& c);

    int amountX = 0;         // columns
    int amountY = 0;         // rows
    float Speed = 10;        // cells a second
    bool playOnce = false;   // the last cell deactivates the object
    float delayTime = 0;     // seconds before the first cell

    /// From the first cell, unless it plays already. Whenever its object is switched on, it does so by itself.
    void Play();

private:
    void Start() override;
    void Enabled() override { Play(); }
    void Destroyed() override { Destroy(mMaterial.Get()); }

    bool CanPlay() const { return mMaterial && amountX > 0 && amountY > 0 && Speed > 0; }
    Job PlayCells();

    AssetRef<Material> mMaterial;   // none before the start
    JobHandle m_playing;
};

/// Lets the camera beside it draw into a small texture of 16 bits a pixel.
class EffectTexture final : public Component
{
public:
    static void Describe(ClassRecord<EffectTexture>& c);

    static constexpr int LargestSide = 1024;

    /// In place of the one before. Throws for a side below 1; does nothing without a camera.
    void CreateTexture();

    int width = 512;   // pixels; CreateTexture cuts both to LargestSide
    int height = 512;
    bool supportDepthBuffer = false;

private:
    void Destroyed() override { ReleaseTexture(); }
    void ReleaseTexture();

    AssetRef<RenderTexture> TempA;
    Handle<Camera> cam;
};

struct ArtMaterialData
{
    static void Describe(ClassRecord<ArtMaterialData>& c);

    std::string name;
    float value = 0;
    Vector2 offset;
    Color color;
};

/// For artists: at its start it logs which of the names the material beside it has, with or without a leading "_". It
/// applies nothing.
class ArtMaterial final : public Component
{
public:
    static void Describe(ClassRecord<ArtMaterial>& c);

    std::vector<ArtMaterialData> propertyNames;

private:
    void Start() override;
};

}   // namespace effects
