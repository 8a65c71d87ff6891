// An empty project from the outside: how soon its scripts run, and what it takes of the machine. Beside an empty program
// that is linked with the same libraries.

#include "bench.h"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <spawn.h>
#include <stdexcept>
#include <string_view>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace {

// Starts programs as child processes and measures each from the outside: the time until a text
// appears in its output or it ends, its processor time and its peak memory. RunUntil does this for
// one process and throws if the run didn't go as expected. MeasureAll repeats such runs and keeps
// the best, with a program that only loads the libraries as the baseline. main first points the
// data folder at a temporary one, which the children inherit through the environment.
struct Run
{
    double seconds = 0;            // until it wrote the text, or ended
    double processorSeconds = 0;   // of all its threads
    double megabytes = 0;          // at most
};

/// Runs a program until it writes `text` as part of a log line, or to its end.
Run RunUntil(std::vector<std::string> arguments, std::string_view text = {})
{
    std::vector<char*> values;
    for (std::string& argument : arguments)
        values.push_back(argument.data());
    // The list for posix_spawn must end with a null pointer. The others point into arguments,
    // which therefore has to stay unchanged until the child has started.
    values.push_back(nullptr);
    int pipeEnds[2];
    if (pipe(pipeEnds))
        throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // Both outputs of the child go into the one pipe. The child then closes the original ends, as
    // it needs only the copies.
    posix_spawn_file_actions_adddup2(&actions, pipeEnds[1], STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&actions, pipeEnds[1], STDERR_FILENO);
    posix_spawn_file_actions_addclose(&actions, pipeEnds[0]);
    posix_spawn_file_actions_addclose(&actions, pipeEnds[1]);

    Run run;
    const auto start = std::chrono::steady_clock::now();
    pid_t process = 0;
    if (posix_spawn(&process, values[0], &actions, nullptr, values.data(), environ))
        throw std::runtime_error("can't start " + arguments[0]);
    posix_spawn_file_actions_destroy(&actions);
    // Without this the parent would hold a writing end itself, and read would never report the end
    // of the output.
    close(pipeEnds[1]);
    std::string output;
    char piece[4096];
    bool found = false;
    for (ssize_t length; !found && (length = read(pipeEnds[0], piece, sizeof(piece))) > 0;) {
        output.append(piece, static_cast<std::size_t>(length));
        // Searches all the output so far, because the text may be split between two reads.
        found = !text.empty() && output.find(text) != std::string::npos;
    }
    // Taken before the child is killed and waited for, so its shutdown doesn't count.
    run.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    close(pipeEnds[0]);
    if (found)
        kill(process, SIGKILL);
    int status = 0;
    rusage usage{};
    // Gives the usage of this child alone, where getrusage would add up all children waited for so
    // far.
    wait4(process, &status, 0, &usage);
    // A wanted text that never came is a failure, whatever the exit status. If it was found, the
    // status is ignored, since the child was killed. Without a text, the status must be 0.
    if (found == text.empty() || (!found && status))
        throw std::runtime_error(arguments[0] + " failed:\n" + output);
    auto seconds = [](const timeval& time) { return double(time.tv_sec) + 1e-6 * double(time.tv_usec); };
    run.processorSeconds = seconds(usage.ru_utime) + seconds(usage.ru_stime);
    // Linux gives the peak in kilobytes: 20480 becomes 20.
    run.megabytes = double(usage.ru_maxrss) / 1024;
    return run;
}

void MeasureAll(const std::string& folder)
{
    const std::vector<std::string> client{CLIENT,  "--headless",  "--assets", folder,
                                          "--lua", EMPTY_PROJECT, "--set",    "SepFile=true"};
    auto runFrames = [&](int count) {
        std::vector<std::string> arguments = client;
        arguments.insert(arguments.end(), {"--frames", std::to_string(count)});
        return RunUntil(arguments);
    };

    bench::Times start;
    // Alternates the two programs, so a slow spell of the machine touches both, and keeps the
    // shortest time of each.
    for (int i = 0; i < 40; ++i) {
        start.ours = std::min(start.ours, RunUntil(client, "After init game over").seconds);
        start.baseline = std::min(start.baseline, RunUntil({LIBRARIES_ALONE}).seconds);
    }
    bench::Report("an empty project until its scripts run, no window", start, "loading the libraries",
                  {.amount = start.baseline + 0.015});
    const bench::Times memory{.ours = runFrames(600).megabytes, .baseline = RunUntil({LIBRARIES_ALONE}).megabytes};
    bench::Report("memory of the empty client", memory, "the libraries alone", {.amount = memory.baseline + 14},
                  bench::Unit::Megabytes);

    // What many frames take beyond the start.
    constexpr int frames = 50'000;
    // Starting values for the minimum, in seconds. They have to lie above the real times, or they
    // would be reported themselves.
    double few = 1, many = 100;
    for (int i = 0; i < 10; ++i) {
        few = std::min(few, runFrames(10).processorSeconds);
        many = std::min(many, runFrames(10 + frames).processorSeconds);
    }
    // Both runs contain the start and 10 frames, so the difference leaves 50,000 frames: 0.1 and
    // 5.1 seconds would give 0.0001 a frame.
    bench::Report("processor time of the empty client, a frame", {.ours = (many - few) / frames}, "",
                  {.amount = 0.0002});
}

}   // namespace

int main()
{
    // mkdtemp replaces the X's within this string, so afterwards it holds the real name.
    std::string folder = std::filesystem::temp_directory_path() / "start.XXXXXX";
    if (!mkdtemp(folder.data()))
        throw std::runtime_error("no temporary folder: " + folder);
    setenv("XDG_DATA_HOME", folder.c_str(), true);
    MeasureAll(folder);
    std::filesystem::remove_all(folder);
}
