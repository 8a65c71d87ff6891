/*
 * Accepts connections on a listening socket and registers each as a new session with the poll
 * loop. Tend, Wanted and Serve share one piece of state, the pause after a failed accept: Serve
 * sets it, Wanted stays silent during it, and Tend lifts it.
 */
#include "net/unused/passive_io.h"

#include <cerrno>
#include <fcntl.h>
#include <system_error>

namespace net {

PassiveIO::PassiveIO(Descriptor listening, std::shared_ptr<Session> session, Type socketType)
    : channel(std::move(listening)), assoc_session(std::move(session)), type(socketType)
{
    // A client may be gone between poll and accept; a blocking socket would then halt the poll
    // thread.
    fcntl(channel.Get(), F_SETFL, fcntl(channel.Get(), F_GETFL) | O_NONBLOCK);
    assoc_session->InitSession();
}

void PassiveIO::Tend(Clock::time_point now)
{
    if (assoc_session->IsClosing())
        End();
    if (m_restsUntil && now >= *m_restsUntil)
        m_restsUntil.reset();
}

pollfd PassiveIO::Wanted() const
{
    // poll ignores an entry whose descriptor is negative.
    return {.fd = type == Type::STREAM && !m_restsUntil ? channel.Get() : -1, .events = POLLIN};
}

void PassiveIO::Serve()
{
    Descriptor accepted(accept4(channel.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    if (accepted.Get() >= 0)
        return Register(assoc_session->Accept(std::move(accepted)));
    if (const int error = errno; error != EAGAIN && error != EINTR && error != ECONNABORTED) {
        Log::Warning("a connection can't be accepted: " + std::generic_category().message(error));
        m_restsUntil = Clock::now() + std::chrono::seconds(1);
    }
}

}   // namespace net
