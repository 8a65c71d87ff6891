#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/input/input.h"
#include "engine/render/cameras/camera.h"

namespace engine {

/// What comes with an event of the event system.
struct BaseEventData : std::enable_shared_from_this<BaseEventData>
{
    static void Describe(ClassRecord<BaseEventData>&) {}

    virtual ~BaseEventData() = default;
};

/// One finger, or one button of the mouse. Positions are pixels from the lower left of the screen.
struct PointerEventData final : BaseEventData
{
    static void Describe(ClassRecord<PointerEventData>& c);

    int pointerId = -1;                       // a finger's id; -1, -2, -3 for the left, right and middle button
    MouseButton button = MouseButton::Left;   // Left for a finger
    Vector2 position;
    Vector2 delta;   // since the last frame
    Vector2 pressPosition;
    Vector2 scrollDelta;   // notches of the wheel; y is away from the player

    Handle<GameObject> pointerEnter;   // the object under the pointer
    Handle<Camera> enterEventCamera;   // that of its canvas
    Handle<Camera> pressEventCamera;   // that of the canvas that was pressed
    Handle<GameObject> pointerPress;   // took the press, and gets the up
    Handle<GameObject> pointerDrag;    // gets the drag; a handler may pass it on to another object
    bool dragging = false;
    bool eligibleForClick = false;
    bool useDragThreshold = true;   // switch it off in OnInitializePotentialDrag to drag from the first pixel on
};

enum class MoveDirection
{
    Left,
    Up,
    Right,
    Down,
    None
};

struct AxisEventData final : BaseEventData
{
    static void Describe(ClassRecord<AxisEventData>& c);

    MoveDirection moveDir = MoveDirection::None;
    Vector2 moveVector;
};

/// For scripts, which may keep it: the event system's own object, or a copy of any other.
template <class T>
std::shared_ptr<T> SharedEventData(const T& data)
{
    auto shared = std::static_pointer_cast<const T>(data.weak_from_this().lock());
    return shared ? std::const_pointer_cast<T>(shared) : std::make_shared<T>(data);
}

}   // namespace engine
