#pragma once

#include "engine/text/font.h"
#include "engine/toolkit/widgets/ui_atlas.h"

namespace engine {

/// One character of a bitmap font, in pixels, y down.
struct BMGlyph
{
    static void Describe(ClassRecord<BMGlyph>& c);

    int x = 0;   // in the font's picture, from its upper left
    int y = 0;
    int width = 0;
    int height = 0;
    int offsetX = 0;   // from the pen at the top of the line
    int offsetY = 0;
    int advance = 0;
    int channel = 15;             // kept as read; all channels are drawn
    std::map<int, int> kerning;   // by the character before it
};

/// The glyph table of a bitmap font.
struct BMFont
{
    static void Describe(ClassRecord<BMFont>& c);

    void Clear() { *this = {}; }
    /// Null when there is none; also with `createIfMissing` for a number that is no character.
    BMGlyph* GetGlyph(int id, bool createIfMissing = false);

    int charSize = 16;    // pixels from line to line
    int baseOffset = 0;   // from the top of a line to its baseline
    int texWidth = 0;
    int texHeight = 0;
    std::string spriteName;
    std::map<int, BMGlyph> glyphs;   // by character
};

/// A font for labels: a dynamic one, or else a sprite of an atlas with a glyph table. Call MarkAsChanged after changing
/// a font that is in use.
class UIFont final : public Component
{
public:
    static void Describe(ClassRecord<UIFont>& c);

    AssetRef<Font> dynamicFont;
    KeptComponent<UIAtlas> atlas;
    std::string spriteName;   // "": that of `bmFont`
    BMFont bmFont;

    /// The picture of a bitmap font; null for a dynamic font, and when the atlas lacks it.
    Sprite* GlyphSprite() const;
    /// The glyph table for laying out; null without that picture. Glyphs that reach outside it have no ink.
    Strike* BitmapStrike();

    void MarkAsChanged();
    /// Another number after every change to it or its atlas.
    std::uint64_t Stamp() const;

private:
    void Destroyed() override { MarkAsChanged(); }

    std::unique_ptr<Strike> m_strike;
    std::uint64_t m_strikeStamp = 0;
    std::uint32_t m_version = 0;
};

/// One stamp of several.
constexpr std::uint64_t MixStamps(std::uint64_t a, std::uint64_t b)
{
    return (a ^ a >> 29) * 0x9e3779b97f4a7c15 + b;
}

}   // namespace engine
