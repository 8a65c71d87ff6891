/*
 * Holds a sound file's bytes and gives out its samples in two ways: Buffer decodes them all into a
 * library buffer and keeps it, while Open returns a decoder to read piece by piece. For short
 * sounds the decoders of simultaneous voices share one DecodedPart, in which the voice that is
 * furthest on decodes for the others. The decoders only view m_file, which must outlive them.
 */
#include "engine/audio/clips/sound_data.h"

#include <AL/al.h>
#include <algorithm>
#include <cassert>
#include <vector>

namespace engine {

// The decoder stands just behind the last of the samples, so appending what it reads leaves no
// gap.
struct DecodedPart
{
    std::unique_ptr<SoundDecoder> decoder;
    std::vector<std::int16_t> samples;   // from the beginning on
};

namespace {

/// Reads what any voice has decoded so far, and decodes on from there.
class SharedDecoder final : public SoundDecoder
{
public:
    explicit SharedDecoder(std::shared_ptr<DecodedPart> part) : m_part(std::move(part))
    {
        channels = m_part->decoder->channels;
        rate = m_part->decoder->rate;
        frames = m_part->decoder->frames;
    }

    std::size_t Read(std::span<std::int16_t> samples) override
    {
        std::vector<std::int16_t>& decoded = m_part->samples;
        // Whole frames only. With 1000 samples decoded, m_next at 800 and room for 512, 200 are
        // copied here and the decoder is asked for the other 312.
        std::size_t count = std::min(samples.size() / channels * channels, decoded.size() - m_next);
        std::ranges::copy(std::span(decoded).subspan(m_next, count), samples.begin());
        const std::span<std::int16_t> rest = samples.subspan(count);
        const std::size_t added = m_part->decoder->Read(rest) * channels;
        decoded.insert(decoded.end(), rest.begin(), rest.begin() + added);
        count += added;
        m_next += count;
        return count / channels;
    }
    bool HasEnded() const override { return m_next == m_part->samples.size() && m_part->decoder->HasEnded(); }
    void Seek(std::int64_t frame) override
    {
        m_next = frame * channels;
        assert(m_next <= m_part->samples.size() && "a voice that begins further on has a decoder of its own");
    }

private:
    const std::shared_ptr<DecodedPart> m_part;
    std::size_t m_next = 0;   // among the samples
};

}   // namespace

SoundData::SoundData(std::string file) : m_file(std::move(file))
{
    const std::unique_ptr<SoundDecoder> decoder = SoundDecoder::Open(m_file);
    m_channels = decoder->channels;
    m_rate = decoder->rate;
    m_frames = decoder->frames;
}

SoundData::~SoundData()
{
    for (const unsigned buffer : m_buffers) {
        if (buffer != 0)
            alDeleteBuffers(1, &buffer);
    }
}

unsigned SoundData::Buffer(bool mixedDown)
{
    unsigned& buffer = m_buffers[mixedDown];
    if (buffer == 0) {
        std::vector<std::int16_t> samples(m_frames * m_channels);   // what damage has taken stays silent
        SoundDecoder::Open(m_file)->Read(samples);
        alGenBuffers(1, &buffer);
        UploadSamples(buffer, samples, m_channels, m_rate, mixedDown);
    }
    return buffer;
}

std::unique_ptr<SoundDecoder> SoundData::Open(std::int64_t start)
{
    std::shared_ptr<DecodedPart> part = m_decodedPart.lock();
    const std::int64_t decoded = part ? static_cast<std::int64_t>(part->samples.size()) / m_channels : 0;
    // A shared part serves only starts that it has reached: with 20000 frames decoded, a start at
    // 30000 gets a decoder of its own, which stands at frame 0 until it is told to seek.
    if (Length() > 10 || start > decoded)
        return SoundDecoder::Open(m_file);
    if (!part) {
        part = std::make_shared<DecodedPart>(SoundDecoder::Open(m_file));
        part->samples.reserve(m_frames * m_channels);
        m_decodedPart = part;
    }
    return std::make_unique<SharedDecoder>(std::move(part));
}

void UploadSamples(unsigned buffer, std::span<std::int16_t> samples, int channels, int rate, bool mixedDown)
{
    if (mixedDown && channels == 2) {
        // Index i never passes the pair being read, so the mix can be written in place: 100 and
        // 300 become 200. The sum is an int and can't overflow.
        for (std::size_t i = 0; i < samples.size() / 2; ++i)
            samples[i] = static_cast<std::int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
        samples = samples.first(samples.size() / 2);
        channels = 1;
    }
    alBufferData(buffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size_bytes()), rate);
}

}   // namespace engine
