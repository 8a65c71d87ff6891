/*
 * Fades a second sprite against the base toggle's own and lets templates with the older fields
 * keep working: their start flag and message receiver are fed into the same start and callback
 * steps.
 */
#include "ui/controls/toolkit/ui_toggle_ex.h"

namespace ui {

void UIToggleEx::Describe(ClassRecord<UIToggleEx>& c)
{
    DescribeToggle(c);
    c.Field("inactiveSprite", &UIToggleEx::inactiveSprite);
    c.Field("inactiveAnimation", &UIToggleEx::inactiveAnimation);
    c.Field("startsChecked", &UIToggleEx::startsChecked).Hidden();
    c.Field("eventReceiver", &UIToggleEx::eventReceiver).Hidden();
    c.Field("functionName", &UIToggleEx::functionName).Hidden();
    c.Field("checkSprite", &UIToggleEx::checkSprite).Hidden();
    c.Field("checkAnimation", &UIToggleEx::checkAnimation).Hidden();
    c.Computed("isChecked", &UIToggleEx::GetValue, &UIToggleEx::SetValue);
}

void UIToggleEx::Start()
{
    // Merged before the base Start; an old false never clears a `startsActive` that is set.
    startsActive |= std::exchange(startsChecked, false);
    ToggleRules::Start();
}

void UIToggleEx::ShowSprites(bool state, bool atOnce)
{
    ToggleRules::ShowSprites(state, atOnce);
    Fade(inactiveSprite.Get(), !state, atOnce);
}

void UIToggleEx::RunCallbacks()
{
    // A list with nothing but dead callbacks counts as empty, so the receiver still gets its
    // message.
    if (std::ranges::any_of(onChange.All(), &EventDelegate::IsAlive)) {
        onChange.Execute();
    } else if (eventReceiver && !functionName.empty()) {
        const Value state[] = {GetValue()};
        eventReceiver->SendMessage(std::string(functionName), state);
    }
}

}   // namespace ui
