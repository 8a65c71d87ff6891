#pragma once

#include <memory>

namespace net {

class Runnable
{
public:
    virtual ~Runnable() = default;
    virtual void run() = 0;
};

/// The network framework's workers: as many as were added, none at first. Unlike engine::WorkerPool they may wait for a
/// server. Any thread.
class ThreadPool
{
public:
    static void AddThread();
    /// Tasks start in the order in which they were added. What one throws is logged.
    static void AddTask(std::shared_ptr<Runnable> task);

    // A worker that is asked to leave does so when it has finished its next task, not while it waits for one.
    static void RemoveThread();
    static void ShutDown();

    static int ThreadCount();
};

}   // namespace net
