#pragma once

#include "engine/canvas/graphics/graphic.h"
#include "engine/quads/sprite_geometry.h"

namespace engine {

enum class ImageType
{
    Simple,
    Sliced,
    Tiled,
    Filled
};

/// What the graphics that show a sprite have in common: the sprite, its textures and material, its sizes, and the ways to
/// fill it, which only some of them offer.
class SpriteGraphicBase : public Graphic, public LayoutSource
{
public:
    static void Describe(ClassRecord<SpriteGraphicBase>& c);

    Sprite* GetSprite() const { return m_sprite.Get(); }
    void SetSprite(AssetRef<Sprite> sprite) { SetAndMarkAll(m_sprite, std::move(sprite)); }
    /// The one that is shown: the override while there is one, which is never stored or copied.
    Sprite* ActiveSprite() const { return m_override ? m_override.Get() : m_sprite.Get(); }
    void SetOverrideSprite(AssetRef<Sprite> sprite) { SetAndMarkAll(m_override, std::move(sprite)); }
    bool PreservesAspect() const { return m_preserveAspect; }
    void SetPreserveAspect(bool preserve) { SetAndMarkVertices(m_preserveAspect, preserve); }

    /// Of a sliced or tiled sprite with a border.
    bool FillsCenter() const { return m_fillCenter; }
    void SetFillCenter(bool fill) { SetAndMarkVertices(m_fillCenter, fill); }

    // Of a filled image, see Fill.
    FillMethod GetFillMethod() const { return m_fill.method; }
    void SetFillMethod(FillMethod method) { SetAndMarkVertices(m_fill.method, method); }
    int FillOrigin() const { return m_fill.origin; }
    void SetFillOrigin(int origin) { SetAndMarkVertices(m_fill.origin, origin); }
    float FillAmount() const { return m_fill.amount; }
    void SetFillAmount(float amount) { SetAndMarkVertices(m_fill.amount, Clamp01(amount)); }
    bool FillsClockwise() const { return m_fill.clockwise; }
    void SetFillClockwise(bool clockwise) { SetAndMarkVertices(m_fill.clockwise, clockwise); }

    bool HasBorder() const { return ActiveSprite() && ActiveSprite()->HasBorder(); }
    /// Pixels of the sprite for a unit of the canvas.
    float PixelsPerUnit() const;

    Material* GetMaterial() const override;
    /// The sprite's; without one the material's, else white.
    Texture* MainTexture() const override;
    void SetNativeSize() override;
    /// Prefers the sprite's size.
    LayoutSizes GetLayoutSizes(Axis axis) override;

protected:
    QuadStyle GetStyle() const override;
    /// What the sprite covers of the rectangle.
    Box2 DrawingDimensions(bool preserveAspect) const;
    /// Draws the sprite, or without one a plain quad, which can be filled too.
    void AddImage(VertexList& mesh, ImageType type) const;

    template <class Self>
    static void DescribeFill(ClassRecord<Self>& c)
    {
        c.Property("fillCenter", &Self::FillsCenter, &Self::SetFillCenter);
        c.Property("fillMethod", &Self::GetFillMethod, &Self::SetFillMethod);
        c.Property("fillOrigin", &Self::FillOrigin, &Self::SetFillOrigin);
        c.Property("fillAmount", &Self::FillAmount, &Self::SetFillAmount);
        c.Property("fillClockwise", &Self::FillsClockwise, &Self::SetFillClockwise);
    }

private:
    AssetRef<Sprite> m_sprite;
    AssetRef<Sprite> m_override;
    bool m_preserveAspect = false;
    bool m_fillCenter = true;
    Fill m_fill;
};

/// A sprite; without one a plain quad, which can be filled too.
class Image : public SpriteGraphicBase
{
public:
    static void Describe(ClassRecord<Image>& c);

    ImageType Type() const { return m_type; }
    void SetType(ImageType type) { SetAndMarkAll(m_type, type); }

    /// Sliced or tiled it prefers the size of its border, where it has one.
    LayoutSizes GetLayoutSizes(Axis axis) override;

protected:
    void OnPopulateMesh(VertexList& mesh) override { AddImage(mesh, m_type); }

private:
    ImageType m_type = ImageType::Simple;
};

/// Any texture, such as one that a camera draws into.
class RawImage : public Graphic
{
public:
    static void Describe(ClassRecord<RawImage>& c);

    Texture* GetTexture() const { return m_texture.Get(); }
    void SetTexture(AssetRef<Texture> texture);
    /// The part that is shown; 0 to 1 is the whole texture.
    Rect UvRect() const { return m_uvRect; }
    void SetUvRect(Rect rect);

    Texture* MainTexture() const override;
    void SetNativeSize() override;

protected:
    void OnPopulateMesh(VertexList& mesh) override;

private:
    AssetRef<Texture> m_texture;
    Rect m_uvRect{0, 0, 1, 1};
};

}   // namespace engine
