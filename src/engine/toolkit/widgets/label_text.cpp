/*
 * Turns marked-up text into its size or into coloured quads. PlainText strips the markup and keeps
 * a look for each UTF-16 unit; the text generator lays out the plain text; then AddGlyphs and
 * AddUnderlines join its characters with the looks by index. One LabelLayout is shared by all
 * calls: Of fills it anew, Measure or Arrange comes next, and quads can be added only after
 * Arrange. The generator works in pixels and callers in units, with m_settings.scale between them.
 */
#include "engine/toolkit/widgets/label_text.h"

#include "engine/text/glyph_cache.h"
#include "engine/text/utf8.h"
#include "engine/toolkit/widgets/ui_font.h"

#include <charconv>

namespace engine {

namespace {

/// How one UTF-16 unit of a text looks.
struct CharacterLook
{
    Color32 color;
    bool isUnderlined = false;
};

/// A text without its markup. Keeps its memory from one text to the next.
class PlainText
{
public:
    void Read(std::string_view marked, bool hasMarkup, Color32 color)
    {
        text.clear();
        looks.clear();
        hasUnderline = m_isUnderlined = false;
        // The label's own colour lies at the bottom and [-] never pops it, so back() always has
        // one to give.
        m_colors.assign(1, color);
        for (std::size_t at = 0; at < marked.size();) {
            if (const std::size_t length = hasMarkup && marked[at] == '[' ? ApplyTag(marked.substr(at)) : 0) {
                at += length;
                continue;
            }
            // Skips the backslash, and the character after it is taken without a look for a tag:
            // "\[u]" gives "[u]". A backslash at the very end stands for itself.
            if (hasMarkup && marked[at] == '\\' && at + 1 < marked.size())
                ++at;
            const std::size_t start = at;
            const char32_t character = NextCharacter(marked, at);
            // A broken byte must not join those on the other side of a tag.
            text += character == 0xfffd ? "\xef\xbf\xbd" : marked.substr(start, at - start);
            // Beyond U+FFFF a character is a surrogate pair in UTF-16, so it takes two looks; with
            // one, the looks after it would be out of step with the generator's characters.
            for (int unit = 0; unit < (character > 0xffff ? 2 : 1); ++unit)
                looks.push_back({m_colors.back(), m_isUnderlined});
            hasUnderline |= m_isUnderlined;
        }
    }

    std::string text;
    std::vector<CharacterLook> looks;
    bool hasUnderline = false;

private:
    /// Returns the length of the tag that `rest` begins with; 0 when it is none.
    std::size_t ApplyTag(std::string_view rest)
    {
        if (rest.starts_with("[u]") || rest.starts_with("[/u]")) {
            m_isUnderlined = rest[1] == 'u';
            return m_isUnderlined ? 3 : 4;
        }
        if (rest.starts_with("[-]")) {
            if (m_colors.size() > 1)
                m_colors.pop_back();
            return 3;
        }
        std::uint32_t rgb = 0;
        // All six digits must be read, else it is text. "[ff8000]" gives 0xff8000, thus 255, 128,
        // 0, at full alpha whatever the label's.
        if (rest.size() < 8 || rest[7] != ']' || std::from_chars(&rest[1], &rest[7], rgb, 16).ptr != &rest[7])
            return 0;
        auto channel = [rgb](int shift) { return static_cast<std::uint8_t>(rgb >> shift); };
        m_colors.push_back({channel(16), channel(8), channel(0), 255});
        return 8;
    }

    std::vector<Color32> m_colors;
    bool m_isUnderlined = false;
};

/// The working memory of all labels.
class LabelLayout
{
public:
    static LabelLayout& Of(std::string_view text, const LabelStyle& style, Color32 color = {})
    {
        static auto& shared = *new LabelLayout;
        // Into a local first: SettingsOf may lead to another call of Of, which would overwrite the
        // shared layout half way.
        const TextSettings settings = SettingsOf(style);
        shared.m_settings = settings;
        shared.m_plain.Read(text, style.markup, color);
        return shared;
    }

    Vector2 Measure(std::optional<float> width)
    {
        m_settings.horizontalOverflow = width ? HorizontalOverflow::Wrap : HorizontalOverflow::Overflow;
        m_settings.extents.x = width.value_or(0);
        return WholeUnits(TextGenerator::PreferredSize(m_plain.text, m_settings));
    }

    /// Returns the size of what is shown.
    Vector2 Arrange(const LabelFrame& frame)
    {
        m_settings.extents = frame.size;
        m_settings.pivot = frame.pivot;
        m_settings.alignment = frame.alignment;
        m_settings.horizontalOverflow = frame.wraps ? HorizontalOverflow::Wrap : HorizontalOverflow::Overflow;
        m_settings.verticalOverflow = frame.isCut ? VerticalOverflow::Truncate : VerticalOverflow::Overflow;
        // Before Populate, since this call may rebuild and the quads made there hold texture
        // coordinates. AddUnderlines asks for the same glyph without a rebuild.
        if (m_plain.hasUnderline)
            UnderlineGlyph(true);
        m_generator.Populate(m_plain.text, m_settings);
        // Only text that is too large is laid out again, at the best size from 1 to the style's,
        // so it never grows.
        if (frame.shrinks && (ShownSize().x > frame.size.x || ShownSize().y > frame.size.y)) {
            m_settings.bestFit = true;
            m_settings.minSize = 1;
            m_settings.maxSize = m_settings.fontSize;
            m_generator.Populate(m_plain.text, m_settings);
        }
        return ShownSize();
    }

    void AddGlyphs(VertexList& list) const
    {
        const float unitsPerPixel = 1 / m_settings.scale;
        for (std::size_t i = 0; i < ShownCount(); ++i) {
            const UIVertex* quad = &m_generator.Vertices()[i * 4];
            // No width means nothing to draw, as for a space; i still counts it, to stay in step
            // with the looks.
            if (quad[0].position.x == quad[2].position.x)
                continue;
            UIVertex corners[4];
            for (int k = 0; k < 4; ++k)
                corners[k] = {quad[k].position * unitsPerPixel, m_plain.looks[i].color, quad[k].uv};
            list.AddQuads(corners);
        }
    }

    void AddUnderlines(VertexList& list) const
    {
        if (!m_plain.hasUnderline)
            return;
        const Vector2 solid = UnderlineGlyph(false).uv.At({0.5f, 0.5f});
        const float scale = m_settings.scale;
        // A sixteenth of the font size really used, in whole pixels and at least 1: size 24 at
        // scale 2 gives 3.
        const float thickness = std::max(std::round(static_cast<float>(m_generator.FontSizeUsed()) * scale / 16), 1.0f);
        const std::span<const TextLine> lines = m_generator.Lines();
        for (std::size_t row = 0; row < lines.size(); ++row) {
            // A line ends where the next one begins, and the last at the count of shown
            // characters.
            const std::size_t end = row + 1 < lines.size() ? std::size_t(lines[row + 1].firstCharacter) : ShownCount();
            for (auto i = static_cast<std::size_t>(lines[row].firstCharacter); i < end;) {
                const CharacterLook look = m_plain.looks[i];
                const TextCharacter& first = m_generator.Characters()[i];
                // Goes to the end of a stretch with one look. The first pass always holds, so i
                // moves on.
                while (i < end && m_plain.looks[i].isUnderlined == look.isUnderlined &&
                       m_plain.looks[i].color == look.color)
                    ++i;
                const TextCharacter& last = m_generator.Characters()[i - 1];
                // Held to the right edge of the extents, should the last character reach past it.
                const float right = std::min(last.cursor.x + last.width, Box2::Of(m_generator.Extents()).max.x);
                const Box2 line{{first.cursor.x, lines[row].baseline - 2 * thickness},
                                {right, lines[row].baseline - thickness}};
                if (look.isUnderlined && line.HasArea())
                    list.AddQuad({line.min / scale, line.max / scale}, {solid, solid}, look.color);
            }
        }
    }

    Texture* Page() const { return m_generator.Page(); }

private:
    static TextSettings SettingsOf(const LabelStyle& style)
    {
        TextSettings settings;
        settings.bitmap = style.bitmapFont ? style.bitmapFont->BitmapStrike() : nullptr;
        settings.font = style.bitmapFont ? style.bitmapFont->dynamicFont.Get() : style.font;
        if (!settings.bitmap)
            Font::OrDefault(settings.font).At(1);   // may log, and whoever hears that may measure a text
        settings.fontSize = style.fontSize;
        settings.fontStyle = style.fontStyle;
        settings.spacing = {static_cast<float>(style.spacingX), static_cast<float>(style.spacingY)};
        settings.richText = false;
        // A bitmap strike is laid out at scale 1, and so is a density of 0, below 0 or infinite.
        // Sizes are divided by this scale, so it must not be 0.
        const bool isScaled = !settings.bitmap && style.pixelDensity > 0 && IsFinite(style.pixelDensity);
        settings.scale = isScaled ? style.pixelDensity : 1;
        return settings;
    }

    /// One whose middle is solid, for lines to take their ink from.
    const Glyph& UnderlineGlyph(bool mayRebuild) const
    {
        if (m_settings.bitmap)
            return m_settings.bitmap->Find('_');
        Strike& strike = Font::Default().At(64, FontStyle::Bold);
        Glyph& glyph = strike.Find('_');
        strike.Draw(glyph, mayRebuild);
        return glyph;
    }

    Vector2 WholeUnits(Vector2 pixels) const
    {
        // The small allowance keeps rounding noise from adding a unit: at scale 2, 40.001 pixels
        // make 20 units, while 41 make 21.
        auto whole = [&](float size) { return std::clamp(std::ceil(size / m_settings.scale - 0.001f), 0.0f, 1e9f); };
        return {whole(pixels.x), whole(pixels.y)};
    }
    Vector2 ShownSize() const { return WholeUnits({m_generator.Extents().width, m_generator.Extents().height}); }
    std::size_t ShownCount() const { return static_cast<std::size_t>(m_generator.VisibleCharacterCount()); }

    PlainText m_plain;
    TextSettings m_settings;
    TextGenerator m_generator;
};

}   // namespace

Vector2 MeasureLabelText(std::string_view text, const LabelStyle& style, std::optional<float> width)
{
    return LabelLayout::Of(text, style).Measure(width);
}

Vector2 PrintedLabelSize(std::string_view text, const LabelStyle& style, const LabelFrame& frame)
{
    const GlyphCache::HoldNotice hold;
    return LabelLayout::Of(text, style).Arrange(frame);
}

QuadStyle AddLabelText(VertexList& list, std::string_view text, const LabelStyle& style, const LabelFrame& frame,
                       Color32 color)
{
    const GlyphCache::HoldNotice hold;
    LabelLayout& layout = LabelLayout::Of(text, style, color);
    layout.Arrange(frame);
    layout.AddGlyphs(list);
    layout.AddUnderlines(list);
    // With a glyph sprite the quads are drawn in the style that the atlas gives for it; otherwise
    // from the generator's page, which is known only after Arrange.
    if (const Sprite* sprite = style.bitmapFont ? style.bitmapFont->GlyphSprite() : nullptr)
        return style.bitmapFont->atlas->StyleOf(*sprite);
    return {.texture = layout.Page(), .isGlyphs = true};
}

}   // namespace engine
