#pragma once

#include <cassert>
#include <coroutine>
#include <exception>
#include <memory>
#include <utility>

namespace engine {

/// What a job waits for. Jobs make one with the functions below.
struct JobWait
{
    enum class Kind
    {
        NextFrame,
        EndOfFrame,
        Seconds,
        Result,
        Forever
    };

    Kind kind = Kind::NextFrame;
    float seconds = 0;                       // of game time
    bool (*isDone)(const void*) = nullptr;   // for Result
    const void* subject = nullptr;           // lives in the waiting job
};

/// Work that takes several frames, written as one function:
///
///     Job ShowNotice(Text notice)
///     {
///         auto box = co_await OpenMessageBox(notice, Buttons::Ok);
///         co_await NextFrame();
///         co_await Seconds(0.5f);
///         co_await OtherJob();            // its first step runs at once
///     }
///
/// Takes its arguments by value: they must live as long as the job. Starts suspended; whoever holds it lets it go on
/// with Step. Usually that is the engine (Component::StartJob), once a frame and as the job's waits allow; a queue that
/// spreads work over frames by its own rules calls Step itself.
class Job
{
public:
    struct promise_type;

    Job() = default;
    Job(Job&& other) noexcept : m_root(std::exchange(other.m_root, nullptr)) {}
    Job& operator=(Job&& other) noexcept
    {
        std::swap(m_root, other.m_root);
        return *this;
    }
    ~Job();

    explicit operator bool() const { return m_root != nullptr; }
    bool HasEnded() const;

    /// Lets the innermost job go on to its next wait, without regard for frames and seconds; one that waits for a
    /// result that isn't there stays. False once the job has ended. Throws what the job throws, which ends it.
    bool Step();

    /// What the job waits for now.
    const JobWait& Wait() const;

private:
    explicit Job(std::coroutine_handle<promise_type> handle) : m_root(handle) {}

    std::coroutine_handle<promise_type> m_root;
};

struct Job::promise_type
{
    struct Shared
    {
        std::coroutine_handle<promise_type> innermost;
        JobWait wait;
    };

    Job get_return_object()
    {
        auto self = std::coroutine_handle<promise_type>::from_promise(*this);
        own.innermost = self;
        return Job(self);
    }
    std::suspend_always initial_suspend() noexcept { return {}; }

    /// An inner job gives the word back to the outer one within the same step.
    struct GoOutward
    {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> self) noexcept
        {
            promise_type& promise = self.promise();
            if (!promise.outer)
                return std::noop_coroutine();
            promise.shared->innermost = promise.outer;
            return promise.outer;
        }
        void await_resume() noexcept {}
    };
    GoOutward final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { exception = std::current_exception(); }

    struct Pause
    {
        JobWait wait;
        bool await_ready() { return wait.kind == JobWait::Kind::Result && wait.isDone(wait.subject); }
        void await_suspend(std::coroutine_handle<promise_type> self) { self.promise().shared->wait = wait; }
        void await_resume() {}
    };
    Pause await_transform(JobWait wait) { return {wait}; }

    struct Inside
    {
        Job inner;
        bool await_ready() { return !inner || inner.HasEnded(); }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> outer)
        {
            promise_type& promise = inner.m_root.promise();
            assert(promise.own.innermost == inner.m_root && "the job was started, and waits for another");
            promise.outer = outer;
            promise.shared = outer.promise().shared;
            promise.shared->innermost = inner.m_root;
            return inner.m_root;
        }
        void await_resume()
        {
            if (inner && inner.m_root.promise().exception)
                std::rethrow_exception(std::exchange(inner.m_root.promise().exception, nullptr));
        }
    };
    Inside await_transform(Job inner) { return {std::move(inner)}; }

    Shared own;              // of the outermost job
    Shared* shared = &own;   // the outermost job's
    std::coroutine_handle<promise_type> outer;
    std::exception_ptr exception;
};

inline JobWait NextFrame()
{
    return {};
}
/// After the picture is drawn, so that it can be read.
inline JobWait EndOfFrame()
{
    return {JobWait::Kind::EndOfFrame};
}
inline JobWait Seconds(float seconds)
{
    return {JobWait::Kind::Seconds, seconds};
}
inline JobWait Forever()
{
    return {JobWait::Kind::Forever};
}
/// Until `request.IsDone()`; the request must live in the waiting job.
template <class T>
JobWait Done(const T& request)
{
    return {JobWait::Kind::Result, 0, [](const void* subject) { return static_cast<const T*>(subject)->IsDone(); },
            &request};
}

}   // namespace engine
