#pragma once

#include "engine/audio/clips/sound_data.h"
#include "engine/core/classes/class_record.h"

namespace engine {

/// A sound for an AudioSource to play. A damaged one logs an error when it is loaded, is silent and has the length 0.
///
/// In files: `data`, the bytes of a WAV or Ogg Vorbis file, mono or stereo.
class AudioClip final : public Asset
{
public:
    static void Describe(ClassRecord<AudioClip>& c);

    AudioClip() = default;
    explicit AudioClip(std::string file) { SetFile(std::move(file)); }

    /// Seconds.
    float Length() const { return m_data ? static_cast<float>(m_data->Length()) : 0; }
    /// Null for a damaged clip.
    const std::shared_ptr<SoundData>& Data() const { return m_data; }

private:
    void Release() override { m_data = nullptr; }
    std::string_view File() const { return m_data ? std::string_view(m_data->File()) : std::string_view(); }
    void SetFile(std::string file);

    std::shared_ptr<SoundData> m_data;
};

}   // namespace engine
