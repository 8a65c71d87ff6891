/*
 * Lays out text by putting in line breaks and choosing the font size before the engine's generator
 * sees it. Populate returns the last result for equal input; otherwise PopulateInternal finds a
 * size, wraps the text for it and hands it over with the engine's own wrapping turned off.
 * LineWrapper does the breaking, on items that keep tags apart from visible text. The legacy
 * switch bypasses all this and passes text and settings on unchanged.
 */
#include "richtext/text/text_generator_ex.h"

#include "engine/text/utf16.h"
#include "richtext/text/rich_text_helper.h"

namespace richtext {

using namespace engine;

namespace {

struct RichTextItem
{
    std::u16string_view text;
    bool visible = false;
    FontStyle style = FontStyle::Normal;
    int size = -1;   // none
};

/// A "<" that is meant as text gets an empty pair of tags around it, so that the engine reads no tag there.
std::vector<RichTextItem> EscapeAndExtractRichText(std::u16string_view richText, const TextSettings& settings)
{
    // Bit 1 is bold and bit 2 is italic; the style of each span is put together the same way
    // below.
    const int defaults = static_cast<int>(settings.fontStyle);
    std::vector<RichTextItem> items;
    for (const RichTextSpanInfo& span : RichTextHelper::ParseRichText(richText, defaults & 1, defaults & 2)) {
        const auto style = static_cast<FontStyle>(span.isBold + 2 * span.isItalic);
        std::u16string_view rest = span.text.Value();
        while (span.isVisible && rest.find('<') != rest.npos) {
            const std::size_t at = rest.find('<');
            // "a<c" becomes "a", "<material>", "<", "</material>", and then "c" as the rest. The
            // added tags are not visible, so they take no width when lines are wrapped.
            items.insert(items.end(), {{rest.substr(0, at), true, style, span.size},
                                       {u"<material>"},
                                       {u"<", true, style, span.size},
                                       {u"</material>"}});
            rest.remove_prefix(at + 1);
        }
        items.push_back({rest, span.isVisible, style, span.size});
    }
    return items;
}

std::string EscapeRichText(std::u16string_view richText, const TextSettings& settings)
{
    std::string escaped;
    for (const RichTextItem& item : EscapeAndExtractRichText(richText, settings))
        AppendUtf8(escaped, item.text);
    return escaped;
}

/// Breaks lines greedily. Blanks never cause a break; they stay at the end of their line.
class LineWrapper
{
public:
    explicit LineWrapper(float limit) : m_limit(limit) {}

    // Leaves m_width and m_previous alone, so a tag between two characters does not affect whether
    // a line may break there.
    void AddTag(std::u16string_view tag) { m_text += tag; }

    void AddText(std::u16string_view text, Font& font, int size, FontStyle style)
    {
        for (std::size_t at = 0; at < text.size();) {
            const std::size_t begin = at;
            const char32_t c = NextCharacter(text, at);
            // Has to run before the character is appended, because it records break places as
            // positions at the end of m_text.
            MakeRoomFor(c, c == '\n' ? 0 : font.Advance(c, size, style));
            m_text += text.substr(begin, at - begin);
            m_previous = c;
        }
    }

    std::string Text() const { return ToUtf8(m_text); }

private:
    static bool MayBreak(char32_t before, char32_t after)
    {
        constexpr std::u32string_view opening = U"‘“「《（", closing = U"’”」》），。：；、？！";
        // With both characters below U+2E80, a line breaks only at blanks. Otherwise it may break
        // between the two, unless that would leave an opening mark at the end of a line or a
        // closing one at the start.
        if (before < 0x2e80 && after < 0x2e80)
            return before == ' ' || after == ' ';
        return opening.find(before) == opening.npos && closing.find(after) == closing.npos;
    }

    void MakeRoomFor(char32_t c, float advance)
    {
        if (c != ' ')
            m_isBreakAvailable = m_isLeadingSpace = false;
        if (c == '\n')
            return StartLine(0);
        if (m_isLeadingSpace)
            return;
        // At the start of a line there is no place to break, so no empty line arises.
        if (m_width != 0 && MayBreak(m_previous, c)) {
            m_breakAt = m_text.size();
            m_widthAtBreak = m_width;
            m_isBreakAvailable = true;
        }
        if (c == ' ' && m_isBreakAvailable) {
            // The break moves behind the blank, which may go past the limit. With a limit of 5 and
            // characters 1 wide, "ab cd ef" reaches a width of 6 at the second blank, and only the
            // "e" starts a new line.
            m_breakAt = m_text.size() + 1;
            m_widthAtBreak = m_width += advance;
            return;
        }
        // Moves everything behind the last break place to a new line. With a limit of 5 and
        // characters 1 wide, "ab cdef" is 5 wide when "e" comes; the break goes in before "c", and
        // the new line starts with the width 2 of "cd".
        if (m_width + advance > m_limit && m_breakAt && advance > 0) {
            m_text.insert(*m_breakAt, 1, TextGeneratorEx::SoftLineBreakChar);
            StartLine(std::max(m_width - m_widthAtBreak, 0.0f));
            m_isLeadingSpace = m_isBreakAvailable;
        }
        // Reached without a break place, or when the part moved down is still too wide: the word
        // is cut, so a limit of 3 turns "abcd" into "abc" and "d". A single character wider than
        // the limit stays, as its line is empty.
        if (m_width + advance > m_limit && m_width != 0) {
            m_text += TextGeneratorEx::SoftLineBreakChar;
            m_isLeadingSpace |= c == ' ';
            return StartLine(c == ' ' ? 0 : advance);
        }
        m_width += advance;
    }

    void StartLine(float width)
    {
        m_width = width;
        // The position belongs to the line just ended. m_widthAtBreak needs no reset, as it is
        // read only while m_breakAt is set.
        m_breakAt.reset();
    }

    const float m_limit;
    std::u16string m_text;
    float m_width = 0;   // of the last line
    char32_t m_previous = '\n';
    std::optional<std::size_t> m_breakAt;   // the last place where that line may end
    float m_widthAtBreak = 0;
    // Both last while blanks follow.
    bool m_isBreakAvailable = false;
    bool m_isLeadingSpace = false;
};

std::string WrapTextItems(std::span<const RichTextItem> items, int fitSize, const TextSettings& settings)
{
    auto resized = [&](int tagSize) {
        return TextGeneratorEx::CalculateResizedFontSize(tagSize, fitSize, settings.fontSize, settings.maxSize);
    };
    constexpr std::u16string_view sizeTag = u"<size=";
    LineWrapper wrapper(std::floor(settings.extents.x));
    for (const RichTextItem& item : items) {
        if (item.visible) {
            wrapper.AddText(item.text, Font::OrDefault(settings.font), resized(item.size), item.style);
        } else if (item.text.starts_with(sizeTag)) {
            // In its own place: moved to the next visible item it would no longer nest with the tags between.
            const int size =
                RichTextHelper::ReadSize(item.text.substr(sizeTag.size(), item.text.size() - 1 - sizeTag.size()));
            // The number written here has to match the size that AddText measures with, or lines
            // would break at the wrong places. Both go through resized, which turns -1 into
            // fitSize.
            wrapper.AddTag(ToUtf16("<size=" + std::to_string(resized(size)) + ">"));
        } else {
            wrapper.AddTag(item.text);
        }
    }
    return wrapper.Text();
}

std::string WrapText(std::u16string_view text, int fitSize, const TextSettings& settings)
{
    // Nothing is wrapped here, and size tags keep their numbers whatever fitSize is.
    if (settings.horizontalOverflow == HorizontalOverflow::Overflow)
        return settings.richText ? EscapeRichText(text, settings) : ToUtf8(text);
    if (settings.richText)
        return WrapTextItems(EscapeAndExtractRichText(text, settings), fitSize, settings);
    const RichTextItem whole[] = {{text, true, settings.fontStyle}};
    return WrapTextItems(whole, fitSize, settings);
}

std::string WithHardBreaks(std::string text)
{
    // Swaps one byte for one byte, so positions in the string stay the same.
    std::ranges::replace(text, TextGeneratorEx::SoftLineBreakChar, '\n');
    return text;
}

/// In units.
float TestHeight(const std::string& wrapped, int fontSize, TextSettings settings)
{
    settings.fontSize = fontSize;
    settings.bestFit = false;
    // The breaks are already in the text; wrapping again could add lines and falsify the height.
    settings.horizontalOverflow = HorizontalOverflow::Overflow;
    return TextGenerator::PreferredHeight(WithHardBreaks(wrapped), settings) /
           (settings.scale > 0 ? settings.scale : 1);
}

/// Narrows the range of sizes that are left, and returns the next one to try; `last` when there is none.
int GuessNextFitFontSize(int last, float lastHeight, bool lastFit, float heightLimit, int& low, int& high)
{
    // The search ends when no size is left on the side that matters: above one that fits, below
    // one that does not. Otherwise the last size drops out of the range, which never becomes
    // empty, so the search comes to an end.
    if (lastFit ? last >= high : low >= last)
        return last;
    if (lastFit)
        low = last + 1;
    else
        high = last - 1;
    // Wrapped text grows in height roughly with the square of its size: at size 20 with height 200
    // and a limit of 50, the guess is 10. A negative limit gives NaN, which fails both comparisons
    // below and yields low.
    const double guess = lastHeight > 0 ? std::sqrt(static_cast<double>(heightLimit) / lastHeight) * last : high;
    return guess >= high ? high : guess > low ? static_cast<int>(guess) : low;
}

/// The largest size that is tried and fits; the smallest when none does.
int FindBestFitSize(std::u16string_view text, const TextSettings& settings)
{
    int low = settings.minSize, high = settings.maxSize, best = low;
    // std::clamp below requires that low is not above high.
    if (high < low)
        return low;
    const float heightLimit = std::floor(settings.extents.y);
    for (int size = std::clamp(settings.fontSize, low, high);;) {
        // Wrapped anew for each size, since the breaks depend on it.
        const float height = TestHeight(WrapText(text, size, settings), size, settings);
        // After a fit only larger sizes are tried, so the last one that fits is also the largest.
        if (height <= heightLimit)
            best = size;
        const int next = GuessNextFitFontSize(size, height, height <= heightLimit, heightLimit, low, high);
        if (std::exchange(size, next) == next)
            return best;
    }
}

bool AreEqual(const TextSettings& a, const TextSettings& b)
{
    auto fields = [](const TextSettings& s) {
        // Decides whether Populate may reuse its result: a setting left out here could change
        // without a new layout.
        return std::tie(s.font, s.fontSize, s.fontStyle, s.color, s.lineSpacing, s.richText, s.alignment,
                        s.alignByGeometry, s.horizontalOverflow, s.verticalOverflow, s.bestFit, s.minSize, s.maxSize,
                        s.extents, s.pivot, s.scale);
    };
    return fields(a) == fields(b);
}

}   // namespace

int TextGeneratorEx::CalculateResizedFontSize(int tagSize, int fitSize, int fontSize, int maxSize)
{
    if (tagSize < 0)
        return fitSize;
    // When shrinking, a font size above maxSize counts as maxSize, where the search starts. With
    // font size 60 and maxSize 40, a fit at 40 leaves a tag of 30 at 30.
    const int divisor = fitSize >= fontSize ? fontSize : std::min(fontSize, maxSize);
    if (divisor == 0)
        return tagSize;
    // A tag never grows while the text shrinks. The 64-bit product keeps large sizes from
    // overflowing.
    const std::int64_t most = fitSize >= fontSize ? std::numeric_limits<int>::max() : tagSize;
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t(tagSize) * fitSize / divisor, 0, most));
}

bool TextGeneratorEx::Populate(std::string_view text, const TextSettings& settings)
{
    // The font is compared only as a reference, so a change within it goes unnoticed;
    // PopulateAlways skips this check.
    if (!m_isLegacyTextGenerator && m_LastSettings && m_LastString == text && AreEqual(*m_LastSettings, settings))
        return m_LastValid;
    return PopulateAlways(text, settings);
}

bool TextGeneratorEx::PopulateAlways(std::string_view text, const TextSettings& settings)
{
    m_LastString = text;
    m_LastSettings = settings;
    return m_LastValid = PopulateInternal(m_LastString, settings);
}

bool TextGeneratorEx::PopulateInternal(std::string_view text, TextSettings settings)
{
    if (m_isLegacyTextGenerator) {
        m_LastInternalString = text;
        m_generator.Populate(text, settings);
    } else {
        const std::u16string units = ToUtf16(text);
        // Where this is false but bestFit is set, the flag stays on and the engine picks the size.
        const bool fitsItself = settings.bestFit && std::floor(settings.extents.y) != 0 &&
                                settings.horizontalOverflow == HorizontalOverflow::Wrap;
        const int size = fitsItself ? FindBestFitSize(units, settings) : settings.fontSize;
        m_LastInternalString = WrapText(units, size, settings);
        settings.fontSize = size;
        settings.bestFit &= !fitsItself;
        settings.horizontalOverflow = HorizontalOverflow::Overflow;
        m_generator.Populate(WithHardBreaks(m_LastInternalString), settings);
    }
    m_fontSizeUsedForBestFit = m_generator.FontSizeUsed();
    return m_generator.Page() != nullptr;
}

std::string TextGeneratorEx::ForMeasuring(std::string_view text, const TextSettings& settings) const
{
    // Replaces escapes and guards each literal "<" as in the layout, so that both treat the same
    // characters as tags. No line breaks are put in.
    return !m_isLegacyTextGenerator && settings.richText ? EscapeRichText(ToUtf16(text), settings) : std::string(text);
}

float TextGeneratorEx::GetPreferredWidth(std::string_view text, const TextSettings& settings) const
{
    return TextGenerator::PreferredWidth(ForMeasuring(text, settings), settings);
}

float TextGeneratorEx::GetPreferredHeight(std::string_view text, const TextSettings& settings) const
{
    return TextGenerator::PreferredHeight(ForMeasuring(text, settings), settings);
}

}   // namespace richtext
