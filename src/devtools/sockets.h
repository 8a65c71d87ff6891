#pragma once

#include "engine/files/descriptor.h"

#include <memory>
#include <netdb.h>
#include <string>

// What the console and the log stream need of the system's sockets.
namespace devtools {

using engine::Descriptor;

/// Lets any thread end another one's wait in `poll`.
class Wakeup
{
public:
    Wakeup();

    /// Readable from a `Signal` until the next `Reset`.
    int Get() const { return m_event.Get(); }
    void Signal() const;
    void Reset() const;

private:
    Descriptor m_event;
};

using SocketAddresses = std::unique_ptr<addrinfo, void (*)(addrinfo*)>;
/// For TCP; `flags` are those of getaddrinfo. Throws std::system_error.
SocketAddresses FindSocketAddresses(const std::string& host, int port, int flags = 0);

/// Whether the last call on a socket that doesn't block has failed only for now.
bool ShouldTryLater();
/// Throws errno as a std::system_error.
[[noreturn]] void ThrowSocketError(const std::string& what);

}   // namespace devtools
