/*
 * Carries work from other threads to the main one through one shared queue: an action is wrapped
 * in a coroutine and enqueued, and the frame step takes jobs out and starts them. A caller that
 * waits has its job wrapped once more, so that the wrapper's end sets a flag, which the caller
 * polls.
 */
#include "foundation/main_thread_task.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/scene/game_object.h"

#include <cassert>

namespace foundation {

void MainThreadTask::Init()
{
    MainThread::Claim();
    GameObject& object = GameObject::Create("MainThreadTask");
    object.KeepOverSceneLoads();
    object.Add<MainThreadTask>();
}

bool MainThreadTask::IsMainThread()
{
    return MainThread::IsCurrent();
}

LockFreeQueue<Job>& MainThreadTask::TaskQueue()
{
    // Never destroyed: other threads may post until the very end.
    static LockFreeQueue<Job>& queue = *new LockFreeQueue<Job>;
    return queue;
}

void MainThreadTask::Update(float)
{
    // One at a time: a job may post the next one, which starts in the same frame.
    for (Job job; TaskQueue().TryDequeue(job);)
        StartJob(std::move(job));
}

void MainThreadTask::RunAsync(std::function<void()> action)
{
    RunAsync(MakeCoroutineFromAction(std::move(action)));
}

void MainThreadTask::RunAsync(Job job)
{
    TaskQueue().Enqueue(std::move(job));
}

void MainThreadTask::RunUntilFinish(std::function<void()> action, const Flag* cancelFlag)
{
    RunUntilFinish(MakeCoroutineFromAction(std::move(action)), cancelFlag);
}

void MainThreadTask::RunUntilFinish(Job job, const Flag* cancelFlag)
{
    assert(!IsMainThread() && "it would wait for itself");
    auto finishFlag = std::make_shared<Flag>();
    RunAsync(WrapCoroutineAndSetFinishFlag(std::move(job), finishFlag));
    // Sleeping between the tests means that the caller may notice the end some 20 ms late. Testing
    // m_stopped frees it when no further frame step would start the job.
    while (!(cancelFlag && cancelFlag->IsSet()) && !finishFlag->IsSet() && !m_stopped)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
}

Job MainThreadTask::MakeCoroutineFromAction(std::function<void()> action)
{
    action();
    co_return;
}

struct MainThreadTask::SetAtEnd
{
    Flag& flag;
    ~SetAtEnd() { flag.Set(); }
};

Job MainThreadTask::WrapCoroutineAndSetFinishFlag(Job job, std::shared_ptr<Flag> finishFlag)
{
    // The destructor sets the flag on a normal end and on an exception alike. This frame shares
    // the flag, so it outlives a waiter that left early.
    SetAtEnd setAtEnd{*finishFlag};
    co_await std::move(job);
}

}   // namespace foundation
