/*
 * Keeps a label showing as much of an edited line as fits around the caret. Clicks, submits and
 * typed keys change a LineEditor, and Follow redraws what it reports before telling the listeners.
 * ShowText lays out the whole line, picks the stretch to show and keeps its start in m_firstShown,
 * by which clicks and the caret graphic convert between places in the label and bytes of the text.
 * Focus and DropFocus change m_isFocused and the input's typing mode together, so the one must not
 * be set without the other.
 */
#include "engine/canvas/controls/input_field.h"

#include "engine/canvas/events/event_system.h"
#include "engine/text/utf8.h"

namespace engine {

namespace {

// Packed into one vector so that a single comparison in Late notices a change of any of the three.
Vector3 MeasuresOf(const Text& label)
{
    const Vector2 size = label.GetRectTransform().Size();
    return {size.x, size.y, label.PixelsPerUnit() * static_cast<float>(label.Settings().fontSize)};
}

}   // namespace

void InputField::Describe(ClassRecord<InputField>& c)
{
    c.Parent<Selectable>();
    c.Property("text", &InputField::GetText, &InputField::SetText);
    c.Property("label", &InputField::Label, &InputField::SetLabel);
    c.Property("isFocused", &InputField::IsFocused);
    c.Property("onValueChanged", &InputField::onValueChanged);
    c.Property("onEndEdit", &InputField::onEndEdit);
    c.Method("Focus", &InputField::Focus);
}

void InputField::Enabled()
{
    Selectable::Enabled();
    ShowText();
}

void InputField::Disabled()
{
    DropFocus();
    Selectable::Disabled();
}

void InputField::Late(float)
{
    // The label can be resized or rescaled from outside, so its measures are compared in each
    // frame with those of the last layout.
    if (m_label && MeasuresOf(*m_label) != m_shownFor)
        ShowText();
    if (m_caretGraphic)
        m_caretGraphic->CrossFadeAlpha(m_editor.IsCaretLit() ? 1 : 0, 0);
}

void InputField::SetText(std::string_view text)
{
    // Setting the present text again leaves the caret alone and fires no event.
    if (text == GetText())
        return;
    m_editor.SetText(text);
    Follow(LineEditor::Change::Text);
}

void InputField::SetLabel(Text* label)
{
    // The caret is a child of the old label. ShowText makes another under the new label if the
    // field has the focus.
    if (m_caretGraphic)
        Destroy(&std::exchange(m_caretGraphic, {})->Object());
    m_label = label;
    ShowText();
}

void InputField::Focus()
{
    if (m_isFocused || !IsUsable())
        return;
    Select();
    // Selecting can run other code, which may switch this field off or select something else.
    // Focus without the selection would not be ended by OnDeselect.
    if (!IsUsable() || !EventSystem::Current() || EventSystem::Current()->Selected() != &Object())
        return;
    m_isFocused = true;
    Input::SetTyping(true);
    MoveCaret(GetText().size());
}

void InputField::DropFocus()
{
    // The exchange makes a second call do nothing, so typing mode is switched off once for each
    // focus.
    if (!std::exchange(m_isFocused, false))
        return;
    Input::SetTyping(false);
    m_editor.ReleaseKeys();
    if (m_caretGraphic)
        Destroy(&std::exchange(m_caretGraphic, {})->Object());
    ShowText();
}

void InputField::EndEdit()
{
    if (!m_isFocused)
        return;
    // The focus goes first, so a listener finds the field unfocused and can focus it again. It
    // gets a copy, which stays intact if it sets another text.
    DropFocus();
    onEndEdit->Invoke(std::string(GetText()));
}

void InputField::OnPointerClick(PointerEventData& data)
{
    if (data.button != MouseButton::Left)
        return;
    // The first click puts the caret at the end, later ones between the nearest characters.
    if (!m_isFocused)
        return Focus();
    Vector2 point;
    if (!m_label || !m_label->GetRectTransform().ScreenToLocal(data.position, data.pressEventCamera.Get(), point))
        return;
    // The label holds only the shown part, so its stops count from m_firstShown: with 4 bytes
    // scrolled away, a click at the stop of byte 2 puts the caret at byte 6.
    const std::vector<Stop> stops = StopsOf(m_label->GetText());
    const Stop nearest = std::ranges::min(stops, {}, [&](const Stop& stop) { return std::abs(stop.x - point.x); });
    MoveCaret(m_firstShown + nearest.byte);
}

void InputField::OnSubmit(BaseEventData&)
{
    m_isFocused ? EndEdit() : Focus();
}

void InputField::OnDeselect(BaseEventData& data)
{
    Selectable::OnDeselect(data);
    EndEdit();
}

void InputField::OnMove(AxisEventData& data)
{
    if (!m_isFocused)
        Selectable::OnMove(data);
}

void InputField::OnUpdateSelected(BaseEventData&)
{
    if (!m_isFocused)
        return;
    Follow(m_editor.ApplyTyped());
    // A listener to the typed text may have ended the focus, and then the keys no longer belong to
    // this field.
    if (m_isFocused)
        Follow(m_editor.ApplyKeys());
}

void InputField::Follow(LineEditor::Change change)
{
    if (change != LineEditor::Change::None)
        ShowText();
    if (change == LineEditor::Change::Text)
        onValueChanged->Invoke(std::string(GetText()));   // a copy: a listener may set another
}

void InputField::MoveCaret(std::size_t byte)
{
    m_editor.SetCaret(byte);
    ShowText();
}

// Returns one stop before each character and one at the end, so even an empty text has a stop and
// callers may use back().
std::vector<InputField::Stop> InputField::StopsOf(std::string_view text)
{
    const TextSettings settings = m_label->GenerationSettings(m_label->GetRectTransform().Size());
    m_generator.Populate(text, settings);
    const std::span<const TextCharacter> units = m_generator.Characters();
    std::vector<Stop> stops;
    // Bytes and layout units advance separately, since a character above 0xffff takes two units.
    // For "aé😀" the stops lie at bytes 0, 1, 3, 7 and units 0, 1, 2, 4.
    for (std::size_t at = 0, unit = 0;; unit += NextCharacter(text, at) > 0xffff ? 2 : 1) {
        stops.push_back({at, unit < units.size() ? units[unit].cursor.x / settings.scale : 0});
        if (at == text.size())
            return stops;
    }
}

void InputField::ShowText()
{
    if (!m_label || !IsActiveAndEnabled())
        return;
    // Rich text is off so that tags are laid out as the characters they are, and each has its
    // stop.
    m_label->Set(&TextSettings::richText, false);
    m_label->Set(&TextSettings::horizontalOverflow, HorizontalOverflow::Overflow);
    m_label->Set(&TextSettings::verticalOverflow, VerticalOverflow::Overflow);
    m_shownFor = MeasuresOf(*m_label);

    const std::string line = m_editor.Line();
    const std::vector<Stop> stops = StopsOf(line);
    // Finds the first stop at or after a byte. The limit keeps it from returning the end when
    // m_firstShown lies beyond a text that has become shorter.
    auto stopAt = [&](std::size_t byte) {
        return std::ranges::lower_bound(stops, std::min(byte, line.size()), {}, &Stop::byte);
    };
    // The view stays where it is as long as the caret is in it, and leaves no room behind the end.
    const float width = m_shownFor.x;
    // Without the focus the caret counts as being at the start, which brings the view back there.
    const auto caret = stopAt(m_isFocused ? m_editor.Caret() : 0);
    auto first = std::min(stopAt(m_firstShown), caret);
    // With a width of 100, stops 30 apart and the caret at 150, a start at 0 moves on to 60, the
    // first from which the caret is within 100.
    while (first < caret && caret->x - first->x > width)
        ++first;
    // After a deletion the rest may be shorter than the label. With the end at 150 and the start
    // at 90, it goes back to 60 but not to 30, from where 120 would be needed.
    while (first > stops.begin() && stops.back().x - first[-1].x <= width)
        --first;
    auto last = caret;
    while (last + 1 < stops.end() && last[1].x - first->x <= width)
        ++last;
    // Set before ShowCaret, which places the caret relative to it and to the label's new text.
    m_firstShown = first->byte;
    m_label->SetText(std::string_view(line).substr(first->byte, last->byte - first->byte));
    if (m_isFocused)
        ShowCaret();
}

void InputField::ShowCaret()
{
    if (!m_caretGraphic) {
        GameObject& object = GameObject::Create("Caret", &m_label->Object());
        object.SetLayer(m_label->Object().Layer());
        m_caretGraphic = &object.Add<Graphic>();
        // The caret must not catch the clicks that are meant for the field.
        m_caretGraphic->raycastTarget = false;
    }
    // This call also fills m_generator with the shown part, whose first line gives the caret's top
    // and height below.
    const std::vector<Stop> stops = StopsOf(m_label->GetText());
    const std::size_t caret = m_editor.Caret();
    // The inner minimum keeps the unsigned subtraction from wrapping round.
    const auto stop = std::ranges::lower_bound(stops, caret - std::min(m_firstShown, caret), {}, &Stop::byte);
    const float scale = m_label->PixelsPerUnit();
    const TextLine line = m_generator.Lines().empty() ? TextLine() : m_generator.Lines().front();
    RectTransform& rect = m_caretGraphic->GetRectTransform();
    const Vector2 origin = m_label->GetRectTransform().Pivot();
    // Stops are measured from the label's pivot, so the anchors lie there. As both are the same
    // point, the size delta is the caret's whole size.
    rect.SetAnchors(origin, origin);
    rect.SetPivot({0, 1});
    // Two units wide, but at least one pixel: at 0.25 pixels per unit that makes 4 units.
    rect.SetSizeDelta({std::max(2.f, 1 / scale), line.height / scale});
    rect.SetAnchoredPosition({stop == stops.end() ? stops.back().x : stop->x, line.top / scale});
    m_caretGraphic->SetColor(m_label->GetColor());
}

}   // namespace engine
