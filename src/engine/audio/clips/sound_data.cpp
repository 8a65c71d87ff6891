#include "engine/audio/clips/sound_data.h"

#include "engine/core/jobs/threads.h"

#include <AL/al.h>
#include <algorithm>

namespace engine {

namespace {

/// Reads what has been decoded before.
class DecodedSound final : public SoundDecoder
{
public:
    DecodedSound(std::span<const std::int16_t> samples, int channels, int rate) : m_samples(samples)
    {
        this->channels = channels;
        this->rate = rate;
        frames = static_cast<std::int64_t>(samples.size()) / channels;
    }

    std::size_t Read(std::span<std::int16_t> samples) override
    {
        const std::size_t count = std::min<std::size_t>(samples.size() / channels, frames - m_next);
        std::ranges::copy(m_samples.subspan(m_next * channels, count * channels), samples.begin());
        m_next += static_cast<std::int64_t>(count);
        return count;
    }
    bool HasEnded() const override { return m_next == frames; }
    void Seek(std::int64_t frame) override { m_next = std::clamp<std::int64_t>(frame, 0, frames); }

private:
    std::span<const std::int16_t> m_samples;
    std::int64_t m_next = 0;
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

std::unique_ptr<SoundDecoder> SoundData::Open()
{
    if (!m_decoded.empty())
        return std::make_unique<DecodedSound>(m_decoded, m_channels, m_rate);
    const bool isCompressed = static_cast<std::int64_t>(m_file.size()) < m_frames * m_channels;
    if (++m_openings == 2 && isCompressed && Length() <= 10) {
        // One after the other: a battle's first sounds leave the other workers to the assets.
        static WorkQueue& decoding = *new WorkQueue;
        decoding.Run([self = shared_from_this()]() mutable {
            std::vector<std::int16_t> samples(self->m_frames * self->m_channels);
            samples.resize(SoundDecoder::Open(self->m_file)->Read(samples) * self->m_channels);
            MainThread::Post([self = std::move(self), samples = std::move(samples)]() mutable {
                self->m_decoded = std::move(samples);
            });
        });
    }
    return SoundDecoder::Open(m_file);
}

void UploadSamples(unsigned buffer, std::span<std::int16_t> samples, int channels, int rate, bool mixedDown)
{
    if (mixedDown && channels == 2) {
        for (std::size_t i = 0; i < samples.size() / 2; ++i)
            samples[i] = static_cast<std::int16_t>((samples[2 * i] + samples[2 * i + 1]) / 2);
        samples = samples.first(samples.size() / 2);
        channels = 1;
    }
    alBufferData(buffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size_bytes()), rate);
}

}   // namespace engine
