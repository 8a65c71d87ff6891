#pragma once

#include "net/sessions/session.h"

namespace net {

/// The listening side: every connection that comes in becomes a session like the given one, with the same manager.
///
///     PollIO::Register(std::make_shared<PassiveIO>(std::move(listeningSocket), session));
///     PollIO::Init();
///
/// Closing the given session ends the listening; those accepted go on.
class PassiveIO final : public PollIO
{
public:
    enum class Type
    {
        STREAM = 0,
        DGRAM = 1   // nothing is accepted on these
    };

    /// Null: the client opens no port by itself. Whoever wants to listen brings the socket.
    static std::shared_ptr<PassiveIO> Open(const std::shared_ptr<Session>& /*session*/) { return nullptr; }

    PassiveIO(Descriptor listening, std::shared_ptr<Session> session, Type socketType = Type::STREAM);

    void Tend(Clock::time_point now) override;
    pollfd Wanted() const override;
    Clock::time_point Deadline() const override { return m_restsUntil.value_or(Clock::time_point::max()); }
    void Serve() override;
    void End() override { channel = Descriptor(); }
    bool IsOver() const override { return channel.Get() < 0; }

private:
    Descriptor channel;
    std::shared_ptr<Session> assoc_session;
    Type type;
    std::optional<Clock::time_point> m_restsUntil;   // after a failure, which would else come again without a pause
};

}   // namespace net
