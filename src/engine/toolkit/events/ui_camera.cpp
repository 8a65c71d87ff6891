/*
 * Turns keys, mouse and fingers into messages to scene objects, once a frame through RunEvents. A
 * touch is first moved to its new position and to the object that Raycast finds there, then
 * pressed, held or released; DragTouch, HoldTouch and ReleaseTouch work from what PressTouch
 * recorded. All of it shares one EventState, which also answers the static queries about camera,
 * position and selection. Receivers may change that state or destroy objects in the middle of a
 * step, so objects are kept as handles and state is written before the message about it goes out.
 */
#include "engine/toolkit/events/ui_camera.h"

#include "engine/core/frame.h"
#include "engine/input/input.h"
#include "engine/toolkit/events/hit_test.h"

namespace engine {

namespace {

constexpr float longPressStart = 0.2f;   // seconds of real time
constexpr float longPressEnd = 0.5f;
constexpr float doubleClickTime = 0.35f;

struct EventState
{
    std::vector<UICamera*> cameras;   // the enabled ones
    std::vector<UITouch> fingers;     // a lifted one stays for as long as its next click would be a double one
    std::array<UITouch, 3> buttons;
    Vector2 mousePosition;
    bool mouseIsUsed = false;   // it has moved or clicked since the last finger
    Handle<GameObject> hovered;
    Handle<GameObject> selected;

    const UITouch* touch = nullptr;
    Handle<UICamera> camera;
    Vector2 position;
};

EventState& Events()
{
    // The state is not destroyed at exit, so it can still be used while other static objects go.
    static EventState& state = *new EventState;
    return state;
}

template <class... A>
void Send(const Handle<GameObject>& target, std::string_view message, const A&... arguments)
{
    if (target && target->IsActive()) {
        const std::array<Value, sizeof...(A)> values{Value(arguments)...};
        target->SendMessage(message, values);
    }
}

/// Makes a touch the current one for as long as it lives.
class TouchScope
{
public:
    explicit TouchScope(const UITouch& touch)
    {
        EventState& state = Events();
        state.touch = &touch;
        state.position = touch.position;
        // While a touch is down its camera is the one it was pressed in, even over another.
        // Without a camera the last one stays.
        if (const Handle<UICamera> camera = touch.isDown ? touch.pressed.camera : touch.under.camera)
            state.camera = camera;
    }
    TouchScope(const TouchScope&) = delete;
    // This sets null and does not restore an earlier touch, so scopes must not be nested.
    ~TouchScope() { Events().touch = nullptr; }
};

void PressTouch(UITouch& touch)
{
    // Everything a former press left is reset before OnPress goes out, since the handler may ask
    // about the touch. clickTime alone is kept, as the double click needs it.
    touch.pressed = touch.under;
    touch.draggedOver = touch.under.object;
    touch.totalDelta = {};
    touch.pressTime = Time::UnscaledNow();
    touch.isDown = touch.isClickPending = true;
    touch.isDragging = touch.longPressStarted = touch.longPressFinished = false;

    const TouchScope scope(touch);
    const Handle<GameObject> selected = Events().selected;
    Send(touch.pressed.object, "OnPress", true);
    if (Events().selected == selected)   // else a handler has chosen
        UICamera::SetSelected(touch.pressed.object.Get());
}

void DragTouch(UITouch& touch, Vector2 delta)
{
    const Handle<GameObject>& dragged = touch.pressed.object;
    touch.totalDelta += delta;
    if (!touch.isDragging) {
        // Movement below the threshold adds up in silence. With two steps of 6 pixels to the
        // right, the first is withheld and the second starts the drag with an OnDrag of 12.
        if (touch.totalDelta.Length() < UICamera::DragThreshold)
            return;
        touch.isDragging = true;
        touch.isClickPending = false;
        delta = touch.totalDelta;   // the deltas add up to the finger's way
        Send(dragged, "OnDragStart");
    }
    if (!Identical(delta, {}))
        Send(dragged, "OnDrag", Value::Components{{delta.x, delta.y, 0, 0}, 2});
    // PressTouch has set draggedOver to the pressed object, so the first message from here is an
    // OnDragOut to that object when the touch leaves it.
    if (!dragged || touch.draggedOver == touch.under.object)
        return;
    Send(std::exchange(touch.draggedOver, touch.under.object), "OnDragOut", ObjectRef::Weak(dragged.Get()));
    // OnDragOut may have destroyed the dragged object.
    if (dragged)
        Send(touch.draggedOver, "OnDragOver", ObjectRef::Weak(dragged.Get()));
}

/// Takes the touch to a place, and drags what it holds.
void MoveTouch(UITouch& touch, Vector2 position, const UIHit& under)
{
    // The position is kept up even while nothing is held, so a press does not begin with an old
    // distance.
    const Vector2 delta = position - std::exchange(touch.position, position);
    touch.under = under;
    if (touch.isDown) {
        const TouchScope scope(touch);
        DragTouch(touch, delta);
    }
}

void HoldTouch(UITouch& touch)
{
    if (!touch.isDown || !(touch.under.object == touch.pressed.object || touch.isClickPending))
        return;
    const TouchScope scope(touch);
    const float held = Time::UnscaledNow() - touch.pressTime;
    // The exchanges send each message once a press. If a slow frame takes the time from 0.1 to 0.6
    // seconds, both go out in one call, false first.
    if (held > longPressStart && !std::exchange(touch.longPressStarted, true))
        Send(touch.pressed.object, "OnLongPress", false);
    if (held > longPressEnd && !std::exchange(touch.longPressFinished, true))
        Send(touch.pressed.object, "OnLongPress", true);
}

bool HasJustClicked(const UITouch& touch)
{
    return touch.clickTime >= 0 && Time::UnscaledNow() - touch.clickTime < doubleClickTime;
}

void ReleaseTouch(UITouch& touch, bool isCanceled)
{
    if (!touch.isDown)
        return;
    // The scope must come before isDown is cleared, because it picks the camera of the press by
    // it.
    const TouchScope scope(touch);
    const Handle<GameObject>& object = touch.pressed.object;
    touch.isDown = false;
    touch.isClickPending &= !isCanceled;
    if (touch.isDragging)
        Send(object, "OnDragEnd");
    Send(object, "OnPress", false);
    if (!touch.isClickPending || !object)
        return;
    // Asked before clickTime is overwritten. Clicks at 1.0, 1.3 and 1.6 seconds make both the
    // second and the third a double click.
    const bool isDouble = HasJustClicked(touch);
    touch.clickTime = Time::UnscaledNow();
    Send(object, "OnClick");
    if (isDouble)
        Send(object, "OnDoubleClick");
}

void HoverOver(const Handle<GameObject>& object)
{
    Handle<GameObject>& hovered = Events().hovered;
    if (hovered == object)
        return;
    Send(std::exchange(hovered, object), "OnHover", false);
    Send(object, "OnHover", true);
}

void RunFingers()
{
    std::vector<UITouch>& fingers = Events().fingers;
    for (UITouch& finger : fingers) {
        const auto touch = std::ranges::find(Input::Touches(), finger.id, &Touch::fingerId);
        if (touch == Input::Touches().end() || touch->phase == TouchPhase::Began)
            ReleaseTouch(finger, true);   // it has vanished
    }
    std::erase_if(fingers, [](const UITouch& finger) { return !finger.isDown && !HasJustClicked(finger); });

    for (std::size_t i = 0; i < Input::Touches().size(); ++i) {
        const Touch touch = Input::Touches()[i];
        auto finger = std::ranges::find(fingers, touch.fingerId, &UITouch::id);
        if (finger == fingers.end()) {
            finger = fingers.emplace(fingers.end());
            finger->id = touch.fingerId;
        }
        // A finger that was pressed on nothing, or whose object was destroyed, is dropped without
        // a raycast and sends nothing until it begins anew.
        if (touch.phase != TouchPhase::Began && !(finger->isDown && finger->pressed.object))
            finger->isDown = false;   // it holds nothing
        else
            MoveTouch(*finger, touch.position, UICamera::Raycast(touch.position));

        if (touch.phase == TouchPhase::Began)
            PressTouch(*finger);
        else if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled)
            ReleaseTouch(*finger, touch.phase == TouchPhase::Canceled);
        else
            HoldTouch(*finger);
    }
}

void LeaveMouse()
{
    for (UITouch& button : Events().buttons)
        ReleaseTouch(button, true);
    Events().mouseIsUsed = false;
    HoverOver({});
}

void RunMouse()
{
    EventState& state = Events();
    const Vector2 position = Input::MousePosition();
    // Stored before the fingers are checked, so what the pointer did during a touch does not count
    // as mouse movement later.
    const bool hasMoved = !Identical(position, std::exchange(state.mousePosition, position));
    if (!Input::Touches().empty())
        return LeaveMouse();
    state.mouseIsUsed |= (hasMoved && !Input::MouseFollowsFinger()) || Input::Wheel() != 0;
    for (MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle})
        state.mouseIsUsed |= Input::WentDown(button);
    if (!state.mouseIsUsed)
        return;

    const UIHit under = UICamera::Raycast(position);
    for (UITouch& button : state.buttons)
        MoveTouch(button, position, under);
    {
        // Closed before the buttons run, because they open scopes of their own.
        const TouchScope scope(state.buttons.front());
        HoverOver(under.object);
        if (Input::Wheel() != 0)
            Send(under.object, "OnScroll", Input::Wheel());
    }
    for (int i = 0; i < 3; ++i) {
        UITouch& button = state.buttons[static_cast<std::size_t>(i)];
        const auto which = static_cast<MouseButton>(i);
        button.id = -1 - i;
        // A button that is neither held nor reported up ends as canceled, without a click. For one
        // that was not down, ReleaseTouch does nothing.
        if (Input::WentDown(which))
            PressTouch(button);
        else if (Input::IsHeld(which))
            HoldTouch(button);
        else
            ReleaseTouch(button, !Input::WentUp(which));
    }
}

void RunKeys()
{
    if (!Events().selected || !Input::AnyWentDown())
        return;
    for (int code = 1; code < KeyCount; ++code) {
        // The selection is read anew for every key: once an OnKey handler changes it, later keys
        // of the frame go to the new object.
        if (Input::WentDown(static_cast<Key>(code)))
            Send(Events().selected, "OnKey", code);
    }
}

/// The enabled camera of an event camera; null when there is none.
const Camera* WorkingCamera(const UICamera& events)
{
    const Camera* camera = events.CachedCamera();
    return camera && camera->IsEnabled() ? camera : nullptr;
}

}   // namespace

void UICamera::Describe(ClassRecord<UICamera>& c)
{
    c.Parent<UIViewer>();
    c.Property("cachedCamera", &UICamera::CachedCamera);
    c.StaticProperty("current", &UICamera::Current);
    c.StaticProperty("currentCamera", &UICamera::CurrentCamera);
    c.StaticProperty("lastEventPosition", &UICamera::LastEventPosition);
    c.StaticProperty("selectedObject", &UICamera::Selected, &UICamera::SetSelected);
    c.Static("FindCameraForLayer", &UICamera::FindCameraForLayer);
    c.Static("IsPressed", &UICamera::IsPressed);
    c.Static("IsHighlighted", &UICamera::IsHighlighted);
}

void UICamera::Enabled()
{
    // Without this, the way the mouse went while no camera was enabled would count as movement in
    // the first frame.
    if (Events().cameras.empty())
        Events().mousePosition = Input::MousePosition();
    Events().cameras.push_back(this);
}

void UICamera::Disabled()
{
    std::erase(Events().cameras, this);
}

void UICamera::RunEvents()
{
    // With no camera left, all holds are canceled, so objects still get their OnPress(false) and
    // OnHover(false).
    if (Events().cameras.empty()) {
        for (UITouch& finger : Events().fingers)
            ReleaseTouch(finger, true);
        return LeaveMouse();
    }
    // Keys go to the object selected before this frame's presses. The mouse comes before the
    // fingers, so hover and buttons are let go before a finger presses.
    RunKeys();
    RunMouse();
    RunFingers();
}

UICamera* UICamera::FindCameraForLayer(int layer)
{
    UICamera* found = nullptr;
    for (UICamera* each : Events().cameras) {
        const Camera* camera = each->CachedCamera();
        const bool shows = camera && layer >= 0 && layer < 32 && (camera->layerMask >> layer & 1);
        if (shows && (!found || camera->depth >= found->CachedCamera()->depth))
            found = each;
    }
    return found;
}

UIHit UICamera::Raycast(Vector2 screenPoint)
{
    UIHit hit;
    for (UICamera* each : Events().cameras) {
        const Camera* camera = WorkingCamera(*each);
        // An equal depth is still tried, so among equals the camera enabled last wins. A miss
        // leaves the earlier hit in place.
        if (!camera || (hit.camera && camera->depth < hit.camera->CachedCamera()->depth))
            continue;
        if (GameObject* object = HitTest(*camera, screenPoint))
            hit = {object, each};
    }
    return hit;
}

UICamera* UICamera::Current()
{
    return Events().camera.Get();
}

Camera* UICamera::CurrentCamera()
{
    return Current() ? Current()->CachedCamera() : nullptr;
}

Vector2 UICamera::LastEventPosition()
{
    return Events().position;
}

const UITouch* UICamera::CurrentTouch()
{
    return Events().touch;
}

bool UICamera::IsSideButton()
{
    return CurrentTouch() && CurrentTouch()->id < -1;
}

std::optional<Vector2> UICamera::LastEventPositionIn(const engine::Transform& space)
{
    if (!CurrentCamera())
        return {};
    const Ray ray = CurrentCamera()->ScreenRay(LastEventPosition());
    float distance = 0;
    if (!engine::Raycast(Plane::Through(space.Position(), space.Forward()), ray, distance))
        return {};
    const Vector3 point = space.InverseTransformPoint(ray.PointAt(distance));
    return IsFinite(point) ? std::optional(Vector2{point.x, point.y}) : std::nullopt;
}

bool UICamera::IsPressed(const GameObject& object)
{
    auto holds = [&](const UITouch& touch) { return touch.isDown && touch.pressed.object.Get() == &object; };
    return std::ranges::any_of(Events().fingers, holds) || std::ranges::any_of(Events().buttons, holds);
}

bool UICamera::IsHighlighted(const GameObject& object)
{
    return Events().hovered.Get() == &object;
}

GameObject* UICamera::Selected()
{
    return Events().selected.Get();
}

void UICamera::SetSelected(GameObject* object)
{
    Handle<GameObject>& selected = Events().selected;
    // A handle, because OnSelect(false) may destroy the object before it is told of its own
    // selection.
    const Handle<GameObject> wanted = object;
    if (object == selected.Get())
        return;
    Send(std::exchange(selected, wanted), "OnSelect", false);
    if (selected == wanted)   // else a handler has chosen another one
        Send(wanted, "OnSelect", true);
}

}   // namespace engine
