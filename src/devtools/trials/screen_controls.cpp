/*
 * Turns pointer events into a touch pad, a joystick and a button. The base class decides which
 * pointer holds a control and calls Pressed and Released; the derived classes only add what they
 * show and report. The pad reports each drag as it comes, while the joystick stores its deflection
 * and reports it from Update. The holding pointer is changed before either hook runs, so the hooks
 * can rely on IsHeld.
 */
#include "devtools/trials/screen_controls.h"

#include "engine/canvas/graphics/image.h"

namespace devtools {

void ScreenControl::Describe(ClassRecord<ScreenControl>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("isHeld", &ScreenControl::IsHeld);
}

void ScreenControl::Disabled()
{
    CanvasBehaviour::Disabled();
    // Emptied before Released runs, so the button already shows its normal sprite and a late
    // pointer up finds nothing to release. The optional is tested and not the id, so a pointer
    // with id 0 counts too.
    if (std::exchange(m_pointer, {}))
        Released();
}

void ScreenControl::OnPointerDown(PointerEventData& data)
{
    if (IsHeld() || data.button != MouseButton::Left)
        return;
    m_pointer = data.pointerId;
    Pressed(data);
}

void ScreenControl::OnPointerUp(PointerEventData& data)
{
    // If pointer 0 holds the control, the release of pointer 1 changes nothing.
    if (!IsHeldBy(data))
        return;
    m_pointer.reset();
    Released();
}

void ScreenTouchPad::Describe(ClassRecord<ScreenTouchPad>& c)
{
    c.Parent<ScreenControl>();
    c.Property("onMove", &ScreenTouchPad::onMove);
    c.Property("onMoveEnd", &ScreenTouchPad::onMoveEnd);
}

void ScreenTouchPad::OnDrag(PointerEventData& data)
{
    // Also false after the control was disabled in the middle of a drag, since an empty
    // `m_pointer` equals no id.
    if (IsHeldBy(data))
        onMove->Invoke(data.delta);
}

void ScreenJoystick::Describe(ClassRecord<ScreenJoystick>& c)
{
    c.Parent<ScreenControl>();
    c.Field("knob", &ScreenJoystick::knob);
    c.Property("onMove", &ScreenJoystick::onMove);
    c.Property("onMoveEnd", &ScreenJoystick::onMoveEnd);
}

void ScreenJoystick::Update(float)
{
    // A resting finger sends no drags, yet listeners that move something need a call in each
    // frame.
    if (IsHeld())
        onMove->Invoke(m_axis);
}

void ScreenJoystick::Released()
{
    // Centred first, so listeners of the end find the knob back in the middle.
    Deflect({});
    onMoveEnd->Invoke();
}

void ScreenJoystick::OnDrag(PointerEventData& data)
{
    if (IsHeldBy(data))
        Follow(data);
}

float ScreenJoystick::Reach() const
{
    const Vector2 size = GetRectTransform().Size();
    // At least 1, so that Follow never divides by zero in an empty rectangle. A rectangle of 200
    // by 120 gives 60.
    return std::max(std::min(size.x, size.y) / 2, 1.0f);
}

void ScreenJoystick::Follow(const PointerEventData& data)
{
    const RectTransform& base = GetRectTransform();
    Vector2 local;
    // A position that can't be converted leaves the last deflection in force.
    if (!base.ScreenToLocal(data.position, data.pressEventCamera.Get(), local))
        return;
    const Vector2 offset = local - base.LocalRect().Center();
    // Inside the circle the offset is scaled, outside it is cut to length 1. With a reach of 60,
    // (30, 0) becomes (0.5, 0), and (90, 120), which is 150 long, becomes (0.6, 0.8).
    Deflect(offset / std::max(offset.Length(), Reach()));
}

void ScreenJoystick::Deflect(Vector2 axis)
{
    m_axis = axis;
    if (!knob)
        return;
    // The reverse of Follow, from the cut axis, so the knob stays within the circle when the
    // finger leaves it.
    const Vector2 place = GetRectTransform().LocalRect().Center() + axis * Reach();
    knob->Transform().SetLocalPosition({place.x, place.y, 0});
}

void ScreenButton::Describe(ClassRecord<ScreenButton>& c)
{
    using B = ScreenButton;
    c.Parent<ScreenControl>();
    c.Property(
        "normalSprite", [](B& self) { return self.m_normalSprite; }, &B::SetNormalSprite);
    c.Property(
        "pressedSprite", [](B& self) { return self.m_pressedSprite; }, &B::SetPressedSprite);
    c.Property("onPress", &B::onPress);
    c.Property("onRelease", &B::onRelease);
}

void ScreenButton::Enabled()
{
    CanvasBehaviour::Enabled();
    ShowSprite();
}

void ScreenButton::SetNormalSprite(AssetRef<Sprite> sprite)
{
    m_normalSprite = std::move(sprite);
    ShowSprite();
}

void ScreenButton::SetPressedSprite(AssetRef<Sprite> sprite)
{
    m_pressedSprite = std::move(sprite);
    ShowSprite();
}

void ScreenButton::Pressed(const PointerEventData&)
{
    ShowSprite();
    onPress->Invoke();
}

void ScreenButton::Released()
{
    ShowSprite();
    onRelease->Invoke();
}

void ScreenButton::ShowSprite()
{
    Image* image = Object().Get<Image>();
    if (!image)
        return;
    if (m_normalSprite)
        image->SetSprite(m_normalSprite);
    // The pressed sprite lies over the normal one as an override; taking it away brings the normal
    // one back without setting it again.
    image->SetOverrideSprite(IsHeld() ? m_pressedSprite : nullptr);
}

void InputManager::Describe(ClassRecord<InputManager>& c)
{
    // Read through a function at each access, so scripts get the InputManager that is current
    // then.
    c.StaticProperty("Instance", [] { return Instance; });
    c.Field("TouchPad", &InputManager::TouchPad);
    c.Field("Joystick", &InputManager::Joystick);
    c.Field("Buttons", &InputManager::Buttons);
    c.Field("QTESprites", &InputManager::QTESprites);
    c.Field("QTEEffect", &InputManager::QTEEffect);
    c.Field("QTEEffectParent", &InputManager::QTEEffectParent);
    c.Method("SetQTESprite", &InputManager::SetQTESprite);
    c.Method("OnPressedValue", &InputManager::OnPressedValue);
    c.Method("OnLongPressedValue", &InputManager::OnLongPressedValue);
    c.Method("OnLongPressedOver", &InputManager::OnLongPressedOver);
    c.Method("OnUp", &InputManager::OnUp);
    c.Method("OnJoyMove", &InputManager::OnJoyMove);
    c.Method("OnJoyMoveSpeed", &InputManager::OnJoyMoveSpeed);
    c.Method("OnJoyMoveEnd", &InputManager::OnJoyMoveEnd);
}

void InputManager::SetQTESprite(bool canQTE)
{
    constexpr std::size_t qteButton = 4;
    const std::size_t sprite = canQTE ? 1 : 0;
    // Lists that are too short change nothing: with a single sprite, only a call without `canQTE`
    // has an effect.
    if (qteButton >= Buttons.size() || !Buttons[qteButton] || sprite >= QTESprites.size())
        return;
    Buttons[qteButton]->SetNormalSprite(QTESprites[sprite]);
    Buttons[qteButton]->SetPressedSprite(QTESprites[sprite]);
}

}   // namespace devtools
