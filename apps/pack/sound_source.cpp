#include "engine/audio/clips/sound_stream.h"
#include "sources.h"

namespace {

engine::PlainAsset ReadSound(const SourceKind::Source& source)
{
    engine::SoundDecoder::Open(source.bytes);   // what the client would refuse stops the build
    return {.className = "AudioClip", .fields = {{"data", source.bytes}}};
}

const SourceKind sounds[] = {{".wav", ReadSound}, {".ogg", ReadSound}};

}   // namespace
