// The processor time of a 1280 x 720 H.264 movie: of all threads, and of the main thread with the picture's upload.

#include "bench.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/movies/full_screen_movie.h"
#include "engine/movies/movie_libraries.h"
#include "engine/movies/movie_players.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/render.h"
#include "generated_file.h"

#include <ctime>
#include <thread>

using namespace engine;

namespace {

// 180 pictures are the six seconds at 30 a second of the movie that main generates. Size, rate and
// length are repeated in that text, so a change here needs one there.
constexpr int width = 1280, height = 720, pictures = 180;
constexpr double dt = 1.0 / 30;

// Measures on a processor clock, so the pauses between frames cost nothing.
template <class Work>
double ProcessorSeconds(clockid_t clock, Work&& work)
{
    timespec start, end;
    clock_gettime(clock, &start);
    work();
    clock_gettime(clock, &end);
    return static_cast<double>(end.tv_sec - start.tv_sec) + static_cast<double>(end.tv_nsec - start.tv_nsec) / 1e9;
}

// Keeps the best of three turns for each side, taken alternately so that a slow spell of the
// machine hits both. The result is divided by `pictures`, so each function has to handle that many
// per call.
template <class Ours, class Baseline>
bench::Times BestProcessorTimes(clockid_t clock, Ours&& ours, Baseline&& baseline)
{
    bench::Times times;
    for (int turn = 0; turn < 3; ++turn) {
        times.ours = std::min(times.ours, ProcessorSeconds(clock, ours));
        times.baseline = std::min(times.baseline, ProcessorSeconds(clock, baseline));
    }
    return times / pictures;
}

// Decodes and converts the whole file on the libraries alone. `pixels` must hold 4 * width *
// height bytes, and each picture overwrites the one before.
void DecodeBare(const std::string& path, std::vector<std::uint8_t>& pixels)
{
    const MovieLibraries& av = MovieLibraries::Get();
    AVFormatContext* file = nullptr;
    av.avformat_open_input(&file, path.c_str(), nullptr, nullptr);
    const AVCodec* kind = nullptr;
    av.av_find_best_stream(file, AVMEDIA_TYPE_VIDEO, -1, -1, &kind, 0);
    AVCodecContext* codec = av.avcodec_alloc_context3(kind);
    av.avcodec_parameters_to_context(codec, file->streams[0]->codecpar);
    av.avcodec_open2(codec, kind, nullptr);
    SwsContext* scaler = av.sws_getCachedContext(nullptr, width, height, AV_PIX_FMT_YUV420P, width, height,
                                                 AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    AVFrame* frame = av.av_frame_alloc();
    // RGBA is packed into one plane, so the other three pointers stay null. Its rows are 4 * 1280
    // = 5,120 bytes apart.
    std::uint8_t* const rows[4] = {pixels.data()};
    const int stride[4] = {4 * width};
    // After the last packet the loop runs once more and sends null. That makes the decoder hand
    // out the pictures it still holds back, which would otherwise be missing.
    for (bool isRead = true; isRead;) {
        AVPacket* packet = av.av_packet_alloc();
        isRead = av.av_read_frame(file, packet) >= 0;
        av.avcodec_send_packet(codec, isRead ? packet : nullptr);
        // The decoder keeps its own reference to the data, so the packet can go right after it was
        // sent.
        av.av_packet_free(&packet);
        // One packet may yield no picture or several, so this asks until the decoder has none
        // ready.
        while (av.avcodec_receive_frame(codec, frame) >= 0)
            av.sws_scale(scaler, frame->data, frame->linesize, 0, height, rows, stride);
    }
    av.av_frame_free(&frame);
    av.sws_freeContext(scaler);
    av.avcodec_free_context(&codec);
    av.avformat_close_input(&file);
}

/// The movie's share is what a drawn frame with a new picture costs beyond one in which no time passes. The baseline
/// takes its pictures in turn from as many as a playback holds, so that it finds them in the cache no more often.
void MainThreadShare(const std::string& path)
{
    static constexpr std::chrono::milliseconds pause(6);   // between frames, as in a game: the decoder keeps ahead
    const auto play = [&](double seconds) {
        FullScreenMovie::Play(path);
        for (int i = 0; i < pictures; ++i) {
            Frame::Run(seconds);
            // Asking for a pixel makes sure that the frame is really drawn.
            bench::Use(Display::Pixel(8, 8));
            std::this_thread::sleep_for(pause);
        }
    };
    // The thread's clock leaves out the decoder's threads. Playing with a step of 0 gives the same
    // frames without a new picture.
    const bench::Times frames = BestProcessorTimes(
        CLOCK_THREAD_CPUTIME_ID, [&] { play(dt); }, [&] { play(0); });

    // Five pictures of 3,686,400 bytes each, about 18 MB together.
    const std::vector pixels(5, std::vector<std::uint8_t>(4 * width * height, 1));
    GLuint texture = 0;
    glGenTextures(1, &texture);
    const auto upload = [&] {
        Graphics::EditTexture(texture);
        for (std::size_t i = 0; i < pictures; ++i) {
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                         pixels[i % pixels.size()].data());
            // Makes the driver carry out the upload now, within the measured time, instead of
            // leaving it in a queue.
            glFinish();
            std::this_thread::sleep_for(pause);
        }
    };
    // The first function is empty because just the second figure is wanted.
    const double oneUpload = BestProcessorTimes(
                                 CLOCK_THREAD_CPUTIME_ID, [] {}, upload)
                                 .baseline;
    bench::Report("picture of a 1280 x 720 movie, main thread", {frames.ours - frames.baseline, oneUpload},
                  "one upload of such a texture", {.times = 2});
}

}   // namespace

int main()
{
    DescribeCore(Registry::Instance());
    DescribeRender(Registry::Instance());
    DescribeMovies(Registry::Instance());
    // A tiny screen keeps the drawing itself cheap beside the movie's share. The pixel at 8, 8
    // that MainThreadShare reads lies within it.
    Screen::Resize(16, 16);
    // Six seconds at 30 pictures a second, which gives the 180 that the constant `pictures`
    // promises.
    const bench::GeneratedFile movie("movie.mp4", "testsrc2=s=1280x720:r=30:d=6, format=yuv420p",
                                     "-c:v libx264 -preset veryfast");
    // Allocated once out here, so the baseline's time doesn't include it.
    std::vector<std::uint8_t> pixels(4 * width * height);

    MainThreadShare(movie.path);

    Time::FollowFrames();   // no picture is dropped
    // Doesn't pause between frames, unlike the playback in MainThreadShare. The clock of the whole
    // process counts the decoding on other threads too.
    const auto play = [&] {
        FullScreenMovie::Play(movie.path);
        for (int i = 0; i < pictures; ++i)
            Frame::Run(dt);
    };
    const auto decode = [&] { DecodeBare(movie.path, pixels); };
    bench::Report("picture of a 1280 x 720 movie, all threads",
                  BestProcessorTimes(CLOCK_PROCESS_CPUTIME_ID, play, decode),
                  "the bare libraries decoding and converting", {.times = 1.3});
    Frame::End();
}
