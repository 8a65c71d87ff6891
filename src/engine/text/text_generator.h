#pragma once

#include "engine/render/textures/texture.h"
#include "engine/text/font.h"

namespace engine {

enum class TextAnchor
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

/// The anchor as a part of a rectangle: 0, 1 for the upper left.
Vector2 AnchorPivot(TextAnchor anchor);

enum class HorizontalOverflow
{
    Wrap,
    Overflow
};

enum class VerticalOverflow
{
    Truncate,   // lines that don't fit wholly are left out
    Overflow
};

/// Sizes and extents are units; `scale` makes pixels of them.
struct TextSettings
{
    Font* font = nullptr;   // none: the built-in one
    Strike* bitmap = nullptr;   // a bitmap font in its place, scaled so that a line is `fontSize` high
    int fontSize = 14;
    FontStyle fontStyle = FontStyle::Normal;
    Color color = Color::White();
    float lineSpacing = 1;   // times the line's height
    Vector2 spacing;         // added between characters, and between lines
    bool richText = true;    // see rich_text.h
    TextAnchor alignment = TextAnchor::UpperLeft;
    bool alignByGeometry = false;   // by the glyphs' ink instead of their advances and the line's height
    HorizontalOverflow horizontalOverflow = HorizontalOverflow::Wrap;
    VerticalOverflow verticalOverflow = VerticalOverflow::Truncate;
    bool bestFit = false;   // in place of `fontSize`, the largest size of this range at which all fits the extents
    int minSize = 10;
    int maxSize = 40;
    Vector2 extents;
    Vector2 pivot{0.5f, 0.5f};   // the part of the extents that lies at 0, 0
    float scale = 1;             // pixels a unit
};

struct TextCharacter
{
    Vector2 cursor;   // the pen before it, at the top of its line
    float width = 0;
};

struct TextLine
{
    int firstCharacter = 0;
    float top = 0;
    float height = 0;
    float baseline = 0;
};

/// Lays out UTF-8 text. All results are pixels, y up; "characters" are UTF-16 units, tags included.
///
/// Lines break at "\n", and when wrapping at blanks, between Chinese, Japanese or Korean characters, and inside a word
/// that is longer than a line. A generator keeps its memory from one text to the next.
class TextGenerator
{
public:
    void Populate(std::string_view text, const TextSettings& settings);

    /// Four for each character: top left, top right, bottom right, bottom left. Tags, blanks, line breaks, second
    /// halves and what is cut off are empty quads at the pen's place on the baseline. One more quad follows, not to be
    /// drawn.
    std::span<const UIVertex> Vertices() const { return m_vertices; }
    /// The page of the glyph cache that the vertices refer to; null before the first text, and for a bitmap font.
    Texture* Page() const { return m_page.Get(); }
    /// One for each character, and one for the end of the text.
    std::span<const TextCharacter> Characters() const { return m_characters; }
    /// Those that are shown.
    std::span<const TextLine> Lines() const { return m_lines; }
    /// The characters of the lines that are shown.
    int VisibleCharacterCount() const { return m_visibleCount; }
    /// In units: the settings' own, or what best fit has found.
    int FontSizeUsed() const { return m_sizeUsed; }
    /// Around the lines that are shown.
    const Rect& Extents() const { return m_extents; }

    // None of these looks at best fit or the height of the extents, draws a glyph, or changes what was populated.

    /// Of the longest line, without wrapping.
    static float PreferredWidth(std::string_view text, const TextSettings& settings);
    /// Of all lines, wrapped as the settings say.
    static float PreferredHeight(std::string_view text, const TextSettings& settings);
    /// Of the longest of those lines, and of all.
    static Vector2 PreferredSize(std::string_view text, const TextSettings& settings);

private:
    friend class TextLayout;

    std::vector<UIVertex> m_vertices;
    std::vector<TextCharacter> m_characters;
    std::vector<TextLine> m_lines;
    AssetRef<Texture> m_page;
    Rect m_extents;
    int m_visibleCount = 0;
    int m_sizeUsed = 0;
};

}   // namespace engine
