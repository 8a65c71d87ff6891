#pragma once

#include "devtools/sockets.h"

#include <chrono>
#include <functional>
#include <thread>

namespace devtools {

/// Calls `isDone` until it returns true; false when that takes longer than any machine needs.
inline bool Eventually(const std::function<bool()>& isDone)
{
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(200);
    while (!isDone()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

/// The other end of a console's connection. Frames are written out here, apart from the code under test.
class PlainSocket
{
public:
    explicit PlainSocket(int port, const std::string& host = "127.0.0.1")
    {
        const SocketAddresses address = FindSocketAddresses(host, port);
        m_socket = Descriptor(socket(address->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0));
        isClosed = connect(m_socket.Get(), address->ai_addr, address->ai_addrlen) != 0;
    }

    static std::string Length(std::int64_t n) { return {char(n), char(n >> 8), char(n >> 16), char(n >> 24)}; }
    static std::string Frame(const std::string& text) { return Length(std::ssize(text)) + text; }

    void Send(std::string_view bytes) { send(m_socket.Get(), bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    void EndSending() { shutdown(m_socket.Get(), SHUT_WR); }
    /// Adds what has come to `received`.
    void Read()
    {
        char bytes[65536];
        ssize_t count = 0;
        while ((count = recv(m_socket.Get(), bytes, sizeof(bytes), MSG_DONTWAIT)) > 0)
            received.append(bytes, static_cast<std::size_t>(count));
        isClosed = isClosed || count == 0 || errno != EAGAIN;
    }

    std::string received;
    bool isClosed = false;

private:
    Descriptor m_socket;
};

}   // namespace devtools
