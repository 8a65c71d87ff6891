#include "engine/core/jobs/jobs.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <algorithm>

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

struct TimedCall
{
    Handle<Component> host;
    std::string method;
    float time;
    std::int64_t frame;
};

struct JobLists
{
    std::vector<std::shared_ptr<RunningJob>> jobs;   // in the order of their start
    std::vector<TimedCall> calls;
    std::uint64_t lastId = 0;
    bool hasOver = false;
};

JobLists& Lists()
{
    static JobLists& lists = *new JobLists;
    return lists;
}

void End(RunningJob& running)
{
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

bool TakeDue(TimedCall& call)
{
    std::vector<TimedCall>& calls = Lists().calls;
    std::erase_if(calls, [](const TimedCall& one) { return !one.host; });
    auto earliest = calls.end();
    for (auto it = calls.begin(); it != calls.end(); ++it) {
        if (it->frame < Frame::Number() && it->time <= Time::Now() &&
            (earliest == calls.end() || it->time < earliest->time))
            earliest = it;
    }
    if (earliest == calls.end())
        return false;
    call = std::move(*earliest);
    calls.erase(earliest);
    return true;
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
    // By index: what a job's frame holds may start another job when it is freed.
    JobLists& lists = Lists();
    for (std::size_t i = 0; i < lists.jobs.size(); ++i) {
        std::shared_ptr<RunningJob> running = lists.jobs[i];
        if (!running->isOver && running->host.InstanceId() == host.InstanceId())
            End(*running);
    }
}

void Jobs::CallLater(Component& host, std::string method, float seconds)
{
    Lists().calls.push_back({&host, std::move(method), Time::Now() + seconds, Frame::Number()});
}

void Jobs::CancelCalls(const Component& host)
{
    std::erase_if(Lists().calls, [&](const TimedCall& call) { return call.host.InstanceId() == host.InstanceId(); });
}

void Jobs::Run()
{
    // One at a time: a call may add others, and cancel others that are due.
    for (TimedCall call; TakeDue(call);) {
        Component& host = *call.host;
        RunLogged([&] {
            if (!CallMethodByName(host.Class(), &host, call.method, {}))
                Log::Error("timed call: " + host.Class().Name() + " has no method " + call.method);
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
