#pragma once

#include "engine/render/output/display.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>

// Replaces the graphics library's draw function by one that counts: for the one source file of a benchmark.
namespace bench {

inline std::size_t drawCalls = 0;
inline std::size_t drawnIndices = 0;   // of all instances

/// Draws the picture of the last frame.
inline std::size_t DrawCallsOfThePicture()
{
    drawCalls = drawnIndices = 0;
    engine::Display::Pixel(0, 0);
    return drawCalls;
}

}   // namespace bench

void glDrawElementsInstanced(GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei instances)
{
    static const auto draw = reinterpret_cast<PFNGLDRAWELEMENTSINSTANCEDPROC>(dlsym(RTLD_NEXT, __func__));
    ++bench::drawCalls;
    bench::drawnIndices += static_cast<std::size_t>(count * instances);
    draw(mode, count, type, indices, instances);
}
