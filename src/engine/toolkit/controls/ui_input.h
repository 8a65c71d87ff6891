#pragma once

#include "engine/text/line_editor.h"
#include "engine/toolkit/current_sender.h"
#include "engine/toolkit/widgets/ui_label.h"

namespace engine {

/// A field for one line of text. It takes what is typed while its object is the selected one; Return submits, and
/// like Escape gives up the selection.
class UIInput final : public Component, public CurrentSender<UIInput>
{
public:
    static void Describe(ClassRecord<UIInput>& c);

    EventDelegates onChange;
    EventDelegates onSubmit;

    const std::string& GetValue() const { return m_editor.Text(); }
    void SetValue(std::string_view value);
    /// Shows as much of the text as fits, from the left and without markup.
    UILabel* Label() const { return m_label.Get(); }
    void SetLabel(UILabel* label);

    bool IsSelected() const { return m_isSelected; }
    void SetSelected(bool isSelected);
    void Submit();

private:
    void Created() override { m_isLoaded = true; }
    void Enabled() override { ShowText(); }
    void Disabled() override;
    void Update(float) override;

    void OnSelect(bool isSelected);
    void OnPress(bool isPressed);
    void Follow(LineEditor::Change change);
    void ShowText();
    void ShowCaret(float x);
    void DropCaret();
    float WidthOf(std::string_view text) const;

    LineEditor m_editor;
    Handle<UILabel> m_label;
    Handle<UIWidget> m_caret;
    std::size_t m_firstShown = 0;   // the byte at the label's left edge
    int m_shownWidth = 0;           // of the label, when the text was fitted
    bool m_isSelected = false;
    bool m_isLoaded = false;
};

}   // namespace engine
