#pragma once

#include "engine/canvas/controls/selectable.h"
#include "ui/routing/delegate.h"

// What a panel's router puts on its controls to hear of their events. Listeners call no scripts themselves, and a copy
// of one has no subscribers.
namespace ui {

class QGUIMsgHandler;

using UIEventHandler = Delegate<>;
/// With the pointer's movement since its last event, and its position, in pixels.
using UIDragEventHandlerDetail = Delegate<Vector2, Vector2>;
using StrValueChangeAction = Delegate<const std::string&>;
using BoolValueChangeAction = Delegate<bool>;
using FloatValueChangeAction = Delegate<float>;
using IntValueChangeAction = Delegate<int>;
using RectValueChangeAction = Delegate<Vector2>;

/// Forwards the pointer, selection and navigation events of a control.
class QGUIEventListenner : public Component,
                           public PointerClickHandler,
                           public PointerDownHandler,
                           public PointerUpHandler,
                           public PointerEnterHandler,
                           public PointerExitHandler,
                           public SelectHandler,
                           public DeselectHandler,
                           public MoveHandler,
                           public SubmitHandler,
                           public CancelHandler
{
public:
    static void Describe(ClassRecord<QGUIEventListenner>& c);

    Handle<QGUIMsgHandler> TouchedMsgHandler;   // its owner
    Handle<Selectable> mCurSelectableComponent;

    UIEventHandler onClick, onDown, onUp, onEnter, onExit;
    UIDragEventHandlerDetail onDownDetail, onUpDetail;   // right after onDown and onUp
    UIEventHandler onSelect, onDeSelect, onMove, onSubmit, onCancel;
    // Only a QGUIDragEventListenner calls these.
    UIDragEventHandlerDetail onBeginDrag, onDrag, onEndDrag;
    UIEventHandler onDrop, onScroll, onUpdateSelected, onInitializePotentialDrag;

    /// Whether events are dropped: the control is missing, disabled or not interactable.
    bool CheckNeedHideEvent() const;

    void OnPointerClick(PointerEventData&) override { Forward(onClick); }
    void OnPointerDown(PointerEventData& data) override { Forward(onDown, onDownDetail, data); }
    void OnPointerUp(PointerEventData& data) override { Forward(onUp, onUpDetail, data); }
    void OnPointerEnter(PointerEventData&) override { Forward(onEnter); }
    void OnPointerExit(PointerEventData&) override { Forward(onExit); }
    void OnSelect(BaseEventData&) override { Forward(onSelect); }
    void OnDeselect(BaseEventData&) override { Forward(onDeSelect); }
    void OnMove(AxisEventData&) override { Forward(onMove); }
    void OnSubmit(BaseEventData&) override { Forward(onSubmit); }
    void OnCancel(BaseEventData&) override { Forward(onCancel); }

protected:
    void Forward(const UIEventHandler& list) const;
    void Forward(const UIDragEventHandlerDetail& list, const PointerEventData& data) const;
    void Forward(const UIEventHandler& list, const UIDragEventHandlerDetail& detail,
                 const PointerEventData& data) const;
};

/// Forwards drags, drops and the wheel too, and so keeps them from a scroll view above it.
class QGUIDragEventListenner final : public QGUIEventListenner,
                                     public InitializePotentialDragHandler,
                                     public BeginDragHandler,
                                     public DragHandler,
                                     public EndDragHandler,
                                     public DropHandler,
                                     public ScrollHandler,
                                     public UpdateSelectedHandler
{
public:
    static void Describe(ClassRecord<QGUIDragEventListenner>& c) { c.Parent<QGUIEventListenner>(); }

    void OnInitializePotentialDrag(PointerEventData&) override { Forward(onInitializePotentialDrag); }
    void OnBeginDrag(PointerEventData& data) override { Forward(onBeginDrag, data); }
    void OnDrag(PointerEventData& data) override { Forward(onDrag, data); }
    void OnEndDrag(PointerEventData& data) override { Forward(onEndDrag, data); }
    void OnDrop(PointerEventData&) override { Forward(onDrop); }
    void OnScroll(PointerEventData&) override { Forward(onScroll); }
    void OnUpdateSelected(BaseEventData&) override { Forward(onUpdateSelected); }
};

/// Forwards the value changes of the controls that its object has when it is first active, usable or not.
class OtherEventListenner final : public Component
{
public:
    static void Describe(ClassRecord<OtherEventListenner>&) {}

    StrValueChangeAction inputvalueChangeAction, inputeditEndAction;
    BoolValueChangeAction togglevalueChangeAction;   // of a Toggle, else of a ToggleExt
    FloatValueChangeAction scrollbarvalueChangeAction, slidervalueChangeAction;
    IntValueChangeAction dropdownvalueChangeAction;
    RectValueChangeAction scrollrectvalueChangeAction;   // the normalised position
    UIEventHandler OnPlayTweenHandle;                    // a UIPlayTween has finished

private:
    void Created() override;

    /// False when the object has no such control.
    template <class Control, class E, class V>
    bool Relay(E event, Delegate<V> OtherEventListenner::*list);
    void RelayPlayTween() { OnPlayTweenHandle(Object()); }
};

/// Shows an object while a pointer is down on its own.
class QGUIBtnOnClickEventLogic final : public Component,
                                       public PointerClickHandler,
                                       public PointerDownHandler,
                                       public PointerUpHandler
{
public:
    static void Describe(ClassRecord<QGUIBtnOnClickEventLogic>& c);

    Handle<GameObject> m_click_fx;

    void OnPointerClick(PointerEventData&) override {}   // keeps the click from the ancestors
    void OnPointerDown(PointerEventData&) override { Show(true); }
    void OnPointerUp(PointerEventData&) override { Show(false); }

private:
    void Disabled() override;
    void Show(bool shown);

    bool m_isShown = false;
};

}   // namespace ui
