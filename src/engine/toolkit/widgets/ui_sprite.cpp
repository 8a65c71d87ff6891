/*
 * Fills the quads of sprites and textures, and animates a sprite by giving it one name after
 * another. The sprite's values are set through Change or MarkAsChanged, and OnFill reads them to
 * choose the quads and to return the style they are drawn with. The animation draws nothing
 * itself: it works on the UISprite of its own object, with a list of frame names that FindFrames
 * rebuilds when the atlas has another stamp.
 */
#include "engine/toolkit/widgets/ui_sprite.h"

#include "engine/core/frame.h"

namespace engine {

// Makes a property and not a field, so that a value set from outside goes through Change too.
template <auto Member>
void UISprite::DescribeMember(ClassRecord<UISprite>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(std::declval<UISprite>().*Member)>;
    c.Property(
        name, [](UISprite& sprite) { return sprite.*Member; },
        [](UISprite& sprite, T value) { sprite.Change(sprite.*Member, value); });
}

void UISprite::Describe(ClassRecord<UISprite>& c)
{
    c.Parent<UIWidget>();
    c.Property("atlas", &UISprite::Atlas,
               [](UISprite& sprite, KeptComponent<UIAtlas> atlas) { sprite.SetAtlas(atlas.Get()); });
    c.Property("spriteName", &UISprite::SpriteName, &UISprite::SetSpriteName);
    DescribeMember<&UISprite::m_type>(c, "type");
    DescribeMember<&UISprite::m_fillDirection>(c, "fillDirection");
    c.Property("fillAmount", &UISprite::FillAmount, &UISprite::SetFillAmount);
    DescribeMember<&UISprite::m_isCustomUV>(c, "isCustomUV");
    DescribeMember<&UISprite::m_customUScale>(c, "customUScale");
    DescribeMember<&UISprite::m_customVScale>(c, "customVScale");
    DescribeMember<&UISprite::m_customUOffset>(c, "customUOffset");
    DescribeMember<&UISprite::m_customVOffset>(c, "customVOffset");
}

void UISprite::SetAtlas(UIAtlas* atlas)
{
    if (atlas == m_atlas.Get())
        return;
    m_atlas = atlas;
    MarkAsChanged();
}

// Looked up by name on each call, so no pointer is kept when the atlas changes.
Sprite* UISprite::AtlasSprite() const
{
    return m_atlas ? m_atlas->GetSprite(m_spriteName) : nullptr;
}

void UISprite::SetFillAmount(float amount)
{
    Change(m_fillAmount, Clamp01(amount));
}

void UISprite::MakePixelPerfect()
{
    UIWidget::MakePixelPerfect();
    // The sprite's rounded size replaces the dimensions the base has set; without a sprite those
    // stay.
    if (const Sprite* sprite = AtlasSprite())
        SetDimensions(Narrow<int>(Round(sprite->Size().x)), Narrow<int>(Round(sprite->Size().y)));
}

// The same stamp by which the animation notices a changed atlas; 0 stands for no atlas.
std::uint64_t UISprite::SourceStamp()
{
    return m_atlas ? m_atlas->Stamp() : 0;
}

Box2 UISprite::Customized(const Box2& uv) const
{
    if (!m_isCustomUV)
        return uv;
    return Box2::Of({uv.min.x + m_customUOffset, uv.min.y + m_customVOffset, uv.Size().x * m_customUScale,
                     uv.Size().y * m_customVScale});
}

QuadStyle UISprite::OnFill(VertexList& list)
{
    const Sprite* sprite = AtlasSprite();
    // No sprite means no quads and an empty style.
    if (!sprite)
        return {};
    const Box2 box = LocalBox(), outer = Customized(sprite->OuterUv());
    const Color32 color = OpaqueColor();
    const bool isTiled = m_type == UISpriteType::Tiled;
    // Both sliced and tiled need a border here. Without one, a tiled sprite repeats as a whole and
    // a sliced one ends as a single quad in the last branch.
    if (sprite->HasBorder() && (isTiled || m_type == UISpriteType::Sliced)) {
        SliceGrid grid = Slice(*sprite, box.ToRect(), 1);
        const Box2 inner = Customized(sprite->InnerUv());
        // Slice has seen the sprite alone, so its texture coordinates are replaced by the
        // customized ones, from the outer to the inner edge and out again.
        std::ranges::copy(std::array{outer.min, inner.min, inner.max, outer.max}, grid.uv);
        isTiled ? AddTiled(list, grid, true, color) : AddSliced(list, grid, true, color);
    } else if (isTiled) {
        AddTiles(list, box, outer, sprite->Size(), color);
    } else if (m_type == UISpriteType::Filled) {
        constexpr int fromTheTop = 2;
        // The other directions start at 0; Radial360 alone gets another origin.
        const Fill fill{m_fillDirection, m_fillDirection == FillMethod::Radial360 ? fromTheTop : 0, m_fillAmount};
        AddFilled(list, DrawingBox(sprite, box.ToRect()), outer, fill, color);
    } else {
        list.AddQuad(DrawingBox(sprite, box.ToRect()), outer, color);
    }
    // The atlas can't be missing here, since the sprite came from it.
    return m_atlas->StyleOf(*sprite);
}

void UITexture::Describe(ClassRecord<UITexture>& c)
{
    c.Parent<UIWidget>();
    c.Property("mainTexture", &UITexture::MainTexture, &UITexture::SetMainTexture);
    c.Property("material", &UITexture::GetMaterial, &UITexture::SetMaterial);
    c.Property("uvRect", &UITexture::UvRect, &UITexture::SetUvRect);
}

void UITexture::MakePixelPerfect()
{
    UIWidget::MakePixelPerfect();
    if (m_mainTexture)
        SetDimensions(m_mainTexture->Width(), m_mainTexture->Height());
}

QuadStyle UITexture::OnFill(VertexList& list)
{
    // Added whether or not a texture is set.
    list.AddQuad(LocalBox(), m_uv, OpaqueColor());
    return {m_ownMaterial.Get(), m_mainTexture.Get()};
}

void UISpriteAnimation::Describe(ClassRecord<UISpriteAnimation>& c)
{
    c.Property("namePrefix", &UISpriteAnimation::NamePrefix, &UISpriteAnimation::SetNamePrefix);
    c.Field("framesPerSecond", &UISpriteAnimation::framesPerSecond);
    c.Field("loop", &UISpriteAnimation::loop);
    c.Field("snap", &UISpriteAnimation::snap);
    c.Property("frames", &UISpriteAnimation::FrameCount);
    c.Property("isPlaying", &UISpriteAnimation::IsPlaying);
    c.Method("ResetToBeginning", &UISpriteAnimation::ResetToBeginning);
}

void UISpriteAnimation::SetNamePrefix(std::string prefix)
{
    if (prefix == m_namePrefix)
        return;
    m_namePrefix = std::move(prefix);
    // The frames are collected again at the next FindFrames, not here.
    m_atlasStamp.reset();
}

// May rebuild the list, and with it start again at the first frame.
int UISpriteAnimation::FrameCount()
{
    return FindFrames() ? static_cast<int>(m_frames.size()) : 0;
}

// Null when there is no sprite, no atlas or no matching name, so a caller that gets a sprite can
// index the frames.
UISprite* UISpriteAnimation::FindFrames()
{
    auto* sprite = Object().Get<UISprite>();
    const UIAtlas* atlas = sprite ? sprite->Atlas() : nullptr;
    if (!atlas)
        return nullptr;
    // Stores the new stamp while comparing the old one; a reset stamp differs from any value.
    if (std::exchange(m_atlasStamp, atlas->Stamp()) != atlas->Stamp()) {
        m_frames.clear();
        for (const AssetRef<Sprite>& frame : atlas->SpriteList()) {
            if (frame && UIAtlas::NameOf(*frame).starts_with(m_namePrefix))
                m_frames.emplace_back(UIAtlas::NameOf(*frame));
        }
        // Shorter names come first, so "run2" stands before "run10", which plain alphabetical
        // order would swap.
        std::ranges::sort(m_frames, {}, [](std::string_view name) { return std::pair(name.size(), name); });
        // The old index could lie past the end of the new list.
        m_index = 0;
    }
    return m_frames.empty() ? nullptr : sprite;
}

void UISpriteAnimation::ResetToBeginning()
{
    m_index = 0;
    m_progress = 0;
    m_isPlaying = true;
    // Shown at once instead of waiting for the next step. If there are no frames yet, the
    // animation still counts as playing and starts when some turn up.
    if (UISprite* sprite = FindFrames())
        Show(*sprite);
}

// The index must be within the frames, which the callers make sure of through FindFrames.
void UISpriteAnimation::Show(UISprite& sprite)
{
    sprite.SetSpriteName(m_frames[m_index]);
    if (snap)
        sprite.MakePixelPerfect();
}

void UISpriteAnimation::Update(float)
{
    UISprite* sprite = m_isPlaying && framesPerSecond > 0 ? FindFrames() : nullptr;
    if (!sprite)
        return;
    // Unscaled time, so the animation keeps its pace when game time is slowed or stopped.
    m_progress += Time::UnscaledDelta() * static_cast<float>(framesPerSecond);
    const float steps = std::floor(m_progress);
    // The fraction is carried over: at 30 frames a second, 0.05 seconds give 1.5, which is one
    // step now and 0.5 kept.
    m_progress -= steps;
    const std::size_t next = m_index + Narrow<std::size_t>(steps);
    // With 8 frames, 3 steps from index 6 lead to 9. A loop goes on at 1; otherwise playing ends
    // and the last frame, 7, stays.
    m_isPlaying = loop || next < m_frames.size();
    m_index = m_isPlaying ? next % m_frames.size() : m_frames.size() - 1;
    // Compares names, not indices, so a name set by someone else or a rebuilt list is put right
    // too.
    if (sprite->SpriteName() != m_frames[m_index])
        Show(*sprite);
}

}   // namespace engine
