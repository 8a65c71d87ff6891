/*
 * Converts between image files in memory and Picture, using the stb libraries. Files store the top
 * row first and Picture the bottom one, so both directions flip the rows: decoding copies them in
 * reverse, encoding walks them with a negative stride.
 */
#include "engine/assets/picture.h"

#include <memory>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
// Larger pictures are refused by the decoder. At most 16384 * 4 bytes a row also keeps the int
// product for the row size far from overflowing.
#define STBI_MAX_DIMENSIONS 16384
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace engine {

std::optional<Picture> DecodePicture(std::string_view file)
{
    const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
    int size = static_cast<int>(file.size());
    Picture picture;
    int channels = 0;   // grey, grey and alpha, three colours, or four
    if (!stbi_info_from_memory(bytes, size, &picture.width, &picture.height, &channels))
        return std::nullopt;
    std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> decoded(nullptr, stbi_image_free);
    // Only decoding tells that a picture without alpha has one transparent colour. Then it is decoded again.
    do {
        // Even channel counts include alpha. Grey is thus widened to three colours, and grey with
        // alpha to four bytes.
        picture.bytesPerPixel = channels % 2 == 0 ? 4 : 3;
        decoded.reset(
            stbi_load_from_memory(bytes, size, &picture.width, &picture.height, &channels, picture.bytesPerPixel));
    } while (decoded && channels % 2 == 0 && picture.bytesPerPixel == 3);
    if (!decoded)
        return std::nullopt;

    std::size_t rowSize = static_cast<std::size_t>(picture.width * picture.bytesPerPixel);
    picture.pixels.reserve(rowSize * static_cast<std::size_t>(picture.height));
    // The decrement follows the test, so a height of 2 visits rows 1 and 0.
    for (int row = picture.height; row-- > 0;) {
        const stbi_uc* first = decoded.get() + rowSize * static_cast<std::size_t>(row);
        picture.pixels.insert(picture.pixels.end(), first, first + rowSize);
    }
    return picture;
}

std::string EncodePng(const Picture& picture)
{
    // May be called several times for one picture, hence appending.
    auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(data), static_cast<std::size_t>(size));
    };
    // From the last row upwards, as the file begins with the top one.
    int rowSize = picture.width * picture.bytesPerPixel;
    std::string file;
    // Without rows there is no last row to start from, and the result is empty. With 3 rows of 8
    // bytes, writing starts at byte 16 and steps back to 8 and 0.
    if (picture.height > 0)
        stbi_write_png_to_func(append, &file, picture.width, picture.height, picture.bytesPerPixel,
                               picture.pixels.data() + static_cast<std::ptrdiff_t>(rowSize) * (picture.height - 1),
                               -rowSize);
    return file;
}

}   // namespace engine
