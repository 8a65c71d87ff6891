/*
 * Loads FFmpeg at run time and fills a table with the addresses of its functions. Get does this on
 * the first call and hands out the same table afterwards; a library or function that can't be
 * found ends the loading with an exception.
 */
#include "engine/movies/movie_libraries.h"

#include <dlfcn.h>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

namespace {

MovieLibraries LoadMovieLibraries()
{
    // The versions whose headers this was compiled against. They bring the codecs and utilities with them.
    std::vector<void*> libraries;
    for (const char* file : {"libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR),
                             "libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR),
                             "libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)}) {
        libraries.push_back(dlopen(file, RTLD_LAZY | RTLD_LOCAL));
        if (!libraries.back())
            throw std::runtime_error(std::string("the library ") + file + " can't be loaded");
    }
    const auto find = [&](const char* name) {
        // dlsym also searches what a library depends on, so functions of libavcodec and libavutil
        // turn up through these three.
        for (void* library : libraries) {
            if (void* function = dlsym(library, name))
                return function;
        }
        throw std::runtime_error(std::string("the movie libraries lack ") + name);
    };

    MovieLibraries functions;
#define FIND_FUNCTION(name) functions.name = reinterpret_cast<decltype(functions.name)>(find(#name));
    MOVIE_LIBRARY_FUNCTIONS(FIND_FUNCTION)
#undef FIND_FUNCTION
    functions.av_log_set_level(AV_LOG_QUIET);
    return functions;
}

}   // namespace

const MovieLibraries& MovieLibraries::Get()
{
    // Initialized by one thread while others wait. If loading throws, the next call tries again.
    static const MovieLibraries functions = LoadMovieLibraries();
    return functions;
}

}   // namespace engine
