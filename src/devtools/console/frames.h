#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// What goes over a console's connection, in both directions: a signed little-endian length of 4 bytes, then as many
// bytes of UTF-8 text.
namespace devtools {

inline constexpr std::size_t FrameHeadSize = 4;
inline constexpr std::size_t MaxChunkSize = 16 << 20;
inline constexpr std::size_t MaxSecretSize = 1024;

inline std::string PackPackage(std::string_view text)
{
    std::string frame;
    for (std::size_t i = 0; i < FrameHeadSize; ++i)
        frame += static_cast<char>(text.size() >> (8 * i));
    return frame.append(text);
}

/// Takes the first frame off `data` and returns its text, which may be empty; none while the frame isn't whole. Throws
/// std::length_error for a length below 0 or above `limit`.
inline std::optional<std::string_view> UnpackPackage(std::string_view& data, std::size_t limit = MaxChunkSize)
{
    if (data.size() < FrameHeadSize)
        return {};
    std::uint32_t length = 0;
    for (std::size_t i = 0; i < FrameHeadSize; ++i)
        length |= std::uint32_t(static_cast<std::uint8_t>(data[i])) << (8 * i);
    if (length > limit)
        throw std::length_error("a frame of 0 to " + std::to_string(limit) + " bytes expected, found one of " +
                                std::to_string(static_cast<std::int32_t>(length)));
    if (data.size() - FrameHeadSize < length)
        return {};
    const std::string_view text = data.substr(FrameHeadSize, length);
    data.remove_prefix(FrameHeadSize + length);
    return text;
}

}   // namespace devtools
