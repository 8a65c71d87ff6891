/*
 * Times how long a server takes to send its Challenge. OnAddSession notes the moment under the
 * session's id, OnRecvProtocol takes it out again and raises the result, and OnDelSession drops
 * the entry of a session that ended without an answer. The map is shared by these callbacks and
 * guarded by `locker`, which is released before the base class or the callback is called.
 */
#include "net/unused/ping_client.h"

#include <algorithm>

namespace net {

PingClient& PingClient::GetInstance()
{
    static PingClient& instance = *new PingClient;
    return instance;
}

std::shared_ptr<Session> PingClient::ConnectTo(std::string host, int port)
{
    PingClient& instance = GetInstance();
    instance.HostName = std::move(host);
    instance.Port = port;
    return Protocol::Client(instance);
}

void PingClient::OnAddSession(Session& session)
{
    Log::Message("PingClient::OnAddSession");
    {
        std::lock_guard lock(locker);
        pingmap[session.ID] = Session::Clock::now();
    }
    NetClient::OnAddSession(session);
}

void PingClient::OnDelSession(Session& session)
{
    Log::Message("PingClient::OnDelSession " + session.getPeerAddress());
    {
        std::lock_guard lock(locker);
        pingmap.erase(session.ID);
    }
    NetClient::OnDelSession(session);
}

void PingClient::OnAbortSession(Session& session)
{
    Log::Message("PingClient::OnAbortSession " + session.getPeerAddress());
    NetClient::OnAbortSession(session);
}

void PingClient::OnRecvProtocol(Session& session, Protocol& protocol)
{
    Log::Message("PingClient:OnRecvProtocol. procotol type:" + std::to_string(protocol.getProtocolType()));
    if (!RecordIn<Challenge>(protocol))
        return;
    std::unique_lock lock(locker);
    // Taking the entry out makes a second Challenge on the same session find nothing, so a session
    // reports once at most.
    const auto opened = pingmap.extract(session.ID);
    lock.unlock();
    if (!opened)
        return;
    const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(Session::Clock::now() - opened.mapped());
    // An answer after 2 ms is reported as 5, one after 12 seconds as 9999.
    const ServerStatus status{.ping = static_cast<std::uint32_t>(std::clamp<std::int64_t>(passed.count(), 5, 9999))};
    Raise(status, &session, EVENT_PINGRETURN);
    Close(&session);
}

}   // namespace net
