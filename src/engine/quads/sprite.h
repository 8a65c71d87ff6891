#pragma once

#include "engine/quads/vertex_list.h"
#include "engine/render/textures/texture.h"

namespace engine {

/// A part of a texture. Sides are given as left, bottom, right, top, in pixels from the edge of `rect`.
class Sprite final : public Asset
{
public:
    static void Describe(ClassRecord<Sprite>& c);

    Sprite() = default;
    /// An empty `rect` stands for the whole texture, in files too.
    explicit Sprite(AssetRef<Texture> texture, Rect rect = {}, Vector4 border = {});

    AssetRef<Texture> texture;
    AssetRef<Texture> alphaTexture;   // optional: the alpha of `texture`, as grey or as alpha, laid out like it
    Rect rect;                        // pixels of the texture, from its lower left
    Vector2 pivot{0.5f, 0.5f};        // as a part of `rect`
    Vector4 padding;                  // the clear margin that is not drawn; the texture may hold anything there
    Vector4 border;                   // what keeps its size when the sprite is sliced
    float pixelsPerUnit = 100;
    /// The outline's triangles, in pixels from the lower left of `rect`. None: its quad.
    std::vector<Vector2> vertices;
    std::vector<std::uint32_t> triangles;

    Vector2 Size() const { return {rect.width, rect.height}; }
    bool HasBorder() const { return !Identical(border, {}); }
    /// `rect` without the padding.
    Rect TextureRect() const { return Inset(padding).ToRect(); }
    /// Texture coordinates of what is drawn, and of what lies inside the border.
    Box2 OuterUv() const { return ToUv(Inset(padding)); }
    Box2 InnerUv() const { return ToUv(Inset(border)); }
    /// Of a point given like `vertices`.
    Vector2 UvAt(Vector2 point) const;

private:
    Box2 Inset(const Vector4& sides) const;
    Box2 ToUv(const Box2& pixels) const;
    void CoverTexture();
};

/// The sprites that `pack` made of one folder, which share a texture.
class SpriteAtlas final : public Asset
{
public:
    static void Describe(ClassRecord<SpriteAtlas>& c);

    AssetRef<Texture> texture;
    std::vector<AssetRef<Sprite>> sprites;

    /// By the picture's file name, with or without its ending; null when there is none.
    Sprite* GetSprite(std::string_view name) const;
};

void DescribeQuads(Registry& registry);

}   // namespace engine
