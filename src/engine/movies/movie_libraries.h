#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

// clang-format off
#define MOVIE_LIBRARY_FUNCTIONS(F) \
    F(av_dict_free) F(av_dict_set) F(av_frame_alloc) F(av_frame_free) F(av_log_set_level) F(av_strerror) \
    F(av_packet_alloc) F(av_packet_free) \
    F(avcodec_alloc_context3) F(avcodec_flush_buffers) F(avcodec_free_context) F(avcodec_open2) \
    F(avcodec_parameters_to_context) F(avcodec_receive_frame) F(avcodec_send_packet) \
    F(av_find_best_stream) F(av_guess_frame_rate) F(av_read_frame) F(av_seek_frame) \
    F(avformat_close_input) F(avformat_find_stream_info) F(avformat_open_input) \
    F(swr_alloc_set_opts2) F(swr_convert) F(swr_free) F(swr_get_out_samples) F(swr_init) \
    F(sws_freeContext) F(sws_getCachedContext) F(sws_getCoefficients) F(sws_scale) F(sws_setColorspaceDetails)
// clang-format on

namespace engine {

/// FFmpeg's functions, under their own names. Linked, its libraries would add 50 ms and 24 MB to every start.
/// Private to this module.
struct MovieLibraries
{
    /// Loads them the first time; any thread. Throws when they are missing.
    static const MovieLibraries& Get();

#define DECLARE_FUNCTION(name) decltype(&::name) name = nullptr;
    MOVIE_LIBRARY_FUNCTIONS(DECLARE_FUNCTION)
#undef DECLARE_FUNCTION
};

}   // namespace engine
