#pragma once

#include "engine/core/classes/marshal.h"

#include <bit>
#include <charconv>
#include <cstring>

namespace script {

using namespace engine;

/// A 64-bit integer that crosses to scripts exactly, as a parameter, a result or a field. Their numbers hold 53 bits, so
/// they get a text of its 8 bytes, the lowest first, which compares, keys and comes back like any other.
template <class T>
struct BoxedInteger
{
    T value = 0;

    /// Decimal; 0 for a text that is no such number.
    static BoxedInteger FromString(std::string_view text)
    {
        if (text.starts_with('+') && !text.starts_with("+-"))
            text.remove_prefix(1);
        T value = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return {error == std::errc() && end == text.data() + text.size() ? value : 0};
    }
    friend bool operator==(BoxedInteger, BoxedInteger) = default;
};

using LuaInt64 = BoxedInteger<std::int64_t>;
using LuaUInt64 = BoxedInteger<std::uint64_t>;

}   // namespace script

template <class T>
struct engine::Marshal<script::BoxedInteger<T>>
{
    static_assert(std::endian::native == std::endian::little);
    static constexpr ValueKind kind = ValueKind::Text;
    static script::BoxedInteger<T> Read(Arguments& in, int position)
    {
        std::string_view bytes = in.Text(position).value_or("");
        script::BoxedInteger<T> box;
        if (bytes.size() < sizeof(T))
            throw std::invalid_argument("a 64-bit integer, a text of 8 bytes, was expected as argument " +
                                        std::to_string(position) + ", " + std::to_string(bytes.size()) + " bytes came");
        std::memcpy(&box.value, bytes.data(), sizeof(T));
        return box;
    }
    static void Push(Results& out, script::BoxedInteger<T> box)
    {
        out.Text({reinterpret_cast<const char*>(&box.value), sizeof(T)});
    }
};
