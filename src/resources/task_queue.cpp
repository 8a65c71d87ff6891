/*
 * Spreads work over frames on the main thread. Other threads post actions and jobs to locked
 * lists; a behaviour on a game object of its own moves them once a frame to lists without a lock
 * and runs them within the limits. An action added on the main thread runs at once while the
 * budget lasts.
 */
#include "resources/task_queue.h"

#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <algorithm>
#include <cassert>

namespace resources {

namespace {

template <class Posted, class Current>
void TakePosted(std::mutex& mutex, Posted& posted, Current& current)
{
    // Held only for the move, so the work itself runs unlocked and may post more to the same list.
    std::lock_guard lock(mutex);
    std::ranges::move(posted, std::back_inserter(current));
    posted.clear();
}

}   // namespace

void TaskQueueBehaviour::Start()
{
    if (self)
        StartJob(TaskCoroutine());
}

Job TaskQueueBehaviour::TaskCoroutine()
{
    for (;;) {
        co_await NextFrame();
        TaskQueue& queue = *self;
        queue.RunActionsOnce();
        queue.RunCoroutinesOnce();
    }
}

TaskQueue::TaskQueue(std::string gameObjectName)
    : m_gameObjectName(gameObjectName.empty() ? "TaskQueue" : std::move(gameObjectName))
{}

TaskQueue::~TaskQueue()
{
    // The behaviour's loop uses the queue in every frame, so it must not outlive it.
    if (m_behaviour)
        DestroyNow(&m_behaviour->Object());
}

double TaskQueue::CurrentTime()
{
    return Time::SinceStartup();
}

void TaskQueue::CheckInit()
{
    // Other threads return before they read m_behaviour. What they post waits until a call on the
    // main thread has created the object.
    if (!MainThread::IsCurrent() || m_behaviour)
        return;
    GameObject& object = GameObject::Create(m_gameObjectName);
    object.KeepOverSceneLoads();
    m_behaviour = &object.Add<TaskQueueBehaviour>();
    m_behaviour->Setup(*this);
}

void TaskQueue::AddActionInMainThread(Action action)
{
    assert(MainThread::IsCurrent());
    CheckInit();
    if (!TryRunAction(action))
        m_currentActionList.push_back(std::move(action));
}

void TaskQueue::AddActionInSubThread(Action action)
{
    CheckInit();
    std::lock_guard lock(m_newActionLock);
    m_newActionList.push_back(std::move(action));
}

void TaskQueue::AddCoroutineInSubThread(Job job)
{
    CheckInit();
    std::lock_guard lock(m_newCoroutineLock);
    m_newCoroutineList.push_back(std::move(job));
}

void TaskQueue::StartCoroutine(Job job)
{
    CheckInit();
    m_behaviour->StartJob(std::move(job));
}

bool TaskQueue::TryRunAction(const Action& action)
{
    if (!HasBudget())
        return false;
    RunAction(action);
    return true;
}

bool TaskQueue::HasBudget() const
{
    if (ActionCountLimit > 0 && m_actionUsedCount >= ActionCountLimit)
        return false;
    if (!(ActionTimeLimit > 0))
        return true;
    // Inside an action, the time since the outermost one began counts too. With a limit of 10 ms,
    // 4 used and 5 running leave room; 6 running don't.
    const double running = m_runActionDepth > 0 ? CurrentTime() - m_runActionBeginTime : 0;
    return m_actionUsedTime + running < ActionTimeLimit;
}

void TaskQueue::RunAction(const Action& action)
{
    ++m_actionUsedCount;
    if (m_runActionDepth++ == 0)
        m_runActionBeginTime = CurrentTime();
    RunLogged(action);
    // Only the outermost action adds its time: one of 5 ms with another of 2 ms inside it adds 5,
    // not 7.
    if (--m_runActionDepth == 0)
        m_actionUsedTime += CurrentTime() - m_runActionBeginTime;
}

void TaskQueue::RunActionsOnce()
{
    // The pass is timed as a whole, like an action with others inside it.
    m_runActionBeginTime = CurrentTime();
    ++m_runActionDepth;
    TakePosted(m_newActionLock, m_newActionList, m_currentActionList);
    // The first one runs in any case: new actions, which run at once, could use up the budget in every frame.
    for (bool isFirst = true; !m_currentActionList.empty() && (isFirst || HasBudget()); isFirst = false) {
        const Action action = std::move(m_currentActionList.front());
        m_currentActionList.pop_front();
        RunAction(action);
    }
    --m_runActionDepth;
    // Reset after the pass, so actions run at once until the next pass share its budget.
    m_actionUsedTime = 0;
    m_actionUsedCount = 0;
}

void TaskQueue::RunCoroutinesOnce()
{
    TakePosted(m_newCoroutineLock, m_newCoroutineList, m_currentCoroutineList);
    std::size_t count = m_currentCoroutineList.size();
    // Only the front of the list advances: with a limit of 2, the third job waits until one of the
    // first two has ended.
    if (CoroutineCountLimit > 0)
        count = std::min(count, static_cast<std::size_t>(CoroutineCountLimit));
    for (std::size_t i = 0; i < count; ++i)
        RunLogged([&] { m_currentCoroutineList[i].Step(); });
    std::erase_if(m_currentCoroutineList, [](const Job& job) { return job.HasEnded(); });
}

}   // namespace resources
