#pragma once

#include "net/sessions/common_data.h"
#include "net/sessions/security.h"

#include <atomic>
#include <chrono>
#include <mutex>
#include <netinet/in.h>
#include <poll.h>
#include <string>
#include <utility>
#include <vector>

namespace net {

class Session;

/// Learns what becomes of its sessions. All calls come from the poll thread, which holds no lock then; a manager must
/// outlive its sessions.
class Manager
{
public:
    virtual void OnAddSession(Session& session) = 0;
    /// The connection is over, or could not be made. The last call for this session.
    virtual void OnDelSession(Session& session) = 0;
    virtual void OnRecvProtocol(Session& session, std::vector<CommonData> frames) = 0;

protected:
    ~Manager() = default;
};

/// A descriptor with one owner, who closes it once.
class Descriptor
{
public:
    explicit Descriptor(int descriptor = -1) : m_descriptor(descriptor) {}
    Descriptor(Descriptor&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)) {}
    Descriptor& operator=(Descriptor other) noexcept
    {
        std::swap(m_descriptor, other.m_descriptor);
        return *this;
    }
    ~Descriptor();

    int Get() const { return m_descriptor; }

private:
    int m_descriptor;
};

/// One connection to a server, from the look-up of its name to the end. PollIO::Open starts it.
class Session
{
public:
    using Clock = std::chrono::steady_clock;

    Session(Manager& manager, std::string host, int port, std::chrono::milliseconds timeout);

    // Before it is opened: filters for what comes in and what goes out, see Security::Create.

    void SetISecurity(const std::string& type, std::string_view key);
    void SetOSecurity(const std::string& type, std::string_view key);

    // Any thread.

    /// Sends the bytes, once the connection is made. What hasn't left when the session closes is lost.
    void Send(std::string_view frame);
    void Close();

    // The poll thread, from here on.

    /// Tries the addresses in turn until one answers.
    void Connect(std::vector<sockaddr_storage> addresses);
    /// Ends a session that was closed or takes too long to connect; sends what it can.
    void Tend(Clock::time_point now);
    /// What to wait for; Serve is called when it has come.
    pollfd Wanted() const;
    void Serve();
    void End();

    bool IsOver() const { return m_stage == Stage::Over; }
    bool NeedsAddress() const { return m_stage == Stage::LookUp; }
    /// By when it must be connected.
    Clock::time_point Deadline() const { return m_deadline; }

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

    /// An error ends the session.
    template <class F>
    void Guarded(F part);
    void TryNextAddress();
    void ConnectFailed(int error);
    void FinishConnect();
    void Write();
    void Read();

    Manager& manager;
    std::atomic<bool> closing = false;
    std::mutex ilock;   // guards the next two
    std::string obuffer;
    std::unique_ptr<Security> osec;   // null: the bytes stay as they are

    // Of the poll thread alone.
    Stage m_stage = Stage::LookUp;
    Clock::time_point m_deadline;
    std::vector<sockaddr_storage> m_addresses;   // not yet tried
    Descriptor m_socket;
    OctetsStream ibuffer;
    std::unique_ptr<Security> isec;
    std::string m_sending;    // taken out of obuffer as a whole
    std::size_t m_sent = 0;   // bytes of it that are gone
};

}   // namespace net
