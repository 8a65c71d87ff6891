/*
 * Shows the state of a button as a colour and passes its clicks on. The press, drag and hover
 * messages end in ShowTint, which asks the virtual Tint for the colour wanted now and starts a
 * TweenColor to it, or back to the remembered m_ownColor. UIButton overrides Tint for its
 * switched-off state, so both classes share this path.
 */
#include "engine/toolkit/controls/ui_button.h"

#include "engine/physics/colliders.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/tweens/color_tweens.h"

namespace engine {

void UIButtonColor::Describe(ClassRecord<UIButtonColor>& c)
{
    c.Field("tweenTarget", &UIButtonColor::tweenTarget);
    c.Field("hover", &UIButtonColor::hover);
    c.Field("pressed", &UIButtonColor::pressed);
    c.Field("duration", &UIButtonColor::duration);
    c.Method("OnPress", &UIButtonColor::OnPress);
    // Takes no argument from the message, as Tint asks UICamera for the highlight itself.
    c.Method("OnHover", [](UIButtonColor& self) { self.ShowTint(self.duration); });
    c.Method("OnDragOver", [](UIButtonColor& self, GameObject* dragged) { self.OnDragCross(dragged, true); });
    c.Method("OnDragOut", [](UIButtonColor& self, GameObject* dragged) { self.OnDragCross(dragged, false); });
}

void UIButtonColor::Disabled()
{
    const auto* tween = Target().Get<TweenColor>();
    // Once the way back is finished, m_ownColor may be out of date, and restoring it would
    // overwrite a colour set since then.
    if (m_ownColor && (m_isTinted || (tween && tween->IsEnabled())))
        TweenColor::StopAt(Target(), *m_ownColor);
    m_isPressed = m_isTinted = false;
    m_ownColor.reset();
}

std::optional<Color> UIButtonColor::Tint() const
{
    // Pressed wins over hover, as a pressed object can be highlighted too.
    if (m_isPressed)
        return pressed;
    return UICamera::IsHighlighted(Object()) ? std::optional(hover) : std::nullopt;
}

void UIButtonColor::ShowTint(float seconds)
{
    const std::optional<Color> tint = Tint();
    if (!IsActiveAndEnabled() || !(tint || m_isTinted))
        return;
    const auto* tween = Target().Get<TweenColor>();
    // On the way back the target shows a mixture. If own is 1 and a new hover comes at 0.95,
    // reading the colour again would make 0.95 the own colour, and each further hover could darken
    // it more.
    const bool isReturning = m_ownColor && tween && tween->IsEnabled();
    if (!m_isTinted && !isReturning)
        m_ownColor = TweenColor::ColorOf(Target());
    m_isTinted = tint.has_value();
    // value_or evaluates its argument even when there is a tint, so m_ownColor must hold a colour
    // here.
    if (m_ownColor)
        TweenColor::Begin(Target(), seconds, tint.value_or(*m_ownColor));
}

void UIButtonColor::OnPress(bool isPressed)
{
    if (!IsEnabled() || UICamera::IsSideButton())
        return;
    m_isPressed = isPressed || UICamera::IsPressed(Object());   // by another finger
    ShowTint(duration);
}

void UIButtonColor::OnDragCross(const GameObject* dragged, bool isOver)
{
    // Only a drag that began on this object counts. Leaving drops the pressed tint, coming back
    // restores it.
    if (dragged != &Object() || !IsEnabled() || UICamera::IsSideButton())
        return;
    m_isPressed = isOver;
    ShowTint(duration);
}

void UIButton::Describe(ClassRecord<UIButton>& c)
{
    c.Parent<UIButtonColor>();
    c.Field("disabledColor", &UIButton::disabledColor);
    c.Field("onClick", &UIButton::onClick);
    c.Property("isEnabled", &UIButton::IsInteractable, &UIButton::SetInteractable);
    c.StaticProperty("current", &UIButton::Current);
    c.Method("OnClick", &UIButton::OnClick);
}

void UIButton::Enabled()
{
    // Disabled has put the target's own colour back, so the off state has to be shown again, at
    // once and without a tween.
    if (!m_isInteractable)
        ShowInteractable(0);
}

void UIButton::SetInteractable(bool isInteractable)
{
    if (std::exchange(m_isInteractable, isInteractable) != isInteractable)
        ShowInteractable(duration);
}

void UIButton::ShowInteractable(float seconds)
{
    if (auto* collider = Object().Get<Collider>())
        collider->SetEnabled(m_isInteractable);
    // Does nothing while the button is inactive or disabled; Enabled catches up on that.
    ShowTint(seconds);
}

std::optional<Color> UIButton::Tint() const
{
    return m_isInteractable ? UIButtonColor::Tint() : disabledColor;
}

void UIButton::OnClick()
{
    // A callback may send the click again.
    if (IsEnabled() && m_isInteractable && !UICamera::IsSideButton() && Current() != this)
        Notify(onClick);
}

}   // namespace engine
