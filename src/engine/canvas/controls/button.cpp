/*
 * Invokes onClick for a left click or a submit, as long as the button is usable.
 */
#include "engine/canvas/controls/button.h"

namespace engine {

void Button::Describe(ClassRecord<Button>& c)
{
    c.Parent<Selectable>();
    c.Property("onClick", &Button::onClick);
}

void Button::OnPointerClick(PointerEventData& data)
{
    if (data.button == MouseButton::Left && IsUsable())
        onClick->Invoke();
}

void Button::OnSubmit(BaseEventData&)
{
    if (!IsUsable())
        return;
    // It flashes, as under a finger.
    DoStateTransition(SelectionState::Pressed, true);
    // Comes before the event, whose handlers may change or destroy the button.
    ShowState();
    onClick->Invoke();
}

}   // namespace engine
