#pragma once

#include "engine/toolkit/event_delegate.h"
#include "engine/toolkit/tweens/ui_tweener.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace ui {

using namespace engine;

/// The joystick of toolkit panels. It calls the scripts' global "OnJoystickPress" with true at a press and every half
/// second while it is held, and with false at the release.
class UIJoystick final : public Component
{
public:
    static void Describe(ClassRecord<UIJoystick>& c);

    Handle<engine::Transform> handle;   // the knob; without one only presses are reported
    Handle<engine::Transform> dir;      // is turned towards the knob
    float radius = 50;                  // in the units of the knob's parent
    float fadeOutDelay = 0.2f;          // seconds after a release
    std::vector<Handle<UIWidget>> widgetsToFade;

    Vector3 LastJoyStickValue;   // at the last release
    Vector3 JoyStickValue;       // of length 1 while the knob is off centre, else zero
    bool IsPressed = false;
    EventDelegates JoystickPress, JoystickRelease;   // before each call of the scripts

    void SwitchJoyStickMode(bool FixedJoyStick);
    /// With true: shows the widgets at half alpha, and resets the knob at once.
    void SetJoysitckToDefaultValue(bool asFixedJoyStick);
    void HideJoystickImmediately() { SetAlpha(0); }
    /// Centres the knob, and lets the widgets fade back.
    void ResetJoystick();
    /// Centres the knob, and reports a release when it was pressed.
    void ResetJoystickImmediate();
    /// Moves the knob to the last event's position.
    void UpdateJoyStickPos();
    void Disable() { Object().SetActive(false); }
    void SendMsgJoystickPress();
    void SendMsgJoystickRelease();

private:
    void Created() override;
    void Start() override;
    void Update(float) override;
    void Disabled() override { ResetJoystickImmediate(); }

    void OnPress(bool pressed);
    void OnDrag();
    void CenterKnob();
    void SetAlpha(float alpha);
    void FadeIn(float seconds, UITweener::Method method);
    Job FadeBack();

    float lastPressMsgSend = 0;   // game time
};

}   // namespace ui
