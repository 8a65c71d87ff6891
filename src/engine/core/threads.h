#pragma once

#include <functional>
#include <thread>

namespace engine {

/// The thread that runs the frames. Scene objects, assets and scripts belong to it alone.
class MainThread
{
public:
    /// Makes the calling thread the main one; until then it is the thread that started the program.
    static void Claim();
    static bool IsCurrent();

    /// Runs `action` on the main thread at the start of the next frame, in the order of posting. Any thread.
    static void Post(std::function<void()> action);
    /// Runs what was posted so far; called by the frame.
    static void RunPosted();
};

/// Threads for short work that must not hold up a frame.
class WorkerPool
{
public:
    /// Any thread. What the work touches must live as long as the work: let it own that, or share it.
    /// What is still waiting when the process ends is not run.
    static void Run(std::function<void()> work);
};

enum class ThreadPriority
{
    Lowest,
    BelowNormal,
    Normal,
    AboveNormal,
    Highest
};

/// May be changed while the thread runs; a level that the system refuses is left as it was.
void SetThreadPriority(std::thread& thread, ThreadPriority priority);

}   // namespace engine
