#include "engine/core/jobs/jobs.h"

#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/jobs/timed_calls.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <algorithm>
#include <unordered_set>

namespace engine {

namespace {

struct RunningJob
{
    std::uint64_t id;
    Job job;
    Handle<Component> host;
    std::int64_t firstFrame = 0;   // of its first step: the second one comes in a later frame
    std::int64_t lastFrame = 0;
    float wakeTime = 0;
    bool isStepping = false;
    bool isOver = false;
};

struct JobLists
{
    std::vector<std::shared_ptr<RunningJob>> jobs;   // in the order of their start
    std::unordered_multiset<std::uint32_t> hosts;    // an instance id for each job that isn't over
    TimedCalls calls;
    std::uint64_t lastId = 0;
    bool hasOver = false;
};

JobLists& Lists()
{
    assert(MainThread::IsCurrent());
    static JobLists& lists = *new JobLists;
    return lists;
}

void End(RunningJob& running)
{
    // A job that was ended within its step comes here again after it.
    if (!running.isOver)
        Lists().hosts.erase(Lists().hosts.find(running.host.InstanceId()));
    running.isOver = true;
    Lists().hasOver = true;
    // A job that ends itself or its host finishes its step first.
    if (!running.isStepping)
        running.job = Job();
}

void StepJob(RunningJob& running)
{
    running.isStepping = true;
    running.lastFrame = Frame::Number();
    bool goesOn = false;
    RunLogged([&] { goesOn = running.job.Step(); });
    running.isStepping = false;
    if (!goesOn || running.isOver)
        End(running);
    else if (running.job.Wait().kind == JobWait::Kind::Seconds)
        running.wakeTime = Time::Now() + running.job.Wait().seconds;
}

bool IsDue(const RunningJob& running)
{
    const JobWait& wait = running.job.Wait();
    switch (wait.kind) {
    case JobWait::Kind::NextFrame:
        return running.lastFrame < Frame::Number();
    case JobWait::Kind::Seconds:
        return running.lastFrame < Frame::Number() && Time::Now() >= running.wakeTime;
    case JobWait::Kind::Result:
        return running.lastFrame < Frame::Number() && wait.isDone(wait.subject);
    case JobWait::Kind::EndOfFrame:
    case JobWait::Kind::Forever:
        break;
    }
    return false;
}

template <class Test>
void StepWhere(Test test)
{
    JobLists& lists = Lists();
    // Jobs that start meanwhile have had their step of this frame.
    std::size_t count = lists.jobs.size();
    for (std::size_t i = 0; i < count; ++i) {
        std::shared_ptr<RunningJob> running = lists.jobs[i];
        if (!running->isOver && !running->isStepping && test(*running))
            StepJob(*running);
    }
    if (lists.hasOver) {
        std::erase_if(lists.jobs, [](const auto& running) { return running->isOver; });
        lists.hasOver = false;
    }
}

RunningJob* Find(std::uint64_t id)
{
    for (const auto& running : Lists().jobs) {
        if (running->id == id && !running->isOver)
            return running.get();
    }
    return nullptr;
}

}   // namespace

JobHandle Jobs::Start(Component& host, Job job)
{
    if (!host.Object().IsActive()) {
        Log::Error("a job can't start on " + host.Object().Name() + ": it is inactive");
        return {};
    }
    auto running = std::make_shared<RunningJob>();
    running->id = ++Lists().lastId;
    running->job = std::move(job);
    running->host = &host;
    running->firstFrame = Frame::Number();
    Lists().jobs.push_back(running);
    Lists().hosts.insert(host.InstanceId());
    StepJob(*running);
    return JobHandle(running->id);
}

bool Jobs::IsRunning(std::uint64_t id)
{
    return Find(id) != nullptr;
}

void Jobs::Stop(std::uint64_t id)
{
    if (RunningJob* running = Find(id))
        End(*running);
}

void Jobs::StopAll(const Component& host)
{
    // Every component that is switched off or ends comes here, and few have jobs.
    JobLists& lists = Lists();
    if (!lists.hosts.contains(host.InstanceId()))
        return;
    // By index: what a job's frame holds may start another job when it is freed.
    for (std::size_t i = 0; i < lists.jobs.size(); ++i) {
        std::shared_ptr<RunningJob> running = lists.jobs[i];
        if (!running->isOver && running->host.InstanceId() == host.InstanceId())
            End(*running);
    }
}

void Jobs::CallLater(Component& host, std::string method, float seconds)
{
    Lists().calls.Add({&host, std::move(method), Frame::Number()}, Time::Now() + seconds);
}

void Jobs::CancelCalls(const Component& host)
{
    Lists().calls.Cancel(host);
}

void Jobs::Run()
{
    // One at a time: a call may add others, and cancel others that are due.
    while (const auto call = Lists().calls.TakeDue(Time::Now(), Frame::Number())) {
        Component* host = call->host.Get();
        RunLogged([&] {
            if (host && !CallMethodByName(host->Class(), host, call->method, {}))
                Log::Error("timed call: " + host->Class().Name() + " has no method " + call->method);
        });
    }
    StepWhere(IsDue);
}

void Jobs::RunEndOfFrame()
{
    StepWhere([](const RunningJob& running) {
        return running.job.Wait().kind == JobWait::Kind::EndOfFrame && running.firstFrame < Frame::Number();
    });
}

bool JobHandle::IsRunning() const
{
    return Jobs::IsRunning(m_id);
}

void JobHandle::Stop() const
{
    Jobs::Stop(m_id);
}

}   // namespace engine
