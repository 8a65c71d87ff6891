#pragma once

#include "richtext/peg/exceptions.h"

#include <optional>
#include <string_view>

namespace richtext {

/// A slice of a UTF-16 text that knows where in the text it lies. A view: the text must outlive it.
class Substring
{
public:
    /// Of no text.
    Substring() = default;
    explicit Substring(std::u16string_view whole) : m_wholeString(whole), m_length(static_cast<int>(whole.size())) {}
    Substring(std::u16string_view whole, int begin, int length) : m_wholeString(whole), m_begin(begin), m_length(length)
    {
        if (begin < 0 || length < 0 || length > static_cast<int>(whole.size()) - begin)
            throw PatternImplementException("invalid range");
    }

    std::u16string_view WholeString() const { return m_wholeString; }
    int Begin() const { return m_begin; }
    int End() const { return m_begin + m_length; }
    int Length() const { return m_length; }

    bool HasValue() const { return m_wholeString.data() != nullptr; }
    /// Empty without a text.
    std::u16string_view Value() const { return {m_wholeString.data() + m_begin, static_cast<std::size_t>(m_length)}; }
    std::optional<std::u16string_view> NullableValue() const
    {
        return HasValue() ? std::optional(Value()) : std::nullopt;
    }
    char16_t At(int index) const { return m_wholeString.at(static_cast<std::size_t>(m_begin + index)); }

    bool Equals(std::u16string_view text) const { return Value() == text; }
    bool Equals(const Substring& other) const { return Value() == other.Value(); }

private:
    std::u16string_view m_wholeString;
    int m_begin = 0;
    int m_length = 0;
};

}   // namespace richtext
