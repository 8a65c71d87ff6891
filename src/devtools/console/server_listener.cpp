#include "devtools/console/server_listener.h"

#include "devtools/console/klar_tcp_server.h"
#include "engine/core/log.h"

#include <algorithm>
#include <netinet/tcp.h>
#include <sys/ioctl.h>

namespace devtools {

namespace {

constexpr std::chrono::seconds timeForSecret{5};
/// Of more peers that haven't given the secret yet the oldest is dropped: strangers must not use up the descriptors.
constexpr int maxStrangers = 64;

void SwitchOn(const Descriptor& socket, int level, int option)
{
    const int on = 1;
    setsockopt(socket.Get(), level, option, &on, sizeof(on));
}

/// Takes a time that depends on the length of `given` alone. `secret` isn't empty.
bool IsSecret(std::string_view given, std::string_view secret)
{
    volatile std::size_t difference = given.size() ^ secret.size();
    for (std::size_t i = 0; i < given.size(); ++i)
        difference = difference | static_cast<std::uint8_t>(given[i] ^ secret[i % secret.size()]);
    return difference == 0;
}

}   // namespace

TcpListenerEx::TcpListenerEx(const std::string& address, int port)
{
    const SocketAddresses found = FindSocketAddresses(address, port, AI_NUMERICHOST);
    const std::string what = "listen on " + address + ", port " + std::to_string(port);
    m_socket = Descriptor(socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
    if (!m_socket)
        ThrowSocketError(what);
    SwitchOn(m_socket, SOL_SOCKET, SO_REUSEADDR);
    if (bind(Socket(), found->ai_addr, found->ai_addrlen) != 0 || listen(Socket(), SOMAXCONN) != 0)
        ThrowSocketError(what);

    sockaddr_in6 bound{};   // the port has the same place in both families
    socklen_t size = sizeof(bound);
    getsockname(Socket(), reinterpret_cast<sockaddr*>(&bound), &size);
    m_port = ntohs(bound.sin6_port);
}

void TcpListenerEx::Stop()
{
    m_socket = Descriptor();
    m_isActive = false;
}

ServerListener::ServerListener(KlarTcpServer& server, std::string address, int port)
    : _parent(server), m_address(std::move(address)), _listener(m_address, port),
      _rxThread(&ServerListener::ListenerLoop, this)
{}

ServerListener::~ServerListener()
{
    QueueStop();
    if (_rxThread.joinable())
        _rxThread.join();
}

void ServerListener::StartThread()
{
    m_shouldHandOver = true;
    m_wakeup->Signal();
    _rxThread.join();
    m_shouldHandOver = false;
    _rxThread = std::thread(&ServerListener::ListenerLoop, this);
    engine::Log::Warning("createThread WLua ListenerLoop");
}

void ServerListener::QueueStop()
{
    m_shouldStop = true;
    m_wakeup->Signal();
}

std::vector<std::shared_ptr<TcpClient>> ServerListener::ConnectedClients() const
{
    std::lock_guard lock(m_mutex);
    return _connectedClients;
}

void ServerListener::ListenerLoop()
{
    while (!m_shouldStop) {
        if (m_shouldHandOver)
            return;
        try {
            RunLoopStep();
        } catch (const std::exception&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(ReadLoopIntervalMs));
        }
    }
    for (Peer& peer : m_peers) {
        Send(peer);
        Drop(peer);
    }
    m_peers.clear();
    _listener.Stop();
}

void ServerListener::RunLoopStep()
{
    m_polled = {{m_wakeup->Get(), POLLIN}, {_listener.Socket(), POLLIN}};
    for (const Peer& peer : m_peers) {
        const int events = peer.client->WantedEvents() & (peer.hasEnded ? POLLOUT : ~0);
        // A socket that has hung up reports that whatever it is asked for.
        m_polled.push_back({events ? peer.socket.Get() : -1, static_cast<short>(events)});
    }
    if (poll(m_polled.data(), m_polled.size(), NextDeadline()) < 0)
        ThrowSocketError("poll");
    m_wakeup->Reset();

    const pollfd* polled = m_polled.data() + 2;
    for (Peer& peer : m_peers) {
        if (polled->events & POLLIN && polled->revents & ~POLLOUT)
            Receive(peer);
        ++polled;
        Send(peer);
        if (IsFinished(peer))
            Drop(peer);
    }
    std::erase_if(m_peers, [](const Peer& peer) { return !peer.socket; });
    if (m_polled[1].revents)
        Accept();
}

int ServerListener::NextDeadline() const
{
    const auto oldest = std::ranges::find(m_peers, false, &Peer::isAdmitted);
    if (oldest == m_peers.end())
        return -1;
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(oldest->deadline - Clock::now());
    return std::max(0, static_cast<int>(left.count()));
}

void ServerListener::Accept()
{
    Descriptor socket(accept4(_listener.Socket(), nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK));
    if (!socket)
        ThrowSocketError("accept");
    SwitchOn(socket, IPPROTO_TCP, TCP_NODELAY);
    engine::Log::Message("2");
    m_peers.push_back({std::move(socket), std::make_shared<TcpClient>(m_wakeup), Clock::now() + timeForSecret});
    if (_parent.m_secret.empty())
        Admit(m_peers.back());
    else if (std::ranges::count(m_peers, false, &Peer::isAdmitted) > maxStrangers)
        m_peers.erase(std::ranges::find(m_peers, false, &Peer::isAdmitted));
}

void ServerListener::Admit(Peer& peer)
{
    peer.isAdmitted = true;
    _parent.NotifyClientConnected(peer.client);
    std::lock_guard lock(m_mutex);
    _connectedClients.push_back(peer.client);
}

void ServerListener::Receive(Peer& peer)
{
    int available = 0;
    ioctl(peer.socket.Get(), FIONREAD, &available);
    std::string bytes(peer.isAdmitted ? std::max(available, 1) : FrameHeadSize + MaxSecretSize, '\0');
    const ssize_t count = recv(peer.socket.Get(), bytes.data(), bytes.size(), 0);
    if (count < 0 && ShouldTryLater())
        return;
    if (count <= 0)
        return EndReading(peer);
    bytes.resize(static_cast<std::size_t>(count));
    if (peer.isAdmitted)
        return Deliver(peer, std::move(bytes));
    peer.greeting += bytes;
    CheckSecret(peer);
}

void ServerListener::CheckSecret(Peer& peer)
{
    std::string_view rest = peer.greeting;
    std::optional<std::string_view> given;
    try {
        given = UnpackPackage(rest, MaxSecretSize);
    } catch (const std::length_error&) {
        return EndReading(peer);
    }
    if (!given)
        return;
    if (!IsSecret(*given, _parent.m_secret))
        return EndReading(peer);
    peer.client->Write(PackPackage(""));
    Admit(peer);
    if (!rest.empty())
        Deliver(peer, std::string(rest));
    peer.greeting.clear();
}

void ServerListener::Deliver(Peer& peer, std::string bytes)
{
    peer.client->CountReceived(bytes.size());
    engine::Log::Message("3");
    _parent.NotifyEndTransmissionRx(peer.client, std::move(bytes));
}

void ServerListener::Send(Peer& peer)
{
    for (;;) {
        if (peer.sent == peer.sending.size()) {
            peer.sending = peer.client->TakeWritten();
            peer.sent = 0;
        }
        const std::size_t left = peer.sending.size() - peer.sent;
        if (left == 0)
            return;
        const ssize_t count = send(peer.socket.Get(), peer.sending.data() + peer.sent, left, MSG_NOSIGNAL);
        if (count < 0 && ShouldTryLater())
            return;
        // A peer that is gone gets no replies, but what it has sent before is still read.
        const std::size_t done = count < 0 ? left : static_cast<std::size_t>(count);
        peer.sent += done;
        peer.client->CountSent(done);
    }
}

void ServerListener::EndReading(Peer& peer)
{
    if (std::exchange(peer.hasEnded, true) || !peer.isAdmitted)
        return;
    _parent.NotifyClientDisconnected(peer.client);
    std::lock_guard lock(m_mutex);
    std::erase(_connectedClients, peer.client);
}

bool ServerListener::IsFinished(const Peer& peer) const
{
    if (!peer.isAdmitted)
        return peer.hasEnded || Clock::now() >= peer.deadline;
    return peer.client->IsFinished();
}

void ServerListener::Drop(Peer& peer)
{
    peer.client->Drop();
    EndReading(peer);
    peer.socket = Descriptor();
}

}   // namespace devtools
