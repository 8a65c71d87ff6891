#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/textures/texture.h"

// What map tools leave in a scene when they tint trees.
namespace world {

using namespace engine;

/// A colour, or a picture, over the area of the BoxCollider beside it.
class TextureOverlay final : public Component
{
public:
    static void Describe(ClassRecord<TextureOverlay>& c);

    /// Heights don't count. White outside the box, whose size is read once. Throws without a box.
    engine::Color GetColorByWorldPos(const Vector3& position);

    engine::Color Color;
    AssetRef<Texture2D> ColorTexture;
    bool UseTexture = true;
    float Weight = 1;   // a factor on either

private:
    std::optional<Vector3> m_size;
};

class OverlayPreview final : public Component
{
public:
    static void Describe(ClassRecord<OverlayPreview>&) {}
};

class TerrainTreePaintExtend final : public Component
{
public:
    static void Describe(ClassRecord<TerrainTreePaintExtend>&) {}
};

}   // namespace world
