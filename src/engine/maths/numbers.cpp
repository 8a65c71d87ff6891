/*
 * Writes numbers as text and reads them back through std::to_chars and std::from_chars, which
 * ignore the locale. The float and double writers share their workers and differ only in the
 * digits they pass, 7 or 15. Formatting by pattern leaves infinities and not-a-number to the plain
 * form, so both spell them alike.
 */
#include "engine/maths/numbers.h"

#include <algorithm>
#include <charconv>

namespace engine {

namespace {

std::string PlainText(double value, int digits)
{
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    char text[32];
    // Adding 0.0 turns -0 into 0, which would otherwise be written "-0".
    const auto end = std::to_chars(text, std::end(text), value + 0.0, std::chars_format::general, digits).ptr;
    std::replace(text, end, 'e', 'E');
    return {text, end};
}

std::string PatternText(double value, std::string_view pattern, int digits)
{
    if (!std::isfinite(value))
        return PlainText(value, digits);
    const std::string_view whole = pattern.substr(0, pattern.find('.'));
    // Without a point `whole` is the entire pattern, and the limit keeps substr from throwing.
    const std::string_view decimals = pattern.substr(std::min(whole.size() + 1, pattern.size()));

    // Halves are looked for in the decimal text, as people do it: 0.35 is stored as 0.3499999 and still becomes 0.4.
    // The double just above the text's value rounds like that; numbers too large for it have no decimals to speak of.
    char buffer[400];   // the largest double has 309 digits before the point
    auto end = std::to_chars(buffer, std::end(buffer), std::abs(value), std::chars_format::general, digits).ptr;
    double shown = 0;
    std::from_chars(buffer, end, shown);
    if (shown > 0 && shown < 1e12)
        shown = std::nextafter(shown, 1e12);
    const int places = static_cast<int>(std::min<std::size_t>(decimals.size(), 15));
    end = std::to_chars(buffer, std::end(buffer), shown, std::chars_format::fixed, places).ptr;
    std::string text(buffer, end);
    // What rounds to zero loses its sign: -0.04 in "0.0" gives "0.0".
    const bool isZero = text.find_first_not_of("0.") == std::string::npos;

    // Only the `#` places at the end give up zeros: 0.5 in "0.0##" goes from "0.500" to "0.5".
    for (std::size_t i = decimals.size(); i > 0 && decimals[i - 1] == '#' && text.back() == '0'; --i)
        text.pop_back();
    if (text.back() == '.')
        text.pop_back();
    if (text[0] == '0' && whole.find('0') == std::string_view::npos)
        text.erase(0, 1);
    return value < 0 && !isZero ? "-" + text : text;
}

template <class T>
std::optional<T> Parse(std::string_view text)
{
    constexpr std::string_view white = " \t\n\v\f\r";
    // Of blank text nothing is left: npos is cut to the size here and wraps to 0 in the next line.
    text.remove_prefix(std::min(text.find_first_not_of(white), text.size()));
    text = text.substr(0, text.find_last_not_of(white) + 1);
    // from_chars takes a minus but no plus; "+-5" keeps its plus and so fails.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    T number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Leftover characters or a number out of range give none, as "12a" and "3000000000" do for an
    // int.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}   // namespace

double Round(double value, int decimals)
{
    if (std::abs(value) >= 0x1p52)
        return value;   // has no fraction, and must not overflow
    const double scale = std::pow(10.0, decimals);
    // Halves are judged after scaling: 0.125 to 2 decimals becomes 12.5, then 12, then 0.12.
    return std::nearbyint(value * scale) / scale;
}

std::string ToText(float value)
{
    return PlainText(value, 7);
}
std::string ToText(double value)
{
    return PlainText(value, 15);
}

std::optional<int> ParseInt(std::string_view text)
{
    return Parse<int>(text);
}
std::optional<float> ParseFloat(std::string_view text)
{
    return Parse<float>(text);
}

std::string FormatNumber(float value, std::string_view pattern)
{
    return PatternText(value, pattern, 7);
}
std::string FormatNumber(double value, std::string_view pattern)
{
    return PatternText(value, pattern, 15);
}

}   // namespace engine
