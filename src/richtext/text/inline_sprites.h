/*
 * Declares a small tree of data and the components next to it: an InlineSpriteAsset holds groups,
 * a group holds SpriteInfor entries, and a SpriteGraphic points to such an asset to get its
 * texture. The classes list their fields in Describe, while SpriteInfor does so in the Marshal
 * specialisation at the end.
 */
#pragma once

#include "engine/assets/text_asset.h"
#include "engine/canvas/graphics/graphic.h"
#include "engine/quads/sprite.h"

// What templates store about sprites inside of text. Of all this the client reads only a SpriteGraphic's texture.
namespace richtext {

using namespace engine;

struct SpriteInfor
{
    int ID = 0;
    std::string name;
    Vector2 pivot;
    Rect rect;
    AssetRef<Sprite> sprite;
    std::string tag;
    std::vector<Vector2> uv;
};

struct SpriteInforGroup
{
    static void Describe(ClassRecord<SpriteInforGroup>& c);

    std::string tag;
    std::vector<SpriteInfor> listSpriteInfor;
    float width = 1;
    float size = 24;
};

class InlineSpriteAsset final : public Asset
{
public:
    static void Describe(ClassRecord<InlineSpriteAsset>& c);

    int ID = 0;
    bool _IsStatic = false;
    // May be null; SpriteGraphic then falls back to the texture of Graphic.
    AssetRef<Texture> texSource;
    std::vector<SpriteInforGroup> listSpriteGroup;
};

/// A quad with the asset's texture. Being enabled or resized doesn't rebuild it.
class SpriteGraphic final : public Graphic
{
public:
    static void Describe(ClassRecord<SpriteGraphic>& c);

    AssetRef<InlineSpriteAsset> m_spriteAsset;

    Texture* MainTexture() const override;

private:
    void Enabled() override;
    void RectChanged() override {}
    void Start() override;
};

class InlineManager final : public Component
{
public:
    static void Describe(ClassRecord<InlineManager>& c);

    // Only described here; InlineText has its own field of this name and reads that one.
    AssetRef<TextAsset> emojiContent;
};

}   // namespace richtext

template <>
struct engine::Marshal<richtext::SpriteInfor> : MarshalFields<richtext::SpriteInfor>
{
    using T = richtext::SpriteInfor;
    // A field added to SpriteInfor has to be added here too, or it isn't marshalled.
    static constexpr auto fields =
        std::tuple(NamedField{"ID", &T::ID}, NamedField{"name", &T::name}, NamedField{"pivot", &T::pivot},
                   NamedField{"rect", &T::rect}, NamedField{"sprite", &T::sprite}, NamedField{"tag", &T::tag},
                   NamedField{"uv", &T::uv});
};
