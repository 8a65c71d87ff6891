/*
 * Turns presses and drags into a direction, and reports presses and releases to delegates and
 * scripts. OnPress brings the widgets to full alpha and moves the knob; a release keeps the last
 * direction, centres the knob and starts a delayed fade. IsPressed drives the repeated press
 * message, and tells ResetJoystickImmediate, which also runs on disabling, whether a release is
 * still to be reported.
 */
#include "ui/controls/toolkit/ui_joystick.h"

#include "engine/core/frame.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/tweens/color_tweens.h"
#include "script/lua_callback.h"

namespace ui {

void UIJoystick::Describe(ClassRecord<UIJoystick>& c)
{
    c.Field("handle", &UIJoystick::handle);
    c.Field("dir", &UIJoystick::dir);
    c.Field("radius", &UIJoystick::radius);
    c.Field("fadeOutDelay", &UIJoystick::fadeOutDelay);
    c.Field("widgetsToFade", &UIJoystick::widgetsToFade);
    c.Field("LastJoyStickValue", &UIJoystick::LastJoyStickValue);
    c.Field("JoyStickValue", &UIJoystick::JoyStickValue);
    c.Field("IsPressed", &UIJoystick::IsPressed);
    c.Field("JoystickPress", &UIJoystick::JoystickPress);
    c.Field("JoystickRelease", &UIJoystick::JoystickRelease);
    c.Method("SwitchJoyStickMode", &UIJoystick::SwitchJoyStickMode);
    c.Method("SetJoysitckToDefaultValue", &UIJoystick::SetJoysitckToDefaultValue);
    c.Method("HideJoystickImmediately", &UIJoystick::HideJoystickImmediately);
    c.Method("ResetJoystick", &UIJoystick::ResetJoystick);
    c.Method("ResetJoystickImmediate", &UIJoystick::ResetJoystickImmediate);
    c.Method("UpdateJoyStickPos", &UIJoystick::UpdateJoyStickPos);
    c.Method("Disable", &UIJoystick::Disable);
    c.Method("SendMsgJoystickPress", &UIJoystick::SendMsgJoystickPress);
    c.Method("SendMsgJoystickRelease", &UIJoystick::SendMsgJoystickRelease);
    c.Method("OnPress", &UIJoystick::OnPress);
    c.Method("OnDrag", &UIJoystick::OnDrag);
}

void UIJoystick::Created()
{
    Transform().SetLocalPosition({75, 75, 0});
    IsPressed = false;
}

void UIJoystick::Start()
{
    // The job waits first, so the widgets stand at half alpha for fadeOutDelay seconds and then
    // fade to full.
    StartJob(FadeBack());
    SetJoysitckToDefaultValue(true);
}

void UIJoystick::Update(float)
{
    constexpr float repeatSeconds = 0.5f;
    if (IsPressed && Time::Now() - lastPressMsgSend > repeatSeconds)
        SendMsgJoystickPress();
}

void UIJoystick::OnPress(bool pressed)
{
    if (!IsEnabled())   // it has reported its release
        return;
    IsPressed = pressed;
    if (handle && pressed) {
        // A FadeBack still waiting from the last release would otherwise start its slower tween
        // over this one.
        StopAllJobs();
        FadeIn(0.1f, UITweener::Method::EaseIn);
        UpdateJoyStickPos();
    } else if (handle) {
        // It must be saved before the reset, which sets the value to zero.
        LastJoyStickValue = JoyStickValue;
        ResetJoystick();
    }
    // ResetJoystick clears IsPressed but sends nothing, so the release is reported here, and
    // disabling the object later does not repeat it.
    pressed ? SendMsgJoystickPress() : SendMsgJoystickRelease();
}

void UIJoystick::OnDrag()
{
    if (IsEnabled())
        UpdateJoyStickPos();
}

void UIJoystick::UpdateJoyStickPos()
{
    const Camera* camera = UICamera::CurrentCamera();
    if (!handle || !camera)
        return;
    // Only x and y come from the ray's origin, and the knob keeps its depth. This fits a camera
    // with parallel rays along z.
    const Vector3 touch = camera->ScreenRay(UICamera::LastEventPosition()).origin;
    handle->SetPosition({touch.x, touch.y, handle->Position().z});
    Vector3 place = handle->LocalPosition();
    // The angle counts from the x axis: a knob straight above the centre gives 90 degrees. Pulling
    // the knob back to the radius below does not change it.
    if (dir)
        dir->SetLocalEulerAngles({0, 0, std::atan2(place.y, place.x) / DegToRad});
    // With radius 50, a knob at (60, 80) is pulled back to (30, 40). A negative radius counts as
    // 0, so it can't throw the knob to the opposite side.
    if (place.Length() > radius)
        handle->SetLocalPosition(place = place.Normalized() * std::max(radius, 0.0f));
    // Only the direction is kept: knobs at (30, 40) and (3, 4) both give (0.6, 0.8).
    JoyStickValue = radius > 0 ? (place / radius).Normalized() : Vector3{};
}

void UIJoystick::CenterKnob()
{
    if (handle)
        handle->SetLocalPosition({0, 0, handle->Position().z});
    JoyStickValue = {};
}

void UIJoystick::ResetJoystick()
{
    CenterKnob();
    IsPressed = false;
    if (Object().IsActive())
        StartJob(FadeBack());
}

void UIJoystick::ResetJoystickImmediate()
{
    CenterKnob();
    // The flag is cleared before the message, so a callback that disables the object causes no
    // second release.
    if (std::exchange(IsPressed, false))
        SendMsgJoystickRelease();
}

void UIJoystick::SwitchJoyStickMode(bool FixedJoyStick)
{
    HideJoystickImmediately();
    SetJoysitckToDefaultValue(FixedJoyStick);
}

void UIJoystick::SetJoysitckToDefaultValue(bool asFixedJoyStick)
{
    // With false nothing is shown again, so SwitchJoyStickMode leaves the widgets hidden until the
    // next fade.
    if (!asFixedJoyStick)
        return;
    SetAlpha(0.5f);
    ResetJoystickImmediate();
}

void UIJoystick::SetAlpha(float alpha)
{
    for (const Handle<UIWidget>& widget : widgetsToFade) {
        if (widget)
            widget->SetAlpha(alpha);
    }
}

void UIJoystick::FadeIn(float seconds, UITweener::Method method)
{
    for (const Handle<UIWidget>& widget : widgetsToFade) {
        if (!widget)
            continue;
        // The tween starts from the widget's own colour, so only its alpha changes.
        Color opaque = widget->GetColor();
        opaque.a = 1;
        TweenColor::Begin(widget->Object(), seconds, opaque).method = method;
    }
}

Job UIJoystick::FadeBack()
{
    co_await Seconds(fadeOutDelay);
    FadeIn(0.5f, UITweener::Method::EaseOut);
}

void UIJoystick::SendMsgJoystickPress()
{
    // The time is noted at every press message, whoever sends it, so Update counts its half second
    // from the latest one.
    lastPressMsgSend = Time::Now();
    JoystickPress.Execute();
    // Without a script state only the delegates are called.
    if (script::wLua::L)
        script::CallGlobal("OnJoystickPress", true);
}

void UIJoystick::SendMsgJoystickRelease()
{
    JoystickRelease.Execute();
    if (script::wLua::L)
        script::CallGlobal("OnJoystickPress", false);
}

}   // namespace ui
