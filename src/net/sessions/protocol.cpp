/*
 * Turns received bytes into frame records and records into bytes, and finds records by type
 * number. A session appends what it receives to a stream and calls Decode until that returns none,
 * so one read may yield several frames or only part of one. Register and GetStub share one locked
 * table, while Client and Server build sessions from the manager's address.
 */
#include "net/sessions/protocol.h"

#include "engine/core/log.h"
#include "net/dir_client.h"
#include "net/sessions/common_data.h"
#include "net/unused/passive_io.h"

#include <map>

namespace net {

namespace {

struct Stubs
{
    static Stubs& Instance()
    {
        // Never deleted, so the table and its mutex stay usable for code that runs while the
        // program's static objects are destroyed.
        static Stubs& stubs = *new Stubs;
        return stubs;
    }

    std::mutex mutex;
    std::map<int, std::shared_ptr<const Protocol>> m_prtcMap;
};

}   // namespace

std::optional<CommonData> Protocol::Decode(OctetsStream& ism)
{
    constexpr std::uint32_t wordSize = 4;
    if (ism.remain() < static_cast<int>(wordSize))
        return std::nullopt;
    const auto length = ByteArrayHelper::Read<std::uint32_t>(ism.View(), ism.position());
    // Added in 64 bits, since a length of 0xFFFFFFFF plus 4 would wrap to 3 in 32 bits. The range
    // is checked before the wait for the rest, so a bad length ends the session at once instead of
    // leaving it waiting for bytes.
    const std::uint64_t size = std::uint64_t{wordSize} + length;
    if (size < CommonData::HeaderSize || size > CommonData::MaxSize) {
        throw ProtocolException("Protocol Decode Unmarshal Error: type=PROTOCOL_GAMEDATASEND, size=" +
                                std::to_string(size) + "; a frame of " + std::to_string(CommonData::HeaderSize) +
                                " to " + std::to_string(CommonData::MaxSize) + " bytes was expected");
    }
    if (ism.remain() < static_cast<int>(size))
        return std::nullopt;
    CommonData frame(PROTOCOL_GAMEDATASEND, std::make_shared<OctetsStream>(ism.ReadBytes(wordSize + length)));
    // The frame keeps its length word, so the number is read at offset 4, just behind it.
    frame.proto_id = ByteArrayHelper::Read<std::uint32_t>(frame.m_os->View(), wordSize);
    ism.Commit();
    return frame;
}

std::unique_ptr<Protocol> Protocol::DecodeMarshal(const Octets& content)
{
    try {
        OctetsStream stream(OctetsStream(content).unmarshal_bytes());
        std::unique_ptr<Protocol> record = Create(PROTOCOL_GAMEDATASEND);
        record->unmarshal(stream);
        return record;
    } catch (const MarshalException&) {
        Log::Message("Protocol decode error, type PROTOCOL_GAMEDATASEND");
        return nullptr;
    }
}

std::unique_ptr<Protocol> Protocol::Create(int iType)
{
    if (iType == DirInfo::PROTOCOL_TYPE)
        return std::make_unique<ProtocolOf<DirInfo>>();
    return std::make_unique<CommonData>(iType);
}

void Protocol::Register(int iType, std::shared_ptr<const Protocol> prtc)
{
    Stubs& stubs = Stubs::Instance();
    std::lock_guard lock(stubs.mutex);
    // emplace leaves an existing entry alone, which is why the first record registered for a type
    // stays.
    stubs.m_prtcMap.emplace(iType, std::move(prtc));
}

std::shared_ptr<const Protocol> Protocol::GetStub(int iType)
{
    Stubs& stubs = Stubs::Instance();
    std::lock_guard lock(stubs.mutex);
    auto found = stubs.m_prtcMap.find(iType);
    return found == stubs.m_prtcMap.end() ? nullptr : found->second;
}

std::shared_ptr<Session> Protocol::Client(Manager& manager)
{
    auto session = std::make_shared<Session>(manager, manager.HostName, manager.Port, Session::NoTimeout);
    // Has to come before Open, after which the poll thread works on the same buffers.
    session->InitSession();
    PollIO::Open(session);
    return session;
}

std::shared_ptr<PassiveIO> Protocol::Server(Manager& manager)
{
    return PassiveIO::Open(std::make_shared<Session>(manager, manager.HostName, manager.Port, Session::NoTimeout));
}

Octets Protocol::Encode() const
{
    OctetsStream os;
    marshal(os);
    return Octets(os.View());
}

void Protocol::Process(Manager& manager, Session& session)
{
    manager.OnRecvProtocol(session, *this);
}

}   // namespace net
