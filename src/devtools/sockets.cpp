/*
 * Wraps the system calls for waking a poll, looking up addresses and reporting errno; a failed
 * setup or lookup becomes a std::system_error.
 */
#include "devtools/sockets.h"

#include <sys/eventfd.h>
#include <system_error>
#include <unistd.h>

namespace devtools {

Wakeup::Wakeup() : m_event(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK))
{
    if (!m_event)
        ThrowSocketError("eventfd");
}

void Wakeup::Signal() const
{
    eventfd_write(m_event.Get(), 1);
}

void Wakeup::Reset() const
{
    eventfd_t count = 0;
    // Takes the whole count, so one Reset undoes several signals. Without a signal it returns at
    // once, as the descriptor doesn't block.
    eventfd_read(m_event.Get(), &count);
}

SocketAddresses FindSocketAddresses(const std::string& host, int port, int flags)
{
    auto fail = [&](const std::string& why) {
        throw std::system_error(std::make_error_code(std::errc::address_not_available),
                                host + ":" + std::to_string(port) + ": " + why);
    };
    if (port < 0 || port > 65535)
        fail("a port from 0 to 65535 expected");
    const addrinfo wanted{.ai_flags = flags | AI_NUMERICSERV, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    // getaddrinfo returns error codes of its own, which aren't errno values, hence gai_strerror.
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found))
        fail(gai_strerror(error));
    return {found, freeaddrinfo};
}

bool ShouldTryLater()
{
    return errno == EAGAIN || errno == EINTR;
}

void ThrowSocketError(const std::string& what)
{
    throw std::system_error(errno, std::generic_category(), what);
}

}   // namespace devtools
