/*
 * Keeps the on/off state of a toggle and, in a group, switches the others off before one goes on.
 * Until Start, changes only go into `startsActive`; afterwards they run through Set, which stores
 * the state, fades the sprite, announces and plays the clip, in that order.
 */
#include "engine/toolkit/controls/ui_toggle.h"

#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/tweens/color_tweens.h"
#include "engine/toolkit/tweens/ui_play_tween.h"

namespace engine {

void ToggleRules::Start()
{
    m_hasStarted = true;
    // The opposite state makes the Set below see a change, so the first state is shown and
    // announced too.
    m_isOn = !startsActive;
    Set(startsActive, true);
}

void ToggleRules::OnClick()
{
    if (IsEnabled() && !UICamera::IsSideButton())
        SetValue(!GetValue());
}

void ToggleRules::SetValue(bool value)
{
    if (!m_hasStarted)
        startsActive = value;
    else if (value || group == 0 || optionCanBeNone)
        Set(value);
}

void ToggleRules::Set(bool state, bool atOnce)
{
    if (!m_hasStarted) {
        m_isOn = startsActive = state;
        return ShowSprites(state, true);
    }
    if (m_isOn == state)
        return;
    if (state && group != 0)
        SwitchOthersOff();
    if (IsDestroyed() || m_isOn == state)   // by their callbacks
        return;
    m_isOn = state;
    ShowSprites(state, atOnce);
    Announce();
    // Reads the member again, since a callback may have switched the toggle meanwhile.
    if (activeAnimation)
        PlayClip(*activeAnimation, m_isOn, atOnce);
}

void ToggleRules::SwitchOthersOff()
{
    for (std::size_t i = 0; i < m_enabledToggles.size();) {
        const std::size_t count = m_enabledToggles.size();
        ToggleRules* other = m_enabledToggles[i].Get();
        if (other && other != this && other->group == group)
            other->Set(false);
        // Callbacks may enable or disable toggles and so shift the list; then the search starts
        // over. Those already off return from Set at once, without a second announcement.
        i = m_enabledToggles.size() == count ? i + 1 : 0;
    }
}

ToggleRules* ToggleRules::FindActive(const Toggles& toggles, int group)
{
    const auto found = std::ranges::find_if(toggles, [&](const Handle<ToggleRules>& toggle) {
        return toggle && toggle->group == group && toggle->GetValue();
    });
    return found == toggles.end() ? nullptr : found->Get();
}

void ToggleRules::Fade(UIWidget* sprite, bool isShown, bool atOnce)
{
    constexpr float fadeSeconds = 0.15f;
    const float alpha = isShown ? 1 : 0;
    if (!sprite)
        return;
    if (atOnce && !sprite->Object().Get<TweenAlpha>())   // else one that runs must end
        sprite->SetAlpha(alpha);
    else
        TweenAlpha::Begin(sprite->Object(), atOnce ? 0 : fadeSeconds, alpha);
}

}   // namespace engine
