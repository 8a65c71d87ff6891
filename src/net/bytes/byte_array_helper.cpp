/*
 * Finds and stores texts behind their length, at given positions of bytes that the caller owns.
 * Reads pass the bounds check of ReadBytes and end in RaiseShort when bytes are lacking; writes
 * pass through WriteTo, which checks before it copies.
 */
#include "net/bytes/byte_array_helper.h"

#include "engine/files/text.h"

#include <bit>

namespace net {

static_assert(std::endian::native == std::endian::little, "values are copied as they lie in memory");

void ByteArrayHelper::RaiseShort(std::string_view from, std::int64_t position, std::size_t size)
{
    throw MarshalException("a value of " + std::to_string(static_cast<std::int64_t>(size)) + " bytes was expected at " +
                           std::to_string(position) + " of " + std::to_string(from.size()));
}

std::string ByteArrayHelper::ReadString(std::string_view from, std::int64_t position)
{
    // With 03 00 00 00 at position 10, the text is the 3 bytes from 14 to 16.
    return engine::DecodeText(ReadBytes(from, position + 4, Read<std::uint32_t>(from, position)));
}

std::string ByteArrayHelper::ReadString(std::string_view from, std::int64_t position, int& readLen)
{
    std::string text = ReadString(from, position);
    // Counts 4 bytes of length and the closing 0 as well: a text of 3 bytes takes 8. A read that
    // throws leaves `readLen` as it was.
    readLen = Read<std::int32_t>(from, position) + 5;
    return text;
}

std::string ByteArrayHelper::ReadJson(std::string_view from, std::int64_t position, std::size_t length)
{
    return engine::DecodeText(ReadBytes(from, position, length));
}

void ByteArrayHelper::WriteTo(std::span<char> to, std::int64_t position, std::string_view bytes)
{
    const auto start = static_cast<std::size_t>(position);
    // A negative position has become a huge one and fails here too. This test must come first, or
    // the subtraction below could wrap.
    if (start >= to.size())
        throw std::out_of_range(
            "Index was out of range. Must be non-negative and less than the size of the collection.");
    if (bytes.size() > to.size() - start)
        throw std::out_of_range("Destination array is not long enough to copy all the items in the collection. Check "
                                "array index and length.");
    std::memcpy(to.data() + start, bytes.data(), bytes.size());
}

int ByteArrayHelper::WriteString(std::span<char> to, std::string_view text, std::int64_t position)
{
    const auto length = static_cast<std::uint32_t>(text.size());
    // Put together first, so that a single check in WriteTo covers length, text and closing 0.
    std::string bytes(reinterpret_cast<const char*>(&length), sizeof length);
    bytes.append(text).push_back('\0');
    WriteTo(to, position, bytes);
    return static_cast<int>(bytes.size());
}

}   // namespace net
