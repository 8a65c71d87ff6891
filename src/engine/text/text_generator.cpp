/*
 * Lays out text for TextGenerator in one shared TextLayout, whose buffers are overwritten by the
 * next text, so one must be finished before another begins. Begin has to come first; Arrange may
 * then run repeatedly with other sizes, and what it left last is what DrawGlyphs and Emit read.
 * Rows are measured downwards from the first one, while the results count y upwards around the
 * pivot. A unit's index is also that of its character in the results, and four times that index is
 * its first vertex.
 */
#include "engine/text/text_generator.h"

#include "engine/text/glyph_cache.h"
#include "engine/text/rich_text.h"
#include "engine/text/utf8.h"

// A text becomes units, one for each UTF-16 unit, in runs of one look (Measure); the units are cut into rows (Break);
// the rows get their places and their vertices (Emit). Measuring needs advances only, so best fit and preferred sizes
// leave the glyph cache alone.
namespace engine {

namespace {

constexpr float fitTolerance = 0.01f;   // pixels: a size that went through units and back still fits
constexpr float endless = std::numeric_limits<float>::infinity();

bool IsIdeograph(char32_t c)
{
    return c >= 0x1100 && (c <= 0x11ff || (c >= 0x2e80 && c <= 0xd7af) || (c >= 0xf900 && c <= 0xfaff) ||
                           (c >= 0xfe30 && c <= 0xfe4f) || (c >= 0xff00 && c <= 0xffef) || c >= 0x20000);
}

/// Takes no room and shows nothing.
bool IsControl(char32_t c)
{
    return c < ' ' || (c >= 0x7f && (c < 0xa0 || (c >= 0x200b && c <= 0x200f) || c == 0xfeff));
}

}   // namespace

/// The working memory of all generators.
class TextLayout
{
public:
    static TextLayout& Shared()
    {
        // Never deleted, so it can still be used while other statics are destroyed at exit.
        static auto& layout = *new TextLayout;
        return layout;
    }

    void Begin(std::string_view text, const TextSettings& settings);
    /// Returns the size of all rows.
    Vector2 Arrange(int fontSize, float width);
    int FindBestFit(float width);
    void DrawGlyphs();
    void Emit(TextGenerator& out);

    /// In pixels.
    float WrapWidth() const
    {
        return m_settings.horizontalOverflow == HorizontalOverflow::Wrap ? m_box.Size().x : endless;
    }

private:
    // The order matters: Break takes the kinds from Letter upwards as something that can overflow
    // a row.
    enum class Kind : std::uint8_t
    {
        Hidden,
        Blank,
        LineBreak,
        Letter,
        Ideograph
    };
    struct Unit
    {
        Glyph* glyph;   // null for what has no ink
        // Spacing is in it for a blank; for a letter it is in `kerning`, so that it goes away at
        // the start of a row.
        float advance;
        float kerning;   // before it, unless it begins a row
        std::uint32_t run;
        Kind kind;
    };
    struct Run
    {
        Strike* strike;
        float magnification;
        Color32 color;
    };
    struct Row
    {
        std::size_t first;
        std::size_t end;
        float width;   // without the blanks at which it was wrapped
        float ascent = 0;
        float height = 0;
        float top = 0;   // below that of the first row
    };

    void Measure(int fontSize);
    void StartRun(int fontSize);
    void Apply(const RichTag& tag);
    Unit* MeasureRun(std::string_view text, Unit* next);
    void Break(float width);
    void AddRow(std::size_t first, std::size_t end, float width);
    /// From the row's first pen position.
    Box2 InkOf(const Row& row) const;
    std::size_t ShownRows() const;
    float TopOfBlock(std::span<const Row> rows) const;
    float LeftOf(const Row& row) const;
    Vector2 EmitRow(const Row& row, Vector2 corner, TextGenerator& out) const;

    std::string_view m_text;
    TextSettings m_settings;
    Box2 m_box;
    Vector2 m_spacing;   // pixels
    std::vector<RichTag> m_tags;
    std::vector<Unit> m_units;   // only grows; the first m_count are in use
    std::size_t m_count = 0;
    std::vector<Run> m_runs;
    std::vector<Row> m_rows;
    // The tags that are open.
    int m_bold = 0;
    int m_italic = 0;
    std::vector<int> m_sizes;
    std::vector<Color32> m_colors;
};

void TextLayout::Begin(std::string_view text, const TextSettings& settings)
{
    // What is wrong with a font is logged when it is opened, and whoever hears that may measure a text of its own.
    Font& font = Font::OrDefault(settings.font);
    // Opens the font before any member is set: a text measured from within that call uses the same
    // shared layout and would overwrite them.
    if (!settings.bitmap)
        font.At(1);
    // Only a view; the caller's text must stay until the last Arrange for it is done.
    m_text = text;
    m_settings = settings;
    m_settings.font = &font;
    auto sound = [](float& value, float otherwise) { value = std::isfinite(value) ? value : otherwise; };
    sound(m_settings.lineSpacing, 1);
    sound(m_settings.extents.x, 0);
    sound(m_settings.extents.y, 0);
    m_settings.scale = settings.scale > 0 && std::isfinite(settings.scale) ? settings.scale : 1;
    sound(m_settings.spacing.x, 0);
    sound(m_settings.spacing.y, 0);
    m_spacing = {std::round(m_settings.spacing.x * m_settings.scale), std::round(m_settings.spacing.y * m_settings.scale)};
    const Vector2 size = m_settings.extents * m_settings.scale;
    // The pivot lands on 0, 0: with 0.5 and a width of 200 the box goes from -100 to 100.
    m_box.min = {-settings.pivot.x * size.x, -settings.pivot.y * size.y};
    m_box.max = m_box.min + size;
    m_tags.clear();
    if (settings.richText)
        FindRichTags(text, m_tags);
    // Bytes are enough: one to three of them make one unit, and the four of a character above
    // 0xffff make two. MeasureRun relies on this, as it writes without a check.
    if (m_units.size() < text.size())
        m_units.resize(text.size());
}

void TextLayout::StartRun(int fontSize)
{
    // Tagged sizes grow and shrink with the size that best fit tries.
    const float fitted = static_cast<float>(fontSize) / static_cast<float>(std::max(m_settings.fontSize, 1));
    const float units = m_sizes.empty() ? static_cast<float>(fontSize) : static_cast<float>(m_sizes.back()) * fitted;
    const float pixels = std::clamp(std::round(units * m_settings.scale), 1.0f, 1e6f);
    const int style = static_cast<int>(m_settings.fontStyle) | (m_bold > 0) | (m_italic > 0) << 1;
    Color32 color = ToColor32(m_settings.color);
    if (!m_colors.empty()) {
        const Color32 tagged = m_colors.back();
        // The tag's alpha is multiplied with the text's, so fading the whole text fades tagged
        // parts too: 128 and 128 give 64.
        color = {tagged.r, tagged.g, tagged.b, static_cast<std::uint8_t>(tagged.a * color.a / 255)};
    }
    if (m_settings.bitmap)
        return m_runs.push_back({m_settings.bitmap, pixels / m_settings.bitmap->LineHeight(), color});
    m_runs.push_back({&m_settings.font->At(static_cast<int>(pixels), static_cast<FontStyle>(style)),
                      std::max(pixels / Font::LargestSize, 1.0f), color});
}

void TextLayout::Apply(const RichTag& tag)
{
    // Popping needs no test, since FindRichTags keeps only paired tags. Material changes nothing
    // here; its tag is just hidden.
    if (tag.kind == RichTag::Kind::Bold)
        m_bold += tag.closes ? -1 : 1;
    else if (tag.kind == RichTag::Kind::Italic)
        m_italic += tag.closes ? -1 : 1;
    else if (tag.kind == RichTag::Kind::Size)
        tag.closes ? m_sizes.pop_back() : m_sizes.push_back(tag.size);
    else if (tag.kind == RichTag::Kind::Color)
        tag.closes ? m_colors.pop_back() : m_colors.push_back(tag.color);
}

TextLayout::Unit* TextLayout::MeasureRun(std::string_view text, Unit* next)
{
    const auto run = static_cast<std::uint32_t>(m_runs.size() - 1);
    Strike& strike = *m_runs.back().strike;
    const float magnification = m_runs.back().magnification;
    // Starts at 0 in each run and after a blank, so no kerning reaches across a tag or a blank.
    char32_t before = 0;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t c = NextCharacter(text, at);
        if (c == ' ' || c == '\t' || c == 0x3000) {
            const float advance = c == '\t' ? 4 * strike.Find(' ').advance : strike.Find(c).advance;
            *next++ = {nullptr, advance * magnification + m_spacing.x, 0, run, Kind::Blank};
            before = 0;
        } else if (IsControl(c)) {
            *next++ = {nullptr, 0, 0, run, c == '\n' ? Kind::LineBreak : Kind::Hidden};
            before = 0;
        } else {
            Glyph& glyph = strike.Find(c);
            const bool isIdeograph = IsIdeograph(c);
            const float kerning = before && !isIdeograph ? strike.Kerning(before, c) : 0;
            *next++ = {&glyph, glyph.advance * magnification, kerning * magnification + m_spacing.x, run,
                       isIdeograph ? Kind::Ideograph : Kind::Letter};
            // The second half of a surrogate pair, so that indices stay those of UTF-16.
            if (c > 0xffff)
                *next++ = {nullptr, 0, 0, run, Kind::Hidden};
            before = c;
        }
    }
    return next;
}

void TextLayout::Measure(int fontSize)
{
    m_runs.clear();
    Unit* next = m_units.data();
    std::size_t at = 0;
    StartRun(fontSize);
    for (const RichTag& tag : m_tags) {
        next = MeasureRun(m_text.substr(at, tag.start - at), next);
        // Tags are ASCII, so each byte is a unit and they keep their places in the results. Run 0
        // exists by now, as StartRun ran before the loop.
        next = std::fill_n(next, tag.length, Unit{nullptr, 0, 0, 0, Kind::Hidden});
        at = tag.start + tag.length;
        Apply(tag);
        StartRun(fontSize);
    }
    m_count = static_cast<std::size_t>(MeasureRun(m_text.substr(at), next) - m_units.data());
}

void TextLayout::AddRow(std::size_t first, std::size_t end, float width)
{
    Row row{first, end, width};
    float descent = 0;
    auto include = [&](const Run& run) {
        row.ascent = std::max(row.ascent, run.strike->Ascent() * run.magnification);
        descent = std::max(descent, (run.strike->LineHeight() - run.strike->Ascent()) * run.magnification);
    };
    for (std::size_t i = first; i < end && m_runs.size() > 1; ++i) {
        if (m_units[i].kind != Kind::Hidden)
            include(m_runs[m_units[i].run]);
    }
    // An empty row, or one of hidden units alone, still gets a height, from the text's first look.
    // So does a text with a single run, which skips the loop.
    if (row.ascent == 0)
        include(m_runs.front());
    row.height = row.ascent + descent;
    // Line spacing scales the step from the row above and not the row's own height: 20 pixels at
    // 1.5 put this row 30 below.
    if (!m_rows.empty())
        row.top = m_rows.back().top + std::round(m_rows.back().height * m_settings.lineSpacing) + m_spacing.y;
    m_rows.push_back(row);
}

void TextLayout::Break(float width)
{
    m_rows.clear();
    std::size_t first = 0, wrapAt = 0;   // the last place where the row may end, if it lies behind `first`
    // `pen` counts blanks, `inked` ends with the last letter. With 10 pixels a character and a
    // width of 50, "aaa bbb" overflows at the second b (60); the row takes units 0 to 3 with width
    // 30, and the loop goes on from the first b.
    float pen = 0, inked = 0, widthAtWrap = 0;
    Kind before = Kind::Hidden;
    for (std::size_t i = 0; i < m_count;) {
        Unit& unit = m_units[i];
        if (unit.kind >= Kind::Letter) {
            // A row may end before a letter that follows a blank or an ideograph, and before an
            // ideograph, but not before its first ink.
            if (inked > 0 && (before != Kind::Letter || unit.kind == Kind::Ideograph)) {
                wrapAt = i;
                widthAtWrap = inked;
            }
            // A row starts flush, without kerning or spacing before its first letter. This changes
            // the unit itself, so Measure must fill the units again before another Break.
            if (pen == 0)
                unit.kerning = 0;
            const float end = pen + unit.kerning + unit.advance;
            // Asking for ink gives each wrapped row at least one letter, so the loop gets on even
            // when the width is 0.
            if (end > width + fitTolerance && inked > 0) {
                const bool hasWrap = wrapAt > first;
                AddRow(first, hasWrap ? wrapAt : i, hasWrap ? widthAtWrap : inked);
                i = first = m_rows.back().end;
                pen = inked = 0;
                continue;
            }
            pen = inked = end;
        } else if (unit.kind == Kind::LineBreak) {
            // Trailing blanks count here, but only up to the width: ink of 20 and a pen at 40 in a
            // width of 30 give 30.
            AddRow(first, i + 1, std::max(inked, std::min(pen, width)));
            first = i + 1;
            pen = inked = 0;
        } else {
            pen += unit.advance;
        }
        before = unit.kind == Kind::Hidden ? before : unit.kind;
        ++i;
    }
    // Runs for an empty text too, and after a last "\n", so there is always at least one row.
    AddRow(first, m_count, std::max(inked, std::min(pen, width)));
}

Vector2 TextLayout::Arrange(int fontSize, float width)
{
    Measure(fontSize);
    Break(width);
    Vector2 size;
    for (const Row& row : m_rows)
        size = {std::max(size.x, row.width), std::max(size.y, row.top + row.height)};
    return size;
}

int TextLayout::FindBestFit(float width)
{
    int least = std::max(m_settings.minSize, 1), most = m_settings.maxSize;
    while (least < most) {
        // Rounds up, or 10 and 11 would try 10 for ever. From 10 and 40 it tries 25, and if that
        // fits, 33.
        const int tried = most - (most - least) / 2;
        const Vector2 over = Arrange(tried, width) - m_box.Size();
        if (over.x <= fitTolerance && over.y <= fitTolerance)
            least = tried;
        else
            most = tried - 1;
    }
    // The least size is returned even if it doesn't fit. The rows left behind are those of the
    // last size tried, so Populate arranges again.
    return least;
}

std::size_t TextLayout::ShownRows() const
{
    if (m_settings.verticalOverflow == VerticalOverflow::Overflow)
        return m_rows.size();
    // The first cut row ends the search, and those behind it go too. A first row higher than the
    // box leaves none.
    auto isCut = [&](const Row& row) { return row.top + row.height > m_box.Size().y + fitTolerance; };
    return static_cast<std::size_t>(std::ranges::find_if(m_rows, isCut) - m_rows.begin());
}

void TextLayout::DrawGlyphs()
{
    // All must lie on one page. Pages grow when they fill up at once; what the largest can't hold stays away.
    constexpr int mostRebuilds = 3;
    const std::size_t rows = ShownRows(), end = rows > 0 ? m_rows[rows - 1].end : 0;
    GlyphCache::Page();
    int rebuilds = 0;
    for (std::size_t i = 0; i < end;) {
        const Unit& unit = m_units[i++];
        const std::uint32_t page = GlyphCache::Generation();
        if (!unit.glyph || unit.glyph->page == page)
            continue;
        m_runs[unit.run].strike->Draw(*unit.glyph, rebuilds < mostRebuilds);
        // A new generation means that glyphs drawn so far no longer count as being on the current
        // page; the walk starts over to draw them again.
        if (GlyphCache::Generation() != page) {
            ++rebuilds;
            i = 0;
        }
    }
}

Box2 TextLayout::InkOf(const Row& row) const
{
    Box2 ink = Box2::Empty();
    float pen = 0;
    for (std::size_t i = row.first; i < row.end; ++i) {
        const Unit& unit = m_units[i];
        pen += unit.kerning;
        if (unit.glyph && unit.glyph->ink.HasArea()) {
            const float magnification = m_runs[unit.run].magnification;
            ink.Grow(Vector2{pen, 0} + (unit.glyph->ink.min + Vector2::One()) * magnification);
            ink.Grow(Vector2{pen, 0} + (unit.glyph->ink.max - Vector2::One()) * magnification);
        }
        pen += unit.advance;
    }
    // A row of blanks has no ink and counts with its full line: ascent 12 and height 16 give -4 to
    // 12.
    return ink.HasArea() ? ink : Box2{{0, row.ascent - row.height}, {row.width, row.ascent}};
}

float TextLayout::TopOfBlock(std::span<const Row> rows) const
{
    // Downwards from the first row's top.
    float from = 0, to = rows.empty() ? 0 : rows.back().top + rows.back().height;
    if (m_settings.alignByGeometry && !rows.empty()) {
        from = rows.front().ascent - InkOf(rows.front()).max.y;
        to = rows.back().top + rows.back().ascent - InkOf(rows.back()).min.y;
    }
    const float spare = m_box.Size().y - (to - from);
    // Of the spare height, none goes above an upper block, half above a middle one and all above a
    // lower one: 60 spare pixels put a middle block 30 below the top. Too much text makes `spare`
    // negative, and the block sticks out.
    return std::round(m_box.max.y + from - spare * (1 - AnchorPivot(m_settings.alignment).y));
}

float TextLayout::LeftOf(const Row& row) const
{
    const Box2 used = m_settings.alignByGeometry ? InkOf(row) : Box2{{}, {row.width, 0}};
    // Centred in a box of 100, a row of 60 starts 20 from the left edge, and one of 140 starts 20
    // outside it.
    return std::round(m_box.min.x - used.min.x +
                      (m_box.Size().x - used.Size().x) * AnchorPivot(m_settings.alignment).x);
}

/// `corner` is the row's upper left. Returns the pen behind it.
Vector2 TextLayout::EmitRow(const Row& row, Vector2 corner, TextGenerator& out) const
{
    const std::uint32_t page = GlyphCache::Generation();
    const float baseline = corner.y - row.ascent;
    float pen = corner.x;
    // Valid for an empty last row too, where `first` equals m_count, because Emit made room for
    // one entry more.
    UIVertex* quad = &out.m_vertices[row.first * 4];
    TextCharacter* record = &out.m_characters[row.first];
    for (const Unit& unit : std::span(m_units).subspan(row.first, row.end - row.first)) {
        const Run run = m_runs[unit.run];
        pen += unit.kerning;
        *record++ = {{pen, corner.y}, unit.advance};
        // A glyph that isn't on the current page gets an empty quad, as its uv belongs to another
        // one. Bitmap glyphs are let through, since DrawGlyphs doesn't run for them.
        const bool isDrawn = unit.glyph && (unit.glyph->page == page || m_settings.bitmap);
        const Box2 ink = isDrawn ? unit.glyph->ink : Box2(), uv = isDrawn ? unit.glyph->uv : Box2();
        const float left = pen + ink.min.x * run.magnification, right = pen + ink.max.x * run.magnification;
        const float top = baseline + ink.max.y * run.magnification, bottom = baseline + ink.min.y * run.magnification;
        *quad++ = {{left, top, 0}, run.color, {uv.min.x, uv.max.y}};
        *quad++ = {{right, top, 0}, run.color, uv.max};
        *quad++ = {{right, bottom, 0}, run.color, {uv.max.x, uv.min.y}};
        *quad++ = {{left, bottom, 0}, run.color, uv.min};
        pen += unit.advance;
    }
    return {pen, baseline};
}

void TextLayout::Emit(TextGenerator& out)
{
    const std::span<const Row> rows(m_rows.data(), ShownRows());
    out.m_vertices.resize((m_count + 1) * 4);
    out.m_characters.resize(m_count + 1);
    out.m_lines.clear();
    out.m_page = m_settings.bitmap ? nullptr : &GlyphCache::Page();

    const float top = TopOfBlock(rows);
    Vector2 pen{m_box.min.x, top};
    Box2 extents = rows.empty() ? Box2{pen, pen} : Box2::Empty();
    for (const Row& row : rows) {
        const Vector2 corner{LeftOf(row), top - row.top};
        out.m_lines.push_back({static_cast<int>(row.first), corner.y, row.height, corner.y - row.ascent});
        extents.Grow(corner);
        extents.Grow(corner + Vector2{row.width, -row.height});
        pen = EmitRow(row, corner, out);
    }
    const std::size_t shown = rows.empty() ? 0 : rows.back().end;
    const auto rest = static_cast<std::ptrdiff_t>(shown);
    // Cut-off units and the closing entry collapse to the pen behind the last shown row, which
    // leaves quads without area.
    std::fill(out.m_vertices.begin() + rest * 4, out.m_vertices.end(), UIVertex{{pen.x, pen.y, 0}, m_runs[0].color});
    std::fill(out.m_characters.begin() + rest, out.m_characters.end(),
              TextCharacter{{pen.x, rows.empty() ? top : out.m_lines.back().top}});
    out.m_visibleCount = static_cast<int>(shown);
    out.m_extents = extents.ToRect();
}

Vector2 AnchorPivot(TextAnchor anchor)
{
    // Three anchors a row: MiddleRight is 5, so x is 2 / 2 = 1 and y is 1 - 1 / 2 = 0.5.
    const int number = std::clamp(static_cast<int>(anchor), 0, 8);
    return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

void TextGenerator::Populate(std::string_view text, const TextSettings& settings)
{
    const GlyphCache::HoldNotice hold;
    TextLayout& layout = TextLayout::Shared();
    layout.Begin(text, settings);
    m_sizeUsed = settings.bestFit ? layout.FindBestFit(layout.WrapWidth()) : settings.fontSize;
    layout.Arrange(m_sizeUsed, layout.WrapWidth());
    // Must come between Arrange, which settles the rows that are shown, and Emit, which reads the
    // glyphs' places.
    if (!settings.bitmap)
        layout.DrawGlyphs();
    layout.Emit(*this);
}

float TextGenerator::PreferredWidth(std::string_view text, const TextSettings& settings)
{
    TextLayout& layout = TextLayout::Shared();
    layout.Begin(text, settings);
    // Nothing exceeds an endless width, so rows end at line breaks alone and trailing blanks count
    // in full.
    return layout.Arrange(settings.fontSize, endless).x;
}

float TextGenerator::PreferredHeight(std::string_view text, const TextSettings& settings)
{
    return PreferredSize(text, settings).y;
}

Vector2 TextGenerator::PreferredSize(std::string_view text, const TextSettings& settings)
{
    TextLayout& layout = TextLayout::Shared();
    layout.Begin(text, settings);
    return layout.Arrange(settings.fontSize, layout.WrapWidth());
}

}   // namespace engine
