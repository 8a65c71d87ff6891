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

    /// Decimal, with a sign and blanks around it or not; 0 for a text that is no such number.
    static BoxedInteger FromString(std::string_view text)
    {
        constexpr std::string_view blanks = " \t\r\n";
        text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
        text = text.substr(0, text.find_last_not_of(blanks) + 1);
        if (text.starts_with('+') && !text.starts_with("+-"))
            text.remove_prefix(1);
        T value = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return {error == std::errc() && end == text.data() + text.size() ? value : 0};
    }
    static BoxedInteger Make(std::uint32_t high, std::uint32_t low)
    {
        return {static_cast<T>(std::uint64_t{high} << 32 | low)};
    }
    /// Toward zero; a negative number keeps its bits in an unsigned box. 0 for what 64 bits can't hold.
    static BoxedInteger FromDouble(double number) { return {Narrow<T>(number)}; }
    double ToDouble() const { return static_cast<double>(value); }
    std::string ToString() const { return std::to_string(value); }

    static BoxedInteger And(BoxedInteger a, BoxedInteger b) { return {a.value & b.value}; }
    static BoxedInteger Or(BoxedInteger a, BoxedInteger b) { return {a.value | b.value}; }
    static BoxedInteger Xor(BoxedInteger a, BoxedInteger b) { return {a.value ^ b.value}; }

    /// The 8 bytes; the view lasts as long as the box.
    std::string_view ToBytes() const { return {reinterpret_cast<const char*>(&value), sizeof(T)}; }
    /// Of the first 8 bytes. Throws std::invalid_argument for fewer.
    static BoxedInteger FromBytes(std::string_view bytes)
    {
        if (bytes.size() < sizeof(T))
            throw std::invalid_argument("a 64-bit integer needs 8 bytes");
        BoxedInteger box;
        std::memcpy(&box.value, bytes.data(), sizeof(T));
        return box;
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
        const std::string_view bytes = in.Text(position).value_or("");
        if (bytes.size() < sizeof(T))
            throw std::invalid_argument("a 64-bit integer, a text of 8 bytes, was expected as argument " +
                                        std::to_string(position) + ", " + std::to_string(bytes.size()) + " bytes came");
        return script::BoxedInteger<T>::FromBytes(bytes);
    }
    static void Push(Results& out, script::BoxedInteger<T> box) { out.Text(box.ToBytes()); }
};
