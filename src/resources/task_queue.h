#pragma once

#include "engine/core/scene/component.h"

#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace resources {

using namespace engine;

class TaskQueue;

/// Makes one pass of its queue in every frame, from the frame after its start.
class TaskQueueBehaviour final : public Component
{
public:
    static void Describe(ClassRecord<TaskQueueBehaviour>&) {}

    void Setup(TaskQueue& queue) { self = &queue; }

private:
    void Start() override;
    Job TaskCoroutine();

    TaskQueue* self = nullptr;
};

/// Main-thread work, spread over frames: actions under a budget of time and count, and jobs that advance one step a
/// frame. What one of them throws is logged, and the others go on.
///
/// A queue drives itself through a scene object of its name, which survives scene loads. All but the two "InSubThread"
/// functions belong to the main thread, which must have used the queue before other threads can count on it to run.
class TaskQueue
{
public:
    using Action = std::function<void()>;

    explicit TaskQueue(std::string gameObjectName = {});
    ~TaskQueue();

    /// Real time since the start, in seconds.
    static double CurrentTime();

    // 0 or less: no limit. The actions' budget starts afresh after each pass.
    float ActionTimeLimit = 0;   // seconds; a running action is never interrupted
    int ActionCountLimit = 0;
    int CoroutineCountLimit = 0;   // the oldest so many jobs advance, the others wait for them to end

    /// Makes the scene object when there is none. Does nothing on other threads.
    void CheckInit();

    /// Runs the action at once when the budget allows, else in a later pass.
    void AddActionInMainThread(Action action);
    /// Never runs the action inside the call.
    void AddActionInSubThread(Action action);
    /// The job advances in every pass, however long it asks to wait.
    void AddCoroutineInMainThread(Job job) { AddCoroutineInSubThread(std::move(job)); }
    void AddCoroutineInSubThread(Job job);
    /// Starts an ordinary job on the queue's object, outside the limits.
    void StartCoroutine(Job job);

    /// False when the budget doesn't allow it.
    bool TryRunAction(const Action& action);

private:
    friend class TaskQueueBehaviour;

    bool HasBudget() const;
    void RunAction(const Action& action);
    void RunActionsOnce();
    void RunCoroutinesOnce();

    std::string m_gameObjectName;
    Handle<TaskQueueBehaviour> m_behaviour;

    std::mutex m_newActionLock;
    std::vector<Action> m_newActionList;
    std::deque<Action> m_currentActionList;
    std::mutex m_newCoroutineLock;
    std::vector<Job> m_newCoroutineList;
    std::vector<Job> m_currentCoroutineList;

    double m_actionUsedTime = 0;   // since the last pass
    int m_actionUsedCount = 0;
    double m_runActionBeginTime = 0;   // of the outermost running action
    int m_runActionDepth = 0;
};

}   // namespace resources
