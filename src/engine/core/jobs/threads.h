#pragma once

#include <deque>
#include <functional>
#include <mutex>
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

/// Work that must run in its order, such as all that is done to one file. It runs on threads of the pool, so the queue
/// must live as long as the process.
class WorkQueue
{
public:
    /// Any thread.
    void Run(std::function<void()> work);
    /// Returns once all that was given before has run. What still waits for a thread runs on this one, so that a busy
    /// pool holds nobody up.
    void Finish();

private:
    std::mutex m_running;   // held by whoever works through the queue
    std::mutex m_mutex;
    std::deque<std::function<void()>> m_work;   // the first one stays in place while it runs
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
