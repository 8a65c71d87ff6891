/*
 * Runs tasks one after another on a thread of its own. Callers append to a queue under a mutex and
 * signal; the thread's loop sleeps until there is work or a stop request, runs each task with the
 * mutex free and wakes those who wait for idleness.
 */
#include "resources/loading/single_thread_worker.h"

#include "engine/core/log.h"

#include <cassert>
#include <condition_variable>
#include <deque>
#include <mutex>

namespace resources {

struct SingleThreadWorker::Shared
{
    std::mutex mutex;
    std::deque<std::function<void()>> m_taskQueue;   // the first one stays in place while it runs
    std::condition_variable m_newTaskEvent;
    std::condition_variable idleEvent;
    bool m_stopFlag = false;
    bool hasEnded = false;
};

SingleThreadWorker::SingleThreadWorker() : m_shared(std::make_shared<Shared>()), m_thread(WorkerProc, m_shared) {}

void SingleThreadWorker::RequireTask(bool isThere)
{
    if (!isThere)
        throw std::invalid_argument("param 1 can not be null");
}

void SingleThreadWorker::StartTask(std::function<void()> task)
{
    RequireTask(bool(task));
    {
        std::lock_guard lock(m_shared->mutex);
        m_shared->m_taskQueue.push_back(std::move(task));
    }
    m_shared->m_newTaskEvent.notify_one();
}

void SingleThreadWorker::SetThreadPriority(engine::ThreadPriority priority)
{
    if (m_thread.joinable())
        engine::SetThreadPriority(m_thread, priority);
}

void SingleThreadWorker::WaitUntilIdle()
{
    // The running task is still at the front of the queue, so a wait from inside it would never
    // see the queue empty.
    assert(m_thread.get_id() != std::this_thread::get_id() && "a task that waits for its own end");
    std::unique_lock lock(m_shared->mutex);
    m_shared->idleEvent.wait(lock, [&] { return m_shared->m_taskQueue.empty() || m_shared->hasEnded; });
}

void SingleThreadWorker::Stop()
{
    {
        std::lock_guard lock(m_shared->mutex);
        m_shared->m_stopFlag = true;
    }
    m_shared->m_newTaskEvent.notify_one();
    if (m_thread.joinable())
        m_thread.detach();
}

void SingleThreadWorker::WorkerProc(const std::shared_ptr<Shared>& shared)
{
    std::unique_lock lock(shared->mutex);
    for (;;) {
        shared->m_newTaskEvent.wait(lock, [&] { return shared->m_stopFlag || !shared->m_taskQueue.empty(); });
        // Read only here: a stop request found now drops the queued tasks, while one that comes
        // during the inner loop counts only once the queue is empty.
        shared->hasEnded = shared->m_stopFlag;
        while (!shared->hasEnded && !shared->m_taskQueue.empty()) {
            std::function<void()> task = std::move(shared->m_taskQueue.front());
            lock.unlock();
            engine::RunLogged(task);
            // Destroys what the task captured while the mutex is free, so a destructor there may
            // call StartTask without a deadlock.
            task = nullptr;
            lock.lock();
            shared->m_taskQueue.pop_front();
        }
        shared->idleEvent.notify_all();
        if (shared->hasEnded)
            return;
    }
}

}   // namespace resources
