#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/quads/vertex_list.h"

#include <array>
#include <unordered_map>

namespace engine {

class FontFace;

/// All are made from the one face.
enum class FontStyle
{
    Normal,
    Bold,
    Italic,
    BoldAndItalic
};

/// One character at one size and style, in pixels.
struct Glyph
{
    float advance = 0;   // whole pixels
    // Known once it has been drawn, see Strike::Draw.
    Box2 ink;                 // from the pen on the baseline, y up; with a clear margin of one pixel, or without area
    Box2 uv;                  // of `ink` on the cache's page
    std::uint32_t page = 0;   // the GlyphCache::Generation that `uv` belongs to

    FontFace* face = nullptr;   // none: no font has it, it shows as a box
    std::uint32_t index = 0;
    bool isKnown = false;
};

/// A font at one size and style. Lives as long as its font.
class Strike
{
public:
    Strike(FontFace* face, int size, FontStyle style);
    /// A bitmap font: it has the glyphs that are put in, which lie on a picture of its owner's; all others are empty.
    Strike(int lineHeight, int ascent);
    void Put(char32_t character, float advance, const Box2& ink, const Box2& uv);
    void PutKerning(char32_t left, char32_t right, float amount);

    /// Its advance; costs no room in the cache. The reference stays valid.
    Glyph& Find(char32_t character)
    {
        return character < m_ascii.size() && m_ascii[character].isKnown ? m_ascii[character] : FindOther(character);
    }
    /// Puts it on the cache's present page, which may thereby be replaced. With `mayRebuild` off a glyph that finds no
    /// room stays off the page.
    void Draw(Glyph& glyph, bool mayRebuild = true) const;
    /// Whole pixels to add between the two.
    float Kerning(char32_t left, char32_t right) const;

    float Ascent() const { return m_ascent; }
    float LineHeight() const { return m_lineHeight; }

private:
    Glyph& FindOther(char32_t character);

    FontFace* m_face;
    int m_size;
    FontStyle m_style;
    float m_ascent;
    float m_lineHeight;
    std::array<Glyph, 128> m_ascii;
    std::unordered_map<char32_t, Glyph> m_others;
    bool m_isBitmap = false;
    std::unordered_map<std::uint64_t, float> m_kernings;   // of a bitmap font, by pair
};

/// A typeface in any size. A broken one looks like the built-in one, which also gives the glyphs that it lacks.
///
/// In files: `data`, the bytes of a .ttf, .otf or .ttc file, whose first face is used; without it, the built-in font.
class Font final : public Asset
{
public:
    static void Describe(ClassRecord<Font>& c);

    /// Glyphs are drawn at most so many pixels high; larger text is magnified.
    static constexpr int LargestSize = 256;

    explicit Font(std::string data = {});
    ~Font() override;

    /// The built-in font, whose file "fonts/default.ttc" is read when its first glyph is asked for.
    static Font& Default();
    static Font& OrDefault(Font* font) { return font ? *font : Default(); }

    /// `size` is moved into 1 to LargestSize.
    Strike& At(int size, FontStyle style = FontStyle::Normal);

    // In pixels, for any size.
    float Advance(char32_t character, int size, FontStyle style = FontStyle::Normal);
    float Kerning(char32_t left, char32_t right, int size);
    float LineHeight(int size);

    /// Draws the characters of a UTF-8 text into the glyph cache ahead of their use.
    void RequestCharacters(std::string_view text, int size, FontStyle style = FontStyle::Normal);

private:
    std::string m_data;
    std::unique_ptr<FontFace> m_face;
    std::unordered_map<int, Strike> m_strikes;   // by size and style
};

void DescribeText(Registry& registry);

}   // namespace engine
