#pragma once

#include <array>
#include <cstdint>

namespace resources {

/// A digest as files store it.
struct md5_t
{
    static constexpr int MD5_SIZE = 16;

    static constexpr int size() { return MD5_SIZE; }
    const std::uint8_t* begin() const { return data.data(); }

    /// `reader`: a net::BinaryReader, which throws when fewer bytes are left.
    template <class Reader>
    void unmarshal(Reader& reader)
    {
        data = reader.template Read<decltype(data)>();
    }

    std::array<std::uint8_t, MD5_SIZE> data{};
};

}   // namespace resources
