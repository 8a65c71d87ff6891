#pragma once

#include "net/sessions/protocol.h"

namespace net {

/// A frame, whole. What it says is between scripts and the server:
///
///     4 bytes    the number of bytes that follow this word
///     4 bytes    protocol id
///     the rest   the message's body
struct CommonData final : Protocol
{
    static constexpr int HeaderSize = 8;
    static constexpr std::uint32_t MaxSize = 1 << 20;

    explicit CommonData(int iType, std::shared_ptr<OctetsStream> os = std::make_shared<OctetsStream>())
        : Protocol(iType, 0x10000, 1), m_os(std::move(os))
    {}

    /// From the first byte on, whatever was read.
    void marshal(OctetsStream& os) const override { os.push_bytes(m_os->View()); }
    /// Takes the stream's content over.
    void unmarshal(OctetsStream& os) override { m_os = OctetsStream::wrap(os); }

    std::shared_ptr<OctetsStream> m_os;   // from the length word on; never null
};

/// The R that a delivered record is, or that a frame with R's type as its protocol id has as its body; else none. Throws
/// MarshalException for a body that ends too early.
template <class R>
std::optional<R> RecordIn(const Protocol& protocol)
{
    if (const auto* typed = dynamic_cast<const ProtocolOf<R>*>(&protocol))
        return typed->record;
    const auto* frame = dynamic_cast<const CommonData*>(&protocol);
    if (!frame || frame->proto_id != R::PROTOCOL_TYPE)
        return std::nullopt;
    frame->m_os->position(CommonData::HeaderSize);
    return unmarshal<R>(*frame->m_os);
}

}   // namespace net
