#pragma once

#include <arpa/inet.h>
#include <functional>
#include <mutex>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

/// One accepted connection, read line by line.
class Connection
{
public:
    explicit Connection(int socket) : m_socket(socket) {}

    /// Without its end; "" when the other side has closed.
    std::string ReadLine()
    {
        std::string line;
        for (char c; recv(m_socket, &c, 1, 0) == 1 && c != '\n';) {
            if (c != '\r')
                line += c;
        }
        return line;
    }
    /// Up to `size` bytes, fewer when the other side closes.
    std::string ReadBytes(std::size_t size)
    {
        std::string bytes(size, 0);
        const ssize_t count = size ? recv(m_socket, bytes.data(), size, MSG_WAITALL) : 0;
        bytes.resize(count > 0 ? static_cast<std::size_t>(count) : 0);
        return bytes;
    }
    void Send(const std::string& text) { send(m_socket, text.data(), text.size(), MSG_NOSIGNAL); }
    /// Blocks until the other side closes.
    void WaitForEnd() { ReadBytes(1 << 20); }
    /// Breaks the connection off: what the other side still writes is an error there.
    void Abort()
    {
        const sockaddr nobody{.sa_family = AF_UNSPEC};
        connect(m_socket, &nobody, sizeof(nobody));
    }

    int Socket() const { return m_socket; }

private:
    int m_socket;
};

/// A server on a free port of this machine; each connection has a thread of its own.
class LoopbackServer
{
public:
    explicit LoopbackServer(std::function<void(Connection&)> serve)
        : m_serve(std::move(serve)), m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof(address);
        bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(m_listener, 16);
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
        m_port = ntohs(address.sin_port);
        m_accepting = std::thread([this] { Accept(); });
    }

    ~LoopbackServer()
    {
        shutdown(m_listener, SHUT_RDWR);
        m_accepting.join();
        for (int socket : m_sockets)
            shutdown(socket, SHUT_RDWR);
        for (std::thread& thread : m_threads)
            thread.join();
        for (int socket : m_sockets)
            close(socket);
        close(m_listener);
    }

    int Port() const { return m_port; }
    std::string Host() const { return "127.0.0.1:" + std::to_string(m_port); }

private:
    void Accept()
    {
        for (int socket; (socket = accept4(m_listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
            m_sockets.push_back(socket);
            m_threads.emplace_back([this, socket] {
                Connection connection(socket);
                m_serve(connection);
                shutdown(socket, SHUT_RDWR);
            });
        }
    }

    std::function<void(Connection&)> m_serve;
    int m_listener;
    int m_port = 0;
    std::vector<int> m_sockets;   // closed with the server, so that no number is used twice
    std::vector<std::thread> m_threads;
    std::thread m_accepting;
};
