#pragma once

#include "engine/core/log.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <thread>

namespace startup {

/// Called on the stage's thread with what its body throws. May be empty.
using ExceptionHandler = std::function<void(const std::exception&)>;

inline void LogStageException(const std::exception& error)
{
    engine::Log::Exception(error);
}

/// Runs one piece of long work at a time on a thread of its own, and keeps its result for whoever polls.
template <class Code>
class StageThread
{
public:
    /// The results while a body runs, and after one has thrown.
    StageThread(Code whileRunning, Code afterException) : m_whileRunning(whileRunning), m_afterException(afterException)
    {}
    ~StageThread() { Join(); }

    /// Returns false, and changes nothing, while a body runs. `prepare` is called only when the thread does start.
    bool Start(std::function<Code()> body, ExceptionHandler handler, void (*prepare)() = nullptr)
    {
        const std::lock_guard lock(m_threadLock);
        if (m_isBusy)
            return false;
        if (m_curThread.joinable())
            m_curThread.join();
        if (prepare)
            prepare();
        m_errCode = m_whileRunning;
        m_curThread = std::thread(&StageThread::Run, this, std::move(body), std::move(handler));
        m_isBusy = true;
        return true;
    }

    /// Once this is false, the result is final.
    bool IsBusy() const
    {
        const std::lock_guard lock(m_threadLock);
        return m_isBusy;
    }
    Code Result() const { return m_errCode; }

    /// Waits for the end of the body.
    void Join()
    {
        std::unique_lock lock(m_threadLock);
        std::thread thread = std::move(m_curThread);
        lock.unlock();
        if (thread.joinable())
            thread.join();
    }

private:
    void Run(const std::function<Code()>& body, const ExceptionHandler& handler)
    {
        Code result = m_afterException;
        try {
            result = body();
        } catch (const std::exception& error) {
            if (handler)
                handler(error);
        }
        // In one step: whoever sees the result may start the next body.
        const std::lock_guard lock(m_threadLock);
        m_errCode = result;
        m_isBusy = false;
    }

    const Code m_whileRunning;
    const Code m_afterException;
    std::atomic<Code> m_errCode{};
    mutable std::mutex m_threadLock;
    std::thread m_curThread;
    bool m_isBusy = false;
};

}   // namespace startup
