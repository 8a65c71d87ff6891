/*
 * Passes what happens to a control on to lists of subscribers, with the listener's own object as
 * the first argument. QGUIEventListenner forwards events only while its control is usable.
 * OtherEventListenner hooks itself in Created to the value events of the controls it finds, and
 * makes no such test. QGUIBtnOnClickEventLogic has no subscribers and just switches an object on
 * and off.
 */
#include "ui/routing/event_listeners.h"

#include "engine/canvas/controls/dropdown.h"
#include "engine/canvas/controls/input_field.h"
#include "engine/canvas/controls/scroll_bar.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/slider.h"
#include "engine/canvas/controls/toggle.h"
#include "engine/toolkit/tweens/ui_play_tween.h"
#include "ui/routing/qgui_msg_handler.h"
#include "ui/widgets/toggle_ext.h"

namespace ui {

void QGUIEventListenner::Describe(ClassRecord<QGUIEventListenner>& c)
{
    c.Property("MsgHandler", &QGUIEventListenner::TouchedMsgHandler);
    c.Property("CurSelectable", &QGUIEventListenner::mCurSelectableComponent);
}

bool QGUIEventListenner::CheckNeedHideEvent() const
{
    // A listener whose mCurSelectableComponent was never set forwards nothing.
    const Selectable* control = mCurSelectableComponent.Get();
    return !control || !control->IsInteractable() || !control->IsEnabled();
}

void QGUIEventListenner::Forward(const UIEventHandler& list) const
{
    if (!CheckNeedHideEvent())
        list(Object());
}

void QGUIEventListenner::Forward(const UIDragEventHandlerDetail& list, const PointerEventData& data) const
{
    if (!CheckNeedHideEvent())
        list(Object(), data.delta, data.position);
}

void QGUIEventListenner::Forward(const UIEventHandler& list, const UIDragEventHandlerDetail& detail,
                                 const PointerEventData& data) const
{
    // Tested once for both lists: if a handler of the first disables the control, the second is
    // still called. It is skipped only when the listener was destroyed in between.
    if (CheckNeedHideEvent())
        return;
    list(Object());
    if (!IsDestroyed())
        detail(Object(), data.delta, data.position);
}

template <class Control, class E, class V>
bool OtherEventListenner::Relay(E event, Delegate<V> OtherEventListenner::*list)
{
    // The control may outlive this listener, so the handler added below holds it by Handle. It
    // gets the list as a pointer to member and looks it up in the live listener at each call.
    Control* control = Object().Get<Control>();
    if (!control)
        return false;
    (control->*event)->Add([self = Handle(this), list](V value) {
        if (self)
            (self.Get()->*list)(self->Object(), value);
    });
    return true;
}

void OtherEventListenner::Created()
{
    using Self = OtherEventListenner;
    Relay<InputField>(&InputField::onValueChanged, &Self::inputvalueChangeAction);
    Relay<InputField>(&InputField::onEndEdit, &Self::inputeditEndAction);
    // Both feed the same list, so ToggleExt is tried only when there is no Toggle.
    if (!Relay<Toggle>(&Toggle::onValueChanged, &Self::togglevalueChangeAction))
        Relay<ToggleExt>(&ToggleExt::onValueChanged, &Self::togglevalueChangeAction);
    Relay<ScrollBar>(&ScrollBar::onValueChanged, &Self::scrollbarvalueChangeAction);
    Relay<Slider>(&Slider::onValueChanged, &Self::slidervalueChangeAction);
    Relay<Dropdown>(&Dropdown::onValueChanged, &Self::dropdownvalueChangeAction);
    Relay<ScrollView>(&ScrollView::onValueChanged, &Self::scrollrectvalueChangeAction);
    if (UIPlayTween* player = Object().Get<UIPlayTween>())
        player->onFinished.Add({*this, &Self::RelayPlayTween});
}

void QGUIBtnOnClickEventLogic::Describe(ClassRecord<QGUIBtnOnClickEventLogic>& c)
{
    c.Field("m_click_fx", &QGUIBtnOnClickEventLogic::m_click_fx);
}

void QGUIBtnOnClickEventLogic::Disabled()
{
    // Without this test, an m_click_fx that something else had switched on would go off here.
    if (m_isShown)   // what is inactive isn't told that the pointer is up
        Show(false);
}

void QGUIBtnOnClickEventLogic::Show(bool shown)
{
    m_isShown = shown;
    if (m_click_fx)
        m_click_fx->SetActive(shown);
}

}   // namespace ui
