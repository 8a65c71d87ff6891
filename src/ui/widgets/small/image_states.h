#pragma once

#include "engine/canvas/graphics/image.h"

namespace ui {

using namespace engine;

/// Greys the image on its object from its start on, if that shows a sprite.
class GrayImage final : public Component
{
public:
    static void Describe(ClassRecord<GrayImage>& c);

    // None: it makes one of the shader "UI/Grey", or of "UI/Grey Alpha Texture" for a sprite that has such a texture.
    AssetRef<Material> DefaultGrayMaterial;
    AssetRef<Material> ETC1GrayMaterial;
    AssetRef<Material> Normal;

    /// Keeps the image's present material as `Normal`, even the grey one, and greys the image.
    void ResetMaterial();
    /// Greys the image, and sets the grey material for all that share it: 0 grey to 1 coloured, times a colour.
    void SetParameter(float saturation, float red, float green, float blue, float alpha);
    /// Gives the image `Normal` back.
    void ReSetParameter();

private:
    void Start() override { ResetMaterial(); }

    /// Returns the material that the image has got; null without an image that shows a sprite.
    Material* MakeGrey();
};

/// Shows one of two sprites in the image on its object.
class SelectImage final : public Component
{
public:
    static void Describe(ClassRecord<SelectImage>& c);

    // For one that isn't set the image becomes transparent.
    AssetRef<Sprite> Normal;
    AssetRef<Sprite> Select;
    bool SetNative = true;   // the image takes the sprite's size

    /// On an inactive object it shows when that is active again.
    void SetImage(bool select);

private:
    void Start() override { CatchUp(); }
    void Enabled() override { CatchUp(); }

    void CatchUp();

    bool m_isSelected = false;
};

}   // namespace ui
