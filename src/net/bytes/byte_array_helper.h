#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace net {

/// Raised by a read that needs more bytes than there are.
class MarshalException : public std::out_of_range
{
public:
    using std::out_of_range::out_of_range;
};

/// Values at given places in bytes, the lowest byte first. Every reader and writer of the network stands on these.
struct ByteArrayHelper
{
    template <class T>
    static T Read(std::string_view from, std::int64_t position)
    {
        T value;
        std::memcpy(&value, ReadBytes(from, position, sizeof value).data(), sizeof value);
        return value;
    }
    static std::string_view ReadBytes(std::string_view from, std::int64_t position, std::size_t size)
    {
        const auto start = static_cast<std::size_t>(position);   // one before the start becomes one far behind the end
        if (start > from.size() || size > from.size() - start)
            RaiseShort(from, position, size);
        return {from.data() + start, size};
    }
    /// The length of the UTF-8 text in 4 bytes, then the text. Behind it lies a 0, which is not read.
    static std::string ReadString(std::string_view from, std::int64_t position);
    /// The same; `readLen` becomes the number of bytes that it takes, 5 more than the text has.
    static std::string ReadString(std::string_view from, std::int64_t position, int& readLen);
    /// All bytes, or some, as UTF-8 text.
    static std::string ReadJson(std::string_view from) { return ReadJson(from, 0, from.size()); }
    static std::string ReadJson(std::string_view from, std::int64_t position, std::size_t length);

    // A writer that lacks room throws std::out_of_range and writes nothing.
    template <class T>
    static void Write(std::span<char> to, T value, std::int64_t position)
    {
        WriteTo(to, position, {reinterpret_cast<const char*>(&value), sizeof value});
    }
    static void WriteTo(std::span<char> to, std::int64_t position, std::string_view bytes);
    /// Answers how many bytes that took: 5 more than the text has.
    static int WriteString(std::span<char> to, std::string_view text, std::int64_t position);

private:
    [[noreturn]] static void RaiseShort(std::string_view from, std::int64_t position, std::size_t size);
};

}   // namespace net
