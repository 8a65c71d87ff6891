#pragma once

#include "net/bytes/record.h"

#include <optional>

namespace net {

struct CommonData;
class Manager;
class PassiveIO;
class Session;

enum NetProtocolType
{
    PROTOCOL_CHALLENGE = 1,
    PROTOCOL_KEYEXCHANGE = 2,
    PROTOCOL_GAMEDATASEND = 34,   // also the type of every received frame
    PROTOCOL_MARSHALDATA = 56,
    PROTOCOL_KEEPALIVE = 90
};

/// Thrown when received bytes can't be turned into a record. It ends the session.
class ProtocolException : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

struct SyncInfo
{
    double RecvTime = 0;   // local time in milliseconds since 1970
    std::uint16_t Times = 0;
    std::uint16_t UserData = 0;
};

/// A record that a session sends or delivers. The game has one kind only, the whole frame: CommonData.
class Protocol
{
public:
    virtual ~Protocol() = default;

    /// Cuts the next frame off the front of what was received; none, with nothing consumed, while it is incomplete.
    /// Throws ProtocolException for a length that no frame has.
    static std::optional<CommonData> Decode(OctetsStream& ism);
    /// A frame record of the bytes that `content` holds behind their number; null, and logged, when it ends too early.
    static std::unique_ptr<Protocol> DecodeMarshal(const Octets& content);
    /// An empty directory record for its type, else a frame record.
    static std::unique_ptr<Protocol> Create(int iType);

    /// A record whose policies stand for all of its type; the first one registered stays. Any thread.
    static void Register(int iType, std::shared_ptr<const Protocol> prtc);
    /// Null when there is none.
    static std::shared_ptr<const Protocol> GetStub(int iType);

    /// Starts a session to the manager's `HostName` and `Port`, without a time limit.
    static std::shared_ptr<Session> Client(Manager& manager);
    /// What PassiveIO::Open returns for a new session of the manager.
    static std::shared_ptr<PassiveIO> Server(Manager& manager);

    /// Appends the record's bytes; neither its type nor its length is written.
    virtual void marshal(OctetsStream& os) const = 0;
    /// Throws MarshalException when the stream ends before the record does.
    virtual void unmarshal(OctetsStream& os) = 0;
    Octets Encode() const;

    /// Hands the record to the manager as one received on this session.
    virtual void Process(Manager& manager, Session& session);

    int getProtocolType() const { return type; }
    int PriorPolicy() const { return prior_policy; }
    /// Whether a record of this size may be sent. Any may: `size_policy` is for those who override this.
    virtual bool SizePolicy(int /*size*/) const { return true; }

    int type;
    int size_policy;   // bytes
    int prior_policy;
    std::uint32_t proto_id = 0;   // out of the frame's header; 0 in a record that is to be sent
    std::int64_t time_wait = 0;   // seconds that it has waited in a Task
    SyncInfo Syncinfo;

protected:
    Protocol(int iType, int sizePolicy, int priority) : type(iType), size_policy(sizePolicy), prior_policy(priority) {}
    Protocol(const Protocol&) = default;
    Protocol& operator=(const Protocol&) = default;
};

/// Makes a protocol of a struct that lists its `fields` (see record.h) and tells its `PROTOCOL_TYPE`, `SIZE_POLICY` and
/// `PRIORITY`.
template <class R>
struct ProtocolOf final : Protocol
{
    explicit ProtocolOf(R value = {})
        : Protocol(R::PROTOCOL_TYPE, R::SIZE_POLICY, R::PRIORITY), record(std::move(value))
    {}

    void marshal(OctetsStream& os) const override { net::marshal(os, record); }
    void unmarshal(OctetsStream& os) override { record = net::unmarshal<R>(os); }

    R record;
};

}   // namespace net
