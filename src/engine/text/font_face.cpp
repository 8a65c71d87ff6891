/*
 * Reads measures and pictures of glyphs through FreeType, with one library object for all faces.
 * Measures are taken in font units and turned into parts of the font's size, so they don't depend
 * on the pixel size that Render has set last. Nothing here takes a lock, while Render rewrites the
 * face's size and glyph slot: a face is for one thread at a time.
 */
#include "engine/text/font_face.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

namespace engine {

std::unique_ptr<FontFace> FontFace::Open(const FT_Open_Args& source)
{
    static FT_Library library = nullptr;
    if (!library && FT_Init_FreeType(&library) != 0)
        return nullptr;
    FT_Face face = nullptr;
    if (FT_Open_Face(library, &source, 0, &face) != 0)
        return nullptr;
    // Owned from here on, so a face that is turned down in the next line is closed too.
    std::unique_ptr<FontFace> opened(new FontFace(face));
    return FT_IS_SCALABLE(face) && face->height > 0 ? std::move(opened) : nullptr;
}

std::unique_ptr<FontFace> FontFace::Open(std::string_view bytes)
{
    return Open(FT_Open_Args{.flags = FT_OPEN_MEMORY,
                             .memory_base = reinterpret_cast<const FT_Byte*>(bytes.data()),
                             .memory_size = static_cast<FT_Long>(bytes.size())});
}

// Tried once: a failure is remembered as null and logged a single time. The face is never freed,
// so glyphs may point to it until the program ends.
FontFace* FontFace::BuiltIn()
{
    static FontFace* const face = [] {
        // By its path the file is mapped: the system drops what isn't in use.
        // Without its ending the name may be that of a Font beside the file.
        std::string path = Resources::PathOf("fonts/default.ttc");
        if (path.empty())
            path = Resources::PathOf("fonts/default");
        std::unique_ptr<FontFace> opened = Open(FT_Open_Args{.flags = FT_OPEN_PATHNAME, .pathname = path.data()});
        if (!opened)
            Log::Error("the built-in font fonts/default is missing or damaged");
        return opened.release();
    }();
    return face;
}

// With 2048 units an advance of 1024 becomes 0.5. A face that isn't scalable may have 0 units and
// still gets here before Open rejects it, hence the max.
FontFace::FontFace(FT_Face face) : m_face(face), m_unit(1 / static_cast<float>(std::max<int>(face->units_per_EM, 1)))
{
    if (FT_HAS_KERNING(face))
        m_asciiKerning.assign(128 * 128, NAN);
}

FontFace::~FontFace()
{
    FT_Done_Face(m_face);
}

std::uint32_t FontFace::IndexOf(char32_t character) const
{
    return FT_Get_Char_Index(m_face, character);
}

float FontFace::Advance(std::uint32_t index) const
{
    FT_Fixed advance = 0;
    FT_Get_Advance(m_face, index, FT_LOAD_NO_SCALE, &advance);
    return static_cast<float>(advance) * m_unit;
}

float FontFace::Kerning(char32_t left, char32_t right)
{
    constexpr char32_t firstIdeograph = 0x2e80;   // these stand in a grid
    if (m_asciiKerning.empty() || left >= firstIdeograph || right >= firstIdeograph)
        return 0;
    // The union of both has a bit from 128 up as soon as one of them has, so one comparison covers
    // the two.
    if ((left | right) >= 128)
        return ReadKerning(left, right);
    float& known = m_asciiKerning[left * 128 + right];
    // Not-a-number marks a pair not yet read, as 0 is a valid answer.
    if (std::isnan(known))
        known = ReadKerning(left, right);
    return known;
}

float FontFace::ReadKerning(char32_t left, char32_t right) const
{
    FT_Vector kerning{};
    FT_Get_Kerning(m_face, IndexOf(left), IndexOf(right), FT_KERNING_UNSCALED, &kerning);
    return static_cast<float>(kerning.x) * m_unit;
}

float FontFace::Ascent() const
{
    return m_face->ascender * m_unit;
}

float FontFace::LineHeight() const
{
    return m_face->height * m_unit;
}

GlyphBitmap FontFace::Render(std::uint32_t index, int size, FontStyle style)
{
    if (size != m_size && FT_Set_Pixel_Sizes(m_face, 0, static_cast<FT_UInt>(size)) != 0)
        return {};
    // Set only after success; otherwise the next call would skip setting the size and draw at a
    // wrong one.
    m_size = size;
    // Unhinted: a text keeps its shape at every scale of the screen.
    if (FT_Load_Glyph(m_face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
        return {};
    FT_GlyphSlot glyph = m_face->glyph;
    // Strengths are in 64ths of a pixel, with half as much upwards: size 28 gives 64 and 32, one
    // pixel and a half.
    if (style == FontStyle::Bold || style == FontStyle::BoldAndItalic)
        FT_Outline_EmboldenXY(&glyph->outline, std::lround(Boldness(size) * 64), std::lround(Boldness(size) * 32));
    if (style == FontStyle::Italic || style == FontStyle::BoldAndItalic) {
        // 0x366a / 0x10000 is 0.2126, the tangent of 12 degrees. Points on the baseline stay where
        // they are.
        const FT_Matrix slant{0x10000, 0x366a, 0, 0x10000};   // 12 degrees
        FT_Outline_Transform(&glyph->outline, &slant);
    }
    FT_BBox box;
    FT_Outline_Get_CBox(&glyph->outline, &box);
    // 768 pixels in 64ths. Tested before rendering, so that a damaged outline can't ask for a huge
    // bitmap.
    constexpr FT_Pos largest = 3 * Font::LargestSize * 64;
    if (box.xMax - box.xMin > largest || box.yMax - box.yMin > largest ||
        FT_Render_Glyph(glyph, FT_RENDER_MODE_NORMAL) != 0)
        return {};
    const FT_Bitmap& bitmap = glyph->bitmap;
    // The pixels remain the glyph slot's, which the next glyph loaded from this face overwrites.
    return {glyph->bitmap_left, glyph->bitmap_top, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows),
            bitmap.pitch,       bitmap.buffer};
}

}   // namespace engine
