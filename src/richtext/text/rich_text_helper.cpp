/*
 * Splits markup into tags and runs of text, then gives each visible run the style of the tags
 * around it. ExtractRichTextSpans drives a state machine over the UTF-16 units. ParseRichText
 * pairs the tags that it finds and walks the items with a stack of styles. Markup that turns out
 * to be no tag falls back to text instead of being rejected. The results point into the caller's
 * text, which has to outlive them.
 */
#include "richtext/text/rich_text_helper.h"

#include "engine/text/utf16.h"

#include <cstdint>
#include <limits>

namespace richtext {

namespace {

/// The state machine of ExtractRichTextSpans. Each step takes the unit at `at` and returns where reading goes on.
class SpanExtractor
{
public:
    explicit SpanExtractor(std::u16string_view text) : m_text(text) {}

    std::vector<RichTextTagInfo> Run()
    {
        const int length = static_cast<int>(m_text.size());
        for (int at = 0; at < length;)
            at = (this->*m_state)(at, m_text[at]);
        // What is left here is text: an unfinished tag such as "<b", or a lone "\" at the end that
        // Escape never got to read.
        YieldText(length);
        return std::move(m_items);
    }

private:
    using State = int (SpanExtractor::*)(int at, char16_t unit);

    static bool IsLetter(char16_t unit) { return unit >= 'a' && unit <= 'z'; }
    Substring Slice(int begin, int end) const { return {m_text, begin, end - begin}; }

    int GoTo(State state, int at)
    {
        m_state = state;
        return at;
    }

    int Normal(int at, char16_t unit)
    {
        if (unit == '\\') {
            YieldText(at);
            return GoTo(&SpanExtractor::Escape, at + 1);
        }
        if (unit != '<')
            return at + 1;
        // The text before the "<" is not yielded yet. If the tag fails, m_textStart still lies at
        // or before it, so the "<" simply stays in the run.
        m_tagStart = at;
        return GoTo(&SpanExtractor::TagBegin, at + 1);
    }

    int Escape(int at, char16_t unit)
    {
        std::size_t end = at;
        // Takes a surrogate pair whole, so an escaped emoji is not cut in two. The backslash drops
        // out because m_textStart moves past it.
        engine::NextCharacter(m_text, end);
        m_textStart = static_cast<int>(end);
        m_items.push_back({unit == 'n' ? Substring(u"\n") : unit == 't' ? Substring(u"\t") : Slice(at, m_textStart)});
        return GoTo(&SpanExtractor::Normal, m_textStart);
    }

    int TagBegin(int at, char16_t unit)
    {
        m_tag = {.content = {}, .isClose = unit == '/'};
        // Normal gets the same unit again: in "<<b>" the second "<" can still begin a tag.
        if (!m_tag.isClose && !IsLetter(unit))
            return GoTo(&SpanExtractor::Normal, at);
        m_partStart = at + m_tag.isClose;
        return GoTo(&SpanExtractor::TagName, at + 1);
    }

    int TagName(int at, char16_t unit)
    {
        if (IsLetter(unit))
            return at + 1;
        m_tag.tagType = RichTextHelper::TagNameToTagType(Slice(m_partStart, at).Value());
        if (m_tag.tagType != TagType::None && unit == '>')
            return YieldTag(at + 1);
        // A closing tag takes no parameter. An opening one may have it or lack it, whichever of
        // the known names it bears.
        if (m_tag.tagType == TagType::None || unit != '=' || m_tag.isClose)
            return GoTo(&SpanExtractor::Normal, at);
        m_partStart = at + 1;
        return GoTo(&SpanExtractor::TagParam, at + 1);
    }

    int TagParam(int at, char16_t unit)
    {
        if (unit == '<')
            return GoTo(&SpanExtractor::Normal, at);
        if (unit == '>') {
            m_tag.tagParam = Slice(m_partStart, at);
            return YieldTag(at + 1);
        }
        // Size takes digits only, which ReadSize relies on when it subtracts '0'; "<size=1x>"
        // stays text.
        if (m_tag.tagType == TagType::Size && (unit < '0' || unit > '9'))
            m_state = &SpanExtractor::Normal;
        return at + 1;
    }

    void YieldText(int end)
    {
        if (end > m_textStart)
            m_items.push_back({Slice(m_textStart, end)});
        m_textStart = end;
    }

    int YieldTag(int end)
    {
        YieldText(m_tagStart);
        m_tag.content = Slice(m_tagStart, end);
        m_items.push_back(m_tag);
        m_textStart = end;
        return GoTo(&SpanExtractor::Normal, end);
    }

    std::u16string_view m_text;
    State m_state = &SpanExtractor::TagBegin;
    int m_textStart = 0;
    int m_tagStart = 0;
    int m_partStart = 0;   // of the tag's name or parameter
    RichTextTagInfo m_tag;
    std::vector<RichTextTagInfo> m_items;
};

/// For each item, whether it is a tag that has a partner.
std::vector<bool> PairTags(const std::vector<RichTextTagInfo>& items)
{
    std::vector<bool> isValid(items.size());
    // Indices of tags still waiting for a partner. Only the innermost can be closed: in
    // "<b>x<i>y</b>" the "<i>" is on top when "</b>" comes, so none of the three is valid. In
    // "<b></i></b>" the stray "</i>" is passed over and the bold pair holds.
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (items[i].tagType == TagType::None)
            continue;
        if (!items[i].isClose) {
            open.push_back(i);
        } else if (!open.empty() && items[open.back()].tagType == items[i].tagType) {
            isValid[i] = isValid[open.back()] = true;
            open.pop_back();
        }
    }
    return isValid;
}

}   // namespace

TagType RichTextHelper::TagNameToTagType(std::u16string_view name)
{
    return name == u"b"       ? TagType::Bold
           : name == u"i"     ? TagType::Italic
           : name == u"size"  ? TagType::Size
           : name == u"color" ? TagType::Color
                              : TagType::None;
}

std::vector<RichTextTagInfo> RichTextHelper::ExtractRichTextSpans(std::u16string_view richText)
{
    return SpanExtractor(richText).Run();
}

std::vector<RichTextSpanInfo> RichTextHelper::ParseRichText(std::u16string_view richText, bool defaultBold,
                                                            bool defaultItalic)
{
    const std::vector<RichTextTagInfo> items = ExtractRichTextSpans(richText);
    const std::vector<bool> isValidTag = PairTags(items);
    // Only paired tags push and pop, and pairs nest, so the default style at the bottom is never
    // popped.
    std::vector<RichTextSpanInfo> styles{{{}, true, defaultBold, defaultItalic, -1}};   // one more for each open tag
    std::vector<RichTextSpanInfo> spans;
    for (std::size_t i = 0; i < items.size(); ++i) {
        spans.push_back(isValidTag[i] ? RichTextSpanInfo() : styles.back());
        spans.back().text = items[i].content;
        if (isValidTag[i])
            items[i].isClose ? styles.pop_back() : styles.push_back(CalculateTextStyle(styles.back(), items[i]));
    }
    return spans;
}

RichTextSpanInfo RichTextHelper::CalculateTextStyle(RichTextSpanInfo style, const RichTextTagInfo& tag)
{
    // Tags add bold or italic but cannot take away what is already set. A color tag leaves the
    // style as it is.
    style.isBold |= tag.tagType == TagType::Bold;
    style.isItalic |= tag.tagType == TagType::Italic;
    if (tag.tagType == TagType::Size)
        style.size = ReadSize(tag.tagParam.Value());
    return style;
}

int RichTextHelper::ReadSize(std::u16string_view digits)
{
    std::int64_t size = 0;
    for (const char16_t digit : digits) {
        size = size * 10 + (digit - '0');
        // Checked after each digit, so the 64-bit sum cannot overflow however many follow:
        // 2147483647 passes, 2147483648 gives -1, which also means that no size is set.
        if (size > std::numeric_limits<int>::max())
            return -1;
    }
    return static_cast<int>(size);
}

}   // namespace richtext
