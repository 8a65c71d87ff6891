#include "engine/audio/clips/sound_data.h"

#include <AL/al.h>
#include <vector>

namespace engine {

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
