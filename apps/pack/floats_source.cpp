/*
 * Turns a source ending in .floats into the fields of a Texture2D, once the stated size and the
 * length agree.
 */
#include "engine/assets/bundle_file.h"
#include "engine/render/textures/texture.h"
#include "sources.h"

namespace {

/// Width and height in 32 bits each, then four floats a texel, from the bottom row up; all little-endian.
engine::PlainAsset ReadFloatTexture(const SourceKind::Source& source)
{
    engine::ByteReader in(source.bytes);
    const auto width = in.Number<std::int32_t>(), height = in.Number<std::int32_t>();
    // The sides are checked first, so both factors are positive, and starting the product with a
    // size_t keeps it from overflowing an int. A texture of 2 by 3 needs 16 * 2 * 3 = 96 bytes
    // after the two sizes.
    if (std::min(width, height) < 1 || std::max(width, height) > engine::Texture::LargestSide ||
        in.Left().size() != std::size_t{16} * width * height)
        throw std::runtime_error("its length doesn't fit its width and height");
    return {.className = "Texture2D",
            .fields = {{"width", width},
                       {"height", height},
                       {"format", static_cast<int>(engine::TextureFormat::RGBAFloat)},
                       {"mipmaps", false},
                       {"linear", true},
                       {"filter", static_cast<int>(engine::TextureFilter::Point)},
                       {"pixels", std::string(in.Left())}}};
}

const SourceKind floatTextures(".floats", ReadFloatTexture);

}   // namespace
