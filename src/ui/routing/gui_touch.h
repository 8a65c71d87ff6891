#pragma once

#include "engine/toolkit/controls/ui_input.h"
#include "engine/toolkit/controls/ui_popup_list.h"
#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/scrolling/spring_panel.h"
#include "engine/toolkit/tweens/ui_play_tween.h"
#include "ui/controls/toolkit/ui_toggle_ex.h"
#include "ui/routing/message_table.h"

// What the router of a toolkit panel puts on each object that it hooks. A copy of such an object is not hooked.
namespace ui {

class GUIMsgHandler;

/// Turns the callbacks of the controls that its object has when it is first active into events that name the control.
class GUIKeyInputDeliver final : public Component
{
public:
    static void Describe(ClassRecord<GUIKeyInputDeliver>&) {}

    EventList<UIInput&> OnSubmitHandle, OnChangeHandle;
    EventList<UIToggle&> OnToggleHandle;
    EventList<UIToggleEx&> OnToggleExHandle;
    EventList<UIProgressBar&> OnProgressBarHandle;
    EventList<UIPopupList&> OnPopupListHandle;
    EventList<SpringPanel&, int, const Vector3&> OnSpringPanelHandle;
    EventList<UITweener&> OnTweenerHandle;
    EventList<UIPlayTween&> OnPlayTweenHandle;

private:
    void Created() override;

    template <class Control, class Owner>
    void Relay(Control* control, EventDelegates Owner::*callbacks, EventList<Control&> GUIKeyInputDeliver::*event);
};

/// Sends the events of its object's listener and relay to the router that owns the object.
class GUITouch final : public Component
{
public:
    static void Describe(ClassRecord<GUITouch>& c);

    Handle<GUIMsgHandler> msgHandler;   // none: unhooked

    /// Makes `router` the owner. Adds the listener and the relay where they are missing.
    void Hook(GUIMsgHandler& router);

private:
    void Listen(UIEventListener& listener);
    void Listen(GUIKeyInputDeliver& relay);
    /// `further` turns the event's arguments into a tuple of those that the function gets after the widget.
    template <class... A, class F>
    void Route(const Message& message, EventList<A...>& event, F further);

    // Each is subscribed to once, whoever the owner is.
    Handle<UIEventListener> m_listener;
    Handle<GUIKeyInputDeliver> m_relay;
};

}   // namespace ui
