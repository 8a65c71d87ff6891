/*
 * Splits an HTML text into word and tag tokens that come from pools. HtmlChunkCollection::Read
 * looks at the first unit after white space: a "<" hands the reader to ReadTag, anything else to
 * ReadWord. Each pass consumes at least one unit, so the loop ends with the text. A token whose
 * read returns false isn't stored and goes back to its pool.
 */
#include "richtext/html/tokens.h"

#include "engine/text/utf16.h"

namespace richtext {

namespace {

// The match is exact: "b" is bold, but "B" is unsupported.
HtTag TagNamed(std::string_view name)
{
    static constexpr std::pair<std::string_view, HtTag> tags[] = {
        {"a", HtTag::Link},    {"font", HtTag::Font},   {"p", HtTag::Paragraph},       {"i", HtTag::Italic},
        {"b", HtTag::Bold},    {"u", HtTag::Underline}, {"s", HtTag::Strike},          {"strike", HtTag::Strike},
        {"br", HtTag::Break},  {"code", HtTag::Code},   {"img", HtTag::Image},         {"effect", HtTag::Effect},
        {"spin", HtTag::Spin}, {"span", HtTag::Span},   {"gameobj", HtTag::GameObject}};
    const auto found = std::ranges::find(tags, name, &std::pair<std::string_view, HtTag>::first);
    return found == std::end(tags) ? HtTag::Unsupported : found->second;
}

/// Takes one unit or one entity off the front.
char16_t TakeDecoded(std::u16string_view& text)
{
    static constexpr std::pair<std::u16string_view, char16_t> entities[] = {
        {u"&nbsp;", ' '}, {u"&gt;", '>'}, {u"&lt;", '<'}, {u"&quot;", '"'}, {u"&amp;", '&'}};
    // The text must not be empty, which the loop in ReadWord ensures. Decoding goes one level
    // deep: "&amp;lt;" becomes "&lt;", since the "&" that comes out isn't looked at again. An
    // entity that isn't in the table stays as written.
    const char16_t first = text.front();
    for (std::size_t i = 0; first == '&' && i < std::size(entities); ++i) {
        if (text.starts_with(entities[i].first)) {
            text.remove_prefix(entities[i].first.size());
            return entities[i].second;
        }
    }
    text.remove_prefix(1);
    return first;
}

}   // namespace

bool HtmlChunkWord::ReadWord(Reader& reader)
{
    reader.AutoSkipWhitespace = false;
    Text.clear();
    for (std::u16string_view rest = reader.ReadToWhitespaceOrChar('<'); !rest.empty();)
        Text += TakeDecoded(rest);
    return !Text.empty();
}

std::string HtmlChunkWord::ToString() const
{
    return engine::ToUtf8(Text);
}

bool HtmlChunkTag::ReadTag(Reader& reader)
{
    reader.AutoSkipWhitespace = true;
    reader.SkipWhitespace();
    if (!reader.IsOnChar('<'))
        return false;
    reader.Skip(1);
    IsClosing = reader.IsOnChar('/');
    if (IsClosing)
        reader.Skip(1);
    // The slash is among the stops, so "<br/>" gives "br" and leaves the reader on the "/", which
    // is also what marks other tags as single.
    Tag = engine::ToUtf8(reader.ReadToStopChar(u" />"));
    Kind = TagNamed(Tag);
    while (reader.IsOnLetter())
        ReadAttribute(reader);
    IsSingle = Tag == "br" || Tag == "hr" || Tag == "img" || Tag == "meta" || reader.IsOnChar('/');
    // Drops what is left before the ">", such as the "/" of a single tag.
    reader.ReadToStopChar(u">");
    if (reader.IsEof())
        return false;
    reader.Skip(1);
    return IsTagSupported();
}

void HtmlChunkTag::ReadAttribute(Reader& reader)
{
    // Relies on the automatic skipping that ReadTag turns on. For color = "red" the name ends at
    // the blank, the reader then stands on the "=", and Skip passes that and the blank behind it.
    const std::u16string_view name = reader.ReadToStopChar(u" =");
    reader.ReadToStopChar(u"=");
    reader.Skip(1);
    const std::u16string_view value = reader.IsOnQuote() ? reader.ReadQuotedString() : reader.ReadToStopChar(u" />");
    Attrs.Add(engine::ToUtf8(name), engine::ToUtf8(value));
}

bool HtmlChunkTag::IsTagSupported() const
{
    if (Kind == HtTag::Unsupported)
        HtEngine::Log(HtLogLevel::Warning, "Ignoring unsupported tag: {0}", Tag);
    return Kind != HtTag::Unsupported;
}

std::string HtmlChunkTag::ToString() const
{
    return HtFormat("<{0}{1}{2}>", IsClosing ? "/" : "", Tag, IsSingle ? "/" : "");
}

void HtmlChunkCollection::Read(Reader& reader)
{
    // Gives the old tokens back first, so that the loop can take them again.
    clear();
    for (reader.SkipWhitespace(); !reader.IsEof(); reader.SkipWhitespace()) {
        if (reader.IsOnChar('<')) {
            if (auto tag = Pool<HtmlChunkTag>::Shared().Acquire(); tag->ReadTag(reader))
                push_back(std::move(tag));
        } else if (auto word = Pool<HtmlChunkWord>::Shared().Acquire(); word->ReadWord(reader)) {
            push_back(std::move(word));
        }
    }
}

}   // namespace richtext
