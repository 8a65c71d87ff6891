#pragma once

#include "engine/text/font.h"

struct FT_FaceRec_;
struct FT_Open_Args_;

namespace engine {

/// Coverage from 0 to 255, rows from the top.
struct GlyphBitmap
{
    int left = 0;   // of the first pixel, from the pen
    int top = 0;
    int width = 0;
    int height = 0;
    int pitch = 0;
    const std::uint8_t* pixels = nullptr;
};

/// One face as FreeType has it. Lengths are parts of the font's size. Private to this module and the tool that packs fonts.
class FontFace
{
public:
    /// Null when the bytes, which must outlive the face, are no scalable font.
    static std::unique_ptr<FontFace> Open(std::string_view bytes);
    /// Null when the built-in resources lack it.
    static FontFace* BuiltIn();
    ~FontFace();

    /// 0 when it has no glyph for the character.
    std::uint32_t IndexOf(char32_t character) const;
    float Advance(std::uint32_t index) const;
    float Kerning(char32_t left, char32_t right);
    float Ascent() const;
    float LineHeight() const;

    /// By how many pixels bold glyphs are wider.
    static float Boldness(int size) { return static_cast<float>(size) / 28; }
    /// Valid until the next call; without pixels for a glyph that is damaged.
    GlyphBitmap Render(std::uint32_t index, int size, FontStyle style);

private:
    static std::unique_ptr<FontFace> Open(const FT_Open_Args_& source);
    explicit FontFace(FT_FaceRec_* face);
    float ReadKerning(char32_t left, char32_t right) const;

    FT_FaceRec_* m_face;
    float m_unit;
    int m_size = 0;                      // that the face is set to
    std::vector<float> m_asciiKerning;   // 128 x 128, not-a-number until asked for; empty for a face without kerning
};

}   // namespace engine
