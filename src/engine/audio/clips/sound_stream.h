#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

namespace engine {

/// Sound that is read piece by piece, as interleaved 16-bit samples. A frame is one sample of each channel.
class SoundStream
{
public:
    virtual ~SoundStream() = default;

    /// Fills `samples` with whole frames and returns their number: fewer than fit when no more are there yet, or ever.
    virtual std::size_t Read(std::span<std::int16_t> samples) = 0;
    /// Whether Read will never return anything again.
    virtual bool HasEnded() const = 0;

    int channels = 0;   // 1 or 2
    int rate = 0;       // frames a second
};

/// The stream of a sound file. Damage in the middle ends it early.
class SoundDecoder : public SoundStream
{
public:
    /// For a WAV or Ogg Vorbis file, whose bytes must outlive the decoder. Throws when it is neither, or is damaged.
    static std::unique_ptr<SoundDecoder> Open(std::string_view file);

    virtual void Seek(std::int64_t frame) = 0;

    std::int64_t frames = 0;   // in the whole file
};

}   // namespace engine
