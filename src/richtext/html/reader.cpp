/*
 * Moves a cursor, m_curr, over a text and cuts views out of it. The reads go through ReadUntil,
 * which stops on the first unit that meets its condition, or at the end, and leaves that unit
 * unread. With AutoSkipWhitespace on, white space before and after what they take is passed over
 * as well.
 */
#include "richtext/html/reader.h"

#include <algorithm>

namespace richtext {

bool Reader::IsOnLetter() const
{
    // Beyond Latin by blocks, without those of punctuation, symbols, surrogates and private use.
    static constexpr std::pair<char16_t, char16_t> letters[] = {
        {'a', 'z'},       {'A', 'Z'},       {0xc0, 0xd6},     {0xd8, 0xf6},     {0xf8, 0x2c1},
        {0x370, 0x1fff},  {0x2c00, 0x2dff}, {0x3041, 0x31bf}, {0x3400, 0xd7ff}, {0xf900, 0xfdff},
        {0xfe70, 0xfefc}, {0xff21, 0xff3a}, {0xff41, 0xff5a}, {0xff66, 0xffdc}};
    const char16_t unit = CurrChar();
    return std::ranges::any_of(letters, [&](auto range) { return unit >= range.first && unit <= range.second; });
}

void Reader::Skip(std::size_t count)
{
    m_curr = std::min(m_curr + count, m_text.size());
    AutoSkip();
}

bool Reader::SkipWhitespace()
{
    return !ReadUntil([](char16_t unit) { return unit > ' '; }).empty();
}

void Reader::AutoSkip()
{
    if (AutoSkipWhitespace)
        SkipWhitespace();
}

template <class IsStop>
std::u16string_view Reader::ReadUntil(IsStop isStop)
{
    const std::size_t begin = m_curr;
    while (!IsEof() && !isStop(m_text[m_curr]))
        ++m_curr;
    return m_text.substr(begin, m_curr - begin);
}

// With AutoSkipWhitespace on and " =" as the stops, the text " a = b" gives "a" and leaves the
// reader on the "=".
std::u16string_view Reader::ReadToStopChar(std::u16string_view stops)
{
    AutoSkip();
    const std::u16string_view read = ReadUntil([&](char16_t unit) { return stops.find(unit) != stops.npos; });
    AutoSkip();
    return read;
}

std::u16string_view Reader::ReadToWhitespaceOrChar(char16_t stop)
{
    AutoSkip();
    const std::u16string_view read = ReadUntil([&](char16_t unit) { return unit <= ' ' || unit == stop; });
    AutoSkip();
    return read;
}

std::u16string_view Reader::ReadQuotedString()
{
    AutoSkip();
    const char16_t quote = CurrChar();
    // Skip could also pass over white space here; NextChar keeps the blanks that follow the
    // opening quote in the value.
    NextChar();
    const std::u16string_view read = ReadUntil([&](char16_t unit) { return unit == quote; });
    Skip(1);
    return read;
}

}   // namespace richtext
