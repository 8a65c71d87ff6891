#pragma once

#include "engine/core/scene/component.h"
#include "foundation/containers/lock_free_queue.h"

#include <atomic>
#include <functional>

namespace foundation {

using namespace engine;

/// Runs on the main thread what other threads may not do themselves: whatever touches scene objects or scripts.
///
///     auto result = std::make_shared<std::string>();
///     MainThreadTask::RunUntilFinish([result] { *result = AskScripts(); }, &m_quitFlag);
///
/// Lives on a scene object of its own from Init to the end of the process. What is posted must own or share all that it
/// touches: a wait may end before the work has run.
class MainThreadTask final : public Component
{
public:
    static void Describe(ClassRecord<MainThreadTask>&) {}

    /// A signal between threads that is given once.
    class Flag
    {
    public:
        void Set() { m_isFinished = true; }
        bool IsSet() const { return m_isFinished; }

    private:
        std::atomic<bool> m_isFinished = false;
    };

    /// Makes the calling thread the main one, and the dispatcher.
    static void Init();
    static bool IsMainThread();

    /// Starts the work in the dispatcher's next frame step, in the order of posting. Any thread; before Init too.
    static void RunAsync(std::function<void()> action);
    static void RunAsync(Job job);

    /// The same, and waits until the work has ended or failed, `cancelFlag` is set, or the dispatcher stops. A wait that
    /// ends early leaves the work in place. Never on the main thread, which would wait for itself.
    static void RunUntilFinish(std::function<void()> action, const Flag* cancelFlag = nullptr);
    static void RunUntilFinish(Job job, const Flag* cancelFlag = nullptr);

    static Job MakeCoroutineFromAction(std::function<void()> action);
    /// Sets the flag when the job ends, also when it throws.
    static Job WrapCoroutineAndSetFinishFlag(Job job, std::shared_ptr<Flag> finishFlag);

private:
    struct SetAtEnd;

    void Enabled() override { m_stopped = false; }
    void Disabled() override { m_stopped = true; }
    void Quitting() override { m_stopped = true; }
    void Update(float dt) override;

    static LockFreeQueue<Job>& TaskQueue();

    inline static std::atomic<bool> m_stopped = false;
};

/// Where a job leaves its result for whoever started it; share it with the job.
template <class T>
class MyCustomIENumeratorOutput
{
public:
    void SetOutput(T value)
    {
        output = std::move(value);
        isDone = true;
    }
    const T& GetOutput() const { return output; }
    bool IsDone() const { return isDone; }
    void SetFailed() { failed = true; }
    bool Failed() const { return failed; }

private:
    T output{};
    bool isDone = false;
    bool failed = false;
};

}   // namespace foundation
