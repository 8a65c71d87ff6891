#pragma once

#include <string_view>

namespace engine {

/// Returns the character that begins at byte `at`, and moves `at` behind it. A byte that begins none is U+FFFD.
inline char32_t NextCharacter(std::string_view text, std::size_t& at)
{
    const auto first = static_cast<unsigned char>(text[at++]);
    if (first < 0x80)
        return first;
    constexpr char32_t replacement = 0xfffd;
    const std::size_t following = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
    if (first < 0xc2 || first > 0xf4 || text.size() - at < following)
        return replacement;
    char32_t character = first & (0x3f >> following);
    for (std::size_t i = 0; i < following; ++i) {
        if ((text[at + i] & 0xc0) != 0x80)
            return replacement;
        character = character << 6 | (text[at + i] & 0x3f);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    if (character < least[following] || character > 0x10ffff || (character >= 0xd800 && character < 0xe000))
        return replacement;
    at += following;
    return character;
}

}   // namespace engine
