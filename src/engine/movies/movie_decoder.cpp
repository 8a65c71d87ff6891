/*
 * Demuxes and decodes a movie with FFmpeg in steps that the caller drives. ReadPacket decodes
 * sound at once but queues picture packets in m_waiting; NextPicture feeds those to the decoder
 * until a frame comes out, and ConvertPicture turns that same frame into RGBA. Sound is counted in
 * m_soundFrames and pictures in m_picturesEnd, so that Rewind can tell the length and even out the
 * two tracks. FFmpeg's error codes go through Check, which turns them into exceptions.
 */
#include "engine/movies/movie_decoder.h"

#include "engine/files/file.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

constexpr int largestMovieSide = 8192;
constexpr double longestPadding = 600;   // seconds of silence, whatever a damaged file's times say

}   // namespace

MovieDecoder::MovieDecoder(const std::string& path)
{
    OpenFile(path);
    m_pictures = OpenTrack(AVMEDIA_TYPE_VIDEO);
    m_sound = OpenTrack(AVMEDIA_TYPE_AUDIO);
    if (!m_pictures.codec)
        throw std::runtime_error("it has no pictures that can be decoded");
    m_width = m_pictures.codec->width;
    m_height = m_pictures.codec->height;
    if (std::min(m_width, m_height) < 1 || std::max(m_width, m_height) > largestMovieSide)
        throw std::runtime_error("pictures of 1 to " + std::to_string(largestMovieSide) + " pixels a side expected");
    const AVRational rate = m_av.av_guess_frame_rate(m_file.get(), m_pictures.stream, nullptr);
    // Seconds per picture: a rate of 25/1 gives 0.04. Without a usable rate 30 pictures a second
    // are assumed.
    m_pictureLength = rate.num > 0 && rate.den > 0 ? 1 / av_q2d(rate) : 1.0 / 30;
}

void MovieDecoder::Check(int result) const
{
    if (result >= 0)
        return;
    char text[AV_ERROR_MAX_STRING_SIZE] = "";
    m_av.av_strerror(result, text, sizeof(text));
    throw std::runtime_error(text);
}

void MovieDecoder::OpenFile(const std::string& path)
{
    if (!File::Exists(path))
        throw std::runtime_error("there is no such file");
    // Other formats, such as play lists, could name further files or addresses.
    AVDictionary* options = nullptr;
    m_av.av_dict_set(&options, "protocol_whitelist", "file", 0);
    m_av.av_dict_set(&options, "format_whitelist", "mov,ogg,matroska", 0);
    AVFormatContext* file = nullptr;
    // The prefix keeps a colon in the path from being read as a protocol. The options are freed
    // before Check, which may throw.
    const int result = m_av.avformat_open_input(&file, ("file:" + path).c_str(), nullptr, &options);
    m_av.av_dict_free(&options);
    Check(result);
    m_file.reset(file);
    Check(m_av.avformat_find_stream_info(file, nullptr));
}

MovieDecoder::Track MovieDecoder::OpenTrack(AVMediaType type)
{
    const AVCodec* codec = nullptr;
    const int index = m_av.av_find_best_stream(m_file.get(), type, -1, -1, &codec, 0);
    // Also negative when a track exists but no decoder for it does. The empty Track has a null
    // codec, which is what HasSound and the constructor test.
    if (index < 0)
        return {};
    Track track{m_file->streams[index], Owned<AVCodecContext>(m_av.avcodec_alloc_context3(codec)),
                Owned<AVFrame>(m_av.av_frame_alloc())};
    Check(m_av.avcodec_parameters_to_context(track.codec.get(), track.stream->codecpar));
    track.codec->pkt_timebase = track.stream->time_base;
    // Makes the decoder itself refuse larger pictures, even if the size changes in mid-movie,
    // after the constructor has checked it.
    track.codec->max_pixels = largestMovieSide * largestMovieSide;
    Check(m_av.avcodec_open2(track.codec.get(), codec, nullptr));
    return track;
}

// Must not be called again after the end until Rewind: a decoder that is draining refuses a second
// null packet, and Check would throw.
void MovieDecoder::ReadPacket(std::vector<std::int16_t>& samples)
{
    Owned<AVPacket> packet(m_av.av_packet_alloc());
    const int result = m_av.av_read_frame(m_file.get(), packet.get());
    if (result == AVERROR_EOF) {
        m_isReadToEnd = true;
        // Queued behind the remaining pictures, so the decoder gives out the frames it holds back
        // only after it has had all packets.
        m_waiting.push_back(nullptr);
        if (HasSound())
            DecodeSound(nullptr, samples);
        return;
    }
    Check(result);
    Check(packet->flags & AV_PKT_FLAG_CORRUPT ? AVERROR_INVALIDDATA : 0);
    if (packet->size == 0)   // repeats the picture before; a decoder would take it for the end
        return;
    if (packet->stream_index == m_pictures.stream->index) {
        m_waitingBytes += packet->size;
        m_waiting.push_back(std::move(packet));
    } else if (HasSound() && packet->stream_index == m_sound.stream->index) {
        DecodeSound(packet.get(), samples);
    }
}

bool MovieDecoder::Receive(Track& track)
{
    const int result = m_av.avcodec_receive_frame(track.codec.get(), track.frame.get());
    // EAGAIN asks for another packet and EOF means fully drained. Both just mean no frame now;
    // other errors throw.
    if (result != AVERROR(EAGAIN) && result != AVERROR_EOF)
        Check(result);
    return result >= 0;
}

std::optional<double> MovieDecoder::TimeOf(const Track& track) const
{
    if (track.frame->best_effort_timestamp == AV_NOPTS_VALUE)
        return {};
    // The container's start is in microseconds, the frame's time in units of its stream. A
    // timestamp of 90000 at 1/90000 is 1 s; with a start of 500000 the result is 0.5 s. A negative
    // start counts as 0.
    const double start = m_file->start_time == AV_NOPTS_VALUE ? 0 : static_cast<double>(m_file->start_time);
    return static_cast<double>(track.frame->best_effort_timestamp) * av_q2d(track.stream->time_base) -
           std::max(start, 0.0) / AV_TIME_BASE;
}

std::optional<double> MovieDecoder::NextPicture()
{
    // Receiving comes before sending, so the decoder has room for each packet. One packet may give
    // no frame yet, or several.
    while (!Receive(m_pictures)) {
        if (m_waiting.empty())
            return {};
        const Owned<AVPacket> packet = std::move(m_waiting.front());
        m_waiting.pop_front();
        m_waitingBytes -= packet ? packet->size : 0;
        Check(m_av.avcodec_send_packet(m_pictures.codec.get(), packet.get()));
    }
    // A picture without a time begins where the ones before it ended. At 25 pictures a second, one
    // at 2.0 s moves the end to 2.04 s; the maximum keeps the end from going back.
    const double time = std::max(TimeOf(m_pictures).value_or(m_picturesEnd), 0.0);
    m_picturesEnd = std::max(m_picturesEnd, time + m_pictureLength);
    return time;
}

void MovieDecoder::PrepareScaler(const AVFrame& frame)
{
    const std::array<int, 5> input{frame.width, frame.height, frame.format, frame.colorspace, frame.color_range};
    // Built anew only when size, format or colours of the input change. The output keeps the size
    // found at opening, so later changes of size are scaled to fit.
    if (std::exchange(m_scalerInput, input) == input)
        return;
    m_scaler.reset(m_av.sws_getCachedContext(nullptr, frame.width, frame.height,
                                             static_cast<AVPixelFormat>(frame.format), m_width, m_height,
                                             AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!m_scaler)
        throw std::runtime_error("its pictures can't be converted");
    const int* matrix = m_av.sws_getCoefficients(frame.colorspace);
    // This is 1.0 in 16.16 fixed point, for contrast and saturation. The 1 after the second matrix
    // asks for full-range output.
    constexpr int unchanged = 1 << 16;
    m_av.sws_setColorspaceDetails(m_scaler.get(), matrix, frame.color_range == AVCOL_RANGE_JPEG, matrix, 1, 0,
                                  unchanged, unchanged);
}

void MovieDecoder::ConvertPicture(std::vector<std::byte>& pixels)
{
    const AVFrame& frame = *m_pictures.frame;
    PrepareScaler(frame);
    // The library writes whole blocks of pixels: rows of any other width go through a padded picture.
    constexpr int block = 16;
    // A width of 1918 is padded to 1920: rows of 7672 bytes in 7680. A width of 1920 needs no
    // padding and is written straight into the caller's pixels.
    const std::size_t row = 4 * m_width, paddedRow = 4 * ((m_width + block - 1) / block * block);
    std::vector<std::byte>& target = row == paddedRow ? pixels : m_paddedRows;
    pixels.resize(row * m_height);
    target.resize(paddedRow * m_height);
    // Starting at the last row with a negative stride turns the picture upside down, which gives
    // rows from the bottom up without another pass.
    std::uint8_t* const topRow[4] = {reinterpret_cast<std::uint8_t*>(&target[paddedRow * (m_height - 1)])};
    const int stride[4] = {-static_cast<int>(paddedRow)};
    Check(m_av.sws_scale(m_scaler.get(), frame.data, frame.linesize, 0, frame.height, topRow, stride));
    for (int y = 0; row != paddedRow && y < m_height; ++y)
        std::memcpy(&pixels[row * y], &m_paddedRows[paddedRow * y], row);
}

void MovieDecoder::PrepareResampler(const AVFrame& frame)
{
    const std::array<int, 3> input{frame.ch_layout.nb_channels, frame.format, frame.sample_rate};
    // The stored input starts as zeros, which no decoded frame matches, so the first frame creates
    // the resampler.
    if (std::exchange(m_resamplerInput, input) == input)
        return;
    AVChannelLayout stereo{}, given = frame.ch_layout;
    stereo.order = AV_CHANNEL_ORDER_NATIVE;
    stereo.nb_channels = 2;
    stereo.u.mask = AV_CH_LAYOUT_STEREO;
    SwrContext* resampler = nullptr;
    Check(m_av.swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_S16, Rate, &given,
                                   static_cast<AVSampleFormat>(frame.format), frame.sample_rate, 0, nullptr));
    // Owned before swr_init is checked, so that a failure there still frees it.
    m_resampler.reset(resampler);
    Check(m_av.swr_init(resampler));
}

void MovieDecoder::DecodeSound(const AVPacket* packet, std::vector<std::int16_t>& samples)
{
    // A null packet drains the decoder: the loop then fetches the last frames.
    Check(m_av.avcodec_send_packet(m_sound.codec.get(), packet));
    while (Receive(m_sound)) {
        const AVFrame& frame = *m_sound.frame;
        PrepareResampler(frame);
        if (m_soundFrames == 0)
            PadSound(TimeOf(m_sound).value_or(0), samples);   // it may begin later than the pictures

        // An upper bound that includes what the resampler still holds. The vector grows by that
        // much and is then cut to the real count: 1024 frames at 44100 Hz become about 1115. Each
        // frame takes two values, left and right.
        const int room = m_av.swr_get_out_samples(m_resampler.get(), frame.nb_samples);
        Check(room);
        const std::size_t before = samples.size();
        samples.resize(before + 2 * static_cast<std::size_t>(room));
        auto* out = reinterpret_cast<std::uint8_t*>(samples.data() + before);
        const int count = m_av.swr_convert(m_resampler.get(), &out, room,
                                           const_cast<const std::uint8_t**>(frame.extended_data), frame.nb_samples);
        Check(count);
        samples.resize(before + 2 * static_cast<std::size_t>(count));
        m_soundFrames += count;
    }
}

// Appends zeros until the sound is `seconds` long. With 96000 frames given and 2.5 s wanted, 24000
// frames are missing, which is 48000 values. Sound that is already long enough stays as it is.
void MovieDecoder::PadSound(double seconds, std::vector<std::int16_t>& samples)
{
    const double missing = std::clamp(seconds * Rate - static_cast<double>(m_soundFrames), 0.0, longestPadding * Rate);
    samples.resize(samples.size() + 2 * std::llround(missing));
    m_soundFrames += std::llround(missing);
}

// Needs NextPicture to have emptied m_waiting, which isn't cleared here: packets left in it would
// run into the next lap.
double MovieDecoder::Rewind(std::vector<std::int16_t>& samples)
{
    // Each decoded picture moves the end beyond 0, so 0 means that this lap had none.
    if (m_picturesEnd == 0)
        throw std::runtime_error("it has no pictures");
    const double length = std::max(m_picturesEnd, static_cast<double>(m_soundFrames) / Rate);
    if (HasSound()) {
        // Pictures of 10 s with 9.5 s of sound get 24000 frames of silence, so the next lap's
        // sound starts together with its pictures.
        PadSound(length, samples);
        m_av.avcodec_flush_buffers(m_sound.codec.get());
    }
    // A drained decoder takes no more packets until it is flushed.
    m_av.avcodec_flush_buffers(m_pictures.codec.get());
    const std::int64_t start = m_pictures.stream->start_time == AV_NOPTS_VALUE ? 0 : m_pictures.stream->start_time;
    // Goes to a key picture at or before the start, from which decoding can begin. The time is in
    // the units of the picture stream.
    Check(m_av.av_seek_frame(m_file.get(), m_pictures.stream->index, start, AVSEEK_FLAG_BACKWARD));
    m_isReadToEnd = false;
    m_picturesEnd = 0;
    m_soundFrames = 0;
    return length;
}

}   // namespace engine
