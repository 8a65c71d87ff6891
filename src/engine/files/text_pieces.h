#pragma once

#include <algorithm>
#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>
#include <vector>

// Taking lines, fields and names apart. The views that come back point into the text that was given.
namespace engine {

/// Without white space at either end.
constexpr std::string_view Trim(std::string_view text)
{
    constexpr std::string_view blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

/// May stand before a text in UTF-8.
inline constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";

constexpr std::string_view WithoutByteOrderMark(std::string_view text)
{
    return text.substr(text.starts_with(ByteOrderMark) ? ByteOrderMark.size() : 0);
}

/// Empty pieces count: there is at least one.
inline std::vector<std::string_view> SplitText(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

/// Decimal digits, after a "-" if `T` has a sign; none for any other text and for a number that `T` can't hold.
template <std::integral T>
std::optional<T> ParseDigits(std::string_view text)
{
    T number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// Of A to Z only; other bytes stay.
constexpr char LowerCaseLetter(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

/// Of A to Z only.
constexpr bool EqualsIgnoringCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, LowerCaseLetter, LowerCaseLetter);
}

}   // namespace engine
