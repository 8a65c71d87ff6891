#include "sources.h"

namespace {

engine::PlainAsset ReadFont(const SourceKind::Source& source)
{
    return {.className = "Font", .fields = {{"data", source.bytes}}};
}

const SourceKind fonts[] = {{".ttf", ReadFont}, {".otf", ReadFont}, {".ttc", ReadFont}};

}   // namespace
