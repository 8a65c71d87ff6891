#pragma once

#include <memory>
#include <string>

namespace net {

/// A filter for the bytes of a connection. Its state goes on from call to call, so each connection and direction has one of
/// its own, and the peer runs the opposite one over the same bytes from the start. This one leaves them as they are, which
/// is what game servers expect: a session has no filter unless it is given one.
///
///     0  RANDOM                      fills the bytes at random
///     1  NULLSECURITY
///     2  ARCFOURSECURITY             the stream cipher RC4, in both directions
///     3  MD5HASH                     digests
///     4  HMAC_MD5HASH
///     5  COMPRESSARCFOURSECURITY     compresses, then encrypts
///     6  DECOMPRESSARCFOURSECURITY
///     7  DECOMPRESSSECURITY
class Security
{
public:
    /// By name, in any case, or number; an unknown one gives a filter that changes nothing.
    static std::unique_ptr<Security> Create(const std::string& name);

    virtual ~Security() = default;

    /// The key, for those that have one.
    virtual void SetParameter(std::string_view /*key*/) {}
    /// Changes the bytes; a digest only takes note of them.
    virtual void Update(std::string& /*bytes*/) {}
    /// Digests put theirs here, of all that came, and begin anew. One with a key needs that again.
    virtual void Final(std::string& /*digest*/) {}
};

}   // namespace net
