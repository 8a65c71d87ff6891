/*
 * Keeps measuring apart from drawing: looking a glyph up settles its face, index and advance, and
 * its picture comes into the shared cache only with Draw. A font holds one strike for each size
 * and style asked for, over one face that is opened with the first strike. Sizes above the largest
 * share its strike, and their measures are multiplied up afterwards. A glyph must have come from
 * Find before it is drawn, as Draw goes by the face found there.
 */
#include "engine/text/font.h"

#include "engine/core/log.h"
#include "engine/text/font_face.h"
#include "engine/text/glyph_cache.h"
#include "engine/text/utf8.h"

namespace engine {

namespace {

/// An empty frame, for a character that no font has. Valid until the next call.
GlyphBitmap MissingGlyph(int size)
{
    static auto& pixels = *new std::vector<std::uint8_t>;
    // At least one pixel each way, as the cache takes a bitmap without width or height for an
    // empty glyph. Size 32 gives a frame of 16 by 22 with lines of 2.
    const int width = std::max(size / 2, 1), height = std::max(size * 7 / 10, 1), line = std::max(size / 16, 1);
    pixels.clear();
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            pixels.push_back(x < line || y < line || x >= width - line || y >= height - line ? 255 : 0);
    }
    return {size / 16, height, width, height, width, pixels.data()};
}

float Magnification(int size)
{
    // Size 512 gives 2, to go with the strike of 256 that At hands out for it.
    return std::max(static_cast<float>(size) / Font::LargestSize, 1.0f);
}

std::uint64_t PairOf(char32_t left, char32_t right)
{
    return std::uint64_t(left) << 32 | right;
}

}   // namespace

Strike::Strike(FontFace* face, int size, FontStyle style) : m_face(face), m_size(size), m_style(style)
{
    m_ascent = std::round((face ? face->Ascent() : 0.9f) * static_cast<float>(size));
    m_lineHeight = std::round((face ? face->LineHeight() : 1.2f) * static_cast<float>(size));
}

// The clamp relies on m_size being set before m_ascent, which the order of the members ensures.
Strike::Strike(int lineHeight, int ascent)
    : m_face(nullptr), m_size(std::max(lineHeight, 1)), m_style(FontStyle::Normal),
      m_ascent(static_cast<float>(std::clamp(ascent, 1, m_size))), m_lineHeight(static_cast<float>(m_size)),
      m_isBitmap(true)
{}

void Strike::Put(char32_t character, float advance, const Box2& ink, const Box2& uv)
{
    // These glyphs must not go to Draw: without a face it would put the empty frame in place of
    // the ink and uv given here.
    Find(character) = {.advance = advance, .ink = ink, .uv = uv, .isKnown = true};
}

void Strike::PutKerning(char32_t left, char32_t right, float amount)
{
    m_kernings[PairOf(left, right)] = amount;
}

Glyph& Strike::FindOther(char32_t character)
{
    // The elements of an unordered_map stay in place when it grows, so references to them hold.
    Glyph& glyph = character < m_ascii.size() ? m_ascii[character] : m_others[character];
    if (std::exchange(glyph.isKnown, true) || m_isBitmap)
        return glyph;
    auto take = [&](FontFace* face) {
        glyph.index = face ? face->IndexOf(character) : 0;
        glyph.face = glyph.index != 0 ? face : nullptr;
        return glyph.face != nullptr;
    };
    // The built-in face is asked, and loaded if need be, only when the font's own has no such
    // glyph.
    const bool isFound = take(m_face) || take(FontFace::BuiltIn());
    const bool isBold = m_style == FontStyle::Bold || m_style == FontStyle::BoldAndItalic;
    // Bold adds what Render widens the outline by. A character without a glyph gets 20 pixels at
    // size 32: the frame of 16 and 2 on either side.
    glyph.advance = std::round((isFound ? glyph.face->Advance(glyph.index) : 0.625f) * static_cast<float>(m_size) +
                               (isBold ? FontFace::Boldness(m_size) : 0));
    return glyph;
}

void Strike::Draw(Glyph& glyph, bool mayRebuild) const
{
    // After a change of page the numbers differ, so each glyph is drawn again when it is next
    // needed.
    if (glyph.page == GlyphCache::Generation())
        return;
    const GlyphBitmap bitmap = glyph.face ? glyph.face->Render(glyph.index, m_size, m_style) : MissingGlyph(m_size);
    GlyphCache::Put(glyph, bitmap, mayRebuild);
}

float Strike::Kerning(char32_t left, char32_t right) const
{
    if (m_isBitmap) {
        const auto found = m_kernings.find(PairOf(left, right));
        return found == m_kernings.end() ? 0 : found->second;
    }
    const float kerning = m_face ? m_face->Kerning(left, right) : 0;
    return kerning == 0 ? 0 : std::round(kerning * static_cast<float>(m_size));
}

void Font::Describe(ClassRecord<Font>& c)
{
    // Glyphs and faces point into the bytes.
    c.Property(
        "data", [](Font& font) { return std::string_view(font.m_data); },
        [](Font& font, std::string data) {
            if (!font.m_strikes.empty())
                throw std::logic_error("font " + font.Name() + " is in use, its data can't be replaced");
            font.m_data = std::move(data);
        });
    c.StaticProperty("default", [] { return &Default(); });
    c.Method("RequestCharacters", &Font::RequestCharacters);
}

Font::Font(std::string data) : m_data(std::move(data)) {}

// Defined here because deleting the face needs the complete FontFace. Members go in reverse order,
// so the face is closed before its bytes are freed.
Font::~Font() = default;

Font& Font::Default()
{
    static auto& font = *new AssetRef<Font>;
    if (!font) {
        font = Make<Font>();
        font->SetName("default");
    }
    return *font;
}

Strike& Font::At(int size, FontStyle style)
{
    size = std::clamp(size, 1, LargestSize);
    style = static_cast<FontStyle>(static_cast<int>(style) & 3);
    // The style fills the two lowest bits: size 20 in bold gives 81.
    const int key = size * 4 + static_cast<int>(style);
    if (auto found = m_strikes.find(key); found != m_strikes.end())
        return found->second;
    // No strikes means that nothing has been tried yet, so a damaged font is opened once and not
    // again for each size.
    if (m_strikes.empty() && !m_data.empty())
        m_face = FontFace::Open(m_data);
    // Has to be settled before the strike goes in, as m_strikes isn't empty afterwards.
    const bool isBroken = m_strikes.empty() && !m_data.empty() && !m_face;
    Strike& strike = m_strikes.try_emplace(key, m_face ? m_face.get() : FontFace::BuiltIn(), size, style).first->second;
    if (isBroken)
        Log::Warning("font " + Name() + " has no outlines or is damaged, the built-in one is used");
    return strike;
}

float Font::Advance(char32_t character, int size, FontStyle style)
{
    return At(size, style).Find(character).advance * Magnification(size);
}

float Font::Kerning(char32_t left, char32_t right, int size)
{
    return At(size).Kerning(left, right) * Magnification(size);
}

float Font::LineHeight(int size)
{
    return At(size).LineHeight() * Magnification(size);
}

void Font::RequestCharacters(std::string_view text, int size, FontStyle style)
{
    // A page that fills up midway is announced only after the whole text has been gone through.
    const GlyphCache::HoldNotice hold;
    Strike& strike = At(size, style);
    for (std::size_t at = 0; at < text.size();) {
        if (const char32_t character = NextCharacter(text, at); character > ' ')
            strike.Draw(strike.Find(character));
    }
}

void DescribeText(Registry& registry)
{
    registry.Class<AlphaTexture>().Class<Font>();
}

}   // namespace engine
