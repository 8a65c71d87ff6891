/*
 * Carries widget events to the router of a panel in two stages. GUIKeyInputDeliver turns the
 * callbacks of the controls on its object into events that pass the control along; GUITouch
 * subscribes to those and to the object's UIEventListener, and sends each on through the message
 * table of its current router. Hook sets that router and subscribes once. The router is looked up
 * anew for each event, so changing or clearing msgHandler takes effect without touching the
 * subscriptions.
 */
#include "ui/routing/gui_touch.h"

#include "ui/routing/gui_msg_handler.h"

namespace ui {

template <class Control, class Owner>
void GUIKeyInputDeliver::Relay(Control* control, EventDelegates Owner::*callbacks,
                               EventList<Control&> GUIKeyInputDeliver::*event)
{
    // Lets Created pass the result of Get directly, whether or not the object has such a control.
    if (!control)
        return;
    (control->*callbacks).Add([self = Handle(this), sender = Handle(control), event] {
        // The callback may outlive the relay or the control, so both are held as handles and
        // tested at the time of the call.
        if (self && sender)
            (self.Get()->*event)(*sender);
    });
}

void GUIKeyInputDeliver::Created()
{
    using Self = GUIKeyInputDeliver;
    const GameObject& object = Object();
    Relay(object.Get<UIInput>(), &UIInput::onSubmit, &Self::OnSubmitHandle);
    Relay(object.Get<UIInput>(), &UIInput::onChange, &Self::OnChangeHandle);
    Relay(object.Get<UIToggle>(), &UIToggle::onChange, &Self::OnToggleHandle);
    Relay(object.Get<UIToggleEx>(), &UIToggleEx::onChange, &Self::OnToggleExHandle);
    Relay(object.Get<UIProgressBar>(), &UIProgressBar::onChange, &Self::OnProgressBarHandle);
    Relay(object.Get<UIPopupList>(), &UIPopupList::onChange, &Self::OnPopupListHandle);
    if (auto* spring = object.Get<SpringPanel>()) {
        // Assigned rather than added, so it takes the place of a callback that was set here
        // before.
        spring->onFinishedEx = [self = Handle(this), spring](int type, const Vector3& position) {
            if (self)
                self->OnSpringPanelHandle(*spring, type, position);
        };
    }
    // An object can have several tweeners, and each is relayed. For other components the cast
    // gives null, which Relay skips.
    for (Component* component : object.Components())
        Relay(dynamic_cast<UITweener*>(component), &UITweener::onFinished, &Self::OnTweenerHandle);
    Relay(object.Get<UIPlayTween>(), &UIPlayTween::onFinished, &Self::OnPlayTweenHandle);
}

void GUITouch::Describe(ClassRecord<GUITouch>& c)
{
    c.Property("msgHandler", &GUITouch::msgHandler);
}

void GUITouch::Hook(GUIMsgHandler& router)
{
    msgHandler = &router;
    // A second Hook finds the handles alive and changes only the owner; subscribing again would
    // send each event twice. A listener or relay that was destroyed is replaced and subscribed to
    // anew.
    if (!m_listener)
        Listen(*(m_listener = &UIEventListener::Get(Object())));
    if (!m_relay)
        Listen(*(m_relay = &Object().GetOrAdd<GUIKeyInputDeliver>()));
}

template <class... A, class F>
void GUITouch::Route(const Message& message, EventList<A...>& event, F further)
{
    // The message is captured by reference and must live as long as the subscription. The message
    // templates used below are variables of static duration, so they do.
    event.Add([self = Handle(this), &message, further](A... arguments) {
        if (const GUIMsgHandler* router = self ? self->msgHandler.Get() : nullptr) {
            std::apply([&](const auto&... each) { router->Table().Send(message, self->Object(), each...); },
                       further(arguments...));
        }
    });
}

void GUITouch::Listen(UIEventListener& listener)
{
    // Drops the object that the listener passes first, as Route already sends the widget itself.
    auto asTheyAre = [](GameObject&, auto... arguments) { return std::tuple(arguments...); };
    Route(ObjectMessage<"onClick">, listener.onClick, asTheyAre);
    Route(PlainMessage<"onDoubleClick">, listener.onDoubleClick, asTheyAre);
    Route(ObjectMessage<"onPress">, listener.onPress, asTheyAre);
    Route(ObjectMessage<"onLongPress">, listener.onLongPress, asTheyAre);
    Route(PlainMessage<"onKey">, listener.onKey, asTheyAre);
    Route(PlainMessage<"onDragStart">, listener.onDragStart, asTheyAre);
    // The script function gets two numbers in place of a vector: a drag by (3, -2) arrives as 3,
    // -2.
    Route(PlainMessage<"onDrag">, listener.onDrag, [](GameObject&, Vector2 way) { return std::tuple(way.x, way.y); });
    Route(PlainMessage<"onDragOver">, listener.onDragOver, asTheyAre);
    Route(PlainMessage<"onDragOut">, listener.onDragOut, asTheyAre);
    Route(PlainMessage<"onDragEnd">, listener.onDragEnd, asTheyAre);
}

void GUITouch::Listen(GUIKeyInputDeliver& relay)
{
    auto value = [](auto& control) { return std::tuple(control.GetValue()); };
    // Hands over the input control itself, whereas "onTextChange" hands over its value.
    Route(PlainMessage<"onSubmit">, relay.OnSubmitHandle, [](UIInput& input) { return std::tuple(&input); });
    Route(PlainMessage<"onTextChange">, relay.OnChangeHandle, value);
    Route(PlainMessage<"onToggle">, relay.OnToggleHandle, value);
    // Both kinds of toggle arrive under the same name, so a table needs one function for them.
    Route(PlainMessage<"onToggle">, relay.OnToggleExHandle, value);
    Route(PlainMessage<"onScroll">, relay.OnProgressBarHandle, value);
    Route(PlainMessage<"onSelect">, relay.OnPopupListHandle,
          [](UIPopupList& list) { return std::tuple(list.GetValue(), list.SelectIndex()); });
    Route(PlainMessage<"onSpringFinish">, relay.OnSpringPanelHandle,
          [](SpringPanel& spring, int type, const Vector3& position) {
              return std::tuple(&spring.Object(), type, position);
          });
    // The identity lets the function tell apart several tweeners on one widget.
    Route(PlainMessage<"onTweenerFinish">, relay.OnTweenerHandle,
          [](UITweener& tweener) { return std::tuple(tweener.identity); });
    Route(PlainMessage<"onPlayTweenFinish">, relay.OnPlayTweenHandle, [](UIPlayTween&) { return std::tuple(); });
}

}   // namespace ui
