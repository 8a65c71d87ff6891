/*
 * Finds the two kinds of bracket code in a text. ReplaceLinkCodes rewrites link codes and records
 * where each name lands in the output; EmojiTable parses a tab-separated table once and then looks
 * up emoji codes in any text. Both searches jump from "[" to "[" and go on from where the last
 * attempt stopped, so a "[" that ended one attempt begins the next. Bytes are scanned, but
 * positions are handed out in UTF-16 units.
 */
#include "richtext/text/inline_codes.h"

#include "engine/core/log.h"
#include "engine/text/utf16.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace richtext {

using namespace engine;

namespace {

bool IsCodeDigit(char c)
{
    return c >= '0' && c <= '9';
}

using LinkFields = std::array<std::string_view, 5>;

/// Reads the five fields with their "#" from `at` on, and moves `at` behind them.
bool ScanLinkFields(std::string_view text, std::size_t& at, LinkFields& fields)
{
    auto skip = [&](char c) { return at < text.size() && text[at] == c && ++at; };
    auto skipNumber = [&] {
        skip('-');
        while (at < text.size() && IsCodeDigit(text[at]))
            ++at;
    };
    // For "[1#2#3#4#5_6#Shop]" the fields become "1", "2", "3", "4" and "5_6", and `at` ends on
    // the "S". Only the last field may have a "_" and a second number. On failure `at` stays at
    // the character that didn't fit.
    for (std::string_view& field : fields) {
        const std::size_t begin = at;
        skipNumber();
        if (&field == &fields.back()) {
            skip('_');
            skipNumber();
        }
        field = text.substr(begin, at - begin);
        if (!skip('#'))
            return false;
    }
    return true;
}

// An empty field reads as 0. A lone "-" or a number beyond 64 bits fails in from_chars; one too
// large for T shows in the comparison after the cast: "-1" as std::uint32_t becomes 4294967295,
// which isn't -1.
template <class T>
bool ReadLinkField(std::string_view field, T& value)
{
    std::int64_t number = 0;
    const bool isRead =
        field.empty() || std::from_chars(field.data(), field.data() + field.size(), number).ec == std::errc();
    value = static_cast<T>(number);
    return isRead && number == value;
}

bool ReadCoordinate(std::string_view column, float& value)
{
    // strtof needs a terminated string, which a view doesn't promise.
    const std::string text(column);
    char* end = nullptr;
    value = std::strtof(text.c_str(), &end);
    // Only spaces may follow the number: "0.25 " is read, "0.25x" and an empty column are not.
    // Infinity and NaN are refused.
    return end != text.c_str() && std::isfinite(value) && text.find_first_not_of(' ', end - text.c_str()) == text.npos;
}

/// Takes the text up to the separator off the front.
std::string_view TakeUpTo(std::string_view& text, char separator)
{
    const std::string_view taken = text.substr(0, text.find(separator));
    // Without a separator everything was taken, and one more than that would be past the end.
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return taken;
}

}   // namespace

std::string ReplaceLinkCodes(std::string_view text, std::vector<HrefInfo>& links)
{
    links.clear();
    std::string output;
    output.reserve(text.size());
    int vertices = 0;
    // Keeps `vertices` in step with the output. "Go [1#2#3#4#5_6#Shop]" gives "Go [Shop]" with
    // startIndex 12 and endIndex 36: three units in front, six in the link, four vertices each.
    auto append = [&](std::string_view piece) {
        output += piece;
        vertices += 4 * static_cast<int>(CountUtf16(piece));
    };
    std::size_t copied = 0;
    for (std::size_t open = text.find('['), at = 0; open != text.npos; open = text.find('[', at)) {
        LinkFields fields;
        if (!ScanLinkFields(text, at = open + 1, fields))
            continue;
        // Searching from `at + 1` means that a name has at least one character.
        const std::size_t close = text.find(']', at + 1);
        if (close == text.npos)
            break;
        HrefInfo link;
        link.ID5 = fields[4];
        link.name = text.substr(at, close - at);
        at = close + 1;
        if (!ReadLinkField(fields[0], link.ID1) || !ReadLinkField(fields[1], link.ID2) ||
            !ReadLinkField(fields[2], link.ID3) || !ReadLinkField(fields[3], link.ID4)) {
            Log::Warning("InlineText: a number of this link doesn't fit: " + std::string(text.substr(open, at - open)));
            // `copied` still lies before this code, so the next append takes it over unchanged and
            // counts its vertices.
            continue;
        }
        append(text.substr(copied, open - copied));
        copied = at;
        // `copied` is already behind the code, which therefore vanishes from the output and leaves
        // no link.
        if (link.ID1 < 0)
            continue;
        link.startIndex = vertices;
        append(link.ID1 == 8 ? link.name : "[" + link.name + "]");
        link.endIndex = vertices;
        links.push_back(std::move(link));
    }
    return output += text.substr(copied);
}

EmojiTable::EmojiTable(std::string_view text, bool hasNames)
{
    TakeUpTo(text, '\n');
    // Empty lines are skipped but counted, so the numbers in EmojiKeys can have gaps. Entries from
    // before a faulty line stay.
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = TakeUpTo(text, '\n');
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        if (const std::string fault = line.empty() ? "" : AddLine(line, number, hasNames); !fault.empty()) {
            Log::Error("emoji table: " + fault + " in line " + std::to_string(number + 1));
            return;
        }
    }
}

std::string EmojiTable::AddLine(std::string_view line, int number, bool hasNames)
{
    // Further columns are allowed and ignored.
    if (const auto tabs = std::ranges::count(line, '\t'); tabs < 5)
        return "6 columns expected, found " + std::to_string(tabs + 1);
    std::string name(TakeUpTo(line, '\t'));
    const std::string key(TakeUpTo(line, '\t'));
    TakeUpTo(line, '\t');
    EmojiInfo cell;
    for (float* value : {&cell.x, &cell.y, &cell.size}) {
        if (const std::string_view column = TakeUpTo(line, '\t'); !ReadCoordinate(column, *value))
            return "a number expected, found \"" + std::string(column) + "\"";
    }
    std::erase_if(name, [](char c) { return c == '{' || c == '}'; });
    // Both checks come before the key is entered, and the name is only tried once the key is known
    // to be new, so a refused line leaves all three maps as they were.
    if (EmojiIndex.contains(key))
        return "the key " + key + " is repeated";
    if (hasNames && !names.emplace(name, key).second)
        return "the name " + name + " is repeated";
    EmojiIndex[key] = cell;
    EmojiKeys[number] = key;
    return "";
}

void EmojiTable::FindIn(std::string_view text, Found& found) const
{
    auto isOfKey = [](char c) { return IsCodeDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    std::size_t counted = 0, units = 0;
    for (std::size_t open = text.find('['), at = 0; open != text.npos; open = text.find('[', at)) {
        for (at = open + 1; at < text.size() && isOfKey(text[at]);)
            ++at;
        if (at == open + 1 || at == text.size() || text[at] != ']')
            continue;
        // The brackets are part of what is looked up, so the key column must hold "[12]", not
        // "12".
        const auto entry = EmojiIndex.find(text.substr(open, at + 1 - open));
        if (entry == EmojiIndex.end())
            continue;
        // Counts only the stretch since the last hit, so the text isn't recounted from its start
        // for each emoji. In "é[12]" the code begins at byte 2 but at position 1.
        units += CountUtf16(text.substr(counted, open - counted));
        counted = open;
        // A key that matched is all ASCII, so its bytes are also its UTF-16 units. Hits are added
        // behind what `found` already holds; the caller clears it.
        found.emplace_back(static_cast<int>(units), entry->second).second.len = static_cast<int>(entry->first.size());
    }
}

}   // namespace richtext
