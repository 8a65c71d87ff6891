// The reader of bitmap-font descriptions. A line is a tag and pieces "key=value", of which only the values count:
//
//     common lineHeight=32 base=26 scaleW=256 scaleH=256 pages=1
//     page id=0 file="hud.png"
//     char id=48 x=0 y=0 width=14 height=20 xoffset=1 yoffset=6 xadvance=16 page=0 chnl=15
//     kerning first=49 second=48 amount=-1

#include "engine/core/log.h"
#include "ui/hud/texts/hud_text2.h"

namespace ui {

namespace {

/// The pieces of a line between its spaces. Only as many are kept as a tag can use; all are counted.
class FontLine
{
public:
    explicit FontLine(std::string_view line) : m_line(line)
    {
        for (std::size_t at = line.find_first_not_of(' '); at < line.size(); ++m_count) {
            const std::size_t end = std::min(line.find(' ', at), line.size());
            if (m_count < m_pieces.size())
                m_pieces[m_count] = line.substr(at, end - at);
            at = line.find_first_not_of(' ', end);
        }
    }

    std::size_t Count() const { return m_count; }
    std::string_view operator[](std::size_t index) const { return m_pieces[index]; }
    /// 0 for a piece that isn't there.
    int Int(std::size_t index) const { return HUDText2::GetInt(m_pieces[index]); }

    /// Logs an error when it has fewer.
    bool Has(std::size_t count) const
    {
        if (m_count < count) {
            Log::Error("Unexpected number of entries for the '" + std::string(m_pieces[0]) + "' field ( " +
                       ToText(m_count) + "):\n" + std::string(m_line));
        }
        return m_count >= count;
    }

private:
    std::string_view m_line;
    std::array<std::string_view, 11> m_pieces;
    std::size_t m_count = 0;
};

// Each returns whether the reading goes on.

bool ReadCharLine(BMFont& font, const FontLine& line)
{
    if (!line.Has(9))
        return false;
    if (line.Int(9) > 0) {
        Log::Error("Your font was exported with more than one texture. Only one texture is supported by KGUI.\n"
                   "You need to re-export your font, enlarging the texture's dimensions until everything fits into "
                   "just one texture.");
        return false;
    }
    BMGlyph* glyph = font.GetGlyph(line.Int(1), true);
    if (!glyph) {
        Log::Message("Char: " + std::string(line[1]) + " (" + ToText(line.Int(1)) + ") is NULL");
        return true;
    }
    for (std::size_t piece = 2; int* field : {&glyph->x, &glyph->y, &glyph->width, &glyph->height, &glyph->offsetX,
                                              &glyph->offsetY, &glyph->advance})
        *field = line.Int(piece++);
    glyph->channel = line.Count() > 10 ? line.Int(10) : 15;
    return true;
}

bool ReadKerningLine(BMFont& font, const FontLine& line)
{
    if (!line.Has(4))
        return false;
    if (BMGlyph* glyph = font.GetGlyph(line.Int(2), true))
        glyph->kerning[line.Int(1)] = line.Int(3);
    return true;
}

bool ReadCommonLine(BMFont& font, const FontLine& line)
{
    if (!line.Has(6))
        return false;
    font.charSize = line.Int(1);
    font.baseOffset = line.Int(2);
    font.texWidth = line.Int(3);
    font.texHeight = line.Int(4);
    if (line.Int(5) != 1)
        Log::Error("Font must be created with only 1 texture, not " + ToText(line.Int(5)));
    return line.Int(5) == 1;
}

bool ReadPageLine(BMFont& font, const FontLine& line)
{
    if (line.Count() < 3)
        return true;
    std::string name(HUDText2::GetString(line[2]));
    for (std::string_view dropped : {"\"", ".png", ".tga"}) {
        for (std::size_t at = 0; (at = name.find(dropped, at)) != std::string::npos;)
            name.erase(at, dropped.size());
    }
    font.spriteName = std::move(name);
    return true;
}

bool ReadFontLine(BMFont& font, const FontLine& line)
{
    const std::string_view tag = line[0];
    return tag == "char"      ? ReadCharLine(font, line)
           : tag == "kerning" ? ReadKerningLine(font, line)
           : tag == "common"  ? ReadCommonLine(font, line)
           : tag == "page"    ? ReadPageLine(font, line)
                              : true;
}

}   // namespace

void HUDText2::ImportFontData(BMFont& font, std::string_view bytes)
{
    font.Clear();
    for (std::size_t at = 0; at < bytes.size();) {
        if (static_cast<unsigned char>(bytes[at]) < ' ') {
            ++at;
            continue;
        }
        const std::size_t end = std::min(bytes.find_first_of("\r\n", at), bytes.size());
        if (!ReadFontLine(font, FontLine(bytes.substr(at, end - at))))
            return;
        at = end;
    }
}

std::string_view HUDText2::GetString(std::string_view s)
{
    const std::size_t equals = s.find('=');
    return equals == std::string_view::npos ? "" : s.substr(equals + 1);
}

int HUDText2::GetInt(std::string_view s)
{
    return ParseInt(GetString(s)).value_or(0);
}

}   // namespace ui
