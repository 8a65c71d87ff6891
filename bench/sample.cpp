// The sample world, as the README's picture shows it.

#include "bench.h"
#include "draw_calls.h"

#include "client/program.h"
#include "engine/core/frame.h"
#include "engine/files/app_folders.h"

#include <filesystem>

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
    const std::filesystem::path scratch = std::filesystem::temp_directory_path() / "bench_sample";
    std::filesystem::create_directories(scratch);
    setenv("XDG_DATA_HOME", scratch.c_str(), true);
    std::filesystem::remove_all(scratch / "game_client");
    if (std::system(BUILD "/pack overlays") != 0)
        return 1;

    engine::AppFolders::Instance().assets = BUILD "/assets";

    // What is counted in the end is the last frame's: its shadows, and the picture with its mirror.
    engine::Frame::On(engine::Phase::Messages, [] { bench::drawCalls = 0; });
    std::vector<std::string> words{"client",  "--headless",           "--data",    BUILD,
                                   "--drive", SAMPLE "/postcard.lua", "--picture", scratch / "postcard.png"};
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    const int exitCode = client::RunClient(static_cast<int>(arguments.size()), arguments.data());
    std::filesystem::remove_all(scratch);
    if (exitCode == 0)
        bench::Report("draw calls of the README's view", {.ours = double(bench::drawCalls)}, "", {.amount = 200},
                      bench::Unit::Pieces);
    return exitCode;
}
