/*
 * Keeps the state of one pointer and turns its changes into events. MoveTo comes first in a frame
 * and only stores where the pointer is and what lies under it; Hover, Press, Drag and Release then
 * work from that shared data. Press chooses the targets that Drag and Release use, and Leave ends
 * whatever is still open.
 */
#include "engine/canvas/events/pointer.h"

#include "engine/canvas/graphics/graphic.h"

namespace engine {

Pointer::Pointer(int id, MouseButton button) : m_data(std::make_shared<PointerEventData>())
{
    m_data->pointerId = id;
    m_data->button = button;
}

void Pointer::MoveTo(Vector2 position, Vector2 delta, const GraphicHit& hit)
{
    m_data->position = position;
    m_data->delta = delta;
    m_data->pointerEnter = hit.graphic ? &hit.graphic->Object() : nullptr;
    m_data->enterEventCamera = hit.camera;
}

void Pointer::Hover()
{
    // The old chain goes to m_before and the new one is built in m_entered. Moving from a child A
    // to its sibling B sends exit to A and enter to B; their parent is in both chains and hears
    // nothing.
    m_before.swap(m_entered);
    m_entered.clear();
    for (GameObject* object = m_data->pointerEnter.Get(); object; object = object->Parent())
        m_entered.push_back(object);
    for (const Handle<GameObject>& object : m_before) {
        if (std::ranges::count(m_entered, object) == 0)
            SendEvent(object.Get(), &PointerExitHandler::OnPointerExit, *m_data);
    }
    for (const Handle<GameObject>& object : m_entered) {
        if (std::ranges::count(m_before, object) == 0)
            SendEvent(object.Get(), &PointerEnterHandler::OnPointerEnter, *m_data);
    }
}

void Pointer::Press(EventSystem& system)
{
    PointerEventData& data = *m_data;
    m_isPressed = true;
    data.pressPosition = data.position;
    data.pressEventCamera = data.enterEventCamera;
    data.eligibleForClick = data.useDragThreshold = true;
    data.dragging = false;

    const Handle<GameObject> hit = data.pointerEnter;
    // A press outside the selected object clears the selection. Nothing new is selected here.
    if (FindHandler<SelectHandler>(hit.Get()) != system.Selected())
        system.SetSelected(nullptr);
    m_clickTarget = FindHandler<PointerClickHandler>(hit.Get());
    GameObject* taker = FindHandler<PointerDownHandler>(hit.Get());
    // An object that takes only clicks, or else only ups, still counts as pressed.
    data.pointerPress = taker ? taker : m_clickTarget ? m_clickTarget.Get() : FindHandler<PointerUpHandler>(hit.Get());
    SendEvent(taker, &PointerDownHandler::OnPointerDown, data);
    data.pointerDrag = FindHandler<DragHandler>(hit.Get());
    SendEvent(data.pointerDrag.Get(), &InitializePotentialDragHandler::OnInitializePotentialDrag, data);
}

void Pointer::Drag()
{
    PointerEventData& data = *m_data;
    if (!m_isPressed || !data.pointerDrag || Identical(data.delta, {}))
        return;
    if (!data.dragging) {
        // With the threshold on, 9 pixels from the press send nothing and 10 begin the drag.
        if (data.useDragThreshold && Distance(data.position, data.pressPosition) < EventSystem::DragThreshold)
            return;
        SendEvent(data.pointerDrag.Get(), &BeginDragHandler::OnBeginDrag, data);
        data.dragging = true;
    }
    data.eligibleForClick &= m_clickTarget == data.pointerDrag;
    // Later frames of the drag come here with pointerPress already empty, and sending to null does
    // nothing, so the up goes out once.
    if (data.pointerPress != data.pointerDrag) {
        data.eligibleForClick = false;
        SendEvent(std::exchange(data.pointerPress, {}).Get(), &PointerUpHandler::OnPointerUp, data);
    }
    SendEvent(data.pointerDrag.Get(), &DragHandler::OnDrag, data);
}

void Pointer::Release(bool isCanceled)
{
    PointerEventData& data = *m_data;
    // Cleared before any handler runs, so a Leave that follows sends nothing more for this press.
    if (!std::exchange(m_isPressed, false))
        return;
    data.eligibleForClick &= !isCanceled;
    SendEvent(data.pointerPress.Get(), &PointerUpHandler::OnPointerUp, data);
    GameObject* under = data.pointerEnter.Get();
    if (data.eligibleForClick && m_clickTarget && FindHandler<PointerClickHandler>(under) == m_clickTarget.Get())
        SendEvent(m_clickTarget.Get(), &PointerClickHandler::OnPointerClick, data);
    else if (data.dragging && !isCanceled)
        SendEventUpwards(under, &DropHandler::OnDrop, data);
    if (data.dragging)
        SendEvent(data.pointerDrag.Get(), &EndDragHandler::OnEndDrag, data);
    data.pointerPress = data.pointerDrag = nullptr;
    data.dragging = data.eligibleForClick = false;
}

void Pointer::Leave()
{
    Release(true);
    // With nothing under the pointer Hover builds an empty chain, so all that was entered gets its
    // exit.
    m_data->pointerEnter = nullptr;
    Hover();
}

}   // namespace engine
