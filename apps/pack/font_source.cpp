/*
 * Checks that a .ttf, .otf or .ttc source opens as a font, then passes its bytes on unchanged as a
 * Font asset.
 */
#include "engine/text/font_face.h"
#include "sources.h"

namespace {

engine::PlainAsset ReadFont(const SourceKind::Source& source)
{
    if (!engine::FontFace::Open(source.bytes))   // the client would show its built-in font
        throw std::runtime_error("it is no font, has no outlines or is damaged");
    return {.className = "Font", .fields = {{"data", source.bytes}}};
}

const SourceKind fonts[] = {{".ttf", ReadFont}, {".otf", ReadFont}, {".ttc", ReadFont}};

}   // namespace
