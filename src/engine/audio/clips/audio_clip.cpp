/*
 * Describes AudioClip to the class system and turns a file's bytes into SoundData.
 */
#include "engine/audio/clips/audio_clip.h"

#include "engine/core/log.h"

namespace engine {

void AudioClip::Describe(ClassRecord<AudioClip>& c)
{
    c.Weight([](const AudioClip& self) { return self.File().size(); });
    c.Property("data", &AudioClip::File, &AudioClip::SetFile).Hidden();
    c.Property("length", &AudioClip::Length);
}

void AudioClip::SetFile(std::string file)
{
    try {
        // When the constructor throws, nothing is assigned, so a new clip's data stays null.
        m_data = std::make_shared<SoundData>(std::move(file));
    } catch (const std::runtime_error& error) {
        Log::Error("audio clip " + Name() + ": " + error.what());
    }
}

}   // namespace engine
