#pragma once

#include "net/unused/thread_pool.h"

#include <any>
#include <condition_variable>
#include <cstdint>
#include <map>
#include <mutex>
#include <vector>

namespace net {

class Observable;

class Observer
{
public:
    virtual void update(Observable& o, const std::any& arg) = 0;

protected:
    ~Observer() = default;
};

/// Calls its observers, which must outlive their registration, after a change. Any thread.
class Observable
{
public:
    /// Once, however often it is added. Throws std::invalid_argument for null.
    void addObserver(Observer* o);
    void deleteObserver(Observer* o);
    void deleteObservers();
    int countObservers();
    bool hasChanged();

    /// Does nothing without a change since the last time. The last one added is called first; observers may add and
    /// delete observers meanwhile, which counts from the next time on.
    void notifyObservers(const std::any& arg = {});

protected:
    ~Observable() = default;
    void setChanged();

private:
    std::mutex olock;   // guards both
    bool changed = false;
    std::vector<Observer*> obs;
};

/// Notifies its observers once a second, on a thread that its first use starts.
class TimerObserver final : public Observable
{
public:
    static TimerObserver& GetInstance();
    /// For good. A tick that has begun still runs to its end.
    void StopTimer();

private:
    TimerObserver();
    void Run();

    std::mutex m_mutex;
    std::condition_variable m_stopped;
    bool m_isStopped = false;
};

/// Holds tasks back for some ticks, then gives them to the ThreadPool. Any thread.
class TimerTask final : public Observer
{
public:
    /// AddTask of the one that the TimerObserver ticks.
    static void AddTimerTask(std::shared_ptr<Runnable> task, std::int64_t waitsecds);

    /// Due at the `waitsecds`-th tick from now; 0 counts as 1.
    void AddTask(std::shared_ptr<Runnable> task, std::int64_t waitsecds);
    /// One tick.
    void update(Observable& o, const std::any& arg) override;

private:
    std::mutex ilock;                                               // guards both
    std::multimap<std::int64_t, std::shared_ptr<Runnable>> tasks;   // by the tick at which they are due
    std::int64_t elapse = 0;                                        // ticks so far
};

/// A stopwatch of whole seconds, by the device's clock.
class WatchDog
{
public:
    /// Seconds since 1970, UTC.
    static std::int64_t GetTime();

    void Reset() { t = GetTime(); }
    std::int64_t Elapse() const { return GetTime() - t; }

private:
    std::int64_t t = GetTime();
};

}   // namespace net
