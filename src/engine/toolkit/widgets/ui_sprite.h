#pragma once

#include "engine/quads/sprite_geometry.h"
#include "engine/toolkit/widgets/ui_atlas.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

enum class UISpriteType
{
    Simple,
    Sliced,   // the border keeps its size
    Tiled,
    Filled
};

/// Shows a sprite of an atlas, a pixel to a unit. Without one it draws nothing.
class UISprite : public UIWidget
{
public:
    static void Describe(ClassRecord<UISprite>& c);

    UIAtlas* Atlas() const { return m_atlas.Get(); }
    void SetAtlas(UIAtlas* atlas);
    const std::string& SpriteName() const { return m_spriteName; }
    void SetSpriteName(std::string_view name) { Change(m_spriteName, name); }
    /// Null when the atlas has none of that name.
    Sprite* AtlasSprite() const;

    UISpriteType Type() const { return m_type; }
    void SetType(UISpriteType type) { Change(m_type, type); }
    /// Fills start at the left or the bottom; the full circle at the top, clockwise.
    void SetFillDirection(FillMethod direction) { Change(m_fillDirection, direction); }
    /// 0 to 1.
    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount);

    /// Takes the sprite's own size, too.
    void MakePixelPerfect() override;

private:
    template <auto Member>
    static void DescribeMember(ClassRecord<UISprite>& c, const char* name);

    QuadStyle OnFill(VertexList& list) override;
    std::uint64_t SourceStamp() override;
    Box2 Customized(const Box2& uv) const;

    KeptComponent<UIAtlas> m_atlas;
    std::string m_spriteName;
    UISpriteType m_type = UISpriteType::Simple;
    FillMethod m_fillDirection = FillMethod::Radial360;
    float m_fillAmount = 1;
    // With the flag, the sprite's texture rectangles are shifted by the offsets and their sizes scaled.
    bool m_isCustomUV = false;
    float m_customUScale = 0;
    float m_customVScale = 0;
    float m_customUOffset = 0;
    float m_customVOffset = 0;
};

/// Shows a texture, or a part of it; white without one.
class UITexture : public UIWidget
{
public:
    static void Describe(ClassRecord<UITexture>& c);

    Texture* MainTexture() const { return m_mainTexture.Get(); }
    void SetMainTexture(AssetRef<Texture> texture) { Change(m_mainTexture, std::move(texture)); }
    /// None: the built-in one.
    Material* GetMaterial() const { return m_ownMaterial.Get(); }
    void SetMaterial(AssetRef<Material> material) { Change(m_ownMaterial, std::move(material)); }
    /// In texture coordinates.
    Rect UvRect() const { return m_uv.ToRect(); }
    void SetUvRect(const Rect& rect) { Change(m_uv, Box2::Of(rect)); }

    /// Takes the texture's own size, too.
    void MakePixelPerfect() override;

private:
    QuadStyle OnFill(VertexList& list) override;

    AssetRef<Texture> m_mainTexture;
    AssetRef<Material> m_ownMaterial;
    Box2 m_uv = Box2::Unit();
};

/// Shows, one after the other, the sprites of its UISprite's atlas whose names begin with a prefix. They follow each
/// other by name, shorter names first ("f2" before "f10"), in unscaled time.
class UISpriteAnimation final : public Component
{
public:
    static void Describe(ClassRecord<UISpriteAnimation>& c);

    const std::string& NamePrefix() const { return m_namePrefix; }
    void SetNamePrefix(std::string prefix);
    int FrameCount();
    /// False once the last frame was shown without `loop`.
    bool IsPlaying() const { return m_isPlaying; }
    /// Shows the first frame and plays from there.
    void ResetToBeginning();

    int framesPerSecond = 30;   // 0 or less stands still
    bool loop = true;
    bool snap = true;   // the widget takes each frame's size

private:
    void Update(float) override;
    /// Returns the sprite that shows them; null when there is none.
    UISprite* FindFrames();
    void Show(UISprite& sprite);

    std::string m_namePrefix;
    std::vector<std::string> m_frames;
    std::optional<std::uint64_t> m_atlasStamp;   // of the atlas that the frames are from
    std::size_t m_index = 0;
    float m_progress = 0;   // frames since the present one was shown
    bool m_isPlaying = true;
};

}   // namespace engine
