#pragma once

#include "engine/audio/clips/sound_stream.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// A sound file in memory, shared by its clip or bank and the voices that play it. A short one is decoded once, when it
/// is first played; each voice of a long one reads it as it goes.
class SoundData : public std::enable_shared_from_this<SoundData>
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
    /// For a voice, which must hold the sound as long. When a sound of up to 10 seconds is opened again, a worker decodes
    /// it whole for the voices that follow: the lines of a dialogue, which are heard once, take no such room.
    std::unique_ptr<SoundDecoder> Open();

private:
    std::string m_file;
    int m_channels;
    int m_rate;
    std::int64_t m_frames;
    std::array<unsigned, 2> m_buffers{};   // as it is, mixed down; 0 until used
    int m_openings = 0;
    std::vector<std::int16_t> m_decoded;   // empty until the worker is done; never changes afterwards
};

/// Fills a buffer of the library. Mixing stereo down overwrites the samples.
void UploadSamples(unsigned buffer, std::span<std::int16_t> samples, int channels, int rate, bool mixedDown);

}   // namespace engine
