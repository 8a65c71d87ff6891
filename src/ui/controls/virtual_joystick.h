#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/canvas/events/event.h"
#include "engine/canvas/events/handlers.h"
#include "engine/maths/curve.h"

namespace ui {

using namespace engine;

/// The on-screen stick: a pointer or W, A, S and D give it an axis, which then springs back. It calls the scripts'
/// "GUIJoystickPress" (pressed) when control begins and ends, and when it is enabled or disabled, and
/// "GUIJoystickValueChange" (x, y) once a frame while it is controlled or springs back.
///
/// A press deflects it by its distance from the centre; a drag gives a direction only.
class VirtualJoystick final : public CanvasBehaviour,
                              public PointerDownHandler,
                              public PointerUpHandler,
                              public InitializePotentialDragHandler,
                              public BeginDragHandler,
                              public EndDragHandler,
                              public DragHandler
{
public:
    static void Describe(ClassRecord<VirtualJoystick>& c);

    /// Where the one that steers the host lies below the main canvas.
    static constexpr std::string_view MainPath =
        "ui_set_main_v2/Nested_Main_Joystick/Landscape/ui_main_joystick/Joystick";
    /// Looked up afresh; null when there is none.
    static VirtualJoystick* Main();

    /// Bits of the keys that must be held with the direction keys.
    enum Modifier
    {
        Shift = 1,
        Control = 2,
        Alt = 4
    };

    bool IsRelocation = false;               // a press moves the group under the finger
    bool IsAutoHide = false;                 // shows the group while controlled, else the back, which it then needs
    Handle<RectTransform> JoystickGroup;     // base and knob
    Handle<RectTransform> JoystickGraphic;   // the knob
    Handle<RectTransform> JoystickBack;      // shown while idle; the group's home. The group itself: is always shown
    Handle<RectTransform> JoystickRotate;    // is turned towards the knob
    float Spring = 25;                       // of the axis, per second
    float DeadZone = 0.1f;                   // axis lengths up to this give no output
    Curve outputCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};   // the gain, by the axis's length

    // Held for scripts, never raised.
    EventRef<Vector2> onValueChange = MakeEvent<Vector2>();
    EventRef<bool> onPress = MakeEvent<bool>();

    bool IsPressed() const { return _isDragging || _isControlledByHotkey; }
    /// The output: x to the right, y up, after dead zone and curve.
    Vector2 JoystickAxis() const;
    /// Sets the raw axis, cut to length 1, reports it unless one was reported in this frame, and moves the knob.
    void SetAxis(Vector2 axis);
    /// Lasts until the next frame, which sets A, W, D and S again.
    void SetHotkey(Key left, Key up, Key right, Key down, int modifier);
    /// What presses and the knob's way are measured in: the group as it was at the first use, else its own rectangle.
    RectTransform& rectTransform();

    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData&) override {}
    void OnEndDrag(PointerEventData&) override {}
    void OnDrag(PointerEventData& data) override;

private:
    enum class ControlType
    {
        ByDrag,
        ByHotkey
    };

    void Enabled() override;
    void Disabled() override;
    void Update(float dt) override;
    void Late(float dt) override;

    bool IsDraggedBy(const PointerEventData& data) const;
    void BeginControl(ControlType type);
    void EndControl();
    void ShowGroup(bool shown);
    void FollowKeys();
    void ReportValue() const;
    void UpdateGraphics();

    Vector2 _axis;   // at most of length 1
    Handle<RectTransform> _rectTransform;
    int _draggingPointerId = 0;
    bool _isDragging = false;
    bool _isControlledByHotkey = false;
    bool dontCallEvent = false;   // the value was reported in this frame
    // While ShowGroup switches to that state.
    bool m_isShowingGroup = false;
    bool m_isHidingGroup = false;
    Key _hotkeyLeft = Key::None;
    Key _hotkeyUp = Key::None;
    Key _hotkeyRight = Key::None;
    Key _hotkeyDown = Key::None;
    int _hotkeyModifier = 0;
};

}   // namespace ui
