/*
 * Looks up sprites by name, cuts them from textures, writes them out as PNG files and shows them
 * in images. AtlasImage asks its SpriteAsset for a sprite and hands it to an image. Requests that
 * come too early are kept in two members until Start carries them out. The sprites cut by
 * SpriteManager live in a separate table that the whole process shares.
 */
#include "richtext/text/sprite_asset.h"

#include "engine/assets/picture.h"
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"

namespace richtext {

namespace {

Picture PictureOf(const Texture2D& texture, const Rect& rect)
{
    const int width = Narrow<int>(rect.width), height = Narrow<int>(rect.height);
    const std::vector<Color32> pixels = texture.Pixels(Narrow<int>(rect.x), Narrow<int>(rect.y), width, height);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(pixels.data());
    // Four channels of one byte each: a rectangle of 2 by 3 pixels gives 24 bytes.
    return {width, height, 4, {bytes, bytes + pixels.size() * 4}};
}

}   // namespace

void CustomFont::Describe(ClassRecord<CustomFont>& c)
{
    c.Field("font", &CustomFont::font);
}

void SpriteAsset::Describe(ClassRecord<SpriteAsset>& c)
{
    c.Field("listSpriteInfor", &SpriteAsset::listSpriteInfor);
    c.Method("GetSpriteWithName", &SpriteAsset::GetSpriteWithName);
    c.Method("SplitSpriteToPng", &SpriteAsset::SplitSpriteToPng);
}

Sprite* SpriteAsset::GetSpriteWithName(std::string_view name) const
{
    // Compares the entry's name, which may differ from the sprite's own name that
    // AtlasImage::GetSprite returns. Among duplicates the first wins.
    const auto found = std::ranges::find(listSpriteInfor, name, &SpriteInfo::name);
    return found == listSpriteInfor.end() ? nullptr : found->sprite.Get();
}

void SpriteAsset::SplitSpriteToPng() const
{
    const std::string folder = AppFolders::Instance().data + "/temppng/";
    // Walks a copy, so a change to the list meanwhile cannot invalidate the loop. An entry that
    // cannot be written is logged and the rest go on.
    for (const SpriteInfo& entry : std::vector(listSpriteInfor)) {
        const auto* texture = entry.sprite ? dynamic_cast<Texture2D*>(entry.sprite->texture.Get()) : nullptr;
        if (!texture) {
            Log::Warning("SplitSpriteToPng: \"" + entry.name + "\" has no pixels");
        } else if (const std::string name(entry.sprite->Name()); name.find('/') != name.npos) {
            Log::Warning("SplitSpriteToPng: \"" + name + "\" is no file name");
        } else {
            Folder::Create(folder);
            File::Write(folder + name + ".png", EncodePng(PictureOf(*texture, entry.sprite->rect)));
        }
    }
}

Sprite* SpriteManager::LoadFromPathWithTextureInfo(const std::string& name, AssetRef<Texture> texture, float rX,
                                                   float rY, float width, float height, float pX, float pY)
{
    // Allocated once and never destroyed, so it stays usable while other statics are torn down at
    // exit.
    static auto& spriteDict = *new std::unordered_map<std::string, AssetRef<Sprite>>;
    AssetRef<Sprite>& sprite = spriteDict[name];
    // A kept sprite whose texture is gone is replaced under the same name. Rectangle and pivot
    // count only when a sprite is made.
    if (!sprite || !sprite->texture) {
        sprite = Make<Sprite>(std::move(texture), Rect{rX, rY, width, height});
        sprite->pivot = {pX, pY};
    }
    return sprite.Get();
}

void AtlasImage::Describe(ClassRecord<AtlasImage>& c)
{
    c.Field("Atlas", &AtlasImage::Atlas);
    c.Field("SourceImage", &AtlasImage::SourceImage);
    c.Computed("Sprite", &AtlasImage::GetSprite, &AtlasImage::SetSprite);
    c.Method("MakePixelPerfect", &AtlasImage::MakePixelPerfect);
    c.Method("SetAtlas", &AtlasImage::SetAtlas);
}

void AtlasImage::Start()
{
    FindImage();
    if (!m_catche.empty()) {
        // Passed as a copy, since SetSprite may write to m_catche itself.
        SetSprite(m_catche);
        m_catche.clear();
    }
    // Comes after the sprite is set, because the native size depends on it. The request is used up
    // even without an image.
    if (std::exchange(m_catchMakePerfect, false) && SourceImage)
        SourceImage->SetNativeSize();
}

void AtlasImage::FindImage()
{
    if (!SourceImage)
        SourceImage = Object().Get<Image>();
}

std::string AtlasImage::GetSprite() const
{
    if (!SourceImage)
        return "";
    if (!SourceImage->GetSprite())
        throw std::runtime_error("AtlasImage: the image shows no sprite");
    return std::string(SourceImage->GetSprite()->Name());
}

void AtlasImage::SetSprite(std::string name)
{
    FindImage();
    // A name that the atlas lacks passes null to the image. If either part is missing, the name
    // waits, and a later one replaces it.
    if (SourceImage && Atlas)
        SourceImage->SetSprite(Atlas->GetSpriteWithName(name));
    else
        m_catche = std::move(name);
}

void AtlasImage::MakePixelPerfect()
{
    if (SourceImage)
        SourceImage->SetNativeSize();
    else
        m_catchMakePerfect = true;
}

}   // namespace richtext
