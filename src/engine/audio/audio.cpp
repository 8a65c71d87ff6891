/*
 * Enters the audio classes into the registry, clips, sources and listeners first, then the emitter
 * and its listener.
 */
#include "engine/audio/audio.h"

#include "engine/audio/audio_source.h"
#include "engine/audio/events/sound_engine.h"
#include "engine/audio/listeners.h"

namespace engine {

void DescribeAudio(Registry& registry)
{
    registry.Class<AudioClip>().Class<AudioSource>().Class<AudioListener>();
    registry.Class<SoundEmitter>().Class<SoundListener>();
}

}   // namespace engine
