#pragma once

#include "engine/maths/color.h"
#include "engine/maths/vector.h"

#include <algorithm>
#include <cstdint>
#include <string_view>

// Small things that all of the grid may use.
namespace grid {

using namespace engine;

struct Misc
{
    static constexpr Vector4 Vector4zero{0, 0, 0, 0};
    static constexpr Vector3 Vector3zero{0, 0, 0};
    static constexpr Vector3 Vector3one{1, 1, 1};
    static constexpr Vector3 Vector3up{0, 1, 0};
    static constexpr Vector2 Vector2zero{0, 0};
    static constexpr Vector2 Vector2one{1, 1};
    static constexpr Vector2 Vector2half{0.5f, 0.5f};
    static constexpr Vector2 Vector2left{-1, 0};
    static constexpr Vector2 Vector2right{1, 0};
    static constexpr Vector2 Vector2down{0, -1};
    static constexpr Color ColorNull{0, 0, 0, 0};   // stands for "no colour of its own"

    /// Takes every character after a leading "-" for a digit; wraps in 32 bits.
    static constexpr int FastConvertToInt(std::string_view text)
    {
        const bool isNegative = text.starts_with('-');
        std::uint32_t value = 0;
        for (unsigned char digit : text.substr(isNegative))
            value = value * 10 + (digit - '0');
        return static_cast<int>(isNegative ? 0 - value : value);
    }
};

struct StringExtensions
{
    /// The first `length` characters of a text in UTF-8.
    static constexpr std::string_view Truncate(std::string_view text, int length)
    {
        std::size_t end = 0;
        while (end < text.size() && ((text[end] & 0xc0) == 0x80 || length-- > 0))
            ++end;
        return text.substr(0, end);
    }
};

struct ArrayExtensions
{
    template <class Array, class T>
    static bool Contains(const Array& array, const T& element)
    {
        return std::ranges::find(array, element) != std::ranges::end(array);
    }
};

}   // namespace grid
