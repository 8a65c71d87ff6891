/*
 * Builds the meshes and picks the textures, materials and sizes of graphics that show a sprite or
 * a bare texture. Setters store a value and set marks; the mesh and the style are worked out
 * afresh from the active sprite or texture when a mark is served. Sprite sizes and borders pass
 * from pixels to canvas units through PixelsPerUnit, for drawing and layout alike. RawImage shares
 * the texture fallback and the sizing helper with the sprite graphics.
 */
#include "engine/canvas/graphics/image.h"

#include "engine/canvas/canvas.h"

namespace engine {

namespace {

/// `wanted`, else the material's, else white.
Texture* FirstTexture(Texture* wanted, const Material* material)
{
    Texture* texture = wanted ? wanted : material ? material->MainTexture() : nullptr;
    return texture ? texture : &WhiteQuadTexture();
}

// With both anchors in one place the size delta is the size itself, so the parent's size no longer
// plays a part.
void SetFixedSize(RectTransform& rect, Vector2 size)
{
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetSizeDelta(size);
}

}   // namespace

void SpriteGraphicBase::Describe(ClassRecord<SpriteGraphicBase>& c)
{
    using S = SpriteGraphicBase;
    c.Parent<Graphic>();
    c.Property("sprite", &S::GetSprite, &S::SetSprite);
    c.Computed("overrideSprite", &S::ActiveSprite, &S::SetOverrideSprite);
    c.Property("preserveAspect", &S::PreservesAspect, &S::SetPreserveAspect);
    c.Property("hasBorder", &S::HasBorder);
    c.Property("pixelsPerUnit", &S::PixelsPerUnit);
    c.Property("preferredWidth", [](S& s) { return s.GetLayoutSizes(Axis::Horizontal).preferred; });
    c.Property("preferredHeight", [](S& s) { return s.GetLayoutSizes(Axis::Vertical).preferred; });
}

// A sprite with twice the canvas's reference density gives 2, so 64 of its pixels take 32 units.
// Without a sprite, or with a density of 0 or less, the result is 1, so that callers can divide by
// it.
float SpriteGraphicBase::PixelsPerUnit() const
{
    const Sprite* sprite = ActiveSprite();
    return sprite && sprite->pixelsPerUnit > 0 ? sprite->pixelsPerUnit / Canvas::ReferencePixelsPerUnit : 1;
}

// A material that was set wins even when the sprite has a separate alpha texture; GetStyle still
// passes that texture on.
Material* SpriteGraphicBase::GetMaterial() const
{
    const Sprite* sprite = ActiveSprite();
    return !OwnMaterial() && sprite && sprite->alphaTexture ? &AlphaTextureQuadMaterial() : Graphic::GetMaterial();
}

// A sprite without a texture shows white: the material's texture is considered only when there is
// no sprite.
Texture* SpriteGraphicBase::MainTexture() const
{
    const Sprite* sprite = ActiveSprite();
    return sprite ? FirstTexture(sprite->texture.Get(), nullptr) : FirstTexture(nullptr, OwnMaterial());
}

QuadStyle SpriteGraphicBase::GetStyle() const
{
    return {GetMaterial(), MainTexture(), ActiveSprite() ? ActiveSprite()->alphaTexture.Get() : nullptr};
}

void SpriteGraphicBase::SetNativeSize()
{
    if (const Sprite* sprite = ActiveSprite()) {
        SetFixedSize(GetRectTransform(), sprite->Size() / PixelsPerUnit());
        SetAllDirty();
    }
}

LayoutSizes SpriteGraphicBase::GetLayoutSizes(Axis axis)
{
    const Vector2 size = ActiveSprite() ? ActiveSprite()->Size() / PixelsPerUnit() : Vector2();
    return {0, Along(size, axis), -1};
}

Box2 SpriteGraphicBase::DrawingDimensions(bool preserveAspect) const
{
    return DrawingBox(ActiveSprite(), PixelAdjustedRect(), preserveAspect, GetRectTransform().Pivot());
}

void SpriteGraphicBase::AddImage(VertexList& mesh, ImageType type) const
{
    const Sprite* sprite = ActiveSprite();
    const Color32 color = ToColor32(GetColor());
    const Box2 uv = sprite ? sprite->OuterUv() : Box2::Unit();
    // Sliced and tiled need a sprite and ignore the aspect setting; without one they fall through
    // to the plain quad. Filled needs none, as it can work on the unit UV box.
    if (type == ImageType::Filled)
        AddFilled(mesh, DrawingDimensions(PreservesAspect()), uv, m_fill, color);
    else if (type == ImageType::Sliced && sprite)
        AddSliced(mesh, *sprite, PixelAdjustedRect(), PixelsPerUnit(), m_fillCenter, color);
    else if (type == ImageType::Tiled && sprite)
        AddTiled(mesh, *sprite, PixelAdjustedRect(), PixelsPerUnit(), m_fillCenter, color);
    else
        mesh.AddQuad(DrawingDimensions(PreservesAspect()), uv, color);
}

void Image::Describe(ClassRecord<Image>& c)
{
    c.Parent<SpriteGraphicBase>();
    c.Property("type", &Image::Type, &Image::SetType);
    DescribeFill(c);
}

LayoutSizes Image::GetLayoutSizes(Axis axis)
{
    if ((m_type != ImageType::Sliced && m_type != ImageType::Tiled) || !HasBorder())
        return SpriteGraphicBase::GetLayoutSizes(axis);
    // HasBorder has made sure of an active sprite. Side borders of 10 and 20 pixels at 2 pixels
    // per unit give 5 + 10 = 15 units.
    const Vector4 border = ActiveSprite()->border / PixelsPerUnit();
    return {0, axis == Axis::Horizontal ? border.x + border.z : border.y + border.w, -1};
}

void RawImage::Describe(ClassRecord<RawImage>& c)
{
    c.Parent<Graphic>();
    c.Property("texture", &RawImage::GetTexture, &RawImage::SetTexture);
    c.Property("uvRect", &RawImage::UvRect, &RawImage::SetUvRect);
}

void RawImage::SetTexture(AssetRef<Texture> texture)
{
    // The mesh depends on the rectangle, the UVs and the colour, not on the texture, so the
    // vertices can stay.
    if (Assign(m_texture, std::move(texture)))
        SetMaterialDirty();
}

void RawImage::SetUvRect(Rect rect)
{
    // An infinite or NaN part makes the sum non-finite, so one test covers all four; such a
    // rectangle is dropped and the old one stays.
    if (!std::isfinite(rect.x + rect.y + rect.width + rect.height) || Box2::Of(rect) == Box2::Of(m_uvRect))
        return;
    m_uvRect = rect;
    SetVerticesDirty();
}

Texture* RawImage::MainTexture() const
{
    return FirstTexture(m_texture.Get(), OwnMaterial());
}

void RawImage::SetNativeSize()
{
    if (m_texture) {
        // A texture 256 pixels wide with a UV width of 0.5 becomes 128 units wide.
        SetFixedSize(GetRectTransform(), {std::round(static_cast<float>(m_texture->Width()) * m_uvRect.width),
                                          std::round(static_cast<float>(m_texture->Height()) * m_uvRect.height)});
    }
}

void RawImage::OnPopulateMesh(VertexList& mesh)
{
    mesh.AddQuad(Box2::Of(PixelAdjustedRect()), Box2::Of(m_uvRect), ToColor32(GetColor()));
}

}   // namespace engine
