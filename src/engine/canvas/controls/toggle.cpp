/*
 * Flips a flag on a left click or a submit, fades the check mark to match and tells the listeners.
 * Both inputs go through SetOn, which goes on only when Assign reports a change.
 */
#include "engine/canvas/controls/toggle.h"

namespace engine {

void Toggle::Describe(ClassRecord<Toggle>& c)
{
    c.Parent<Selectable>();
    c.Property("isOn", &Toggle::IsOn, &Toggle::SetOn);
    c.Property("graphic", &Toggle::GetGraphic, &Toggle::SetGraphic);
    c.Property("onValueChanged", &Toggle::onValueChanged);
}

void Toggle::Enabled()
{
    Selectable::Enabled();
    ShowMark(0);
}

void Toggle::SetOn(bool on)
{
    if (!Assign(m_isOn, on))
        return;
    // The fade starts before the listeners run, since one of them may destroy the toggle.
    ShowMark(0.1f);
    onValueChanged->Invoke(on);
}

void Toggle::SetGraphic(Graphic* graphic)
{
    m_graphic = graphic;
    ShowMark(0);
}

void Toggle::ShowMark(float seconds)
{
    if (m_graphic)
        m_graphic->CrossFadeAlpha(m_isOn ? 1 : 0, seconds);
}

void Toggle::OnPointerClick(PointerEventData& data)
{
    if (data.button == MouseButton::Left && IsUsable())
        SetOn(!m_isOn);
}

void Toggle::OnSubmit(BaseEventData&)
{
    if (IsUsable())
        SetOn(!m_isOn);
}

}   // namespace engine
