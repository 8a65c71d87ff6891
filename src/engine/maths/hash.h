#pragma once

#include <bit>
#include <cstdint>
#include <string_view>

namespace engine {

/// The string hash of the whole system: MurmurHash3 (x86, 32 bits, seed 0) of the UTF-8 bytes, as a signed number.
/// It is fixed for ever: assets store hashes of names, sorted in signed order. The empty text hashes to 0.
constexpr std::int32_t HashText(std::string_view text)
{
    auto byte = [](char c) { return std::uint32_t{static_cast<std::uint8_t>(c)}; };
    auto mixed = [](std::uint32_t block) { return std::rotl(block * 0xcc9e2d51u, 15) * 0x1b873593u; };

    std::uint32_t hash = 0;
    const char* next = text.data();
    std::size_t left = text.size();
    for (; left >= 4; left -= 4, next += 4) {
        hash ^= mixed(byte(next[0]) | byte(next[1]) << 8 | byte(next[2]) << 16 | byte(next[3]) << 24);
        hash = std::rotl(hash, 13) * 5 + 0xe6546b64u;
    }
    std::uint32_t rest = 0;
    while (left > 0)
        rest = rest << 8 | byte(next[--left]);
    hash ^= mixed(rest);

    hash ^= static_cast<std::uint32_t>(text.size());
    hash = (hash ^ hash >> 16) * 0x85ebca6bu;
    hash = (hash ^ hash >> 13) * 0xc2b2ae35u;
    return static_cast<std::int32_t>(hash ^ hash >> 16);
}

}   // namespace engine
