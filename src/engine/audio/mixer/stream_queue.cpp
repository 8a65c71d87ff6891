/*
 * Feeds an OpenAL source through a ring of eight buffers, each with up to a quarter of a second.
 * Feed takes back what has been played, reads and queues up to two new pieces, and starts the
 * source again if it ran dry. m_played moves on by each buffer taken back, so that Time can add
 * the source's offset within those still queued.
 */
#include "engine/audio/mixer/stream_queue.h"

#include "engine/audio/clips/sound_data.h"

#include <AL/al.h>
#include <algorithm>

namespace engine {

namespace {

ALint SourceValue(unsigned source, ALenum name)
{
    ALint value = 0;
    alGetSourcei(source, name, &value);
    return value;
}

}   // namespace

StreamQueue::StreamQueue(std::shared_ptr<SoundStream> stream)
    : m_stream(std::move(stream)), m_piece(static_cast<std::size_t>(m_stream->rate / 4 * m_stream->channels))
{
    alGenBuffers(BufferCount, m_buffers.data());
}

StreamQueue::StreamQueue(std::unique_ptr<SoundDecoder> file, std::int64_t start, std::int64_t silence, bool loop,
                         bool mixedDown)
    : StreamQueue(std::move(file))
{
    auto& decoder = static_cast<SoundDecoder&>(*m_stream);
    if (start > 0)
        decoder.Seek(start);
    m_looped = loop ? &decoder : nullptr;
    m_mixedDown = mixedDown;
    m_silence = silence;
    // Starts early by the silence: with start 1000 and silence 400 it is 600, and reaches 1000
    // just when the sound begins.
    m_played = start - silence;
}

StreamQueue::~StreamQueue()
{
    alDeleteBuffers(BufferCount, m_buffers.data());
}

std::size_t StreamQueue::ReadPiece()
{
    const std::size_t channels = m_stream->channels, wanted = m_piece.size() / channels;
    // Silence may span several pieces. With 11025 frames wanted and 15000 silent, the first piece
    // is all silence, and the second has 3975 silent frames before the sound.
    std::size_t frames = std::min<std::size_t>(m_silence, wanted);
    std::fill_n(m_piece.begin(), frames * channels, 0);
    m_silence -= static_cast<std::int64_t>(frames);

    const auto read = [&] {
        const std::size_t count = m_stream->Read(std::span(m_piece).subspan(frames * channels));
        frames += count;
        return count > 0;
    };
    read();
    // A file shorter than the piece is repeated until the piece is full. If nothing can be read
    // even from the beginning, looping is given up, or this would never end.
    while (frames < wanted && m_looped) {
        m_looped->Seek(0);
        if (!read())
            m_looped = nullptr;
    }
    return frames;
}

bool StreamQueue::Feed(unsigned source)
{
    // The state first: a source that runs dry after this is restarted by the next call, with nothing played twice.
    const bool isPlaying = SourceValue(source, AL_SOURCE_STATE) == AL_PLAYING;
    // The source gives buffers back in the order they were queued, so m_oldest is the one that is
    // unqueued.
    for (ALint done = SourceValue(source, AL_BUFFERS_PROCESSED); done > 0; --done, --m_queued) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source, 1, &buffer);
        m_played += static_cast<std::int64_t>(m_frames[m_oldest]);
        m_oldest = (m_oldest + 1) % BufferCount;
    }
    // Half a second to start with; the frames after it fill the rest.
    for (int added = 0; m_queued < BufferCount && added < 2; ++added, ++m_queued) {
        const std::size_t next = (m_oldest + m_queued) % BufferCount;
        m_frames[next] = ReadPiece();
        // Nothing to read for now. The slot isn't counted as queued, and the next call tries it
        // again.
        if (m_frames[next] == 0)
            break;
        UploadSamples(m_buffers[next], std::span(m_piece).first(m_frames[next] * m_stream->channels),
                      m_stream->channels, m_stream->rate, m_mixedDown);
        alSourceQueueBuffers(source, 1, &m_buffers[next]);
    }
    if (!isPlaying && m_queued > 0)
        alSourcePlay(source);
    // An empty queue isn't the end while the stream may still deliver, so the voice stays alive
    // through a gap.
    return m_queued > 0 || !m_stream->HasEnded();
}

double StreamQueue::Time(unsigned source) const
{
    return static_cast<double>(m_played + SourceValue(source, AL_SAMPLE_OFFSET)) / m_stream->rate;
}

}   // namespace engine
