#pragma once

#include "engine/movies/movie_libraries.h"

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

/// Turns a movie file into pictures and samples, a small step at a time. Every operation throws when the file is
/// damaged. For one thread; private to this module.
class MovieDecoder
{
public:
    /// Of the sound, which is always interleaved stereo.
    static constexpr int Rate = 48000;

    /// An MP4, Ogg or WebM file. Throws when it can't be opened, or has no pictures.
    explicit MovieDecoder(const std::string& path);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool HasSound() const { return m_sound.codec != nullptr; }

    /// Reads one packet: sound is decoded and appended to `samples`, a picture waits for NextPicture.
    void ReadPacket(std::vector<std::int16_t>& samples);
    bool IsReadToEnd() const { return m_isReadToEnd; }
    /// Of the packets that wait.
    std::size_t WaitingBytes() const { return m_waitingBytes; }

    /// Decodes the next picture and returns its time in seconds. None: more must be read first, or there are no more.
    std::optional<double> NextPicture();
    /// That picture as RGBA, rows from the bottom up.
    void ConvertPicture(std::vector<std::byte>& pixels);

    /// After the last picture: goes back to the beginning, and returns how long the movie was, in seconds. `samples`
    /// gets the silence by which the sound was shorter.
    double Rewind(std::vector<std::int16_t>& samples);

private:
    struct Free
    {
        void operator()(AVFormatContext* file) const { MovieLibraries::Get().avformat_close_input(&file); }
        void operator()(AVCodecContext* codec) const { MovieLibraries::Get().avcodec_free_context(&codec); }
        void operator()(AVPacket* packet) const { MovieLibraries::Get().av_packet_free(&packet); }
        void operator()(AVFrame* frame) const { MovieLibraries::Get().av_frame_free(&frame); }
        void operator()(SwrContext* resampler) const { MovieLibraries::Get().swr_free(&resampler); }
        void operator()(SwsContext* scaler) const { MovieLibraries::Get().sws_freeContext(scaler); }
    };
    template <class T>
    using Owned = std::unique_ptr<T, Free>;

    struct Track
    {
        AVStream* stream = nullptr;
        Owned<AVCodecContext> codec;
        Owned<AVFrame> frame;   // the last that was decoded
    };

    void Check(int result) const;
    void OpenFile(const std::string& path);
    Track OpenTrack(AVMediaType type);
    /// Whether the decoder has given a frame.
    bool Receive(Track& track);
    /// Of the track's frame, from the movie's beginning.
    std::optional<double> TimeOf(const Track& track) const;
    void DecodeSound(const AVPacket* packet, std::vector<std::int16_t>& samples);
    void PrepareResampler(const AVFrame& frame);
    void PrepareScaler(const AVFrame& frame);
    void PadSound(double seconds, std::vector<std::int16_t>& samples);

    const MovieLibraries& m_av = MovieLibraries::Get();
    Owned<AVFormatContext> m_file;
    bool m_isReadToEnd = false;

    Track m_pictures;
    int m_width = 0;
    int m_height = 0;
    double m_pictureLength = 0;              // seconds
    double m_picturesEnd = 0;                // of those decoded so far
    std::deque<Owned<AVPacket>> m_waiting;   // a null one drains the decoder
    std::size_t m_waitingBytes = 0;
    Owned<SwsContext> m_scaler;
    std::array<int, 5> m_scalerInput{};   // what it was made for
    std::vector<std::byte> m_paddedRows;

    Track m_sound;
    std::int64_t m_soundFrames = 0;   // given so far
    Owned<SwrContext> m_resampler;
    std::array<int, 3> m_resamplerInput{};
};

}   // namespace engine
