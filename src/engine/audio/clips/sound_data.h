#pragma once

#include "engine/audio/clips/sound_stream.h"

#include <array>
#include <string>

namespace engine {

/// A sound file in memory, shared by its clip or bank and the voices that play it. A short one is decoded once, when it
/// is first played; each voice of a long one decodes for itself as it goes.
class SoundData
{
public:
    /// Throws when it is no WAV or Ogg Vorbis file.
    explicit SoundData(std::string file);
    SoundData(const SoundData&) = delete;
    SoundData& operator=(const SoundData&) = delete;
    ~SoundData();

    const std::string& File() const { return m_file; }
    int Channels() const { return m_channels; }
    int Rate() const { return m_rate; }
    /// Seconds.
    double Length() const { return static_cast<double>(m_frames) / m_rate; }
    bool IsStreamed() const { return Length() > 2; }

    /// The library's buffer with all samples; the device must be open.
    unsigned Buffer(bool mixedDown);

private:
    std::string m_file;
    int m_channels;
    int m_rate;
    std::int64_t m_frames;
    std::array<unsigned, 2> m_buffers{};   // as it is, mixed down; 0 until used
};

/// Fills a buffer of the library. Mixing stereo down overwrites the samples.
void UploadSamples(unsigned buffer, std::span<std::int16_t> samples, int channels, int rate, bool mixedDown);

}   // namespace engine
