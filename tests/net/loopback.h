/*
 * Gives tests a local server socket, a wait with a time limit and whole frames to send. A test
 * makes a Listener, checks isOpen, and passes its port to the session under test.
 */
#pragma once

#include "net/sessions/session.h"

#include <cstring>
#include <functional>
#include <netdb.h>
#include <sys/socket.h>
#include <thread>

namespace net {

using namespace std::chrono_literals;

inline bool WaitFor(const std::function<bool()>& condition)
{
    const auto deadline = std::chrono::steady_clock::now() + 10s;
    while (!condition()) {
        // Looked at only after the condition has failed, so the condition is tried at least once.
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(1ms);
    }
    return true;
}

/// Listens on a free port of one of this machine's addresses.
struct Listener
{
    Listener(const char* host, int queue)
    {
        const addrinfo wanted{.ai_flags = AI_NUMERICHOST, .ai_socktype = SOCK_STREAM};
        addrinfo* found = nullptr;
        getaddrinfo(host, "0", &wanted, &found);
        size = found->ai_addrlen;
        std::memcpy(&address, found->ai_addr, size);
        freeaddrinfo(found);
        socket = MakeSocket(0);
        // Bound to port 0, the socket gets a free port from the system; getsockname then writes it
        // into the address, where Port finds it.
        isOpen = bind(socket.Get(), Address(), size) == 0 && listen(socket.Get(), queue) == 0 &&
                 getsockname(socket.Get(), Address(), &size) == 0;
    }

    Descriptor MakeSocket(int flags) const { return Descriptor(::socket(address.ss_family, SOCK_STREAM | flags, 0)); }
    sockaddr* Address() { return reinterpret_cast<sockaddr*>(&address); }
    /// Lies in the same place for both families.
    int Port() { return ntohs(reinterpret_cast<sockaddr_in*>(&address)->sin_port); }

    Descriptor socket;
    sockaddr_storage address{};
    socklen_t size = 0;
    bool isOpen = false;
};

/// A whole frame, with its length and protocol id.
inline std::string MakeFrame(std::uint32_t id, std::string_view body)
{
    OctetsStream os;
    // The length counts the id but not itself: a body of 3 bytes announces 7 and makes a frame of
    // 11.
    os.marshal(static_cast<std::uint32_t>(body.size() + 4));
    os.marshal(id);
    os.push_bytes(body);
    return std::string(os.View());
}

}   // namespace net
