#include "net/sessions/session.h"

#include "engine/core/log.h"
#include "net/sessions/poll_io.h"

#include <cerrno>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace net {

namespace {

constexpr int socketBuffer = 65535;
constexpr int readSize = 65536;

/// Whether a call on a socket only found it not ready.
bool IsNotReady(int error)
{
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

void SetOption(int socket, int option, int value)
{
    setsockopt(socket, SOL_SOCKET, option, &value, sizeof value);
}

std::unique_ptr<Security> MakeFilter(const std::string& type, std::string_view key)
{
    std::unique_ptr<Security> filter = Security::Create(type);
    filter->SetParameter(key);
    return filter;
}

}   // namespace

Descriptor::~Descriptor()
{
    if (m_descriptor >= 0)
        close(m_descriptor);
}

Session::Session(Manager& manager, std::string host, int port, std::chrono::milliseconds timeout)
    : HostName(std::move(host)), Port(port), manager(manager), m_deadline(Clock::now() + timeout)
{}

void Session::SetISecurity(const std::string& type, std::string_view key)
{
    isec = MakeFilter(type, key);
}

void Session::SetOSecurity(const std::string& type, std::string_view key)
{
    osec = MakeFilter(type, key);
}

void Session::Send(std::string_view frame)
{
    {
        std::lock_guard lock(ilock);
        std::string filtered;
        if (osec) {
            filtered = frame;
            osec->Update(filtered);
            frame = filtered;
        }
        obuffer.append(frame);
    }
    PollIO::Wake();
}

void Session::Close()
{
    closing = true;
    PollIO::Wake();
}

template <class F>
void Session::Guarded(F part)
{
    try {
        part();
    } catch (const std::exception& error) {
        Log::Error(HostName + ": " + error.what());
        End();
    }
}

void Session::Connect(std::vector<sockaddr_storage> addresses)
{
    m_addresses = std::move(addresses);
    Guarded([this] { TryNextAddress(); });
}

void Session::TryNextAddress()
{
    if (m_addresses.empty())
        return End();
    const sockaddr_storage address = m_addresses.front();
    m_addresses.erase(m_addresses.begin());
    m_socket = Descriptor(socket(address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (m_socket.Get() < 0)
        throw std::system_error(errno, std::generic_category(), "no socket");
    SetOption(m_socket.Get(), SO_KEEPALIVE, 1);
    SetOption(m_socket.Get(), SO_SNDBUF, socketBuffer);
    SetOption(m_socket.Get(), SO_RCVBUF, socketBuffer);
    m_stage = Stage::Connecting;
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
    getsockopt(m_socket.Get(), SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0)
        return ConnectFailed(error);
    m_stage = Stage::Open;
    m_deadline = Clock::time_point::max();
    manager.OnAddSession(*this);
}

void Session::Tend(Clock::time_point now)
{
    if (closing || now >= m_deadline)
        End();
    if (m_stage == Stage::Open)
        Guarded([this] { Write(); });
}

pollfd Session::Wanted() const
{
    const bool wantsToWrite = m_stage == Stage::Connecting || m_sent < m_sending.size();
    return {.fd = m_socket.Get(), .events = static_cast<short>(wantsToWrite ? POLLIN | POLLOUT : POLLIN)};
}

void Session::Serve()
{
    if (m_stage == Stage::Connecting)
        Guarded([this] { FinishConnect(); });
    else if (m_stage == Stage::Open)
        Guarded([this] { Read(); });
}

void Session::Write()
{
    for (;;) {
        if (m_sent == m_sending.size()) {
            m_sending.clear();
            m_sent = 0;
            std::lock_guard lock(ilock);
            m_sending.swap(obuffer);
        }
        if (m_sending.empty())
            return;
        const ssize_t sent = send(m_socket.Get(), m_sending.data() + m_sent, m_sending.size() - m_sent, MSG_NOSIGNAL);
        if (sent < 0 && IsNotReady(errno))
            return;
        if (sent < 0) {
            const int error = errno;
            Read();   // what the server said before it hung up
            throw std::system_error(error, std::generic_category(), "nothing can be sent");
        }
        m_sent += static_cast<std::size_t>(sent);
    }
}

void Session::Read()
{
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
    if (isec) {
        std::string bytes(room, static_cast<std::size_t>(received));
        isec->Update(bytes);
        ibuffer.push_back(bytes);
    } else {
        ibuffer.resize(ibuffer.size() + static_cast<int>(received));
    }
    std::vector<CommonData> frames;
    const bool isReadable = CommonData::Decode(ibuffer, frames);
    if (!frames.empty())
        manager.OnRecvProtocol(*this, std::move(frames));
    if (!isReadable)
        End();
}

void Session::End()
{
    if (IsOver())
        return;
    m_stage = Stage::Over;
    m_socket = Descriptor();
    manager.OnDelSession(*this);
}

}   // namespace net
