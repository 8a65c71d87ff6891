#pragma once

#include "net/bytes/octets_stream.h"

#include <vector>

namespace net {

/// A frame, whole. What it says is between scripts and the server:
///
///     4 bytes    the number of bytes that follow this word
///     4 bytes    protocol id
///     the rest   the message's body
struct CommonData
{
    /// Cuts all whole frames off the front of what was received. False, with the reason logged, when a length follows that
    /// no frame has: from there on nothing can be read.
    static bool Decode(OctetsStream& ism, std::vector<CommonData>& frames);

    static constexpr int PROTOCOL_GAMEDATASEND = 34;
    static constexpr int HeaderSize = 8;
    static constexpr std::uint32_t MaxSize = 1 << 20;

    int type = PROTOCOL_GAMEDATASEND;
    std::uint32_t proto_id = 0;
    std::shared_ptr<OctetsStream> m_os;   // from the length word on
};

}   // namespace net
