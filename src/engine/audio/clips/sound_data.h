#pragma once

#include "engine/audio/clips/sound_stream.h"

#include <array>
#include <memory>
#include <string>

namespace engine {

struct DecodedPart;

/// A sound file in memory, shared by its clip or bank and the voices that play it. A short one is decoded once, when it
/// is first played; the voices of a long one decode it as they go.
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
    /// For a voice that begins at this frame, and must hold the sound as long. Up to 10 seconds are decoded once for
    /// all voices that play at the same time: many warriors may shout at once.
    std::unique_ptr<SoundDecoder> Open(std::int64_t start);

private:
    std::string m_file;
    int m_channels;
    int m_rate;
    std::int64_t m_frames;
    std::array<unsigned, 2> m_buffers{};        // as it is, mixed down; 0 until used
    std::weak_ptr<DecodedPart> m_decodedPart;   // held by the voices that play
};

/// Fills a buffer of the library. Mixing stereo down overwrites the samples.
void UploadSamples(unsigned buffer, std::span<std::int16_t> samples, int channels, int rate, bool mixedDown);

}   // namespace engine
