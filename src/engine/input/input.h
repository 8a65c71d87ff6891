#pragma once

#include "engine/input/key.h"
#include "engine/maths/vector.h"

#include <span>
#include <variant>

// What the player does. Positions are pixels from the lower left corner of the screen.
namespace engine {

enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled
};

enum class MouseButton
{
    Left,
    Right,
    Middle
};

// Raw events, as the window or a driver script reports them.

/// A finger that begins again without having ended has vanished and come back.
struct TouchEvent
{
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
};
struct MouseMoveEvent
{
    Vector2 position;
};
struct MouseButtonEvent
{
    MouseButton button = MouseButton::Left;
    bool down = false;
    Vector2 position;
};
/// Turned away from the player is more than 0; a notch is 1.
struct WheelEvent
{
    float delta = 0;
};
struct KeyEvent
{
    Key key = Key::None;
    bool down = false;
};
struct AccelerationEvent
{
    Vector3 acceleration;   // in multiples of the earth's
    float deltaTime = 0;    // seconds since the event before
};
using InputEvent = std::variant<TouchEvent, MouseMoveEvent, MouseButtonEvent, WheelEvent, KeyEvent, AccelerationEvent>;

/// One finger on the screen, as it is in this frame.
struct Touch
{
    int fingerId = 0;
    Vector2 position;
    Vector2 deltaPosition;   // since the last frame
    float deltaTime = 0;     // seconds that deltaPosition took
    int tapCount = 1;        // 2 for the second of two quick taps at one place
    TouchPhase phase = TouchPhase::Began;
};

/// The state of all input devices, constant within a frame.
///
/// Events take effect in the next frame, in their order. Nothing gets lost in a slow frame: a finger shows one phase a
/// frame (moves are joined), a key or button goes down or up once, and what would hide that waits for the frame after.
/// Main thread only.
class Input
{
public:
    static void Push(const InputEvent& event);

    /// In the order in which the fingers came. A touch is there for one frame more once it has ended.
    static std::span<const Touch> Touches();

    /// The mouse follows the first finger, which presses its left button.
    static Vector2 MousePosition();
    static bool IsHeld(MouseButton button);
    static bool WentDown(MouseButton button);   // in this frame, like WentUp and Wheel
    static bool WentUp(MouseButton button);
    static float Wheel();

    static bool IsHeld(Key key);
    static bool WentDown(Key key);
    static bool WentUp(Key key);

    /// "Horizontal" (A, D, arrows) and "Vertical" (S, W, arrows): -1, 0 or 1; "Mouse ScrollWheel". Others are 0.
    static float Axis(std::string_view name);

    /// The latest acceleration, and every event since the last frame.
    static Vector3 Acceleration();
    static std::span<const AccelerationEvent> AccelerationEvents();
};

/// Adds the input to the frame.
void StartInput();

}   // namespace engine
