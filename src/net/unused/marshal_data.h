#pragma once

#include "net/bytes/octets_stream.h"

#include <endian.h>

// Apart from the rest, because a record has the first one's name too.
namespace net::common {

/// A value that writes and reads itself, where its type is known only when the program runs. A plain struct lists its
/// fields instead, see record.h.
class MarshalData
{
public:
    virtual ~MarshalData() = default;

    virtual std::unique_ptr<MarshalData> Clone() const = 0;
    virtual void marshal(OctetsStream& os) const = 0;
    virtual void unmarshal(OctetsStream& os) = 0;
};

/// From the host's order of bytes to the network's, the highest first, and back.
struct ByteOrder
{
    static std::uint16_t byteorder_16(std::uint16_t value) { return htobe16(value); }
    static std::uint32_t byteorder_32(std::uint32_t value) { return htobe32(value); }
    static std::uint64_t byteorder_64(std::uint64_t value) { return htobe64(value); }
};

}   // namespace net::common
