/*
 * Turns the glyph table of a bitmap font into a Strike that labels lay out with. The Strike is
 * built on demand by BitmapStrike and kept until the font's stamp changes, which covers the atlas
 * too. Whoever edits the public fields must call MarkAsChanged, or the old Strike stays in use.
 */
#include "engine/toolkit/widgets/ui_font.h"

#include "engine/toolkit/widgets/toolkit_update.h"

namespace engine {

namespace {

bool IsCharacterId(int id)
{
    return id >= 0 && id <= 0x10ffff;
}

void PutGlyph(Strike& strike, char32_t character, const BMGlyph& glyph, const Sprite& sprite)
{
    auto vector = [](int x, int y) { return Vector2{static_cast<float>(x), static_cast<float>(y)}; };
    const Vector2 size = vector(glyph.width, glyph.height), corner = vector(glyph.x, glyph.y);
    const Box2 picture{{}, sprite.Size()};
    Box2 ink, uv;
    // A glyph without a size, or one that leaves the picture, such as x 60 and width 8 in a width
    // of 64, keeps empty boxes but still gets its advance and kerning below.
    if (size.x > 0 && size.y > 0 && picture.Contains(corner) && picture.Contains(corner + size)) {
        const Vector2 offset = vector(glyph.offsetX, glyph.offsetY);
        // The table counts y down from the top, the sprite up from the bottom: in a picture 64
        // high, y 10 and height 20 give a lower edge of 64 - 10 - 20 = 34.
        const Vector2 lowerLeft{corner.x, picture.max.y - corner.y - size.y};
        // Measured up from the baseline: with an ascent of 12, offset 2 and height 8 the ink
        // begins at 2.
        ink = Box2::Of({offset.x, strike.Ascent() - offset.y - size.y, size.x, size.y});
        uv = {sprite.UvAt(lowerLeft), sprite.UvAt(lowerLeft + size)};
    }
    strike.Put(character, static_cast<float>(glyph.advance), ink, uv);
    for (auto [before, amount] : glyph.kerning)
        strike.PutKerning(static_cast<char32_t>(before), character, static_cast<float>(amount));
}

}   // namespace

void BMGlyph::Describe(ClassRecord<BMGlyph>& c)
{
    c.Value();
    c.Field("x", &BMGlyph::x);
    c.Field("y", &BMGlyph::y);
    c.Field("width", &BMGlyph::width);
    c.Field("height", &BMGlyph::height);
    c.Field("offsetX", &BMGlyph::offsetX);
    c.Field("offsetY", &BMGlyph::offsetY);
    c.Field("advance", &BMGlyph::advance);
    c.Field("channel", &BMGlyph::channel);
    c.Field("kerning", &BMGlyph::kerning);
}

void BMFont::Describe(ClassRecord<BMFont>& c)
{
    c.Value();
    c.Field("charSize", &BMFont::charSize);
    c.Field("baseOffset", &BMFont::baseOffset);
    c.Field("texWidth", &BMFont::texWidth);
    c.Field("texHeight", &BMFont::texHeight);
    c.Field("spriteName", &BMFont::spriteName);
    c.Field("glyphs", &BMFont::glyphs);
}

BMGlyph* BMFont::GetGlyph(int id, bool createIfMissing)
{
    // operator[] returns the present glyph or adds an empty one; an id out of range falls through
    // to the plain search.
    if (createIfMissing && IsCharacterId(id))
        return &glyphs[id];
    const auto found = glyphs.find(id);
    return found == glyphs.end() ? nullptr : &found->second;
}

void UIFont::Describe(ClassRecord<UIFont>& c)
{
    c.Field("dynamicFont", &UIFont::dynamicFont);
    c.Field("atlas", &UIFont::atlas);
    c.Field("spriteName", &UIFont::spriteName);
    c.Field("bmFont", &UIFont::bmFont);
    c.Method("MarkAsChanged", &UIFont::MarkAsChanged);
}

Sprite* UIFont::GlyphSprite() const
{
    return atlas && !dynamicFont ? atlas->GetSprite(spriteName.empty() ? bmFont.spriteName : spriteName) : nullptr;
}

// The font owns the result, and the next rebuild frees it, so callers should ask again rather than
// keep the pointer.
Strike* UIFont::BitmapStrike()
{
    const Sprite* sprite = GlyphSprite();
    if (!sprite)
        return nullptr;
    // The exchange stands first so that the stamp is stored even when there is no Strike yet; the
    // other way round, the next call would build it a second time.
    if (std::exchange(m_strikeStamp, Stamp()) != Stamp() || !m_strike) {
        // Without a baseline the whole line height serves as ascent: `charSize` 16 and
        // `baseOffset` 0 give 16.
        m_strike =
            std::make_unique<Strike>(bmFont.charSize, bmFont.baseOffset > 0 ? bmFont.baseOffset : bmFont.charSize);
        for (const auto& [id, glyph] : bmFont.glyphs) {
            // `glyphs` is open to direct changes, so keys that are no characters can turn up here.
            if (IsCharacterId(id))
                PutGlyph(*m_strike, static_cast<char32_t>(id), glyph, *sprite);
        }
    }
    return m_strike.get();
}

void UIFont::MarkAsChanged()
{
    ++m_version;
    ToolkitUpdate::NoteSourceChange();
}

std::uint64_t UIFont::Stamp() const
{
    return MixStamps(std::uint64_t(InstanceId()) << 32 | m_version, atlas ? atlas->Stamp() : 0);
}

}   // namespace engine
