#include "net/sessions/mppc.h"

#include <algorithm>
#include <bit>
#include <string_view>
#include <utility>

// Both sides fill the same window of 8192 bytes from its start on. What is already in it needn't be sent again: it is
// copied from there. Codes lie bit by bit behind each other, the highest bit first:
//
//     0xxxxxxx                 the byte xxxxxxx
//     10xxxxxxx                the byte 1xxxxxxx
//     1111 + 6 bits            copy from so many bytes back, and a length:     0              3 bytes
//     1110 + 8 bits            the same, plus 64                               10 + 2 bits    4 to 7
//     110 + 13 bits            the same, plus 320                              110 + 3 bits   8 to 15, and so on
//     1111 000000              the end of a block; the next one begins with a whole byte
//
// A copy may reach into what it writes: "abc", then 9 bytes from 3 back, is four times "abc". It never reaches beyond the
// window, which starts anew after a block that has filled it.
namespace net {

namespace {

class BitWriter
{
public:
    explicit BitWriter(std::string& to) : m_to(to) {}

    void Put(std::uint32_t value, int count)
    {
        m_bits = m_bits << count | value;
        for (m_count += count; m_count >= 8;) {
            m_count -= 8;
            m_to += static_cast<char>(m_bits >> m_count);
        }
    }
    void FillByte() { Put(0, (8 - m_count) % 8); }

private:
    std::string& m_to;
    std::uint64_t m_bits = 0;
    int m_count = 0;   // not yet written
};

/// Reads zeros behind the end.
struct BitReader
{
    std::uint32_t Take(int count)
    {
        std::uint32_t value = 0;
        for (; count > 0; --count, ++bit) {
            const int byte = bit / 8 < bytes.size() ? bytes[bit / 8] : 0;
            value = value << 1 | (byte >> (7 - bit % 8) & 1);
        }
        return value;
    }
    bool IsBehindEnd() const { return bit > 8 * bytes.size(); }

    std::string_view bytes;
    std::size_t bit;
};

void PutByte(BitWriter& to, std::uint8_t byte)
{
    if (byte < 0x80)
        to.Put(byte, 8);
    else
        to.Put(0x100 | (byte & 0x7F), 9);
}

void PutCopy(BitWriter& to, std::uint32_t offset, std::uint32_t length)
{
    if (offset < 64)
        to.Put(0b1111 << 6 | offset, 10);
    else if (offset < 320)
        to.Put(0b1110 << 8 | (offset - 64), 12);
    else
        to.Put(0b110 << 13 | (offset - 320), 16);

    if (length == 3)
        return to.Put(0, 1);
    const int bits = std::bit_width(length) - 1;   // below the highest one
    to.Put((1u << bits) - 2, bits);
    to.Put(length - (1u << bits), bits);
}

struct Code
{
    std::uint32_t offset;   // 0: no copy
    std::uint32_t length;   // 0: the end of a block
    std::uint8_t byte = 0;
};

Code ReadCode(BitReader& from)
{
    if (!from.Take(1))
        return {0, 1, static_cast<std::uint8_t>(from.Take(7))};
    if (!from.Take(1))
        return {0, 1, static_cast<std::uint8_t>(0x80 | from.Take(7))};
    std::uint32_t offset;
    if (!from.Take(1))
        offset = 320 + from.Take(13);
    else if (!from.Take(1))
        offset = 64 + from.Take(8);
    else if ((offset = from.Take(6)) == 0)
        return {0, 0};

    int bits = 1;
    while (bits < 13 && from.Take(1))
        ++bits;
    return {offset, bits == 1 ? 3 : (1u << bits) + from.Take(bits)};
}

}   // namespace

void MppcCompressor::Update(std::string& bytes)
{
    std::string compressed;
    std::string_view left = bytes;
    for (bool isFirst = true;; isFirst = false) {
        const std::size_t room = m_history.size() - m_position - m_waiting;
        Take(left.substr(0, room));
        // Input that just fits waits; of longer input, every full window is compressed.
        if (left.size() < room || (isFirst && left.size() == room))
            break;
        left.remove_prefix(room);
        CompressBlock(compressed);
    }
    bytes.swap(compressed);
}

void MppcCompressor::Final(std::string& bytes)
{
    Update(bytes);
    if (m_waiting > 0)
        CompressBlock(bytes);
}

void MppcCompressor::Take(std::string_view bytes)
{
    std::ranges::copy(bytes, m_history.begin() + m_position + m_waiting);
    m_waiting += bytes.size();
}

void MppcCompressor::CompressBlock(std::string& to)
{
    BitWriter out(to);
    const auto end = m_history.begin() + m_position + m_waiting;
    for (auto next = m_history.begin() + m_position; next != end;) {
        std::size_t length = 0;
        if (end - next >= 3) {
            const std::size_t position = next - m_history.begin();
            const std::size_t earlier = std::exchange(m_last[*next], static_cast<std::uint16_t>(position));
            if (earlier < position)   // else it is one of the window before
                length = std::mismatch(next, end, m_history.begin() + earlier).first - next;
            if (length >= 3)
                PutCopy(out, position - earlier, length);
        }
        if (length < 3) {
            PutByte(out, *next);
            length = 1;
        }
        next += length;
    }
    out.Put(0b1111 << 6, 10);
    out.FillByte();

    m_position = (m_position + m_waiting) % m_history.size();
    m_waiting = 0;
}

void MppcDecompressor::Update(std::string& bytes)
{
    if (m_isBroken)
        return bytes.clear();
    m_input += bytes;
    bytes.clear();
    BitReader in{m_input, m_bit};
    for (;;) {
        const std::size_t start = in.bit;
        auto [offset, length, byte] = ReadCode(in);
        if (in.IsBehindEnd()) {
            in.bit = start;   // the rest of this code is still to come
            break;
        }
        if (length == 0) {
            in.bit = (in.bit + 7) / 8 * 8;
            m_position %= m_history.size();
            continue;
        }
        m_isBroken = offset > m_position || length > m_history.size() - m_position;
        if (m_isBroken)
            return;
        for (; length > 0; --length, ++m_position) {
            m_history[m_position] = offset ? m_history[m_position - offset] : byte;
            bytes += static_cast<char>(m_history[m_position]);
        }
    }
    m_input.erase(0, in.bit / 8);
    m_bit = in.bit % 8;
}

}   // namespace net
