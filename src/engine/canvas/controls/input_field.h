#pragma once

#include "engine/canvas/controls/selectable.h"
#include "engine/canvas/graphics/text.h"
#include "engine/text/line_editor.h"

namespace engine {

/// One line of text that the player edits, by whole characters: typing, Backspace, Delete, Left, Right, Home, End.
///
/// It has the focus from a click or a submit until Return or the loss of the selection; then `onEndEdit` fires. Switched
/// off, it loses the focus without that event.
class InputField : public Selectable, public PointerClickHandler, public UpdateSelectedHandler, public SubmitHandler
{
public:
    static void Describe(ClassRecord<InputField>& c);

    /// UTF-8. A new one puts the caret at its end.
    const std::string& GetText() const { return m_editor.Text(); }
    void SetText(std::string_view text);
    /// Optional. Shows as much of the text as fits around the caret, without wrapping or tags.
    Text* Label() const { return m_label.Get(); }
    void SetLabel(Text* label);

    bool IsFocused() const { return m_isFocused; }
    /// Selects it, and lets the player type.
    void Focus();

    EventRef<const std::string&> onValueChanged = MakeEvent<const std::string&>();
    EventRef<const std::string&> onEndEdit = MakeEvent<const std::string&>();

    void OnPointerClick(PointerEventData& data) override;
    void OnUpdateSelected(BaseEventData& data) override;
    void OnSubmit(BaseEventData& data) override;
    void OnDeselect(BaseEventData& data) override;
    void OnMove(AxisEventData& data) override;

protected:
    void Enabled() override;
    void Disabled() override;
    void Late(float dt) override;

private:
    /// A place between two characters.
    struct Stop
    {
        std::size_t byte;
        float x;   // in the label's units
    };

    void DropFocus();
    void EndEdit();
    /// Shows a change, and reports one of the text.
    void Follow(LineEditor::Change change);
    void MoveCaret(std::size_t byte);

    /// Lays out a text as the label would.
    std::vector<Stop> StopsOf(std::string_view text);
    void ShowText();
    void ShowCaret();

    LineEditor m_editor;
    Handle<Text> m_label;
    Handle<Graphic> m_caretGraphic;   // while it has the focus
    TextGenerator m_generator;
    std::size_t m_firstShown = 0;   // bytes into the text
    Vector3 m_shownFor;             // the label's width, height and pixels of its font
    bool m_isFocused = false;
};

}   // namespace engine
