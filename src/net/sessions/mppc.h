#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace net {

/// Compresses a stream of bytes for a peer that reads it with an MppcDecompressor from its start. The codes are those of
/// RFC 2118, see mppc.cpp.
class MppcCompressor
{
public:
    /// Takes the bytes, and leaves in their place what is compressed so far: whole windows, often nothing.
    void Update(std::string& bytes);
    /// The same with all that waits, so that the peer can read everything.
    void Final(std::string& bytes);

private:
    void Take(std::string_view bytes);
    void CompressBlock(std::string& to);

    std::array<std::uint8_t, 8192> m_history{};
    std::array<std::uint16_t, 256> m_last{};   // where a copy from each byte may begin
    std::size_t m_position = 0;                // of what isn't compressed yet
    std::size_t m_waiting = 0;                 // as many bytes
};

class MppcDecompressor
{
public:
    /// Takes compressed bytes, cut anywhere, and leaves in their place what they say. After a code that no compressor
    /// writes nothing more comes.
    void Update(std::string& bytes);

private:
    std::array<std::uint8_t, 8192> m_history{};
    std::size_t m_position = 0;
    std::string m_input;     // not yet read
    std::size_t m_bit = 0;   // of it, bits that are read
    bool m_isBroken = false;
};

}   // namespace net
