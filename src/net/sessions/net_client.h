#pragma once

#include "net/sessions/session.h"

#include <any>
#include <functional>

namespace net {

/// What a NetClient's callback is told.
enum EVENT
{
    EVENT_ADDSESSION = 1,
    EVENT_DELSESSION = 2,
    EVENT_ABORTSESSION = 3,
    EVENT_PINGRETURN = 4,   // with a ServerStatus
    EVENT_DISCONNECT = 5,
    EVENT_DECODEERR = 6,
    EVENT_DISCONNECT_ACTIVE = 100
};
enum WM
{
    WM_USER = 1024,
    WM_IOEVENT = 1124,
    WM_IOPROTOCOL = 1125   // with a Protocol*, valid during the call
};

/// A manager with one current session, whose events go to a callback. Any thread.
class NetClient : public Manager
{
public:
    /// Called on the poll thread with one of the codes above.
    using callback_t = std::function<void(const std::any& data, Session* session, int event)>;

    void Attach(callback_t callback);
    /// A call that has begun still runs to its end.
    void Detach() { Attach(nullptr); }

    /// Null while there is no connection.
    std::shared_ptr<Session> GetSession();

    std::string Identification() const override { return "NetClient"; }
    void OnRecvProtocol(Session& session, Protocol& protocol) override { Raise(&protocol, &session, WM_IOPROTOCOL); }

protected:
    ~NetClient() = default;

    void OnAddSession(Session& session) override;
    void OnDelSession(Session& session) override;
    void OnAbortSession(Session& session) override { Raise({}, &session, EVENT_ABORTSESSION); }

    void Raise(const std::any& data, Session* session, int event);

private:
    std::mutex m_mutex;   // guards both
    callback_t m_callback;
    std::shared_ptr<Session> m_session;
};

}   // namespace net
