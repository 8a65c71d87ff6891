// The sample world, as the README's picture shows it.

#include "bench.h"
#include "draw_calls.h"
#include "sample_client.h"

#include "engine/core/frame.h"

// Image effects and panels count too.
void glDrawArrays(GLenum mode, GLint first, GLsizei count)
{
    static const auto draw = reinterpret_cast<PFNGLDRAWARRAYSPROC>(dlsym(RTLD_NEXT, __func__));
    ++bench::drawCalls;
    draw(mode, first, count);
}

void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices)
{
    static const auto draw = reinterpret_cast<PFNGLDRAWELEMENTSPROC>(dlsym(RTLD_NEXT, __func__));
    ++bench::drawCalls;
    draw(mode, count, type, indices);
}

int main()
{
    // What is counted in the end is the last frame's: its shadows, and the picture with its mirror.
    engine::Frame::On(engine::Phase::Messages, [] { bench::drawCalls = 0; });
    const int exitCode = bench::RunSampleClient(
        {"--headless", "--drive", SAMPLE "/postcard.lua", "--picture", bench::SampleScratch() / "postcard.png"});
    if (exitCode == 0)
        bench::Report("draw calls of the README's view", {.ours = double(bench::drawCalls)}, "", {.amount = 200},
                      bench::Unit::Pieces);
    return exitCode;
}
