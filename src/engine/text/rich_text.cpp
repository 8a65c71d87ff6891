/*
 * Finds the formatting tags in a text and reads their values. FindRichTags goes from one '<' to
 * the next, lets ParseTag judge what follows, and keeps a tag only if it has a partner of its
 * kind. Thanks to that balance, a reader can keep the open tags on stacks and pop without a test.
 * Colour values go through ParseColor, which also takes names.
 */
#include "engine/text/rich_text.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace engine {

namespace {

bool IsWord(std::string_view text, std::string_view lowerCase)
{
    // Only `text` is lowered, so `lowerCase` must already be in small letters.
    return std::ranges::equal(text, lowerCase, [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; });
}

/// Of what stands between the angle brackets.
std::optional<RichTag> ParseTag(std::string_view inside)
{
    RichTag tag;
    tag.closes = inside.starts_with('/');
    inside.remove_prefix(tag.closes);
    const std::size_t equals = inside.find('=');
    // In the order of RichTag::Kind, since the index becomes the kind.
    static constexpr std::string_view names[] = {"b", "i", "size", "color", "material"};
    const auto* name = std::ranges::find_if(names, [&](auto known) { return IsWord(inside.substr(0, equals), known); });
    if (name == std::end(names))
        return {};
    tag.kind = static_cast<RichTag::Kind>(name - names);
    const bool isBareMaterial = tag.kind == RichTag::Kind::Material && equals == std::string_view::npos;
    // Size and the kinds behind it in the enum want a value; closing tags and a bare material must
    // have none. So "b=1", "/size=2" and a bare "size" all stay text.
    const bool takesValue = !tag.closes && tag.kind >= RichTag::Kind::Size && !isBareMaterial;
    if (takesValue != (equals != std::string_view::npos))
        return {};
    if (!takesValue)
        return tag;

    std::string_view value = inside.substr(equals + 1);
    // A quote is stripped only with the same one at the other end; the size check keeps a lone
    // quote from being its own partner.
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
        value = value.substr(1, value.size() - 2);
    if (tag.kind == RichTag::Kind::Color) {
        const std::optional<Color32> color = ParseColor(value);
        tag.color = color.value_or(Color32());
        return color ? std::optional(tag) : std::nullopt;
    }
    const std::optional<int> number = ParseInt(value);
    tag.size = number.value_or(0);
    return number ? std::optional(tag) : std::nullopt;
}

}   // namespace

std::optional<Color32> ParseColor(std::string_view text)
{
    static constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"aqua", "#00ffff"},      {"black", "#000000"},    {"blue", "#0000ff"},    {"brown", "#a52a2a"},
        {"cyan", "#00ffff"},      {"darkblue", "#0000a0"}, {"fuchsia", "#ff00ff"}, {"gray", "#808080"},
        {"green", "#008000"},     {"grey", "#808080"},     {"lime", "#00ff00"},    {"magenta", "#ff00ff"},
        {"lightblue", "#add8e6"}, {"maroon", "#800000"},   {"navy", "#000080"},    {"olive", "#808000"},
        {"orange", "#ffa500"},    {"purple", "#800080"},   {"red", "#ff0000"},     {"silver", "#c0c0c0"},
        {"teal", "#008080"},      {"white", "#ffffff"},    {"yellow", "#ffff00"}};
    if (!text.starts_with('#')) {
        const auto* named = std::ranges::find_if(names, [&](const auto& name) { return IsWord(text, name.first); });
        return named == std::end(names) ? std::nullopt : ParseColor(named->second);
    }
    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8)
        return {};
    const std::size_t digits = text.size() > 4 ? 2 : 1;
    std::uint8_t channels[] = {0, 0, 0, 255};
    for (std::size_t i = 0; i * digits < text.size(); ++i) {
        const char* first = text.data() + i * digits;
        // A digit that isn't hexadecimal stops the parse early, and the whole colour is refused.
        if (std::from_chars(first, first + digits, channels[i], 16).ptr != first + digits)
            return {};
        // One digit is doubled: 'f' is 15 * 17 = 255, '8' is 8 * 17 = 136.
        channels[i] = static_cast<std::uint8_t>(digits == 1 ? channels[i] * 17 : channels[i]);
    }
    return Color32{channels[0], channels[1], channels[2], channels[3]};
}

void FindRichTags(std::string_view text, std::vector<RichTag>& tags)
{
    // Counted behind the '<' and with the '>', so a stray '<' costs a short look and not a search
    // through the whole text.
    constexpr std::size_t longestTag = 32;
    tags.clear();
    std::array<int, 5> open{};   // by kind
    for (std::size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at + 1)) {
        const std::string_view rest = text.substr(at + 1, longestTag);
        const std::size_t length = rest.find('>');
        std::optional<RichTag> tag = length == std::string_view::npos ? std::nullopt : ParseTag(rest.substr(0, length));
        // A closing tag with none of its kind open before it stays text.
        if (!tag || (tag->closes && open[static_cast<std::size_t>(tag->kind)] == 0))
            continue;
        open[static_cast<std::size_t>(tag->kind)] += tag->closes ? -1 : 1;
        tag->start = at;
        tag->length = length + 2;
        tags.push_back(*tag);
    }
    // From the end: an opening tag needs a closing one behind it.
    std::array<int, 5> closed{};
    // Closing tags wait in `closed` for an opening one. With two opening b tags and one closing,
    // the inner one takes the partner and the outer gets length 0, which marks it for removal.
    for (auto tag = tags.rbegin(); tag != tags.rend(); ++tag) {
        int& count = closed[static_cast<std::size_t>(tag->kind)];
        if (!tag->closes && count == 0)
            tag->length = 0;
        else
            count += tag->closes ? 1 : -1;
    }
    std::erase_if(tags, [](const RichTag& tag) { return tag.length == 0; });
}

}   // namespace engine
