/*
 * Turns the bytes of WAV and Ogg Vorbis files into interleaved 16-bit samples. SoundDecoder::Open
 * picks a decoder by the first bytes, lets its constructor read the header, and then checks
 * channels, rate and length for both kinds alike. The WAV decoder works out positions from the
 * frame number, whereas the Vorbis one leaves that to vorbisfile, which reads the memory through
 * callbacks. Each decoder has a position of its own, so several can read the same bytes.
 */
#include "engine/audio/clips/sound_stream.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <string>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

namespace engine {

namespace {

// Copies the bytes, since a value in the file needn't be aligned. The number comes out right on a
// little-endian machine.
template <class T>
T LittleEndianAt(std::string_view bytes, std::size_t offset)
{
    if (bytes.size() < offset + sizeof(T))
        throw std::runtime_error("the WAV file is cut short");
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof(T));
    return value;
}

/// Whole samples of 8 to 32 bits, or floating ones of 32.
class WaveDecoder final : public SoundDecoder
{
public:
    explicit WaveDecoder(std::string_view file)
    {
        // Chunks begin after the 12 bytes of RIFF, size and WAVE. The loop ends at the first data
        // chunk with content; without one it runs out of bytes and LittleEndianAt throws.
        for (std::size_t chunk = 12; m_data.empty();) {
            const std::size_t size = LittleEndianAt<std::uint32_t>(file, chunk + 4);
            // substr shortens a size that goes past the end, so a truncated data chunk plays as
            // far as it goes.
            const std::string_view name = file.substr(chunk, 4), content = file.substr(chunk + 8, size);
            if (name == "fmt ")
                ReadFormat(content);
            else if (name == "data")
                m_data = content;
            // Chunks are padded to an even length: a size of 5 moves on by 8 + 5 + 1 = 14.
            chunk += 8 + size + size % 2;
        }
        // Has to come before the division: channels is still 0 when the data chunk precedes the
        // format.
        if (channels == 0)
            throw std::runtime_error("the WAV file has no format before its samples");
        frames = static_cast<std::int64_t>(m_data.size() / (m_sampleSize * channels));
    }

    std::size_t Read(std::span<std::int16_t> samples) override
    {
        const std::size_t count = std::min<std::size_t>(samples.size() / channels, frames - m_next);
        const char* in = m_data.data() + m_next * channels * m_sampleSize;
        for (std::size_t i = 0; i < count * channels; ++i, in += m_sampleSize)
            samples[i] = Convert(in);
        m_next += static_cast<std::int64_t>(count);
        return count;
    }
    bool HasEnded() const override { return m_next == frames; }
    void Seek(std::int64_t frame) override { m_next = std::clamp<std::int64_t>(frame, 0, frames); }

private:
    void ReadFormat(std::string_view format)
    {
        constexpr int whole = 1, floating = 3, extensible = 0xFFFE;
        int kind = LittleEndianAt<std::uint16_t>(format, 0);
        // The extensible form has the real kind further on, in the first two bytes of a GUID.
        if (kind == extensible)
            kind = LittleEndianAt<std::uint16_t>(format, 24);
        channels = LittleEndianAt<std::uint16_t>(format, 2);
        rate = LittleEndianAt<std::int32_t>(format, 4);
        const int bits = LittleEndianAt<std::uint16_t>(format, 14);
        m_sampleSize = bits / 8;
        m_isFloating = kind == floating && bits == 32;
        // What passes has a sample size of 1 to 4 bytes, on which the constructor's division and
        // Convert rely.
        if (!m_isFloating && !(kind == whole && bits % 8 == 0 && bits >= 8 && bits <= 32))
            throw std::runtime_error("uncompressed samples of 8 to 32 bits expected in the WAV file");
    }

    std::int16_t Convert(const char* sample) const
    {
        if (m_isFloating) {
            float value;
            std::memcpy(&value, sample, sizeof(value));
            // NaN fails the comparison and becomes -1, as converting it to an integer would be
            // undefined. 0.5 gives 16383.
            return static_cast<std::int16_t>((value > -1 ? std::min(value, 1.f) : -1.f) * 32767);
        }
        // 8-bit samples are unsigned, with silence at 128: 0 becomes -32768 and 255 becomes 32512.
        if (m_sampleSize == 1)
            return static_cast<std::int16_t>((static_cast<unsigned char>(*sample) - 128) * 256);
        std::int16_t highest;
        // The last two bytes are the highest in little-endian order, so 24 bits lose their lowest
        // byte and 16 bits are taken whole.
        std::memcpy(&highest, sample + m_sampleSize - 2, sizeof(highest));
        return highest;
    }

    std::string_view m_data;
    std::size_t m_sampleSize = 0;   // bytes
    bool m_isFloating = false;
    std::int64_t m_next = 0;
};

class VorbisDecoder final : public SoundDecoder
{
public:
    explicit VorbisDecoder(std::string_view file) : m_bytes(file)
    {
        // The callbacks are given `this`, so the decoder must stay where it is in memory.
        if (ov_open_callbacks(this, &m_file, nullptr, 0, {ReadBytes, SeekBytes, nullptr, TellBytes}) != 0)
            throw std::runtime_error("the Ogg file is damaged, or holds no Vorbis sound");
        channels = ov_info(&m_file, 0)->channels;
        rate = static_cast<int>(ov_info(&m_file, 0)->rate);
        frames = ov_pcm_total(&m_file, 0);
    }
    ~VorbisDecoder() override { ov_clear(&m_file); }

    std::size_t Read(std::span<std::int16_t> samples) override
    {
        const std::size_t frameSize = sizeof(std::int16_t) * channels, wanted = samples.size() / channels * frameSize;
        std::size_t filled = 0;
        // ov_read may return fewer bytes than were asked for, hence the loop.
        while (filled < wanted && !m_hasEnded) {
            int link = 0;
            const long count = ov_read(&m_file, reinterpret_cast<char*>(samples.data()) + filled,
                                       static_cast<int>(wanted - filled), 0, 2, 1, &link);
            // A hole is a gap in the data that the next call reads past; other errors end the
            // stream.
            if (count == OV_HOLE)
                continue;
            m_hasEnded = count <= 0 || link != 0;   // a chained stream may have another format
            filled += m_hasEnded ? 0 : count;
        }
        return filled / frameSize;
    }
    bool HasEnded() const override { return m_hasEnded; }
    // A successful seek also revives a stream that had ended.
    void Seek(std::int64_t frame) override { m_hasEnded = ov_pcm_seek(&m_file, frame) != 0; }

private:
    static std::size_t ReadBytes(void* out, std::size_t, std::size_t count, void* decoder)
    {
        auto& self = *static_cast<VorbisDecoder*>(decoder);
        count = self.m_bytes.copy(static_cast<char*>(out), count, self.m_offset);
        self.m_offset += count;
        return count;
    }
    static int SeekBytes(void* decoder, ogg_int64_t offset, int whence)
    {
        auto& self = *static_cast<VorbisDecoder*>(decoder);
        const std::size_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? self.m_offset : self.m_bytes.size();
        // With a 64-bit size_t a negative offset wraps around to the right sum: 100 and -40 give
        // 60. One that leads before the beginning becomes huge and is refused too.
        if (from + offset > self.m_bytes.size())
            return -1;
        self.m_offset = from + offset;
        return 0;
    }
    static long TellBytes(void* decoder) { return static_cast<long>(static_cast<VorbisDecoder*>(decoder)->m_offset); }

    std::string_view m_bytes;
    std::size_t m_offset = 0;
    OggVorbis_File m_file{};
    bool m_hasEnded = false;
};

}   // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::Open(std::string_view file)
{
    std::unique_ptr<SoundDecoder> decoder;
    if (file.starts_with("OggS"))
        decoder = std::make_unique<VorbisDecoder>(file);
    else if (file.starts_with("RIFF") && file.size() >= 12 && file.substr(8, 4) == "WAVE")
        decoder = std::make_unique<WaveDecoder>(file);
    else
        throw std::runtime_error("a WAV or Ogg Vorbis file expected");

    if (decoder->channels < 1 || decoder->channels > 2)
        throw std::runtime_error("1 or 2 channels expected, found " + std::to_string(decoder->channels));
    // The lower limit also keeps SoundData::Length from dividing by 0.
    if (decoder->rate < 1000 || decoder->rate > 192000)
        throw std::runtime_error("1000 to 192000 samples a second expected, found " + std::to_string(decoder->rate));
    if (decoder->frames <= 0)
        throw std::runtime_error("the sound has no samples");
    return decoder;
}

}   // namespace engine
