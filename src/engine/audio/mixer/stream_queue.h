#pragma once

#include "engine/audio/clips/sound_stream.h"

#include <array>
#include <vector>

namespace engine {

/// Keeps a source of the library fed from a stream, two seconds ahead, so that a slow frame leaves no gap.
/// The source must have let go of the buffers before the queue is destroyed.
class StreamQueue
{
public:
    /// From `start` frames into a file, after `silence` frames of silence.
    StreamQueue(std::unique_ptr<SoundDecoder> file, std::int64_t start, std::int64_t silence, bool loop,
                bool mixedDown);
    explicit StreamQueue(std::shared_ptr<SoundStream> stream);
    StreamQueue(const StreamQueue&) = delete;
    StreamQueue& operator=(const StreamQueue&) = delete;
    ~StreamQueue();

    /// Replaces what has been played, and starts the source when it isn't playing. Returns false when all has been played.
    bool Feed(unsigned source);
    /// Seconds that have been played, counted from the stream's beginning and on through every loop. During the
    /// silence it is less than the start.
    double Time(unsigned source) const;

private:
    static constexpr std::size_t BufferCount = 8;

    std::size_t ReadPiece();

    std::shared_ptr<SoundStream> m_stream;
    SoundDecoder* m_looped = nullptr;   // the stream, when it starts over at its end
    bool m_mixedDown = false;
    std::int64_t m_silence = 0;   // frames that are still to be queued before the stream
    std::int64_t m_played = 0;    // the frame at which the oldest queued buffer begins
    std::vector<std::int16_t> m_piece;

    // A ring: `m_queued` buffers from `m_oldest` on are with the source.
    std::array<unsigned, BufferCount> m_buffers{};
    std::array<std::size_t, BufferCount> m_frames{};
    std::size_t m_oldest = 0;
    std::size_t m_queued = 0;
};

}   // namespace engine
