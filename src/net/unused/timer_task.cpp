/*
 * Drives delayed tasks from a thread that ticks once a second. Each tick marks the observable as
 * changed and notifies it, which reaches TimerTask::update; that counts the tick and hands due
 * tasks to the ThreadPool, so a slow task doesn't hold up the timer. Delays are counted in ticks,
 * so after StopTimer the tasks still held are no longer released by it.
 */
#include "net/unused/timer_task.h"

#include "engine/core/log.h"

#include <algorithm>
#include <stdexcept>
#include <thread>
#include <utility>

namespace net {

void Observable::addObserver(Observer* o)
{
    if (!o)
        throw std::invalid_argument("addObserver: o is null");
    std::lock_guard lock(olock);
    if (std::ranges::find(obs, o) == obs.end())
        obs.push_back(o);
}

void Observable::deleteObserver(Observer* o)
{
    std::lock_guard lock(olock);
    std::erase(obs, o);
}

void Observable::deleteObservers()
{
    std::lock_guard lock(olock);
    obs.clear();
}

int Observable::countObservers()
{
    std::lock_guard lock(olock);
    return static_cast<int>(obs.size());
}

bool Observable::hasChanged()
{
    std::lock_guard lock(olock);
    return changed;
}

void Observable::setChanged()
{
    std::lock_guard lock(olock);
    changed = true;
}

void Observable::notifyObservers(const std::any& arg)
{
    std::unique_lock lock(olock);
    if (!std::exchange(changed, false))
        return;
    const std::vector<Observer*> lastFirst(obs.rbegin(), obs.rend());
    // Observers are called from the copy without the lock, since their update may call addObserver
    // or deleteObserver, which take it.
    lock.unlock();
    for (Observer* observer : lastFirst)
        observer->update(*this, arg);
}

TimerObserver& TimerObserver::GetInstance()
{
    static TimerObserver& instance = *new TimerObserver;
    return instance;
}

TimerObserver::TimerObserver()
{
    std::thread([this] { Run(); }).detach();
}

void TimerObserver::Run()
{
    std::unique_lock lock(m_mutex);
    for (auto next = std::chrono::steady_clock::now(); !m_isStopped;) {
        // Open during the tick, so that an observer can call StopTimer without a deadlock.
        lock.unlock();
        setChanged();
        engine::RunLogged([this] { notifyObservers(); });
        lock.lock();
        // Counted from the previous due time, so delays don't add up. If the tick due at 0 takes
        // 2.5 seconds, those due at 1 and 2 follow without a wait.
        next += std::chrono::seconds(1);
        m_stopped.wait_until(lock, next, [this] { return m_isStopped; });
    }
}

void TimerObserver::StopTimer()
{
    std::lock_guard lock(m_mutex);
    m_isStopped = true;
    m_stopped.notify_one();
}

void TimerTask::AddTimerTask(std::shared_ptr<Runnable> task, std::int64_t waitsecds)
{
    static TimerTask* const instance = [] {
        auto* made = new TimerTask;
        TimerObserver::GetInstance().addObserver(made);
        return made;
    }();
    instance->AddTask(std::move(task), waitsecds);
}

void TimerTask::AddTask(std::shared_ptr<Runnable> task, std::int64_t waitsecds)
{
    std::lock_guard lock(ilock);
    // With 10 ticks gone and a wait of 5 the key is 15. Tasks with equal keys keep the order in
    // which they were added.
    tasks.emplace(elapse + waitsecds, std::move(task));
}

void TimerTask::update(Observable&, const std::any&)
{
    std::lock_guard lock(ilock);
    ++elapse;
    // A wait of 0 at tick 10 gives key 10, which is already passed at tick 11; hence "<=" and not
    // "==".
    for (; !tasks.empty() && tasks.begin()->first <= elapse; tasks.erase(tasks.begin()))
        ThreadPool::AddTask(std::move(tasks.begin()->second));
}

std::int64_t WatchDog::GetTime()
{
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

}   // namespace net
