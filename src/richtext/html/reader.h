#pragma once

#include <string_view>

namespace richtext {

/// A position in an HTML text. White space is every unit up to the blank. What it returns are views of the text.
class Reader
{
public:
    void SetSource(std::u16string_view text)
    {
        m_text = text;
        m_curr = 0;
    }

    /// Whether Skip and the reads skip the white space around what they take.
    bool AutoSkipWhitespace = false;

    bool IsEof() const { return m_curr >= m_text.size(); }
    /// 0 at the end.
    char16_t CurrChar() const { return IsEof() ? 0 : m_text[m_curr]; }
    bool IsOnChar(char16_t unit) const { return CurrChar() == unit; }
    bool IsOnQuote() const { return IsOnChar('"') || IsOnChar('\''); }
    bool IsOnLetter() const;

    void NextChar() { m_curr += !IsEof(); }
    void Skip(std::size_t count);
    /// Returns whether there was any.
    bool SkipWhitespace();

    /// Up to the first of these units, or the end.
    std::u16string_view ReadToStopChar(std::u16string_view stops);
    std::u16string_view ReadToWhitespaceOrChar(char16_t stop);
    /// From the quote that it stands on to the next of the same kind, without both.
    std::u16string_view ReadQuotedString();

private:
    template <class IsStop>
    std::u16string_view ReadUntil(IsStop isStop);
    void AutoSkip();

    std::u16string_view m_text;
    std::size_t m_curr = 0;
};

}   // namespace richtext
