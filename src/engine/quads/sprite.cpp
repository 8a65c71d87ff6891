/*
 * Gives sprites and atlases to the registry and turns pixel boxes of a texture into texture
 * coordinates. Inset takes margins off `rect`, still in pixels, and ToUv divides by the texture's
 * size; the outer and inner coordinates and UvAt all end there. CoverTexture has to run once
 * texture and `rect` are both set, so the constructor calls it and so does the AfterLoad hook.
 */
#include "engine/quads/sprite.h"

namespace engine {

void Sprite::Describe(ClassRecord<Sprite>& c)
{
    c.Field("texture", &Sprite::texture);
    c.Field("alphaTexture", &Sprite::alphaTexture);
    c.Field("rect", &Sprite::rect);
    c.Field("pivot", &Sprite::pivot);
    c.Field("padding", &Sprite::padding);
    c.Field("border", &Sprite::border);
    c.Field("pixelsPerUnit", &Sprite::pixelsPerUnit);
    c.Field("vertices", &Sprite::vertices);
    c.Field("triangles", &Sprite::triangles);
    c.Property("textureRect", &Sprite::TextureRect);
    c.Static("Create",
             [](Texture& texture, Rect rect, std::optional<Vector2> pivot, std::optional<float> pixelsPerUnit) {
                 auto sprite = Make<Sprite>(&texture, rect);
                 sprite->pivot = pivot.value_or(sprite->pivot);
                 sprite->pixelsPerUnit = pixelsPerUnit.value_or(sprite->pixelsPerUnit);
                 return sprite;
             });
    c.AfterLoad([](Sprite& sprite) { sprite.CoverTexture(); });
}

Sprite::Sprite(AssetRef<Texture> texture, Rect rect, Vector4 border)
    : texture(std::move(texture)), rect(rect), border(border)
{
    CoverTexture();
}

void Sprite::CoverTexture()
{
    // Both sides must be 0; a rect with just one side of 0 stays as it is.
    if (texture && rect.width == 0 && rect.height == 0)
        rect = {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
}

Box2 Sprite::Inset(const Vector4& sides) const
{
    return {{rect.x + sides.x, rect.y + sides.y}, {rect.x + rect.width - sides.z, rect.y + rect.height - sides.w}};
}

Box2 Sprite::ToUv(const Box2& pixels) const
{
    if (!texture)
        return {};
    // At least 1, so that a texture without a size causes no division by 0.
    const auto width = static_cast<float>(std::max(texture->Width(), 1));
    const auto height = static_cast<float>(std::max(texture->Height(), 1));
    return {{pixels.min.x / width, pixels.min.y / height}, {pixels.max.x / width, pixels.max.y / height}};
}

Vector2 Sprite::UvAt(Vector2 point) const
{
    return ToUv({{rect.x + point.x, rect.y + point.y}, {}}).min;
}

void SpriteAtlas::Describe(ClassRecord<SpriteAtlas>& c)
{
    c.Field("texture", &SpriteAtlas::texture);
    c.Field("sprites", &SpriteAtlas::sprites);
    c.Method("GetSprite", &SpriteAtlas::GetSprite);
}

Sprite* SpriteAtlas::GetSprite(std::string_view name) const
{
    auto found = std::ranges::find_if(sprites, [&](const AssetRef<Sprite>& sprite) {
        const std::string_view own = sprite ? std::string_view(sprite->Name()) : "";
        // A name without a dot is compared whole, as substr then cuts nothing. "a.b.png" answers
        // to "a.b.png" and "a.b", not to "a". Empty entries are passed over, even when `name` is
        // empty.
        return sprite && (own == name || own.substr(0, own.rfind('.')) == name);
    });
    return found == sprites.end() ? nullptr : found->Get();
}

void DescribeQuads(Registry& registry)
{
    registry.Class<Sprite>().Class<SpriteAtlas>();
}

}   // namespace engine
