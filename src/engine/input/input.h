#pragma once

#include "engine/input/key.h"
#include "engine/maths/vector.h"

#include <functional>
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
/// What the keyboard or an input method has typed, as UTF-8.
struct TextEvent
{
    std::string text;
};
struct AccelerationEvent
{
    Vector3 acceleration;   // in multiples of the earth's; (0, 0, -1) for a device that lies on its back
    float deltaTime = 0;    // seconds since the event before
};
using InputEvent =
    std::variant<TouchEvent, MouseMoveEvent, MouseButtonEvent, WheelEvent, KeyEvent, TextEvent, AccelerationEvent>;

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
    /// While a function is set, it is called in place of every finger or mouse button that comes down: nothing else
    /// learns of that press, its moves or its end. Null ends this.
    static void InterceptPresses(std::function<void()> pressed);

    /// In the order in which the fingers came. A touch is there for one frame more once it has ended.
    static std::span<const Touch> Touches();

    /// Off: a finger that comes while another is down is ignored. On at the start.
    static bool IsMultiTouch();
    static void SetMultiTouch(bool on);

    /// On, as in a window: the left mouse button is also the finger `MouseFinger`.
    static void SetMouseIsFinger(bool on);
    static constexpr int MouseFinger = 99;

    /// Whether a pointer is over the user interface right now: a finger by its id, or the mouse (-1, -2, -3). False for
    /// a finger that isn't there, and without a user interface.
    static bool IsOverUi(int pointerId);
    /// How the user interface answers that, from the pointer's id and position.
    static void SetUiTest(std::function<bool(int, Vector2)> test);

    /// The mouse follows the first finger, which presses its left button.
    static Vector2 MousePosition();
    /// Whether it was a finger that put the mouse where it is; false again once the mouse moves by itself.
    static bool MouseFollowsFinger();
    static bool IsHeld(MouseButton button);
    static bool WentDown(MouseButton button);   // in this frame, like WentUp and Wheel
    static bool WentUp(MouseButton button);
    static float Wheel();

    static bool IsHeld(Key key);
    static bool WentDown(Key key);
    static bool WentUp(Key key);

    /// What was typed since the last frame, as UTF-8. It came before this frame's keys.
    static std::string_view TypedText();
    /// Whether a field has the focus: only then does the window send text.
    static bool IsTyping();
    static void SetTyping(bool on);

    /// Any key or mouse button.
    static bool IsAnyHeld();
    static bool AnyWentDown();

    /// "Horizontal" (A, D, arrows) and "Vertical" (S, W, arrows): -1, 0 or 1; "Mouse X" and "Mouse Y": a tenth of the
    /// pixels that the mouse moved in this frame; "Mouse ScrollWheel". Others are 0.
    static float Axis(std::string_view name);
    /// The same, since no axis is smoothed.
    static float RawAxis(std::string_view name) { return Axis(name); }

    /// Buttons by name: "Submit" (Return, Enter), "Cancel" (Escape), "Jump" (Space), "Fire1" to "Fire3" (left Control,
    /// Alt and Shift, or the mouse buttons), and the keys of "Horizontal" and "Vertical". Others are never pressed.
    static bool IsButtonHeld(std::string_view name);
    static bool ButtonWentDown(std::string_view name);
    static bool ButtonWentUp(std::string_view name);
    /// The direction of an arrow key that went down in this frame, up being +y; zero when none did.
    static Vector2 MenuMove();

    /// Keys, mouse buttons and axes read as untouched until they are pressed or moved again.
    static void ResetAxes();

    /// The latest acceleration, and every event since the last frame.
    static Vector3 Acceleration();
    static std::span<const AccelerationEvent> AccelerationEvents();
};

/// Adds the input to the frame.
void StartInput();

}   // namespace engine
