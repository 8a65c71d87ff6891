#pragma once

#include "engine/input/key.h"

#include <string>

namespace engine {

/// One line of UTF-8 text with a caret, edited from the keyboard: what the input fields of both user interfaces share.
class LineEditor
{
public:
    enum class Change
    {
        None,
        Caret,
        Text
    };

    const std::string& Text() const { return m_text; }
    /// The text with a blank for each control character.
    std::string Line() const;
    /// Puts the caret behind it.
    void SetText(std::string_view text) { Replace(0, m_text.size(), text); }
    /// In bytes; between two characters.
    std::size_t Caret() const { return m_caret; }
    void SetCaret(std::size_t byte);
    /// Whether the blinking caret shows now.
    bool IsCaretLit() const;

    /// Inserts what was typed in this frame.
    Change ApplyTyped();
    /// Backspace, Delete, Left, Right, Home and End, which repeat while they are held.
    Change ApplyKeys();
    void ReleaseKeys() { m_heldKey = Key::None; }

private:
    Key DueKey();
    Change Replace(std::size_t from, std::size_t to, std::string_view text);

    std::string m_text;
    std::size_t m_caret = 0;
    float m_caretTime = 0;   // when it last moved
    Key m_heldKey = Key::None;
    float m_repeatTime = 0;
};

}   // namespace engine
