/*
 * Hands work from thread to thread. Actions posted from any thread are gathered under a lock until
 * the main thread runs them in RunPosted. The pool's detached workers take work from one shared
 * queue, and their number grows with demand up to a limit. A WorkQueue borrows one pool worker at
 * a time to run its own work in order.
 */
#include "engine/core/jobs/threads.h"

#include "engine/core/log.h"
#include "engine/core/meanwhile.h"

#include <algorithm>
#include <atomic>
#include <cassert>
#include <condition_variable>
#include <pthread.h>
#include <sched.h>
#include <sys/resource.h>
#include <vector>

namespace engine {

namespace {

// Until Claim is called, this is the thread that initialises the statics.
std::atomic<std::thread::id> mainThread = std::this_thread::get_id();

struct PostedActions
{
    std::mutex mutex;
    std::vector<std::function<void()>> actions;
};

PostedActions& Posted()
{
    static PostedActions& posted = *new PostedActions;
    return posted;
}

// Left alone when the process ends: its threads may be at work until the very end, so what they wait on must stay.
class Pool
{
public:
    void Run(std::function<void()> work)
    {
        std::lock_guard lock(m_mutex);
        m_work.push_back(std::move(work));
        // An idle thread may have work waiting for it that it hasn't woken for yet.
        if (static_cast<int>(m_work.size()) > m_idle && m_threads < maxThreads) {
            // Counted here under the lock, not in the new thread, so quick calls can't pass the
            // limit. With one idle worker, a first call starts no thread; a second one before that
            // worker wakes makes 2 > 1 and starts one.
            ++m_threads;
            std::thread([this] { Serve(); }).detach();
        }
        m_arrived.notify_one();
    }

private:
    void Serve()
    {
        pthread_setname_np(pthread_self(), "worker");
        std::unique_lock lock(m_mutex);
        for (;;) {
            ++m_idle;
            // The condition is tested before sleeping, so work that arrived before this thread got
            // here isn't missed.
            m_arrived.wait(lock, [this] { return !m_work.empty(); });
            --m_idle;
            std::function<void()> work = std::move(m_work.front());
            m_work.pop_front();
            lock.unlock();
            RunLogged(work);
            // Frees what the work captured while the mutex is open. A destructor that calls Run
            // would otherwise lock it a second time on this thread.
            work = nullptr;
            lock.lock();
        }
    }

    // hardware_concurrency may return 0 when the count is unknown, which gives 2 threads; 16 cores
    // give 8.
    const int maxThreads = static_cast<int>(std::clamp(std::thread::hardware_concurrency(), 2u, 8u));

    std::mutex m_mutex;
    std::condition_variable m_arrived;
    std::deque<std::function<void()>> m_work;
    int m_idle = 0;
    int m_threads = 0;
};

}   // namespace

void MainThread::Claim()
{
    mainThread = std::this_thread::get_id();
}

bool MainThread::IsCurrent()
{
    return mainThread.load(std::memory_order_relaxed) == std::this_thread::get_id();
}

void MainThread::Post(std::function<void()> action)
{
    PostedActions& posted = Posted();
    std::lock_guard lock(posted.mutex);
    posted.actions.push_back(std::move(action));
}

void MainThread::RunPosted()
{
    assert(IsCurrent());
    PostedActions& posted = Posted();
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(posted.mutex);
        if (posted.actions.empty())
            return;
        // Swapped out so that actions run without the lock and may call Post themselves. What they
        // post waits for the next RunPosted, so an action that posts itself again can't hold up
        // the frame.
        actions.swap(posted.actions);
    }
    for (const std::function<void()>& action : actions)
        RunLogged(action);
}

void WorkerPool::Run(std::function<void()> work)
{
    static Pool& pool = *new Pool;
    pool.Run(std::move(work));
}

void WorkQueue::Run(std::function<void()> work)
{
    std::lock_guard lock(m_mutex);
    m_work.push_back(std::move(work));
    // A size of 1 means the queue was empty, so no earlier work has a Finish on its way. The task
    // keeps a bare pointer, so the queue must outlive it.
    if (m_work.size() == 1)
        WorkerPool::Run([this] { Finish(); });
}

void WorkQueue::Finish()
{
    thread_local const WorkQueue* working = nullptr;
    // Such work would wait for m_running, which its own thread already holds.
    assert(working != this && "work that waits for its own queue");
    const Meanwhile<const WorkQueue*> now(working, this);
    std::lock_guard running(m_running);
    std::unique_lock lock(m_mutex);
    while (!m_work.empty()) {
        // Stays at the front while it runs: Run then sees a queue that isn't empty and doesn't ask
        // the pool for a second Finish.
        const std::function<void()>& work = m_work.front();
        lock.unlock();
        RunLogged(work);
        lock.lock();
        m_work.pop_front();
    }
}

void SetThreadPriority(std::thread& thread, ThreadPriority priority)
{
    // Plain time-sharing threads differ by their nice value only, which an ordinary process can't lower again: the
    // lower levels use the batch and idle classes, which it can leave.
    int policy = priority == ThreadPriority::Lowest        ? SCHED_IDLE
                 : priority == ThreadPriority::BelowNormal ? SCHED_BATCH
                                                           : SCHED_OTHER;
    // These three policies accept no static priority other than 0.
    sched_param none{};
    pthread_setschedparam(thread.native_handle(), policy, &none);
}

}   // namespace engine
