#pragma once

#include "engine/input/input.h"

#include <string>
#include <vector>

namespace entities {

using namespace engine;

/// A touch of the Windows 8 source.
struct Win8Touch
{
    int fingerId = 0;
    float position_x = 0;
    float position_y = 0;
    float deltaPosition_x = 0;
    float deltaPosition_y = 0;
    float deltaTime = 0;
    int tapCount = 0;
    int phase = 0;   // a TouchPhase

    friend bool operator==(const Win8Touch&, const Win8Touch&) = default;
};

/// Holds the place of a touch source for Windows 8. It reports no touches.
struct Win8TouchInput
{
    /// False, and logged, on a platform that it doesn't know.
    static bool Init();
    static bool Release() { return true; }
    static bool Update() { return true; }
    static int touchCount() { return 0; }
    static std::vector<Win8Touch> touches() { return {}; }
    static Win8Touch GetTouch(int /*index*/) { return {}; }

    // The entry points that a native library would have.
    static bool Win8Touch_Init(int /*runtimeType*/, bool /*mouseInPointer*/, int /*windowIndex*/) { return true; }
    static bool Win8Touch_Release() { return true; }
    static bool Win8Touch_Update() { return true; }
    static bool Win8Touch_GetTouch(int /*index*/, Win8Touch& /*touch*/) { return true; }
    static int Win8Touch_GetTouchCount() { return 0; }
};

/// A touch of either source. The accessors read that of the source in use; the other is all zero.
struct Touch2
{
    Win8Touch win8Touch;
    Touch touch{.position = {}, .deltaPosition = {}, .tapCount = 0};

    int fingerId() const { return InUse().fingerId; }
    Vector2 position() const { return InUse().position; }
    Vector2 deltaPosition() const { return InUse().deltaPosition; }
    float deltaTime() const { return InUse().deltaTime; }
    int tapCount() const { return InUse().tapCount; }
    TouchPhase phase() const { return InUse().phase; }

    Touch InUse() const;
    friend bool operator==(const Touch2& a, const Touch2& b);
};

/// What a device without a gyroscope reports.
struct Gyroscope
{
    bool enabled = false;
    Vector3 rotationRate;   // radians a second
};

enum class ImeCompositionMode
{
    Auto,
    On,
    Off
};

/// The input as the game reads it: touches from the source in use, and all else straight from the engine's Input.
class Input2
{
public:
    /// Chooses the source of touches; false when that fails, and there are no touches then.
    static bool Init(bool bIsWin8);
    static bool Release() { return !isWin8 || Win8TouchInput::Release(); }
    static bool Update() { return !isWin8 || Win8TouchInput::Update(); }

    static int touchCount();
    /// All zero for an index without a touch.
    static Touch2 GetTouch(int index);
    static std::vector<Touch2> touches();
    static bool multiTouchEnabled() { return isWin8 || Input::IsMultiTouch(); }
    static void SetMultiTouchEnabled(bool on) { Input::SetMultiTouch(on); }

    static Vector2 mousePosition() { return Input::MousePosition(); }
    // 0 left, 1 right, 2 middle.
    static bool GetMouseButton(int button) { return Input::IsHeld(static_cast<MouseButton>(button)); }
    static bool GetMouseButtonDown(int button) { return Input::WentDown(static_cast<MouseButton>(button)); }
    static bool GetMouseButtonUp(int button) { return Input::WentUp(static_cast<MouseButton>(button)); }

    static bool anyKey() { return Input::IsAnyHeld(); }
    static bool anyKeyDown() { return Input::AnyWentDown(); }
    static bool GetKey(Key key) { return Input::IsHeld(key); }
    static bool GetKeyDown(Key key) { return Input::WentDown(key); }
    static bool GetKeyUp(Key key) { return Input::WentUp(key); }
    static bool GetKey(std::string_view name) { return GetKey(KeyByName(name)); }
    static bool GetKeyDown(std::string_view name) { return GetKeyDown(KeyByName(name)); }
    static bool GetKeyUp(std::string_view name) { return GetKeyUp(KeyByName(name)); }
    static std::string inputString() { return std::string(Input::TypedText()); }

    static float GetAxis(std::string_view name) { return Input::Axis(name); }
    static float GetAxisRaw(std::string_view name) { return Input::RawAxis(name); }
    static bool GetButton(std::string_view name) { return Input::IsButtonHeld(name); }
    static bool GetButtonDown(std::string_view name) { return Input::ButtonWentDown(name); }
    static bool GetButtonUp(std::string_view name) { return Input::ButtonWentUp(name); }
    static void ResetInputAxes() { Input::ResetAxes(); }

    static Vector3 acceleration() { return Input::Acceleration(); }
    static std::span<const AccelerationEvent> accelerationEvents() { return Input::AccelerationEvents(); }
    static int accelerationEventCount() { return static_cast<int>(accelerationEvents().size()); }
    /// All zero for an index without an event.
    static AccelerationEvent GetAccelerationEvent(int index);

    // The engine has no joysticks and no gyroscope, and leaves the composing of text to the system. These answer as a
    // device without them does; the settings are kept and change nothing.
    static std::vector<std::string> GetJoystickNames() { return {}; }
    static Gyroscope gyro() { return {}; }
    static std::string compositionString() { return {}; }
    static bool imeIsSelected() { return false; }
    inline static bool compensateSensors = true;
    inline static ImeCompositionMode imeCompositionMode = ImeCompositionMode::Auto;
    inline static Vector2 compositionCursorPos;

    inline static bool isWin8 = false;
};

}   // namespace entities
