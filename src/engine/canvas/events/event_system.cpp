/*
 * Turns the frame's input into calls on handler components. RunCurrent is the entry: it ends the
 * presses of a system that has stopped being current or was destroyed, then lets the newest
 * enabled one run the keys, the mouse and the fingers, in that order. The mouse and finger steps
 * raycast for the graphic under the pointer and pass it to Pointer objects, which keep the press
 * and hover state and send the events; keys go straight to the selected object.
 */
#include "engine/canvas/events/event_system.h"

#include "engine/canvas/events/pointer.h"
#include "engine/canvas/graphics/graphic.h"

namespace engine {

namespace {

/// The enabled ones, the newest last.
std::vector<EventSystem*>& EventSystems()
{
    // Allocated once and not freed, so a system that is disabled while the program's statics are
    // being destroyed still finds the list.
    static auto& systems = *new std::vector<EventSystem*>;
    return systems;
}

/// Of destroyed systems: their presses end in the next frame.
std::vector<std::shared_ptr<Pointer>>& OrphanedPointers()
{
    static auto& pointers = *new std::vector<std::shared_ptr<Pointer>>;
    return pointers;
}

MoveDirection DirectionOf(Vector2 move)
{
    // The longer axis wins and a tie goes to the vertical: (-0.8, 0.3) gives Left, (0.5, 0.5)
    // gives Up. RunKeys rules out a zero move before it asks.
    if (std::abs(move.x) > std::abs(move.y))
        return move.x < 0 ? MoveDirection::Left : MoveDirection::Right;
    return move.y < 0 ? MoveDirection::Down : MoveDirection::Up;
}

}   // namespace

void EventSystem::Describe(ClassRecord<EventSystem>& c)
{
    c.StaticProperty("current", &EventSystem::Current);
    c.Computed("selectedObject", &EventSystem::Selected, &EventSystem::SetSelected);
    // Without an id this asks about -1, the left mouse button.
    c.Method("IsPointerOverUi", [](EventSystem&, std::optional<int> id) { return Input::IsOverUi(id.value_or(-1)); });
    c.Method("RaycastAll", [](EventSystem&, Vector2 screenPoint) {
        std::vector<GameObject*> objects;
        for (const GraphicHit& hit : RaycastAll(screenPoint)) {
            if (hit.graphic)
                objects.push_back(&hit.graphic->Object());
        }
        return objects;
    });
}

EventSystem::EventSystem()
{
    // Buttons 0, 1 and 2 get the ids -1, -2 and -3. RunMouse relies on this order when it takes
    // the front as the left button.
    for (int button = 0; button < 3; ++button)
        m_mouse.push_back(std::make_shared<Pointer>(-1 - button, static_cast<MouseButton>(button)));
}

EventSystem::~EventSystem() = default;

void EventSystem::Enabled()
{
    EventSystems().push_back(this);
    // Taken anew, so that movement made while the system was disabled doesn't show up as the first
    // delta.
    m_mousePosition = Input::MousePosition();
}

void EventSystem::Disabled()
{
    std::erase(EventSystems(), this);
}

void EventSystem::Destroyed()
{
    // The pointers are shared and so outlive the system. The next RunCurrent calls Leave on each,
    // which sends the ups, drag ends and exits still owed.
    std::ranges::copy(m_fingers, std::back_inserter(OrphanedPointers()));
    std::ranges::copy(m_mouse, std::back_inserter(OrphanedPointers()));
}

EventSystem* EventSystem::Current()
{
    return EventSystems().empty() ? nullptr : EventSystems().back();
}

void EventSystem::SetSelected(GameObject* object)
{
    // A handle, because a deselect handler may destroy the object before it is selected.
    const Handle<GameObject> wanted = object;
    if (object == m_selected.Get())
        return;
    BaseEventData data;
    // m_selected is emptied before the event goes out, so a handler that calls SetSelected itself
    // can be noticed below, and its choice wins.
    SendEvent(std::exchange(m_selected, {}).Get(), &DeselectHandler::OnDeselect, data);
    if (m_selected)   // a handler has chosen another one
        return;
    m_selected = wanted;
    SendEvent(wanted.Get(), &SelectHandler::OnSelect, data);
}

std::vector<GraphicHit> EventSystem::RaycastAll(Vector2 screenPoint)
{
    std::vector<GraphicHit> hits;
    CanvasUpdate::Raycast(screenPoint, hits);
    return hits;
}

GraphicHit EventSystem::Raycast(Vector2 screenPoint)
{
    // The vector is moved out for the call and put back afterwards. Its capacity is reused, and a
    // nested call would find an empty vector instead of sharing this one.
    static auto& spare = *new std::vector<GraphicHit>;
    std::vector<GraphicHit> hits = std::move(spare);
    hits.clear();
    CanvasUpdate::Raycast(screenPoint, hits, 1);
    const GraphicHit first = hits.empty() ? GraphicHit() : hits.front();
    spare = std::move(hits);
    return first;
}

bool EventSystem::IsOverUi(Vector2 screenPoint)
{
    return Current() && Raycast(screenPoint).graphic;
}

void EventSystem::RunCurrent()
{
    // One that no longer works ends its presses. A system that a handler destroys keeps its memory for the frame.
    static Handle<EventSystem> last;
    // A living system that was disabled or overtaken by a newer one is cancelled here; the
    // pointers of destroyed ones are in the orphan list.
    if (last && last.Get() != Current())
        last->CancelPointers();
    // The list is emptied before the loop, since a handler called by Leave may destroy another
    // system and add to it. Those pointers wait for the next frame.
    for (const auto& pointer : std::exchange(OrphanedPointers(), {}))
        pointer->Leave();
    EventSystem* system = Current();
    last = system;
    if (!system)
        return;
    if (!Input::Touches().empty() || Input::IsAnyHeld() || system->m_mouseHovers)
        CanvasUpdate::UpdatePlaces();
    BaseEventData data;
    SendEvent(system->Selected(), &UpdateSelectedHandler::OnUpdateSelected, data);
    system->RunKeys();
    system->RunMouse();
    system->RunFingers();
}

void EventSystem::CancelPointers()
{
    // A finger still on the screen is forgotten here, and RunFingers then ignores it until a new
    // touch begins.
    for (const auto& finger : std::exchange(m_fingers, {}))
        finger->Leave();
    for (const auto& button : m_mouse)
        button->Leave();
    m_mouseHovers = false;
}

void EventSystem::RunFingers()
{
    // Drops the pointers whose touch is gone. An id that shows up again as Began is a new touch,
    // so its old pointer ends here and the loop below makes another.
    for (std::size_t i = 0; i < m_fingers.size();) {
        const auto touch = std::ranges::find(Input::Touches(), m_fingers[i]->Data().pointerId, &Touch::fingerId);
        if (touch != Input::Touches().end() && touch->phase != TouchPhase::Began) {
            ++i;
            continue;
        }
        m_fingers[i]->Leave();   // it has vanished
        m_fingers.erase(m_fingers.begin() + static_cast<std::ptrdiff_t>(i));
    }
    for (std::size_t i = 0; i < Input::Touches().size(); ++i) {
        const Touch touch = Input::Touches()[i];
        if (touch.phase == TouchPhase::Began)
            m_fingers.push_back(std::make_shared<Pointer>(touch.fingerId, MouseButton::Left));
        const auto found = std::ranges::find(m_fingers, touch.fingerId, [](auto& f) { return f->Data().pointerId; });
        if (found == m_fingers.end())
            continue;   // it was down before this system worked
        Pointer& finger = **found;
        finger.MoveTo(touch.position, touch.deltaPosition, Raycast(touch.position));
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled) {
            // Must come before Leave, which would end the press as cancelled and so without a
            // click.
            finger.Release(touch.phase == TouchPhase::Canceled);
            finger.Leave();
            m_fingers.erase(found);
            continue;
        }
        finger.Hover();
        touch.phase == TouchPhase::Began ? finger.Press(*this) : finger.Drag();
    }
}

void EventSystem::RunMouse()
{
    // The stored position is replaced even when touches end the method below, so movement made
    // during a touch doesn't add up into a later delta.
    const Vector2 position = Input::MousePosition(), delta = position - std::exchange(m_mousePosition, position);
    if (!Input::Touches().empty()) {
        for (const auto& button : m_mouse)
            button->Leave();
        m_mouseHovers = false;
        return;
    }
    const bool isUsed = Input::Wheel() != 0 || std::ranges::any_of(m_mouse, [](auto& button) {
                            return Input::WentDown(button->Data().button);
                        });
    // Stays set until a touch or CancelPointers clears it. A click or the wheel sets it at once;
    // movement alone does so only while the mouse doesn't follow a finger.
    m_mouseHovers |= isUsed || (!Identical(delta, {}) && !Input::MouseFollowsFinger());
    if (!m_mouseHovers)
        return;

    const GraphicHit hit = Raycast(position);
    for (const auto& button : m_mouse)
        button->MoveTo(position, delta, hit);
    Pointer& left = *m_mouse.front();
    // Only the left pointer hovers, so an object hears one enter for the mouse and not one for
    // each button.
    left.Hover();
    for (const auto& button : m_mouse) {
        // A button that is up gets Release in every frame, which does nothing without an open
        // press. If it is up but didn't go up in this frame, the press ends as cancelled.
        const MouseButton which = button->Data().button;
        if (Input::WentDown(which))
            button->Press(*this);
        else if (Input::IsHeld(which))
            button->Drag();
        else
            button->Release(!Input::WentUp(which));
    }
    left.Data().scrollDelta = {0, Input::Wheel()};
    if (Input::Wheel() != 0)
        SendEventUpwards(left.Data().pointerEnter.Get(), &ScrollHandler::OnScroll, left.Data());
}

void EventSystem::RunKeys()
{
    if (!m_selected)
        return;
    if (const Vector2 move = Input::MenuMove(); !Identical(move, {})) {
        AxisEventData data;
        data.moveVector = move;
        data.moveDir = DirectionOf(move);
        SendEvent(Selected(), &MoveHandler::OnMove, data);
    }
    // Selected() is read again for each event: when the move handler selects another object, that
    // one gets the submit.
    BaseEventData data;
    if (Input::ButtonWentDown("Submit"))
        SendEvent(Selected(), &SubmitHandler::OnSubmit, data);
    if (Input::ButtonWentDown("Cancel"))
        SendEvent(Selected(), &CancelHandler::OnCancel, data);
}

}   // namespace engine
