#pragma once

#include "net/sessions/net_client.h"
#include "net/unused/legacy_records.h"

#include <map>

namespace net {

struct ServerStatus
{
    std::uint32_t ping = 0;   // milliseconds, 5 to 9999
    Attr attr;
};

/// Measures the time from a connection's opening to the server's first Challenge, tells it to the callback as
/// EVENT_PINGRETURN, and hangs up.
class PingClient final : public NetClient
{
public:
    static PingClient& GetInstance();

    /// Connects without a time limit. Main thread.
    static std::shared_ptr<Session> ConnectTo(std::string host, int port);
    std::shared_ptr<Session> Ping(std::string host, int port) { return ConnectTo(std::move(host), port); }

    std::string Identification() const override { return "GameClient"; }
    void OnRecvProtocol(Session& session, Protocol& protocol) override;

private:
    PingClient() = default;

    void OnAddSession(Session& session) override;
    void OnDelSession(Session& session) override;
    void OnAbortSession(Session& session) override;

    std::mutex locker;
    std::map<int, Session::Clock::time_point> pingmap;   // when each open session was opened, by its id
};

}   // namespace net
