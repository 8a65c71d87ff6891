/*
 * Decodes a .png source while packing and stores its raw pixels as a Texture2D with mipmaps.
 */
#include "engine/assets/picture.h"
#include "sources.h"

namespace {

engine::PlainAsset ReadPicture(const SourceKind::Source& source)
{
    std::optional<engine::Picture> picture = engine::DecodePicture(source.bytes);
    if (!picture)
        throw std::runtime_error("it is no PNG picture");
    // These are defaults: a field of the same name in the JSON file beside the picture replaces
    // the one given here.
    return {.className = "Texture2D",
            .fields = {{"width", picture->width},
                       {"height", picture->height},
                       {"format", picture->bytesPerPixel},   // the formats' numbers are chosen so
                       {"mipmaps", true},
                       {"linear", false},
                       {"pixels", std::string(picture->pixels.begin(), picture->pixels.end())}}};
}

const SourceKind pictures(".png", ReadPicture);

}   // namespace
