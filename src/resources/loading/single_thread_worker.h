#pragma once

#include "engine/core/jobs/threads.h"

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <thread>

namespace resources {

/// One thread that runs tasks in the order of their arrival. What a task throws is logged.
class SingleThreadWorker
{
public:
    SingleThreadWorker();
    ~SingleThreadWorker() { Stop(); }

    /// Any thread.
    void StartTask(std::function<void()> task);
    /// Both callbacks are optional and run on the worker. `onException` hears of the task's errors only.
    template <class T>
    void StartTaskWithCallback(std::function<T()> task, std::function<void(T)> onFinish,
                               std::function<void(const std::exception&)> onException)
    {
        RequireTask(bool(task));
        StartTask([task = std::move(task), onFinish = std::move(onFinish), onException = std::move(onException)] {
            std::optional<T> result;
            try {
                result = task();
            } catch (const std::exception& exception) {
                if (!onException)
                    throw;
                return onException(exception);
            }
            if (onFinish)
                onFinish(std::move(*result));
        });
    }

    void SetThreadPriority(engine::ThreadPriority priority);
    /// Returns once there is no task left, or the thread has ended.
    void WaitUntilIdle();
    /// Doesn't wait: a thread that is busy works through its queue and then ends, one that is idle ends at once.
    void Stop();

private:
    struct Shared;
    static void RequireTask(bool isThere);
    static void WorkerProc(const std::shared_ptr<Shared>& shared);

    std::shared_ptr<Shared> m_shared;   // with the thread, which may outlive this object
    std::thread m_thread;
};

}   // namespace resources
