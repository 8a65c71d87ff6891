#pragma once

#include <string>
#include <string_view>

// Between the client's UTF-8 and the UTF-16 units in which text layouts count. Bytes that are no UTF-8 become U+FFFD,
// one for each, as in the text generator.
namespace engine {

/// What becomes of half a surrogate pair.
enum class Halves
{
    Replace,   // U+FFFD
    Keep       // in UTF-8 it is the three-byte form of its number
};

void AppendUtf16(std::u16string& units, std::string_view text, Halves halves = Halves::Replace);
void AppendUtf8(std::string& text, std::u16string_view units, Halves halves = Halves::Replace);
std::u16string ToUtf16(std::string_view text, Halves halves = Halves::Replace);
std::string ToUtf8(std::u16string_view units, Halves halves = Halves::Replace);

/// The length of ToUtf16(text).
std::size_t CountUtf16(std::string_view text);

/// Returns the character that begins at unit `at`, and moves `at` behind it. A lone half is returned as it is.
inline char32_t NextCharacter(std::u16string_view units, std::size_t& at)
{
    const char32_t first = units[at++];
    if ((first & 0xfc00) != 0xd800 || at == units.size() || (units[at] & 0xfc00) != 0xdc00)
        return first;
    return 0x10000 + ((first & 0x3ff) << 10 | (units[at++] & 0x3ff));
}

}   // namespace engine
