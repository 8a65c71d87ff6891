#pragma once

#include "engine/files/text.h"
#include "net/bytes/byte_array_helper.h"
#include "net/bytes/octets.h"

#include <concepts>
#include <vector>

namespace net {

/// Bytes that should be a text in the default encoding, for scripts: copied only where they must be mended.
struct ReceivedText
{
    std::string_view bytes;
};

/// A byte buffer with a read cursor and the wire codec. Scripts write every message into one and read every answer out
/// of one.
///
///     fixed      numbers as they lie in memory, the lowest byte first; a flag is one byte, and only 1 is true
///     bytes      their number in 4 bytes, then themselves; a text is its UTF-8 bytes
///     compress   7 bits a byte, the lowest first, and the top bit set on all but the last; signed numbers are mapped
///                first, so that small ones stay short: 0, -1, 1, -2, ... become 0, 1, 2, 3, ...
///     compact    1, 2, 4 or 5 bytes, as the top bits of the first one tell; see octets_stream.cpp
///
/// Writes append, wherever the cursor is. A read that the content ends before raises MarshalException.
class OctetsStream final : public Octets
{
public:
    static void Describe(ClassRecord<OctetsStream>& c);

    using Octets::Octets;
    explicit OctetsStream(const Octets& octets) : Octets(octets) {}
    /// Copies the content and the cursor; the copy rolls back to there.
    OctetsStream(const OctetsStream& other) : Octets(other), pos(other.pos), tranpos(other.pos) {}
    /// Takes the content over; `octets` is left empty.
    static std::shared_ptr<OctetsStream> wrap(Octets& octets);

    bool eos() const { return pos == count; }
    int position() const { return pos; }
    /// Anywhere: outside the content, the next read raises.
    void position(int position) { pos = position; }
    int remain() const { return count - pos; }

    template <class T>
        requires std::is_arithmetic_v<T>
    void marshal(T value)
    {
        std::memcpy(Room(sizeof value), &value, sizeof value);
        count += static_cast<int>(sizeof value);
    }
    /// Not of this very stream.
    void marshal(std::string_view bytes);
    /// A text in the named encoding.
    void marshal(std::string_view text, const std::string& charset) { marshal(EncodeText(text, charset)); }
    void marshal(const Octets& octets)
    {
        const auto kept = octets.Storage();   // may be this very stream's, which grows
        marshal(octets.View());
    }
    /// The number of elements, compact, and the elements.
    template <class T>
    void marshal_vector(const std::vector<T>& list)
    {
        compact_uint32(static_cast<std::uint32_t>(list.size()));
        for (const T& element : list)
            marshal(element);
    }

    /// Just the bytes.
    OctetsStream& push_bytes(std::string_view bytes)
    {
        push_back(bytes);
        return *this;
    }
    template <std::integral T>
    void marshal_compress(T value)
    {
        if constexpr (std::is_signed_v<T>)
            WriteCompressed(zigzag64(value));
        else
            WriteCompressed(value);
    }
    OctetsStream& compact_uint32(std::uint32_t value);
    OctetsStream& compact_sint32(std::int32_t value);

    template <class T>
    T unmarshal()
    {
        if constexpr (std::is_same_v<T, bool>) {
            return unmarshal<std::uint8_t>() == 1;
        } else if constexpr (std::is_arithmetic_v<T>) {
            T value = ByteArrayHelper::Read<T>(View(), pos);
            pos += static_cast<int>(sizeof value);
            return value;
        } else {
            return T(unmarshal_bytes());   // Octets, std::string
        }
    }
    /// Bytes behind their number. Valid until the stream changes.
    std::string_view unmarshal_bytes() { return ReadBytes(unmarshal<std::uint32_t>()); }
    std::string unmarshal_String(const std::string& charset = DefaultCharset())
    {
        return DecodeText(unmarshal_bytes(), charset);
    }
    template <class T>
    std::vector<T> unmarshal_vector()
    {
        std::vector<T> list;
        for (std::uint32_t left = uncompact_uint32(); left > 0; --left)
            list.push_back(unmarshal<T>());
        return list;
    }

    /// Just the bytes. Valid until the stream changes.
    std::string_view ReadBytes(std::uint32_t size)
    {
        std::string_view bytes = ByteArrayHelper::ReadBytes(View(), pos, size);
        pos += static_cast<int>(size);
        return bytes;
    }
    template <std::integral T>
    T unmarshal_compress()
    {
        if constexpr (std::is_signed_v<T>)
            return static_cast<T>(unzigzag64(ReadCompressed()));
        else
            return static_cast<T>(ReadCompressed());
    }
    /// A text behind its length. Valid until the stream changes.
    ReceivedText unmarshal_text_compress() { return {ReadBytes(unmarshal_compress<std::uint32_t>())}; }
    std::uint32_t uncompact_uint32();
    std::int32_t uncompact_sint32();

    static constexpr std::uint64_t zigzag64(std::int64_t value)
    {
        return static_cast<std::uint64_t>(value) << 1 ^ static_cast<std::uint64_t>(value >> 63);
    }
    static constexpr std::int64_t unzigzag64(std::uint64_t value)
    {
        return static_cast<std::int64_t>(value >> 1 ^ (0 - (value & 1)));
    }

    // A reader that may find too little marks its place first, and then goes back to it, or gives up what it has read.
    void Begin() { tranpos = pos; }
    void Rollback() { pos = tranpos; }
    /// Moves what is left to the front, once so much was read that this is worth it.
    void Commit();

private:
    static constexpr int MAXSPARE = 16384;

    void WriteCompressed(std::uint64_t value);
    std::uint64_t ReadCompressed();

    int pos = 0;
    int tranpos = 0;
};

}   // namespace net

template <>
struct engine::Marshal<net::ReceivedText>
{
    static void Push(Results& out, net::ReceivedText text)
    {
        if (net::Octets::IsDefaultCharsetUtf8() && IsUtf8(text.bytes))
            out.Text(text.bytes);
        else
            out.Text(DecodeText(text.bytes, net::Octets::DefaultCharset()));
    }
};
