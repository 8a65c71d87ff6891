#pragma once

#include <bit>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

// The navigation files are rows of little-endian values without padding.
namespace native {

static_assert(std::endian::native == std::endian::little);

template <class... T>
void AppendValues(std::string& bytes, const T&... values)
{
    (bytes.append(reinterpret_cast<const char*>(&values), sizeof(T)), ...);
}

/// Throws std::runtime_error where the bytes end too early.
class ValueReader
{
public:
    explicit ValueReader(std::string_view bytes) : m_rest(bytes) {}

    std::string_view Take(std::uint64_t size)
    {
        if (size > m_rest.size())
            throw std::runtime_error(std::to_string(size) + " more bytes expected, found " +
                                     std::to_string(m_rest.size()));
        const std::string_view taken = m_rest.substr(0, size);
        m_rest.remove_prefix(size);
        return taken;
    }

    template <class T>
    T Read()
    {
        T value;
        std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
        return value;
    }

    /// A 32-bit count of things of at least `size` bytes each, for which the remaining bytes must suffice.
    int ReadCount(std::size_t size)
    {
        const auto count = Read<std::int32_t>();
        if (count < 0 || static_cast<std::uint64_t>(count) * size > m_rest.size())
            throw std::runtime_error("a count of " + std::to_string(count) + " with " + std::to_string(m_rest.size()) +
                                     " bytes left");
        return count;
    }

private:
    std::string_view m_rest;
};

}   // namespace native
