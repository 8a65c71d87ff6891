/*
 * Keeps a caret as a byte offset into UTF-8 text and turns typing and key presses into edits. What
 * is typed and what is deleted both go through Replace, which leaves the caret behind the new
 * text. SetCaret clamps the place and restarts the blinking.
 */
#include "engine/text/line_editor.h"

#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/text/utf8.h"

namespace engine {

namespace {

bool IsControlCharacter(char byte)
{
    // Without the cast, bytes from 0x80 up would be negative where char is signed, and parts of
    // longer characters would count as control characters.
    return static_cast<unsigned char>(byte) < 0x20 || byte == 0x7f;
}

/// Where the character begins that ends at byte `end`.
std::size_t CharacterBefore(std::string_view text, std::size_t end)
{
    // UTF-8 is walked from the front: for "aé" and end 3 the starts are 0 and 1, so 1 comes back.
    std::size_t start = 0;
    for (std::size_t at = 0; at < end; NextCharacter(text, at))
        start = at;
    return start;
}

}   // namespace

std::string LineEditor::Line() const
{
    std::string line = m_text;
    // One byte for one byte, so a caret offset into m_text fits this line too.
    std::ranges::replace_if(line, IsControlCharacter, ' ');
    return line;
}

void LineEditor::SetCaret(std::size_t byte)
{
    m_caret = std::min(byte, m_text.size());
    m_caretTime = Time::UnscaledNow();
}

bool LineEditor::IsCaretLit() const
{
    return std::fmod(Time::UnscaledNow() - m_caretTime, 1.f) < 0.5f;
}

LineEditor::Change LineEditor::ApplyTyped()
{
    std::string typed(Input::TypedText());
    std::erase_if(typed, IsControlCharacter);
    return typed.empty() ? Change::None : Replace(m_caret, m_caret, typed);
}

LineEditor::Change LineEditor::ApplyKeys()
{
    const Key key = DueKey();
    if (key == Key::None)
        return Change::None;
    // At either end of the text the neighbour equals the caret, which tells Backspace and Delete
    // that there is nothing to remove.
    const std::size_t before = CharacterBefore(m_text, m_caret);
    std::size_t after = m_caret;
    if (after < m_text.size())
        NextCharacter(m_text, after);

    if (key == Key::Backspace)
        return before < m_caret ? Replace(before, m_caret, {}) : Change::None;
    if (key == Key::Delete)
        return after > m_caret ? Replace(m_caret, after, {}) : Change::None;
    if (key == Key::Left || key == Key::Right)
        SetCaret(key == Key::Left ? before : after);
    else
        SetCaret(key == Key::Home ? 0 : m_text.size());
    return Change::Caret;
}

Key LineEditor::DueKey()
{
    constexpr float firstPause = 0.45f, pause = 0.04f;
    const float now = Time::UnscaledNow();
    for (Key key : {Key::Backspace, Key::Delete, Key::Left, Key::Right, Key::Home, Key::End}) {
        if (Input::WentDown(key)) {
            m_repeatTime = now + firstPause;
            return m_heldKey = key;
        }
    }
    if (!Input::IsHeld(m_heldKey) || now < m_repeatTime)
        return Key::None;
    // Counted from now, so a slow frame gives one repeat and not a burst.
    m_repeatTime = now + pause;
    return m_heldKey;
}

LineEditor::Change LineEditor::Replace(std::size_t from, std::size_t to, std::string_view text)
{
    m_text.replace(from, to - from, text);
    SetCaret(from + text.size());
    return Change::Text;
}

}   // namespace engine
