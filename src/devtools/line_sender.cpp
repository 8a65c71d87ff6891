/*
 * Forwards bytes from a pipe to a TCP server. The thread in Run sleeps in poll until the pipe, the
 * socket or the end signal has news, then empties the pipe into m_queued and sends from there
 * without blocking. Once it has started, only this thread touches the queue, its flags and the
 * socket; the destructor just signals and joins.
 */
#include "devtools/line_sender.h"

#include <chrono>
#include <fcntl.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace devtools {

namespace {

constexpr timeval timeToConnect{.tv_sec = 5};
constexpr std::chrono::seconds timeForTheRest{1};

Descriptor ConnectTo(const std::string& host, int port)
{
    const SocketAddresses found = FindSocketAddresses(host, port);
    // Needs no end condition, since a failure at the last address throws.
    for (const addrinfo* address = found.get();; address = address->ai_next) {
        Descriptor server(socket(address->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0));
        // On Linux this also limits connect, which then fails with EINPROGRESS.
        setsockopt(server.Get(), SOL_SOCKET, SO_SNDTIMEO, &timeToConnect, sizeof(timeToConnect));
        if (connect(server.Get(), address->ai_addr, address->ai_addrlen) == 0)
            return server;
        if (errno == EINPROGRESS)
            errno = ETIMEDOUT;
        if (!address->ai_next)
            ThrowSocketError("connect to " + host + ":" + std::to_string(port));
    }
}

}   // namespace

LineSender::LineSender(const std::string& host, int port) : m_socket(ConnectTo(host, port))
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        ThrowSocketError("pipe");
    m_output = Descriptor(ends[0]);
    m_input = Descriptor(ends[1]);
    m_thread = std::thread(&LineSender::Run, this);
}

LineSender::~LineSender()
{
    m_end.Signal();
    m_thread.join();
}

void LineSender::Run()
{
    // The pipe's end can't be waited for: programs that the client has started may hold it open.
    for (bool isEnding = false; !isEnding;) {
        // poll skips a descriptor of -1. An idle socket is usually writable, so watching it with
        // nothing waiting would make the loop spin.
        pollfd polled[] = {{m_end.Get(), POLLIN}, {m_output.Get(), POLLIN}, {Waiting() ? m_socket.Get() : -1, POLLOUT}};
        poll(polled, std::size(polled), -1);
        isEnding = polled[0].revents != 0;
        // Also runs after the end signal, to take in what was written before it.
        ReadPipe();
        Send();
    }

    using namespace std::chrono;
    const auto deadline = steady_clock::now() + timeForTheRest;
    for (milliseconds left = timeForTheRest; Waiting() && left.count() > 0;
         left = duration_cast<milliseconds>(deadline - steady_clock::now())) {
        pollfd polled{m_socket.Get(), POLLOUT};
        poll(&polled, 1, static_cast<int>(left.count()));
        Send();
    }
    // Closing a socket with unread bytes would throw away what the system hasn't sent yet.
    if (m_socket)
        recv(m_socket.Get(), nullptr, MaxWaiting, MSG_DONTWAIT | MSG_TRUNC);
}

void LineSender::ReadPipe()
{
    int available = 0;
    // Reading from an empty pipe would block, so the read asks just for what is there.
    ioctl(m_output.Get(), FIONREAD, &available);
    if (available == 0)
        return;
    std::string bytes(static_cast<std::size_t>(available), '\0');
    const ssize_t count = read(m_output.Get(), bytes.data(), bytes.size());
    if (count > 0 && m_socket)
        Queue({bytes.data(), static_cast<std::size_t>(count)});
}

void LineSender::Queue(std::string_view bytes)
{
    while (!bytes.empty()) {
        // Without a line end, the piece is all that is left: "ab\ncd" gives "ab\n", then "cd".
        const std::string_view piece = bytes.substr(0, std::min(bytes.find('\n'), bytes.size() - 1) + 1);
        bytes.remove_prefix(piece.size());
        const bool endsLine = piece.back() == '\n';
        if (m_isDropping || Waiting() + piece.size() > MaxWaiting) {
            // Closes a line whose beginning is queued already, so that the next line kept doesn't
            // run on from it.
            if (std::exchange(m_isInLine, false))
                m_queued += '\n';
            m_isDropping = !endsLine;
        } else {
            m_queued += piece;
            m_isInLine = !endsLine;
        }
    }
}

void LineSender::Send()
{
    if (!Waiting())
        return;
    const ssize_t count = send(m_socket.Get(), m_queued.data() + m_sent, Waiting(), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (count >= 0) {
        m_sent += static_cast<std::size_t>(count);
    } else if (!ShouldTryLater()) {
        // Gives up the server. With everything counted as sent nothing waits, and ReadPipe
        // discards what still comes.
        m_socket = Descriptor();
        m_sent = m_queued.size();
    }
    // Erases once at least half is sent, so it doesn't move more bytes than it removes: with 60 of
    // 100 sent, 40 move.
    if (m_sent >= Waiting())
        m_queued.erase(0, std::exchange(m_sent, 0));
}

}   // namespace devtools
