/*
 * Runs queued tasks on detached threads that share one queue, one mutex and two counters. AddTask
 * wakes a waiting worker, which takes the oldest task and runs it without the lock. Threads are
 * not stopped from outside: RemoveThread and ShutDown raise a count, and each worker that leaves
 * takes one off it.
 */
#include "net/unused/thread_pool.h"

#include "engine/core/log.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <thread>

namespace net {

namespace {

struct Workers
{
    /// Never destroyed: workers may wait on it until the process ends.
    static Workers& Instance()
    {
        static Workers& workers = *new Workers;
        return workers;
    }

    void run()
    {
        std::unique_lock lock(mutex);
        do {
            arrived.wait(lock, [this] { return !tasks.empty(); });
            std::shared_ptr<Runnable> task = std::move(tasks.front());
            tasks.pop_front();
            lock.unlock();
            engine::RunLogged([&] { task->run(); });
            // The task is released while the lock is still open, because its destructor may run
            // code that calls AddTask, and the mutex isn't recursive.
            task = nullptr;
            lock.lock();
        } while (remove_count == 0);
        --remove_count;
        --thread_count;
    }

    std::mutex mutex;   // guards all below
    std::condition_variable arrived;
    std::deque<std::shared_ptr<Runnable>> tasks;
    int thread_count = 0;
    int remove_count = 0;   // workers that are asked to leave
};

}   // namespace

void ThreadPool::AddThread()
{
    Workers& workers = Workers::Instance();
    std::unique_lock lock(workers.mutex);
    // The new worker first needs the mutex held here, so it can't leave and lower the count before
    // it has been counted.
    std::thread([&workers] { workers.run(); }).detach();
    const int count = ++workers.thread_count;
    lock.unlock();
    engine::Log::Message("Start thread" + std::to_string(count));
    engine::Log::Warning("createThread ThreadPool");
}

void ThreadPool::AddTask(std::shared_ptr<Runnable> task)
{
    Workers& workers = Workers::Instance();
    std::lock_guard lock(workers.mutex);
    workers.tasks.push_back(std::move(task));
    workers.arrived.notify_one();
}

void ThreadPool::RemoveThread()
{
    Workers& workers = Workers::Instance();
    std::lock_guard lock(workers.mutex);
    // The cap keeps requests from outnumbering workers: with 2 threads a third call leaves the
    // count at 2. A surplus would make threads added later leave after their first task.
    workers.remove_count = std::min(workers.remove_count + 1, workers.thread_count);
}

void ThreadPool::ShutDown()
{
    Workers& workers = Workers::Instance();
    std::lock_guard lock(workers.mutex);
    workers.remove_count = workers.thread_count;
}

int ThreadPool::ThreadCount()
{
    Workers& workers = Workers::Instance();
    std::lock_guard lock(workers.mutex);
    return workers.thread_count;
}

}   // namespace net
