/*
 * Turns numbers, texts and runs of bytes into the wire format and back, writing at the end of the
 * buffer and reading at `pos`. Each variable-length coding has a writer and a reader that must
 * change together. Readers move the cursor as they go, so a value that is cut short can leave it
 * in the middle; Begin before the read and Rollback after it take the cursor back, while Commit
 * can drop what was read.
 */
#include "net/bytes/octets_stream.h"

#include "script/lua_int64.h"

// The compact forms, whose bytes lie highest first, but for the four behind E0 and F0:
//
//     unsigned                            signed
//     0xxxxxxx                            00xxxxxx             01xxxxxx             (negative)
//     10xxxxxx and 1 byte                 100xxxxx and 1 byte  101xxxxx and 1 byte  (negative)
//     110xxxxx and 3 bytes                1100xxxx and 3 bytes 1101xxxx and 3 bytes (negative)
//     11100000 and 4 bytes                11100000 and 4 bytes 11110000 and 4 bytes (negative)
namespace net {

using script::LuaInt64;
using script::LuaUInt64;

namespace {

template <class T>
void DescribeFixed(ClassRecord<OctetsStream>& c, const std::string& name)
{
    c.Method("marshal_" + name, &OctetsStream::marshal<T>);
    c.Method("unmarshal_" + name, &OctetsStream::unmarshal<T>);
}

template <class T>
void DescribeCompressed(ClassRecord<OctetsStream>& c, const std::string& name)
{
    c.Method("marshal_" + name + "_compress", &OctetsStream::marshal_compress<T>);
    c.Method("unmarshal_" + name + "_compress", &OctetsStream::unmarshal_compress<T>);
}

}   // namespace

void OctetsStream::Describe(ClassRecord<OctetsStream>& c)
{
    c.Parent<Octets>();
    // OctetsStream2 copies the content of the given buffer, while `wrap` below takes it away.
    c.Constructor<>().Constructor<Octets&>("OctetsStream2").Constructor<int>("OctetsStream3");
    c.Static("wrap", &OctetsStream::wrap);
    c.Method("position2", [](OctetsStream& self, int position) {
        self.position(position);
        return position;
    });

    DescribeFixed<std::uint8_t>(c, "byte");
    DescribeFixed<std::int8_t>(c, "sbyte");
    DescribeFixed<bool>(c, "boolean");
    DescribeFixed<std::int16_t>(c, "short");
    DescribeFixed<std::uint16_t>(c, "ushort");
    DescribeFixed<std::int32_t>(c, "int");
    DescribeFixed<std::uint32_t>(c, "uint");
    DescribeFixed<float>(c, "float");
    DescribeFixed<double>(c, "double");
    // Signed and unsigned values have the same 8 bytes here, so one box type serves both. The
    // compressed forms below need two, as signed numbers are mapped first.
    for (const char* name : {"long", "ulong"}) {
        c.Method(std::string("marshal_") + name, [](OctetsStream& self, LuaUInt64 box) { self.marshal(box.value); });
        c.Method(
            std::string("unmarshal_") + name,
            [](OctetsStream& self) { return LuaUInt64{self.unmarshal<std::uint64_t>()}; }, Self::Lookup);
    }

    c.Method("marshal_Octets", [](OctetsStream& self, Octets& octets) { self.marshal(octets); });
    c.Method("unmarshal_Octets", [](OctetsStream& self) { return std::make_shared<Octets>(self.unmarshal_bytes()); });
    c.Method("marshal_string", [](OctetsStream& self, std::string_view text) -> OctetsStream& {
        self.marshal(text);
        return self;
    });
    c.Method("unmarshal_string", [](OctetsStream& self) { return ReceivedText{self.unmarshal_bytes()}; });
    c.Method("push_bytes", [](OctetsStream& self, Bytes bytes, int size) -> OctetsStream& {
        // A size below that of `bytes` writes just the first ones. A negative size becomes huge in
        // the cast and raises MarshalException, as does one that is too large.
        return self.push_bytes(ByteArrayHelper::ReadBytes(bytes.view, 0, static_cast<std::size_t>(size)));
    });

    DescribeCompressed<std::int16_t>(c, "short");
    DescribeCompressed<std::uint16_t>(c, "ushort");
    DescribeCompressed<std::int32_t>(c, "int");
    DescribeCompressed<std::uint32_t>(c, "uint");
    c.Method("marshal_long_compress", [](OctetsStream& self, LuaInt64 box) { self.marshal_compress(box.value); });
    c.Method("marshal_ulong_compress", [](OctetsStream& self, LuaUInt64 box) { self.marshal_compress(box.value); });
    c.Method(
        "unmarshal_long_compress", [](OctetsStream& self) { return LuaInt64{self.unmarshal_compress<std::int64_t>()}; },
        Self::Lookup);
    c.Method(
        "unmarshal_ulong_compress",
        [](OctetsStream& self) { return LuaUInt64{self.unmarshal_compress<std::uint64_t>()}; }, Self::Lookup);
    c.Method("marshal_string_compress", [](OctetsStream& self, std::string_view text) {
        self.marshal_compress(text.size());
        self.push_bytes(text);
    });
    c.Method("unmarshal_string_compress", &OctetsStream::unmarshal_text_compress);

    c.Method("compact_uint32", &OctetsStream::compact_uint32);
    c.Method("compact_sint32", &OctetsStream::compact_sint32);
    c.Method("uncompact_uint32", &OctetsStream::uncompact_uint32);
    c.Method("uncompact_sint32", &OctetsStream::uncompact_sint32);
}

std::shared_ptr<OctetsStream> OctetsStream::wrap(Octets& octets)
{
    auto stream = std::make_shared<OctetsStream>();
    // The fresh storage goes to `octets` in exchange, so that it can still be written to.
    stream->swap(octets);
    return stream;
}

void OctetsStream::marshal(std::string_view bytes)
{
    // "abc" becomes 03 00 00 00 61 62 63, without the closing 0 that ByteArrayHelper::WriteString
    // adds.
    marshal(static_cast<std::uint32_t>(bytes.size()));
    push_back(bytes);
}

void OctetsStream::WriteCompressed(std::uint64_t value)
{
    // The cast keeps the lowest 7 bits and the mark that more follows. 300 becomes AC, then 02; 0
    // skips the loop and still writes one byte.
    for (; value >= 0x80; value >>= 7)
        push_back(static_cast<std::uint8_t>(value | 0x80));
    push_back(static_cast<std::uint8_t>(value));
}

std::uint64_t OctetsStream::ReadCompressed()
{
    std::uint64_t value = 0;
    // Ten bytes at most, with shifts from 0 to 63; of the tenth, just the lowest bit fits. AC 02
    // gives 44 + (2 << 7) = 300.
    for (int shift = 0; shift < 64; shift += 7) {
        const auto byte = unmarshal<std::uint8_t>();
        value |= std::uint64_t(byte & 0x7F) << shift;
        if (byte < 0x80)
            return value;
    }
    throw MarshalException("a compressed number that goes on after 10 bytes");
}

OctetsStream& OctetsStream::compact_uint32(std::uint32_t value)
{
    if (value < 0x40) {
        marshal(static_cast<std::uint8_t>(value));
    } else if (value < 0x4000) {
        // Swapped so that the byte with the length bits comes first, as the reader decides by it:
        // 0x1234 becomes 0x9234 and is written as 92 34.
        marshal(__builtin_bswap16(static_cast<std::uint16_t>(value | 0x8000)));
    } else if (value < 0x20000000) {
        marshal(__builtin_bswap32(value | 0xC0000000));
    } else {
        marshal(std::uint8_t{0xE0});
        marshal(value);
    }
    return *this;
}

OctetsStream& OctetsStream::compact_sint32(std::int32_t value)
{
    const bool negative = value < 0;
    // Negated as unsigned, since the lowest int has no positive counterpart; its size is
    // 0x80000000. The sign goes into a bit of the first byte: -5 is written as 45, -300 as A1 2C.
    const std::uint32_t size = negative ? 0 - static_cast<std::uint32_t>(value) : static_cast<std::uint32_t>(value);
    if (size < 0x40) {
        marshal(static_cast<std::uint8_t>(size | (negative ? 0x40 : 0)));
    } else if (size < 0x2000) {
        marshal(__builtin_bswap16(static_cast<std::uint16_t>(size | (negative ? 0xA000 : 0x8000))));
    } else if (size < 0x10000000) {
        marshal(__builtin_bswap32(size | (negative ? 0xD0000000 : 0xC0000000)));
    } else {
        marshal(static_cast<std::uint8_t>(negative ? 0xF0 : 0xE0));
        marshal(size);
    }
    return *this;
}

std::uint32_t OctetsStream::uncompact_uint32()
{
    // Looks at the first byte without moving the cursor, because the shorter forms hold part of
    // the value in it and are read again as a whole. 92 34 gives 0x9234, and the mask leaves
    // 0x1234.
    const auto mark = ByteArrayHelper::Read<std::uint8_t>(View(), pos);
    if (mark < 0x80)
        return unmarshal<std::uint8_t>();
    if (mark < 0xC0)
        return __builtin_bswap16(unmarshal<std::uint16_t>()) & 0x3FFFu;
    if (mark < 0xE0)
        return __builtin_bswap32(unmarshal<std::uint32_t>()) & 0x1FFFFFFF;
    // This first byte holds no part of the value, so it is skipped.
    ReadBytes(1);
    return unmarshal<std::uint32_t>();
}

std::int32_t OctetsStream::uncompact_sint32()
{
    const auto mark = ByteArrayHelper::Read<std::uint8_t>(View(), pos);
    std::uint32_t size = 0;
    bool negative = false;
    if (mark < 0x80) {
        size = unmarshal<std::uint8_t>() & 0x3Fu;
        negative = mark & 0x40;
    } else if (mark < 0xC0) {
        // A1 2C gives 0xA12C, of which the mask leaves 300; the bit 0x20 of A1 makes it -300.
        size = __builtin_bswap16(unmarshal<std::uint16_t>()) & 0x1FFFu;
        negative = mark & 0x20;
    } else {
        negative = mark & 0x10;
        if (mark < 0xE0) {
            size = __builtin_bswap32(unmarshal<std::uint32_t>()) & 0x0FFFFFFF;
        } else {
            ReadBytes(1);
            size = unmarshal<std::uint32_t>();
        }
    }
    // Subtracted as unsigned, so that 0x80000000 comes back as the lowest int.
    return static_cast<std::int32_t>(negative ? 0 - size : size);
}

void OctetsStream::Commit()
{
    // The cursor may have been set outside the content, where erase would raise.
    if (pos < MAXSPARE || pos > count)
        return;
    // With 20100 bytes and the cursor at 20000, the last 100 move to the front. The mark of Begin
    // isn't moved along, so a later Rollback needs a new Begin.
    erase(0, pos);
    pos = 0;
}

}   // namespace net
