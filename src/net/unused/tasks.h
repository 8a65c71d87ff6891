#pragma once

#include "net/sessions/session.h"
#include "net/unused/timer_task.h"

// Work of the network for the ThreadPool. A manager must outlive its tasks.
namespace net {

/// Processes a received record later, away from the poll thread. A ProtocolException closes the session.
class Task final : public Runnable
{
public:
    Task(Manager& manager, std::shared_ptr<Session> session, std::unique_ptr<Protocol> protocol)
        : manager(manager), session(std::move(session)), protocol(std::move(protocol))
    {}

    /// At once, on this thread, as sessions do.
    static void Dispatch(Manager& manager, Session& session, Protocol& protocol)
    {
        manager.OnRecvProtocol(session, protocol);
    }

    void run() override
    {
        protocol->time_wait = time_start.Elapse();
        try {
            protocol->Process(manager, *session);
        } catch (const ProtocolException& error) {
            Log::Warning(error.what());
            manager.Close(session.get());
        }
    }

private:
    Manager& manager;
    std::shared_ptr<Session> session;
    std::unique_ptr<Protocol> protocol;
    WatchDog time_start;
};

/// Opens a new session to the manager's server: `TimerTask::AddTimerTask(std::make_shared<ReconnectTask>(client), 5)`.
class ReconnectTask final : public Runnable
{
public:
    explicit ReconnectTask(Manager& manager) : manager(manager) {}

    void run() override { Protocol::Client(manager); }

private:
    Manager& manager;
};

}   // namespace net
