#pragma once

#include "engine/core/log.h"
#include "net/sessions/common_data.h"
#include "net/sessions/manager.h"
#include "net/sessions/poll_io.h"
#include "net/sessions/security.h"

#include <atomic>
#include <mutex>
#include <netinet/in.h>
#include <string>
#include <vector>

namespace net {

/// One connection, from the look-up of the server's name to the end. PollIO::Open starts it.
class Session final : public PollIO, public std::enable_shared_from_this<Session>
{
public:
    static constexpr std::chrono::milliseconds NoTimeout{-1};

    /// `timeout`: for making the connection, from now on.
    Session(Manager& manager, std::string host, int port, std::chrono::milliseconds timeout);

    /// Before it is opened: makes room in both buffers, and takes both filters off.
    void InitSession();

    // Any thread.

    /// Sends the bytes, once the connection is made. What hasn't left when the session closes is lost.
    void Send(std::string_view frame);
    /// The same with a record's bytes; false when its size policy refuses them.
    bool Send(const Protocol& protocol);
    /// Whether all that was sent has left.
    bool NoMoreData() const { return m_unsent == 0; }
    void Close();
    bool IsClosing() const { return closing; }

    /// The filter for all that is sent from now on; see Security::Create.
    void SetOSecurity(const std::string& type, std::string_view key);
    /// The filter for all that follows the frames delivered so far: a manager may set it when it is given a key, and the
    /// very next byte is read through it. Only when it replaces another filter, the peer must wait for that.
    void SetISecurity(const std::string& type, std::string_view key);

    /// Sessions have no State: every type of record is allowed at any time.
    bool StatePolicy(int /*type*/) const { return true; }
    void ChangeState(const std::string& /*name*/) {}

    std::string Identification() const { return manager.Identification(); }
    /// "127.0.0.1:80", "[::1]:80"; "" until the connection is made.
    std::string getPeerAddress();

    // The poll thread, from here on.

    /// Tries the addresses in turn until one answers.
    void Connect(std::vector<sockaddr_storage> addresses);
    /// A new, open session on a socket that a listener has accepted, with this one's manager and copies of its filters.
    std::shared_ptr<Session> Accept(Descriptor socket);

    void Tend(Clock::time_point now) override;
    pollfd Wanted() const override;
    Clock::time_point Deadline() const override { return m_deadline; }
    void Serve() override;
    void End() override;
    bool IsOver() const override { return m_stage == Stage::Over; }

    const int ID = ++session_id;   // from 1
    const std::string HostName;
    const int Port;

private:
    enum class Stage
    {
        LookUp,
        Connecting,
        Open,
        Over
    };

    /// An exception is logged as `kind`, and ends the session.
    template <class F>
    void Guarded(LogKind kind, F part);
    void TryNextAddress();
    void ConnectFailed(int error);
    void FinishConnect();
    void OnOpen();
    void Write();
    void Read();
    void OnRecv();
    void TakeInputFilter();

    inline static std::atomic<int> session_id = 0;

    Manager& manager;
    std::atomic<bool> closing = false;
    std::atomic<bool> m_hasNewFilter = false;
    std::atomic<std::size_t> m_unsent = 0;   // bytes

    std::mutex ilock;   // guards the next four
    std::string obuffer;
    std::unique_ptr<Security> osec;        // null: the bytes stay as they are
    std::unique_ptr<Security> m_newIsec;   // waits for the poll thread while m_hasNewFilter is set
    std::string peeraddress;

    // Of the poll thread alone.
    Stage m_stage = Stage::LookUp;
    Clock::time_point m_deadline;                // by when it must be connected
    std::vector<sockaddr_storage> m_addresses;   // not yet tried
    Descriptor m_socket;
    OctetsStream ibuffer;
    std::unique_ptr<Security> isec;
    std::string m_sending;    // taken out of obuffer as a whole
    std::size_t m_sent = 0;   // bytes of it that are gone
};

}   // namespace net
