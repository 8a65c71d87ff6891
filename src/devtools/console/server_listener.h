#pragma once

#include "devtools/console/tcp_client.h"

#include <atomic>
#include <chrono>
#include <poll.h>
#include <thread>
#include <vector>

namespace devtools {

class KlarTcpServer;

/// A socket that listens from its making until `Stop`.
class TcpListenerEx
{
public:
    /// `address` in numbers; port 0 is any free one. Throws std::system_error.
    TcpListenerEx(const std::string& address, int port);

    /// Any thread.
    bool Active() const { return m_isActive; }
    int Port() const { return m_port; }
    int Socket() const { return m_socket.Get(); }
    void Stop();

private:
    Descriptor m_socket;
    int m_port = 0;
    std::atomic<bool> m_isActive = true;
};

/// One address of the server, with the thread that owns its sockets: it accepts peers, asks them for the secret, tells
/// the server what they send, and sends what was written to them. It waits on all sockets at once, never on one.
class ServerListener
{
public:
    /// Listens at once. Throws std::system_error.
    ServerListener(KlarTcpServer& server, std::string address, int port);
    /// Closes every connection, after a last try to send what waits.
    ~ServerListener();

    /// Lets the loop go on in a new thread.
    void StartThread();
    /// Asks the loop to end.
    void QueueStop();

    /// Those that have given the secret, where there is one, and haven't closed their side. Any thread.
    std::vector<std::shared_ptr<TcpClient>> ConnectedClients() const;
    int ConnectedClientsCount() const { return static_cast<int>(ConnectedClients().size()); }

    const std::string& IPAddress() const { return m_address; }
    int Port() const { return _listener.Port(); }
    const TcpListenerEx& Listener() const { return _listener; }

    std::atomic<int> ReadLoopIntervalMs = 10;   // the rest after a step that has failed

private:
    using Clock = std::chrono::steady_clock;

    struct Peer
    {
        Descriptor socket;
        std::shared_ptr<TcpClient> client;
        Clock::time_point deadline;   // for the secret
        std::string greeting;         // what came of the secret's frame so far
        bool isAdmitted = false;
        bool hasEnded = false;   // nothing more is read
        std::string sending;
        std::size_t sent = 0;   // of that
    };

    void ListenerLoop();
    void RunLoopStep();
    /// Milliseconds until the next peer's time for the secret is over; -1 for never.
    int NextDeadline() const;

    void Accept();
    void Admit(Peer& peer);
    void Receive(Peer& peer);
    void CheckSecret(Peer& peer);
    void Deliver(Peer& peer, std::string bytes);
    void Send(Peer& peer);
    void EndReading(Peer& peer);
    bool IsFinished(const Peer& peer) const;
    void Drop(Peer& peer);

    KlarTcpServer& _parent;
    const std::string m_address;
    TcpListenerEx _listener;
    const std::shared_ptr<Wakeup> m_wakeup = std::make_shared<Wakeup>();
    std::atomic<bool> m_shouldStop = false;
    std::atomic<bool> m_shouldHandOver = false;

    // Of the loop's thread alone.
    std::vector<Peer> m_peers;   // the oldest first
    std::vector<pollfd> m_polled;

    mutable std::mutex m_mutex;
    std::vector<std::shared_ptr<TcpClient>> _connectedClients;
    std::thread _rxThread;
};

}   // namespace devtools
