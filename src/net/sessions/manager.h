#pragma once

#include "net/sessions/protocol.h"

#include <mutex>
#include <set>
#include <string>
#include <sys/socket.h>

namespace net {

/// Owns the meaning of some sessions: is called when they open, deliver a record and end. The poll thread makes these
/// calls, and holds no lock then. A manager must outlive its sessions.
class Manager
{
public:
    // Any thread. All return false, and do nothing, for a session that isn't open under this manager.

    bool Send(Session* session, const Protocol& protocol);
    bool Close(Session* session);
    bool ChangeState(Session* session, const std::string& name);
    bool SetISecurity(Session* session, const std::string& type, std::string_view key);
    bool SetOSecurity(Session* session, const std::string& type, std::string_view key);

    /// Those of the type's registered stub; without one 1 and true.
    static int PriorPolicy(int type);
    static bool InputPolicy(int type, int size);

    virtual std::string Identification() const = 0;
    /// The address to connect to in place of the one that was found.
    virtual sockaddr_storage OnCheckAddress(const sockaddr_storage& address) { return address; }
    /// One call for each record, in order; the manager may move from it. An exception ends the session.
    virtual void OnRecvProtocol(Session& /*session*/, Protocol& /*protocol*/) {}

    /// Where Protocol::Client connects to.
    std::string HostName;
    int Port = 0;

protected:
    ~Manager() = default;

    // An exception of these three is logged and goes no further.
    virtual void OnAddSession(Session& session) = 0;
    /// The connection is over. The last call for this session.
    virtual void OnDelSession(Session& session) = 0;
    /// The connection was never made. The only call for this session.
    virtual void OnAbortSession(Session& /*session*/) {}
    /// All records that came with one read were delivered: for managers that pass them on together.
    virtual void OnRecvEnd(Session& /*session*/) {}

private:
    friend class Session;

    void AddSession(Session& session);
    void DelSession(Session& session);
    void AbortSession(Session& session);
    /// Null unless it is open.
    std::shared_ptr<Session> FindOpen(Session* session);

    std::mutex ilock;
    std::set<Session*> set;   // opened and not yet closed
};

}   // namespace net
