#include "engine/canvas/controls/input_field.h"

#include "engine/canvas/events/event_system.h"
#include "engine/core/frame.h"
#include "engine/text/utf8.h"

namespace engine {

namespace {

bool IsControlCharacter(char byte)
{
    return static_cast<unsigned char>(byte) < 0x20 || byte == 0x7f;
}

/// Where the character begins that ends at byte `end`.
std::size_t CharacterBefore(std::string_view text, std::size_t end)
{
    std::size_t start = 0;
    for (std::size_t at = 0; at < end; NextCharacter(text, at))
        start = at;
    return start;
}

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
    if (m_label && MeasuresOf(*m_label) != m_shownFor)
        ShowText();
    if (m_caretGraphic)
        m_caretGraphic->CrossFadeAlpha(std::fmod(Time::UnscaledNow() - m_caretTime, 1.f) < 0.5f ? 1 : 0, 0);
}

void InputField::SetText(std::string_view text)
{
    if (text != m_text)
        Replace(0, m_text.size(), text);
}

void InputField::SetLabel(Text* label)
{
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
    if (!IsUsable() || !EventSystem::Current() || EventSystem::Current()->Selected() != &Object())
        return;
    m_isFocused = true;
    Input::SetTyping(true);
    MoveCaret(m_text.size());
}

void InputField::DropFocus()
{
    if (!std::exchange(m_isFocused, false))
        return;
    Input::SetTyping(false);
    m_heldKey = Key::None;
    if (m_caretGraphic)
        Destroy(&std::exchange(m_caretGraphic, {})->Object());
    ShowText();
}

void InputField::EndEdit()
{
    if (!m_isFocused)
        return;
    DropFocus();
    onEndEdit->Invoke(std::string(m_text));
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
    const std::vector<Stop> stops = StopsOf(m_label->GetText());
    const Stop nearest = std::ranges::min(stops, {}, [&](const Stop& stop) { return std::abs(stop.x - point.x); });
    MoveCaret(std::min(m_firstShown + nearest.byte, m_text.size()));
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
    std::string typed(Input::TypedText());
    std::erase_if(typed, IsControlCharacter);
    if (!typed.empty())
        Replace(m_caret, m_caret, typed);
    if (m_isFocused)
        Edit(DueKey());
}

Key InputField::DueKey()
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
    m_repeatTime = now + pause;
    return m_heldKey;
}

void InputField::Edit(Key key)
{
    if (key == Key::None)
        return;
    const std::size_t before = CharacterBefore(m_text, m_caret);
    std::size_t after = m_caret;
    if (after < m_text.size())
        NextCharacter(m_text, after);

    if (key == Key::Backspace && before < m_caret)
        Replace(before, m_caret, {});
    else if (key == Key::Delete && after > m_caret)
        Replace(m_caret, after, {});
    else if (key == Key::Left || key == Key::Right)
        MoveCaret(key == Key::Left ? before : after);
    else if (key == Key::Home || key == Key::End)
        MoveCaret(key == Key::Home ? 0 : m_text.size());
}

void InputField::Replace(std::size_t from, std::size_t to, std::string_view text)
{
    m_text.replace(from, to - from, text);
    MoveCaret(from + text.size());
    onValueChanged->Invoke(std::string(m_text));   // a copy: a listener may set another
}

void InputField::MoveCaret(std::size_t byte)
{
    m_caret = byte;
    m_caretTime = Time::UnscaledNow();
    ShowText();
}

std::vector<InputField::Stop> InputField::StopsOf(std::string_view text)
{
    const TextSettings settings = m_label->GenerationSettings(m_label->GetRectTransform().Size());
    m_generator.Populate(text, settings);
    const std::span<const TextCharacter> units = m_generator.Characters();
    std::vector<Stop> stops;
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
    m_label->Set(&TextSettings::richText, false);
    m_label->Set(&TextSettings::horizontalOverflow, HorizontalOverflow::Overflow);
    m_label->Set(&TextSettings::verticalOverflow, VerticalOverflow::Overflow);
    m_shownFor = MeasuresOf(*m_label);

    std::string line = m_text;
    std::ranges::replace_if(line, IsControlCharacter, ' ');
    const std::vector<Stop> stops = StopsOf(line);
    auto stopAt = [&](std::size_t byte) {
        return std::ranges::lower_bound(stops, std::min(byte, line.size()), {}, &Stop::byte);
    };
    // The view stays where it is as long as the caret is in it, and leaves no room behind the end.
    const float width = m_shownFor.x;
    const auto caret = stopAt(m_isFocused ? m_caret : 0);
    auto first = std::min(stopAt(m_firstShown), caret);
    while (first < caret && caret->x - first->x > width)
        ++first;
    while (first > stops.begin() && stops.back().x - first[-1].x <= width)
        --first;
    auto last = caret;
    while (last + 1 < stops.end() && last[1].x - first->x <= width)
        ++last;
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
        m_caretGraphic->raycastTarget = false;
    }
    const std::vector<Stop> stops = StopsOf(m_label->GetText());
    const auto stop = std::ranges::lower_bound(stops, m_caret - std::min(m_firstShown, m_caret), {}, &Stop::byte);
    const float scale = m_label->PixelsPerUnit();
    const TextLine line = m_generator.Lines().empty() ? TextLine() : m_generator.Lines().front();
    RectTransform& rect = m_caretGraphic->GetRectTransform();
    const Vector2 origin = m_label->GetRectTransform().Pivot();
    rect.SetAnchors(origin, origin);
    rect.SetPivot({0, 1});
    rect.SetSizeDelta({std::max(2.f, 1 / scale), line.height / scale});
    rect.SetAnchoredPosition({stop == stops.end() ? stops.back().x : stop->x, line.top / scale});
    m_caretGraphic->SetColor(m_label->GetColor());
}

}   // namespace engine
