/*
 * Turns a ".bytes" source into a TextAsset that holds its bytes unchanged.
 */
#include "sources.h"

namespace {

const SourceKind bytes(".bytes", [](const SourceKind::Source& source) {
    return engine::PlainAsset{.className = "TextAsset", .fields = {{"text", source.bytes}}};
});

}   // namespace
