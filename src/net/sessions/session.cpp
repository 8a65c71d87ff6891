/*
 * Carries one TCP connection from its first connection attempt to its end. Any thread may queue
 * output or ask for a filter or the close; these requests wait behind ilock or in atomics until
 * the poll thread acts on them. That thread calls Tend, which closes or writes, and Serve, which
 * finishes connecting or reads. Input goes through isec into ibuffer, is cut into frames by
 * Protocol::Decode and handed to the manager. Errors thrown on the way are caught by Guarded,
 * which ends the session.
 */
#include "net/sessions/session.h"

#include <cerrno>
#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <system_error>

namespace net {

namespace {

constexpr int socketBuffer = 65535;
constexpr int readSize = 65536;
constexpr int INPUT_BUFFER_MAX = 65535;   // what InitSession reserves; the buffers grow when they must
constexpr int OUTPUT_BUFFER_MAX = 65535;

/// Whether a call on a socket only found it not ready.
bool IsNotReady(int error)
{
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

void SetOption(int socket, int option, int value, int level = SOL_SOCKET)
{
    setsockopt(socket, level, option, &value, sizeof value);
}

/// Null for the filter that changes nothing.
std::unique_ptr<Security> MakeFilter(const std::string& type, std::string_view key)
{
    // An RC4 filter throws on an empty key, and that happens here, before the callers lock or
    // replace anything.
    std::unique_ptr<Security> filter = Security::Create(type);
    filter->SetParameter(key);
    return filter->type == Security::NullType ? nullptr : std::move(filter);
}

std::string PeerOf(int socket)
{
    sockaddr_storage address{};
    socklen_t size = sizeof address;
    char host[NI_MAXHOST], port[NI_MAXSERV];
    auto* peer = reinterpret_cast<sockaddr*>(&address);
    if (getpeername(socket, peer, &size) != 0 ||
        getnameinfo(peer, size, host, sizeof host, port, sizeof port, NI_NUMERICHOST | NI_NUMERICSERV) != 0)
        return {};
    const bool isIPv6 = address.ss_family == AF_INET6;
    return std::string(isIPv6 ? "[" : "").append(host).append(isIPv6 ? "]:" : ":").append(port);
}

}   // namespace

Session::Session(Manager& manager, std::string host, int port, std::chrono::milliseconds timeout)
    : HostName(std::move(host)), Port(port), manager(manager),
      m_deadline(timeout.count() < 0 ? Clock::time_point::max() : Clock::now() + timeout)
{}

void Session::InitSession()
{
    ibuffer.reserve(INPUT_BUFFER_MAX);
    SetISecurity("", "");
    SetOSecurity("", "");
    std::lock_guard lock(ilock);
    obuffer.reserve(OUTPUT_BUFFER_MAX);
}

void Session::SetISecurity(const std::string& type, std::string_view key)
{
    std::unique_ptr<Security> filter = MakeFilter(type, key);
    std::lock_guard lock(ilock);
    m_newIsec = std::move(filter);
    // The flag lets the poll thread ask for a new filter without locking. A null m_newIsec is a
    // valid request too: it takes the filter off.
    m_hasNewFilter = true;
}

void Session::SetOSecurity(const std::string& type, std::string_view key)
{
    std::unique_ptr<Security> filter = MakeFilter(type, key);
    std::lock_guard lock(ilock);
    osec = std::move(filter);
}

std::string Session::getPeerAddress()
{
    std::lock_guard lock(ilock);
    return peeraddress;
}

bool Session::Send(const Protocol& protocol)
{
    OctetsStream os;
    protocol.marshal(os);
    if (!protocol.SizePolicy(os.size()))
        return false;
    Send(os.View());
    return true;
}

void Session::Send(std::string_view frame)
{
    {
        // Filtering and appending share one lock: a cipher's state must advance in the same order
        // in which the bytes enter obuffer, or the peer couldn't decrypt them.
        std::lock_guard lock(ilock);
        std::string filtered;
        if (osec) {
            filtered = frame;
            osec->Update(filtered);
            frame = filtered;
        }
        obuffer.append(frame);
        // Raised before the lock is released, so Write can't subtract bytes that haven't been
        // counted yet.
        m_unsent += frame.size();
    }
    PollIO::Wake();
}

void Session::Close()
{
    // Only leaves a mark; the next Tend ends the session, so the socket is closed on the poll
    // thread.
    closing = true;
    PollIO::Wake();
}

template <class F>
void Session::Guarded(LogKind kind, F part)
{
    try {
        part();
    } catch (const std::exception& error) {
        Log::Write(kind, HostName + ": " + error.what(), {});
        End();
    }
}

void Session::Connect(std::vector<sockaddr_storage> addresses)
{
    m_addresses = std::move(addresses);
    Guarded(LogKind::Warning, [this] { TryNextAddress(); });
}

std::shared_ptr<Session> Session::Accept(Descriptor socket)
{
    auto accepted = std::make_shared<Session>(manager, HostName, Port, NoTimeout);
    // A filter still waiting to be taken over has to be in place before isec is copied.
    TakeInputFilter();
    accepted->isec = isec ? isec->Clone() : nullptr;
    {
        std::lock_guard lock(ilock);
        accepted->osec = osec ? osec->Clone() : nullptr;
    }
    accepted->m_socket = std::move(socket);
    accepted->OnOpen();
    return accepted;
}

void Session::TryNextAddress()
{
    // Reached when every address has failed or there was none; the stage isn't Open yet, so End
    // reports an abort.
    if (m_addresses.empty())
        return End();
    const sockaddr_storage address = manager.OnCheckAddress(m_addresses.front());
    // Removed before the attempt, so each address is tried once and the calls back from
    // ConnectFailed come to an end.
    m_addresses.erase(m_addresses.begin());
    m_socket = Descriptor(socket(address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (m_socket.Get() < 0)
        throw std::system_error(errno, std::generic_category(), "no socket");
    SetOption(m_socket.Get(), SO_KEEPALIVE, 1);
    SetOption(m_socket.Get(), SO_SNDBUF, socketBuffer);
    SetOption(m_socket.Get(), SO_RCVBUF, socketBuffer);
    // Else a skill waits until the server's machine has acknowledged the step that was reported just before.
    SetOption(m_socket.Get(), TCP_NODELAY, 1, IPPROTO_TCP);
    m_stage = Stage::Connecting;
    // The socket doesn't block, so EINPROGRESS is the usual answer. The outcome is fetched by
    // FinishConnect once poll reports the socket ready.
    if (connect(m_socket.Get(), reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 &&
        errno != EINPROGRESS)
        ConnectFailed(errno);
}

void Session::ConnectFailed(int error)
{
    Log::Warning("Socket.EndConnect errorCode:" + std::to_string(error));
    TryNextAddress();
}

void Session::FinishConnect()
{
    int error = 0;
    socklen_t size = sizeof error;
    // A socket becomes writable when connecting fails as well; only SO_ERROR tells the two apart.
    getsockopt(m_socket.Get(), SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0)
        return ConnectFailed(error);
    OnOpen();
}

void Session::OnOpen()
{
    std::string peer = PeerOf(m_socket.Get());
    {
        std::lock_guard lock(ilock);
        peeraddress = std::move(peer);
    }
    // Set before the manager hears of the session, so that an End from then on is reported through
    // DelSession. The deadline was for connecting only and is lifted.
    m_stage = Stage::Open;
    m_deadline = Clock::time_point::max();
    manager.AddSession(*this);
}

void Session::Tend(Clock::time_point now)
{
    if (closing || now >= m_deadline)
        End();
    if (m_stage == Stage::Open)
        Guarded(LogKind::Warning, [this] { Write(); });
}

pollfd Session::Wanted() const
{
    // POLLOUT is asked for only while something waits, since an idle socket is nearly always
    // writable and poll would return at once. Fresh output in obuffer needs no mention: Send wakes
    // the thread, and Tend writes before the next wait.
    const bool wantsToWrite = m_stage == Stage::Connecting || m_sent < m_sending.size();
    return {.fd = m_socket.Get(), .events = static_cast<short>(wantsToWrite ? POLLIN | POLLOUT : POLLIN)};
}

void Session::Serve()
{
    if (m_stage == Stage::Connecting)
        Guarded(LogKind::Warning, [this] { FinishConnect(); });
    else if (m_stage == Stage::Open)
        Guarded(LogKind::Error, [this] { Read(); });
}

void Session::Write()
{
    for (;;) {
        // Takes the whole queue by swapping, so the lock isn't held during send. If 600 of 1000
        // bytes leave, m_sent is 600 and the next round offers the other 400; when the socket is
        // full, they stay for a later call.
        if (m_sent == m_sending.size()) {
            m_sending.clear();
            m_sent = 0;
            std::lock_guard lock(ilock);
            m_sending.swap(obuffer);
        }
        if (m_sending.empty())
            return;
        // Without MSG_NOSIGNAL, writing to a connection that the peer has closed would raise
        // SIGPIPE, which by default ends the process.
        const ssize_t sent = send(m_socket.Get(), m_sending.data() + m_sent, m_sending.size() - m_sent, MSG_NOSIGNAL);
        if (sent < 0 && IsNotReady(errno))
            return;
        if (sent < 0) {
            // Saved because Read makes calls that overwrite errno. Read may also end the session
            // itself; the End that follows the throw then does nothing.
            const int error = errno;
            Read();   // what the server said before it hung up
            throw std::system_error(error, std::generic_category(), "nothing can be sent");
        }
        m_sent += static_cast<std::size_t>(sent);
        m_unsent -= static_cast<std::size_t>(sent);
    }
}

void Session::Read()
{
    TakeInputFilter();
    char* const room = ibuffer.Room(readSize);
    const ssize_t received = recv(m_socket.Get(), room, readSize, 0);
    if (received < 0 && IsNotReady(errno))
        return;
    if (received < 0)
        throw std::system_error(errno, std::generic_category(), "nothing can be received");
    if (received == 0) {
        Log::Message("closed by remote host");
        return End();
    }
    // A filter may change the number of bytes, so they are copied out, filtered and appended.
    // Without one they already lie in the buffer's free room and only have to be counted in.
    if (isec) {
        std::string bytes(room, static_cast<std::size_t>(received));
        isec->Update(bytes);
        ibuffer.push_back(bytes);
    } else {
        ibuffer.resize(ibuffer.size() + static_cast<int>(received));
    }
    OnRecv();
}

void Session::OnRecv()
{
    try {
        // A filter may have been set while the socket was read, or by the manager when it got the last frame.
        for (TakeInputFilter(); std::optional<CommonData> frame = Protocol::Decode(ibuffer); TakeInputFilter())
            manager.OnRecvProtocol(*this, *frame);
    } catch (...) {
        manager.OnRecvEnd(*this);   // the frames before a bad one count
        throw;
    }
    // Called after a read that completed no frame, too.
    manager.OnRecvEnd(*this);
}

void Session::TakeInputFilter()
{
    if (!m_hasNewFilter)
        return;
    // Without a filter so far, the bytes left in ibuffer are still as they came. Those that went
    // through an older filter can't be brought back, so they are left alone.
    const bool isRestUnfiltered = !isec;
    {
        std::lock_guard lock(ilock);
        isec = std::move(m_newIsec);
        m_hasNewFilter = false;
    }
    if (!isec || !isRestUnfiltered)
        return;
    // If 300 bytes came and the first frame of 100 made the manager set a key, the other 200 are
    // filtered here before Decode looks at them.
    std::string rest(ibuffer.ReadBytes(static_cast<std::uint32_t>(ibuffer.remain())));
    isec->Update(rest);
    ibuffer.push_back(rest);
}

void Session::End()
{
    if (IsOver())
        return;
    // The stage changes first, so a second End, even from within the manager's callback, returns
    // at once. Only a session that was announced by AddSession gets DelSession.
    const bool wasOpen = std::exchange(m_stage, Stage::Over) == Stage::Open;
    m_socket = Descriptor();
    wasOpen ? manager.DelSession(*this) : manager.AbortSession(*this);
}

}   // namespace net
