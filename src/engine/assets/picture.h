#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Colours row by row without gaps, from the bottom up.
struct Picture
{
    int width = 0;
    int height = 0;
    int bytesPerPixel = 4;   // red, green, blue, and alpha when it is 4
    std::vector<std::uint8_t> pixels;
};

/// Reads a PNG or JPG file; 3 bytes a pixel when it has no alpha. None when it is no whole picture.
std::optional<Picture> DecodePicture(std::string_view file);
std::string EncodePng(const Picture& picture);

}   // namespace engine
