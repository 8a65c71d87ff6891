#pragma once

#include "engine/assets/kept_component.h"
#include "engine/canvas/graphics/image.h"
#include "engine/text/font.h"

// Fonts and named sprites, shipped on templates.
namespace richtext {

using namespace engine;

class CustomFont final : public Component
{
public:
    static void Describe(ClassRecord<CustomFont>& c);

    AssetRef<Font> font;
};

struct SpriteInfo
{
    int ID = 0;
    std::string name;
    AssetRef<Sprite> sprite;
};

/// An atlas that is put together by hand.
class SpriteAsset final : public Component
{
public:
    static void Describe(ClassRecord<SpriteAsset>& c);

    std::vector<SpriteInfo> listSpriteInfor;

    /// Of the first entry with exactly that name; null when there is none.
    Sprite* GetSpriteWithName(std::string_view name) const;
    /// For developers: writes each sprite to "temppng/NAME.png" in the data folder, NAME being the sprite's own.
    void SplitSpriteToPng() const;
};

/// Keeps the sprites that were cut from textures, by name.
struct SpriteManager
{
    /// The sprite of that name while its texture exists, whatever the other arguments; else a new one. The rectangle
    /// is in pixels, the pivot a part of it.
    static Sprite* LoadFromPathWithTextureInfo(const std::string& name, AssetRef<Texture> texture, float rX, float rY,
                                               float width, float height, float pX, float pY);
};

/// Shows a sprite of a SpriteAsset in an image. What is asked for before both are there is done when it starts.
class AtlasImage final : public Component
{
public:
    static void Describe(ClassRecord<AtlasImage>& c);

    KeptComponent<SpriteAsset> Atlas;
    Handle<Image> SourceImage;   // none: that of its own object

    /// The own name of the sprite that is shown. "" without an image; throws when the image shows none.
    std::string GetSprite() const;
    void SetSprite(std::string name);
    void MakePixelPerfect();
    void SetAtlas(KeptComponent<SpriteAsset> atlas) { Atlas = atlas; }

private:
    void Start() override;
    void FindImage();

    std::string m_catche;   // the name that waits
    bool m_catchMakePerfect = false;
};

}   // namespace richtext

template <>
struct engine::Marshal<richtext::SpriteInfo> : MarshalFields<richtext::SpriteInfo>
{
    using T = richtext::SpriteInfo;
    static constexpr auto fields =
        std::tuple(NamedField{"ID", &T::ID}, NamedField{"name", &T::name}, NamedField{"sprite", &T::sprite});
};
