/*
 * Turns pointer and submit calls into events, and passes the pointer calls other than clicks on to
 * `Selectable` for the button's look. The handlers look at the button's state again after an
 * event, before they go on with work that depends on it. Two things outlast their handler and run
 * as jobs: the wait for a long click, and the end of the pressed look after a submit.
 * `isPointerDown` and `m_presses` tie a waiting job to its press.
 */
#include "ui/widgets/button_ex.h"

#include "engine/canvas/graphics/text.h"
#include "engine/core/frame.h"

namespace ui {

template <ButtonEx::ButtonClickedEvent ButtonEx::*Which>
void ButtonEx::DescribeEvent(ClassRecord<ButtonEx>& c, const char* name)
{
    c.Computed(
        name, [](ButtonEx& self) { return self.*Which; },
        [](ButtonEx& self, std::shared_ptr<EventBase> given) {
            // Null is replaced by a new event, so handlers can invoke the member without a check.
            // An event with arguments fails the cast and throws before the member changes.
            const ButtonClickedEvent event = given ? std::dynamic_pointer_cast<Event<>>(given) : MakeEvent<>();
            if (!event)
                throw std::invalid_argument("ButtonEx: an event without arguments was expected");
            self.*Which = event;
        });
}

void ButtonEx::Describe(ClassRecord<ButtonEx>& c)
{
    c.Parent<Selectable>();
    c.Field("onLongWaitTime", &ButtonEx::onLongWaitTime);
    c.Field("onLongContinue", &ButtonEx::onLongContinue);
    c.Computed(
        "text", [](ButtonEx& self) { return self.Label() ? std::optional(self.Label()->GetText()) : std::nullopt; },
        [](ButtonEx& self, std::string_view text) {
            if (Text* label = self.Label())
                label->SetText(text);
        });
    c.Property("isDown", &ButtonEx::isPointerDown);
    c.Property("isEnter", &ButtonEx::isPointerInside);
    DescribeEvent<&ButtonEx::onClick>(c, "onClick");
    DescribeEvent<&ButtonEx::onLongClick>(c, "onLongClick");
    DescribeEvent<&ButtonEx::onDown>(c, "onDown");
    DescribeEvent<&ButtonEx::onUp>(c, "onUp");
    DescribeEvent<&ButtonEx::onEnter>(c, "onEnter");
    DescribeEvent<&ButtonEx::onExit>(c, "onExit");
    c.Method("OnPointerClick", &ButtonEx::OnPointerClick);
    c.Method("OnPointerDown", &ButtonEx::OnPointerDown);
    c.Method("OnPointerUp", &ButtonEx::OnPointerUp);
    c.Method("OnPointerEnter", &ButtonEx::OnPointerEnter);
    c.Method("OnPointerExit", &ButtonEx::OnPointerExit);
    c.Method("OnSubmit", &ButtonEx::OnSubmit);
}

void ButtonEx::Disabled()
{
    // A release or exit that comes later then invokes nothing, and a job waiting for a long click
    // ends at its next look.
    isPointerDown = isPointerInside = false;
    Selectable::Disabled();
}

Text* ButtonEx::Label() const
{
    const engine::Transform* child = Transform().Find("Text");
    return child ? child->Object().Get<Text>() : nullptr;
}

// A listener may switch the button off or destroy it. Its memory stays for the frame, but it must show no state then.

void ButtonEx::OnPointerDown(PointerEventData& data)
{
    isPointerDown = true;
    if (IsUsable())
        onDown->Invoke();
    // The new number ends the wait of an earlier press. Without it, a release and a second press
    // between two looks would leave both jobs waiting, since `isPointerDown` is true again.
    if (IsUsable())
        StartJob(WaitForLongClick(++m_presses));
    if (IsActiveAndEnabled())
        Selectable::OnPointerDown(data);
}

void ButtonEx::OnPointerUp(PointerEventData& data)
{
    // Only a release that follows a press counts, so the flag is cleared after the event.
    if (IsUsable() && isPointerDown)
        onUp->Invoke();
    isPointerDown = false;
    Selectable::OnPointerUp(data);
}

void ButtonEx::OnPointerClick(PointerEventData&)
{
    if (IsUsable())
        onClick->Invoke();
}

void ButtonEx::OnPointerEnter(PointerEventData& data)
{
    Selectable::OnPointerEnter(data);
    isPointerInside = true;
    if (IsActiveAndEnabled())
        onEnter->Invoke();
}

void ButtonEx::OnPointerExit(PointerEventData& data)
{
    if (IsActiveAndEnabled() && isPointerInside)
        onExit->Invoke();
    isPointerInside = false;
    Selectable::OnPointerExit(data);
}

void ButtonEx::OnSubmit(BaseEventData&)
{
    if (IsUsable())
        onClick->Invoke();
    if (!IsUsable())
        return;
    // No release follows a submit, so the job has to take the pressed look back.
    DoStateTransition(SelectionState::Pressed, false);
    StartJob(EndSubmit());
}

Job ButtonEx::WaitForLongClick(unsigned press)
{
    for (float downTime = Time::Now(); isPointerDown && press == m_presses;) {
        if (Time::Now() - downTime > onLongWaitTime) {
            if (IsActiveAndEnabled())
                onLongClick->Invoke();
            if (!onLongContinue)
                co_return;
            // Counts anew from here: with 1.5 seconds, the next long click comes more than 1.5
            // seconds after this one, if the press lasts.
            downTime = Time::Now();
        }
        co_await NextFrame();
    }
}

Job ButtonEx::EndSubmit()
{
    // Unscaled time, so the pressed look also ends while game time stands still.
    const float end = Time::UnscaledNow() + fadeDuration;
    while (Time::UnscaledNow() < end)
        co_await NextFrame();
    ShowState();
}

}   // namespace ui
