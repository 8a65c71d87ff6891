/*
 * Joins a LineEditor, which holds the text and the caret, to a label that shows as much of the
 * line as fits. Update feeds typed text and keys to the editor while the input is selected, and
 * Follow redraws and notifies for what changed. ShowText picks the visible part and places the
 * caret. Positions are byte offsets, and m_firstShown is where the visible part begins in the
 * line.
 */
#include "engine/toolkit/controls/ui_input.h"

#include "engine/input/input.h"
#include "engine/text/utf8.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

namespace {

/// The bytes at which the characters begin, and the end.
std::vector<std::size_t> CaretStops(std::string_view text)
{
    // For "aé" the stops are 0, 1 and 3. An empty text still has the stop 0, so the result is
    // never empty.
    std::vector<std::size_t> stops;
    for (std::size_t at = 0; at < text.size(); NextCharacter(text, at))
        stops.push_back(at);
    stops.push_back(text.size());
    return stops;
}

}   // namespace

void UIInput::Describe(ClassRecord<UIInput>& c)
{
    c.Property("value", &UIInput::GetValue, &UIInput::SetValue);
    c.Property("label", &UIInput::Label, &UIInput::SetLabel);
    c.Field("onChange", &UIInput::onChange);
    c.Field("onSubmit", &UIInput::onSubmit);
    c.Computed("isSelected", &UIInput::IsSelected, &UIInput::SetSelected);
    c.StaticProperty("current", &UIInput::Current);
    c.Method("Submit", &UIInput::Submit);
    c.Method("OnSelect", &UIInput::OnSelect);
    c.Method("OnPress", &UIInput::OnPress);
}

void UIInput::Disabled()
{
    SetSelected(false);
}

void UIInput::Update(float)
{
    // Something else has resized the label, so another part of the line may fit now.
    if (m_label && m_label->Width() != m_shownWidth)
        ShowText();
    // Each callback may end the editing.
    if (m_isSelected)
        Follow(m_editor.ApplyTyped());
    if (m_isSelected)
        Follow(m_editor.ApplyKeys());
    if (m_isSelected && (Input::WentDown(Key::Return) || Input::WentDown(Key::KeypadEnter))) {
        SetSelected(false);   // first: a callback may select it again
        Submit();
    }
    if (m_isSelected && Input::WentDown(Key::Escape))
        SetSelected(false);
    // The caret blinks by its alpha; the object stays until DropCaret.
    if (m_caret)
        m_caret->SetAlpha(m_editor.IsCaretLit() ? 1 : 0);
}

void UIInput::SetValue(std::string_view value)
{
    // Also ends the round when an onChange callback sets the value that is already there.
    if (value == GetValue())
        return;
    m_editor.SetText(value);
    // Before loading, the text is only stored, without onChange.
    if (m_isLoaded)
        Follow(LineEditor::Change::Text);
}

void UIInput::SetLabel(UILabel* label)
{
    // The caret is a child of the old label's object, so it goes first. ShowText makes another
    // under the new label if the input is selected.
    DropCaret();
    m_label = label;
    ShowText();
}

// Goes through UICamera, which holds the selection, and then calls OnSelect directly. If the
// camera's message has already arrived, OnSelect finds nothing changed and returns.
void UIInput::SetSelected(bool isSelected)
{
    if (isSelected)
        UICamera::SetSelected(&Object());
    else if (UICamera::Selected() == &Object())
        UICamera::SetSelected(nullptr);
    // The message doesn't come when nothing changed, nor to an inactive object.
    OnSelect(UICamera::Selected() == &Object());
}

void UIInput::Submit()
{
    if (!IsDestroyed() && Current() != this)
        Notify(onSubmit);
}

void UIInput::OnSelect(bool isSelected)
{
    // An inactive or disabled input counts as not selected, whatever the message says.
    isSelected &= !IsDestroyed() && IsActiveAndEnabled();
    if (std::exchange(m_isSelected, isSelected) == isSelected)
        return;
    Input::SetTyping(isSelected);
    m_editor.ReleaseKeys();
    m_editor.SetCaret(GetValue().size());
    // Dropped in both directions; ShowText makes a new caret only when selected.
    DropCaret();
    ShowText();
}

void UIInput::OnPress(bool isPressed)
{
    // The first press selects it, with the caret at the end; later ones put that between the nearest characters.
    const auto point =
        isPressed && m_isSelected && m_label ? UICamera::LastEventPositionIn(m_label->Transform()) : std::nullopt;
    if (!point)
        return;
    const std::string_view shown = m_label->GetText();
    // ShowText aligns the text left, so widths count from the left edge of the box.
    const float x = point->x - m_label->LocalBox().min.x;
    auto distance = [&](std::size_t stop) { return std::abs(WidthOf(shown.substr(0, stop)) - x); };
    // The stop found is relative to the visible part, hence the addition. With stops at widths 0,
    // 10 and 20, an x of 14 gives distances 14, 4 and 6 and picks the second. If the view begins
    // at byte 4 and that stop is 1, the caret goes to 5.
    m_editor.SetCaret(m_firstShown + std::ranges::min(CaretStops(shown), {}, distance));
    ShowText();
}

void UIInput::Follow(LineEditor::Change change)
{
    // The label is brought up to date first, so onChange callbacks find the new text in it.
    if (change != LineEditor::Change::None)
        ShowText();
    if (change == LineEditor::Change::Text)
        Notify(onChange);
}

float UIInput::WidthOf(std::string_view text) const
{
    return text.empty() ? 0 : UILabel::Measure(text, m_label->GetStyle()).x;
}

void UIInput::ShowText()
{
    if (!m_label || !m_isLoaded)
        return;
    m_label->SetSupportEncoding(false);
    m_label->SetAlignment(LabelAlignment::Left);

    const std::string line = m_editor.Line();
    const std::vector<std::size_t> stops = CaretStops(line);
    using Stop = std::vector<std::size_t>::const_iterator;
    // The minimum keeps the result from being the end iterator. An offset inside a character moves
    // to the next stop.
    auto stopAt = [&](std::size_t byte) { return std::ranges::lower_bound(stops, std::min(byte, line.size())); };
    auto between = [&](Stop first, Stop last) { return std::string_view(line).substr(*first, *last - *first); };
    const bool grows = m_label->Overflow() == LabelOverflow::ResizeFreely;
    const auto width = static_cast<float>(m_label->Width());
    auto fits = [&](Stop first, Stop last) { return grows || WidthOf(between(first, last)) <= width; };
    // Walks left from `last` while the piece still fits. If not even one character fits it returns
    // `last`, so the result never lies behind it, as the clamp below needs.
    auto earliestStart = [&](Stop last) {
        Stop first = last;
        while (first > stops.begin() && fits(first - 1, last))
            --first;
        return first;
    };

    // The view stays where it is as long as the caret is in it, and leaves no room behind the end.
    const Stop caret = stopAt(m_isSelected ? m_editor.Caret() : 0);
    // With ten characters 10 wide and a width of 50, a caret at stop 8 allows starts from 3 to 8,
    // so a view that began at 0 moves to 3.
    Stop first = std::clamp(stopAt(m_firstShown), earliestStart(caret), caret);
    // In the same line, a view from 8 with the caret at 10 would show two characters; this moves
    // it back to 5, where the rest fills the label.
    first = std::min(first, earliestStart(stops.end() - 1));
    Stop last = caret;
    // The view reaches the caret already and now takes in what still fits to its right.
    while (last + 1 < stops.end() && fits(first, last + 1))
        ++last;
    m_firstShown = *first;
    m_label->SetText(between(first, last));
    // Read after SetText, so that Update doesn't mistake a resize caused by the new text for one
    // from outside.
    m_shownWidth = m_label->Width();
    if (m_isSelected)
        ShowCaret(WidthOf(between(first, caret)));
}

void UIInput::ShowCaret(float x)
{
    constexpr float caretWidth = 2;
    // Made at the first need; later calls only move it.
    if (!m_caret)
        m_caret = &UITools::AddChild(m_label->Object(), "Caret").Add<UITexture>();
    const Box2 box = m_label->LocalBox();
    const float height = UILabel::Measure("|", m_label->GetStyle()).y;
    // Shares out the spare height by the label's pivot: in a box 40 high, a line of 20 with an
    // offset of 0.5 begins 10 above the bottom.
    const float bottom = box.min.y + (box.Size().y - height) * PivotOffset(m_label->Pivot()).y;
    m_caret->SetRect(box.min.x + x, bottom, caretWidth, height);
    m_caret->SetDepth(m_label->Depth());
    m_caret->SetColor(m_label->GetColor());
}

void UIInput::DropCaret()
{
    // m_caret is emptied along with the destruction, so the next ShowCaret makes a new one.
    if (m_caret)
        Destroy(&std::exchange(m_caret, {})->Object());
}

}   // namespace engine
