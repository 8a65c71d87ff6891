/*
 * Registers a method for each message of an event camera and passes it on to the matching event
 * list, with the listener's object put first. Code elsewhere can so follow what happens to this
 * object. Clicks and double clicks alone go through a check for an enabled collider.
 */
#include "engine/toolkit/events/ui_event_listener.h"

#include "engine/physics/colliders.h"

namespace engine {

namespace {

/// A method that passes its arguments on to a list.
template <class... A>
auto ForwardingTo(UIEventListener::Handlers<A...> UIEventListener::*list)
{
    // The pointer to the member is captured, and the list is looked up in the listener that
    // receives the message, so one method serves all listeners.
    return [list](UIEventListener& self, A... arguments) { (self.*list)(self.Object(), arguments...); };
}

}   // namespace

void UIEventListener::Describe(ClassRecord<UIEventListener>& c)
{
    auto clicking = [](Handlers<> UIEventListener::*list) {
        return [list](UIEventListener& self) {
            // The collider is checked at the click, as an earlier handler may have switched it off
            // since the press.
            if (self.HasEnabledCollider())
                (self.*list)(self.Object());
        };
    };
    c.Method("OnClick", clicking(&UIEventListener::onClick));
    c.Method("OnDoubleClick", clicking(&UIEventListener::onDoubleClick));
    c.Method("OnHover", ForwardingTo(&UIEventListener::onHover));
    c.Method("OnPress", ForwardingTo(&UIEventListener::onPress));
    c.Method("OnSelect", ForwardingTo(&UIEventListener::onSelect));
    c.Method("OnLongPress", ForwardingTo(&UIEventListener::onLongPress));
    c.Method("OnDragStart", ForwardingTo(&UIEventListener::onDragStart));
    c.Method("OnDrag", ForwardingTo(&UIEventListener::onDrag));
    c.Method("OnDragOver", ForwardingTo(&UIEventListener::onDragOver));
    c.Method("OnDragOut", ForwardingTo(&UIEventListener::onDragOut));
    c.Method("OnDragEnd", ForwardingTo(&UIEventListener::onDragEnd));
    c.Method("OnScroll", ForwardingTo(&UIEventListener::onScroll));
    c.Method("OnKey", ForwardingTo(&UIEventListener::onKey));
}

bool UIEventListener::HasEnabledCollider() const
{
    return std::ranges::any_of(Object().Components(), [](const Component* component) {
        return component->IsEnabled() && component->Class().IsA(ClassOf<Collider>());
    });
}

}   // namespace engine
