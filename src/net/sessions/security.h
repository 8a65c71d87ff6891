#pragma once

#include <memory>
#include <string>
#include <utility>

namespace net {

/// A filter for the bytes of a connection. Its state goes on from call to call, so each connection and direction has one of
/// its own, and the peer runs the opposite one over the same bytes from the start. Game servers expect the bytes as they
/// are: a session has no filter unless it is given one.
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
    static std::unique_ptr<Security> Create(int type) { return Create(std::to_string(type)); }

    static constexpr int NullType = 1;

    virtual ~Security() = default;
    /// A filter with the same key, history and digest so far. A cipher's copy starts both its indices at 0.
    virtual std::unique_ptr<Security> Clone() const = 0;

    /// The key, for those that have one.
    virtual void SetParameter(std::string_view /*key*/) {}
    /// Leaves `key` as it is: none of these filters gives its key away.
    virtual void GetParameter(std::string& /*key*/) const {}
    /// Changes the bytes; a digest only takes note of them.
    virtual void Update(std::string& /*bytes*/) {}
    /// Digests put theirs here, of all that came, and begin anew. One with a key needs that again.
    virtual void Final(std::string& /*digest*/) {}

    const int type;   // the number in the list above

protected:
    explicit Security(int number) : type(number) {}
    Security(const Security&) = default;
};

/// The base of each filter: its number, and its copy.
template <class T, int Type>
struct SecurityOf : Security
{
    SecurityOf() : Security(Type) {}
    std::unique_ptr<Security> Clone() const override { return std::make_unique<T>(static_cast<const T&>(*this)); }
};

struct MD5Hash final : SecurityOf<MD5Hash, 3>
{
    /// 16 bytes.
    static std::string Digest(std::string_view bytes);

    void Update(std::string& bytes) override { context += bytes; }
    void Final(std::string& digest) override { digest = Digest(std::exchange(context, {})); }

    std::string context;
};

}   // namespace net
