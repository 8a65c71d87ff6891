#pragma once

#include "engine/canvas/events/event_data.h"
#include "engine/core/log.h"

// A component gets an event by deriving from its handler too:
//
//     class Door final : public Component, public PointerClickHandler
//     {
//         void OnPointerClick(PointerEventData& data) override;
//     };
//
// Every enabled component of the object that has the handler is called, in their order.
namespace engine {

// To the object that was hit, else to its nearest ancestor that has such a handler.

struct PointerDownHandler
{
    virtual void OnPointerDown(PointerEventData& data) = 0;
};
/// To the object that took the press.
struct PointerUpHandler
{
    virtual void OnPointerUp(PointerEventData& data) = 0;
};
struct PointerClickHandler
{
    virtual void OnPointerClick(PointerEventData& data) = 0;
};
/// Something that was dragged is let go over it.
struct DropHandler
{
    virtual void OnDrop(PointerEventData& data) = 0;
};
struct ScrollHandler
{
    virtual void OnScroll(PointerEventData& data) = 0;
};

// To the object under the pointer and all its ancestors.

struct PointerEnterHandler
{
    virtual void OnPointerEnter(PointerEventData& data) = 0;
};
struct PointerExitHandler
{
    virtual void OnPointerExit(PointerEventData& data) = 0;
};

// All four go to the nearest object that has a DragHandler.

/// At the press.
struct InitializePotentialDragHandler
{
    virtual void OnInitializePotentialDrag(PointerEventData& data) = 0;
};
struct BeginDragHandler
{
    virtual void OnBeginDrag(PointerEventData& data) = 0;
};
/// In every frame in which the pointer moves.
struct DragHandler
{
    virtual void OnDrag(PointerEventData& data) = 0;
};
struct EndDragHandler
{
    virtual void OnEndDrag(PointerEventData& data) = 0;
};

// To the selected object.

/// Objects with one can be selected by a press.
struct SelectHandler
{
    virtual void OnSelect(BaseEventData& data) = 0;
};
struct DeselectHandler
{
    virtual void OnDeselect(BaseEventData& data) = 0;
};
/// In every frame.
struct UpdateSelectedHandler
{
    virtual void OnUpdateSelected(BaseEventData& data) = 0;
};
struct MoveHandler
{
    virtual void OnMove(AxisEventData& data) = 0;
};
struct SubmitHandler
{
    virtual void OnSubmit(BaseEventData& data) = 0;
};
struct CancelHandler
{
    virtual void OnCancel(BaseEventData& data) = 0;
};

template <class H>
bool HasHandler(const GameObject& object)
{
    return object.IsActive() && std::ranges::any_of(object.Components(), [](Component* component) {
               return component->IsEnabled() && dynamic_cast<H*>(component);
           });
}

/// The object or its nearest ancestor that has the handler; null when there is none.
template <class H>
GameObject* FindHandler(GameObject* object)
{
    while (object && !HasHandler<H>(*object))
        object = object->Parent();
    return object;
}

/// Whether the event begins what a later one ends. An object that is switched off doesn't hear of that end.
template <class H>
constexpr bool IsBeginning = std::is_same_v<H, PointerDownHandler> || std::is_same_v<H, PointerEnterHandler> ||
                             std::is_same_v<H, BeginDragHandler> || std::is_same_v<H, SelectHandler>;

/// `SendEvent(object, &DragHandler::OnDrag, data)`: to this object alone; null does nothing. What a handler throws is
/// logged. It may destroy or switch off anything; those that it adds aren't called. When it switches the object off, as a
/// button does that closes its own window, the other handlers still hear of a click, but not of a beginning.
template <class H, class D>
void SendEvent(GameObject* object, void (H::*method)(D&), std::type_identity_t<D>& data)
{
    static auto& due = *new std::vector<Handle<Component>>;   // a stack: handlers send events too
    if (!object)
        return;
    const std::size_t first = due.size();
    for (Component* component : object->Components()) {
        if (component->IsActiveAndEnabled() && dynamic_cast<H*>(component))
            due.push_back(component);
    }
    for (std::size_t i = first, end = due.size(); i < end; ++i) {
        Component* component = due[i].Get();
        if (component && (IsBeginning<H> ? component->IsActiveAndEnabled() : component->IsEnabled()))
            RunLogged([&] { (dynamic_cast<H*>(component)->*method)(data); });
    }
    due.resize(first);
}

/// To the object that FindHandler gives, which is returned.
template <class H, class D>
Handle<GameObject> SendEventUpwards(GameObject* object, void (H::*method)(D&), std::type_identity_t<D>& data)
{
    const Handle<GameObject> taker = FindHandler<H>(object);
    SendEvent(taker.Get(), method, data);
    return taker;
}

}   // namespace engine
