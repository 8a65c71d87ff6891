/*
 * Converts text between UTF-8 bytes and UTF-16 units by walking the input with the NextCharacter
 * overload for its encoding, which moves the position itself. The Append functions add to what the
 * output already holds, and the To functions run them on an empty string. CountUtf16 takes the
 * same walk but stores nothing.
 */
#include "engine/text/utf16.h"

#include "engine/text/utf8.h"

namespace engine {

namespace {

bool BeginsWithHalf(std::string_view text)
{
    return text.size() >= 3 && text[0] == '\xed' && (text[1] & 0xe0) == 0xa0 && (text[2] & 0xc0) == 0x80;
}

}   // namespace

void AppendUtf16(std::u16string& units, std::string_view text, Halves halves)
{
    for (std::size_t at = 0; at < text.size();) {
        // Must come before NextCharacter, which would turn these three bytes into three U+FFFD.
        if (halves == Halves::Keep && BeginsWithHalf(text.substr(at))) {
            units += static_cast<char16_t>(0xd000 | (text[at + 1] & 0x3f) << 6 | (text[at + 2] & 0x3f));
            at += 3;
        } else if (const char32_t c = NextCharacter(text, at); c <= 0xffff) {
            units += static_cast<char16_t>(c);
        } else {
            // U+1F600: 0xf600 >> 10 is 0x3d, so the units are 0xd83d and 0xde00. The low half
            // needs no subtraction, as 0x10000 has its low ten bits clear.
            units += static_cast<char16_t>(0xd800 | (c - 0x10000) >> 10);
            units += static_cast<char16_t>(0xdc00 | (c & 0x3ff));
        }
    }
}

void AppendUtf8(std::string& text, std::u16string_view units, Halves halves)
{
    for (std::size_t at = 0; at < units.size();) {
        char32_t c = NextCharacter(units, at);
        // Only lone halves get here, as NextCharacter has joined the pairs.
        if (c >= 0xd800 && c < 0xe000 && halves == Halves::Replace)
            c = 0xfffd;
        constexpr char32_t leads[] = {0, 0xc0, 0xe0, 0xf0};
        // U+20AC passes two of the limits, so two bytes follow the lead: e2, then 82 and ac.
        int following = (c >= 0x80) + (c >= 0x800) + (c >= 0x10000);
        text += static_cast<char>(leads[following] | c >> 6 * following);
        while (following-- > 0)
            text += static_cast<char>(0x80 | (c >> 6 * following & 0x3f));
    }
}

std::u16string ToUtf16(std::string_view text, Halves halves)
{
    std::u16string units;
    AppendUtf16(units, text, halves);
    return units;
}

std::string ToUtf8(std::u16string_view units, Halves halves)
{
    std::string text;
    AppendUtf8(text, units, halves);
    return text;
}

std::size_t CountUtf16(std::string_view text)
{
    std::size_t count = 0;
    for (std::size_t at = 0; at < text.size();)
        count += NextCharacter(text, at) > 0xffff ? 2 : 1;
    return count;
}

}   // namespace engine
