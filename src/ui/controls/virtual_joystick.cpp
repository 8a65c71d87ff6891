// Any call into scripts, and selecting or switching an object, may disable or destroy the joystick. Its memory lasts to
// the end of the frame, so the steps go on and only ask before they begin control or touch other objects.

#include "ui/controls/virtual_joystick.h"

#include "engine/canvas/controls/input_field.h"
#include "engine/canvas/events/event_system.h"
#include "engine/core/frame.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "script/lua_callback.h"
#include "ui/routing/gui_root.h"

namespace ui {

namespace {

template <class... A>
void CallGlobalIfRunning(const char* global, A... arguments)
{
    // Without a running script state the call is dropped and the joystick works on.
    if (script::wLua::L)
        script::CallGlobal(global, arguments...);
}

bool AreModifiersHeld(int modifiers)
{
    // A modifier that isn't asked for passes, held or not, and either side of the keyboard will
    // do. With 0, everything passes.
    auto passes = [modifiers](int bit, Key left, Key right) {
        return !(modifiers & bit) || Input::IsHeld(left) || Input::IsHeld(right);
    };
    return passes(VirtualJoystick::Control, Key::LeftControl, Key::RightControl) &&
           passes(VirtualJoystick::Alt, Key::LeftAlt, Key::RightAlt) &&
           passes(VirtualJoystick::Shift, Key::LeftShift, Key::RightShift);
}

bool IsPlayerTyping()
{
    const EventSystem* system = EventSystem::Current();
    const GameObject* selected = system ? system->Selected() : nullptr;
    const InputField* field = selected ? selected->Get<InputField>() : nullptr;
    return field && field->IsFocused();
}

/// A property that scripts may set to another event of the same kind.
template <class... A>
void DescribeHeldEvent(ClassRecord<VirtualJoystick>& c, const std::string& name, EventRef<A...> VirtualJoystick::*field)
{
    c.Computed(name, field, [field](VirtualJoystick& self, std::shared_ptr<EventBase> event) {
        EventRef<A...> typed = std::dynamic_pointer_cast<Event<A...>>(event);
        // The cast gives null for a null event and for one of another kind. Only the second
        // throws, so scripts can clear the property.
        if (event && !typed)
            throw std::invalid_argument("VirtualJoystick: an event with the same argument was expected");
        self.*field = std::move(typed);
    });
}

}   // namespace

void VirtualJoystick::Describe(ClassRecord<VirtualJoystick>& c)
{
    c.Name("VirtualJoystick", "OzmicEngine.UI.VirtualJoystick").Parent<CanvasBehaviour>();
    c.Field("IsRelocation", &VirtualJoystick::IsRelocation);
    c.Field("IsAutoHide", &VirtualJoystick::IsAutoHide);
    c.Field("JoystickGroup", &VirtualJoystick::JoystickGroup);
    c.Field("JoystickGraphic", &VirtualJoystick::JoystickGraphic);
    c.Field("JoystickBack", &VirtualJoystick::JoystickBack);
    c.Field("JoystickRotate", &VirtualJoystick::JoystickRotate);
    c.Field("Spring", &VirtualJoystick::Spring);
    c.Field("DeadZone", &VirtualJoystick::DeadZone);
    c.Field("outputCurve", &VirtualJoystick::outputCurve);
    DescribeHeldEvent(c, "onValueChange", &VirtualJoystick::onValueChange);
    DescribeHeldEvent(c, "onPress", &VirtualJoystick::onPress);
    c.Property("IsPressed", &VirtualJoystick::IsPressed);
    // Reading doesn't give back what was set: the setter limits the length, and the getter applies
    // the dead zone and the curve.
    c.Computed("JoystickAxis", &VirtualJoystick::JoystickAxis, &VirtualJoystick::SetAxis);
    c.Property("rectTransform", &VirtualJoystick::rectTransform);
    c.Method("SetAxis", &VirtualJoystick::SetAxis);
    c.Method("SetHotkey", &VirtualJoystick::SetHotkey);
    c.Method("OnPointerDown", &VirtualJoystick::OnPointerDown);
    c.Method("OnPointerUp", &VirtualJoystick::OnPointerUp);
    c.Method("OnInitializePotentialDrag", &VirtualJoystick::OnInitializePotentialDrag);
    c.Method("OnBeginDrag", &VirtualJoystick::OnBeginDrag);
    c.Method("OnEndDrag", &VirtualJoystick::OnEndDrag);
    c.Method("OnDrag", &VirtualJoystick::OnDrag);
}

VirtualJoystick* VirtualJoystick::Main()
{
    return foundation::ECOzmicHelper::FindChild<VirtualJoystick>(&GUIRoot::GetQGUIRootObj(), MainPath);
}

void VirtualJoystick::Enabled()
{
    CanvasBehaviour::Enabled();
    // Starts at rest: scripts are told of a release even when nothing was pressed.
    EndControl();
}

void VirtualJoystick::Disabled()
{
    CanvasBehaviour::Disabled();
    // The finger or key may still be down; control that was kept here would still count after the
    // next enabling.
    EndControl();
}

void VirtualJoystick::Update(float)
{
    FollowKeys();
    // Repeats the value each frame while the stick is held still. `dontCallEvent` means that a
    // drag or the keys have already set it in this frame.
    if (IsPressed() && !dontCallEvent)
        ReportValue();
}

void VirtualJoystick::Late(float)
{
    if (!IsPressed() && _axis.SquaredLength() >= 1e-10f) {
        // Takes off a part of the axis per frame: a Spring of 25 and 0.02 seconds halve it. The
        // limit of 1 keeps a long frame from swinging it past the middle.
        const Vector2 rest = _axis * (1 - std::min(Time::UnscaledDelta() * Spring, 1.0f));
        // Below a length of about 0.01 it snaps to zero. That last step goes through SetAxis as
        // well, and from then on the condition above fails.
        SetAxis(rest.SquaredLength() <= 0.0001f ? Vector2{} : rest);
    }
    // Cleared after the spring step, so the flag covers everything up to the end of this step.
    dontCallEvent = false;
}

Vector2 VirtualJoystick::JoystickAxis() const
{
    const float length = _axis.Length();
    // The curve gives a factor, not the new length: at length 0.5 a curve value of 0.5 yields
    // 0.25. A length of exactly DeadZone still gives zero.
    return length > DeadZone ? _axis * outputCurve.Evaluate(length) : Vector2{};
}

void VirtualJoystick::SetAxis(Vector2 axis)
{
    const float length = std::hypot(axis.x, axis.y);
    // Longer axes are cut to length 1 and shorter ones kept: (3, 4) becomes (0.6, 0.8), (0.3, 0.4)
    // stays. Infinite or not-a-number input becomes zero.
    _axis = std::isfinite(length) ? axis / std::max(length, 1.0f) : Vector2{};
    // Reported after the axis is stored, so a script that reads JoystickAxis during the call gets
    // the new value.
    if (!dontCallEvent)
        ReportValue();
    if (!IsDestroyed())
        UpdateGraphics();
}

void VirtualJoystick::SetHotkey(Key left, Key up, Key right, Key down, int modifier)
{
    _hotkeyLeft = left;
    _hotkeyUp = up;
    _hotkeyRight = right;
    _hotkeyDown = down;
    _hotkeyModifier = modifier;
}

RectTransform& VirtualJoystick::rectTransform()
{
    // Chosen once and kept: a JoystickGroup that is set later isn't picked up while the first
    // choice exists.
    if (!_rectTransform)
        _rectTransform = JoystickGroup ? JoystickGroup.Get() : &GetRectTransform();
    return *_rectTransform;
}

void VirtualJoystick::OnPointerDown(PointerEventData& data)
{
    // The first pointer keeps the stick; further ones are ignored until control ends.
    if (!IsActiveAndEnabled() || IsPressed())
        return;
    // Moved before the pointer is measured, so the offset below is taken from the new place.
    if (IsRelocation && JoystickGroup) {
        const Vector3 pointer{data.position.x, data.position.y, 0};
        const Camera* camera = data.pressEventCamera.Get();
        JoystickGroup->Object().SetPosition(camera ? camera->ScreenToWorld(pointer) : pointer);
    }
    // This also takes the selection from an input field, whose focus would keep the keys from
    // steering.
    if (EventSystem* system = EventSystem::Current())
        system->SetSelected(&Object());
    if (IsDestroyed())
        return;

    Vector2 local;
    rectTransform().ScreenToLocal(data.position, data.pressEventCamera.Get(), local);
    const Vector2 half = rectTransform().SizeDelta() / 2;
    // A press 50 units from the pivot of a 200 wide rectangle gives 0.5. A size of zero leads to a
    // value that isn't finite, which SetAxis turns into zero.
    SetAxis({local.x / half.x, local.y / half.y});
    _draggingPointerId = data.pointerId;
    // Set after SetAxis, which would otherwise stay silent; Update then doesn't report the same
    // value again.
    dontCallEvent = true;
    BeginControl(ControlType::ByDrag);
}

void VirtualJoystick::OnPointerUp(PointerEventData& data)
{
    if (IsDraggedBy(data))
        EndControl();
}

void VirtualJoystick::OnInitializePotentialDrag(PointerEventData& data)
{
    // Without the threshold the stick follows from the first movement.
    if (IsActiveAndEnabled())
        data.useDragThreshold = false;
}

void VirtualJoystick::OnDrag(PointerEventData& data)
{
    if (!IsDraggedBy(data))
        return;
    Vector2 local;
    (JoystickGroup ? *JoystickGroup : rectTransform()).ScreenToLocal(data.position, data.pressEventCamera.Get(), local);
    // The offset goes in as units, and SetAxis cuts it to length 1: (30, 40) gives (0.6, 0.8).
    SetAxis(local);
    dontCallEvent = true;
}

bool VirtualJoystick::IsDraggedBy(const PointerEventData& data) const
{
    return _isDragging && !_isControlledByHotkey && data.pointerId == _draggingPointerId;
}

void VirtualJoystick::BeginControl(ControlType type)
{
    // Asked here because the callers have run scripts or selection handlers just before.
    if (IsDestroyed() || !IsActiveAndEnabled())
        return;
    (type == ControlType::ByDrag ? _isDragging : _isControlledByHotkey) = true;
    CallGlobalIfRunning("GUIJoystickPress", true);
    // The script may have disabled the joystick, which ends control; the group then stays hidden.
    if (IsPressed())
        ShowGroup(true);
}

void VirtualJoystick::EndControl()
{
    // Both are cleared before the script call, so a script that asks already finds the stick
    // released.
    _isDragging = _isControlledByHotkey = false;
    CallGlobalIfRunning("GUIJoystickPress", false);
    ShowGroup(false);
}

void VirtualJoystick::ShowGroup(bool shown)
{
    if (!IsAutoHide || !JoystickGroup)
        return;
    if (!JoystickBack)
        return Log::Error("VirtualJoystick: IsAutoHide needs a JoystickBack, " + Object().Name() + " has none");
    // When the joystick lies on one of the two, or below it, switching that one ends control and leads here again.
    bool& isAtWork = shown ? m_isShowingGroup : m_isHidingGroup;
    // Showing and hiding have a flag each, so a hide that is set off by a show still runs, while a
    // nested call of the same kind returns. The flag is taken last, so that no early return leaves
    // it set.
    if (JoystickGroup == JoystickBack || std::exchange(isAtWork, true))
        return;
    // Undoes a relocation while the group is being hidden, so that it next appears where
    // JoystickBack is.
    if (!shown)
        JoystickGroup->Transform().SetLocalPosition(JoystickBack->Transform().LocalPosition());
    JoystickGroup->Object().SetActive(shown);
    // Asked again, since switching the group may have destroyed it.
    if (JoystickBack)
        JoystickBack->Object().SetActive(!shown);
    isAtWork = false;
}

void VirtualJoystick::FollowKeys()
{
    SetHotkey(Key::A, Key::W, Key::D, Key::S, 0);
    // A drag keeps the keys out until it ends.
    if (_isDragging || !AreModifiersHeld(_hotkeyModifier))
        return;
    const bool isTyping = IsPlayerTyping();
    // While the player types, every key counts as released, so focusing a field also ends control
    // by keys.
    auto held = [isTyping](Key key) { return !isTyping && key != Key::None && Input::IsHeld(key) ? 1.0f : 0.0f; };
    const float left = held(_hotkeyLeft), up = held(_hotkeyUp), right = held(_hotkeyRight), down = held(_hotkeyDown);
    // Opposite keys cancel out in the axis but still count as held, so control goes on with a
    // zero.
    const bool isAnyHeld = left + up + right + down > 0;

    if (_isControlledByHotkey && !isAnyHeld) {
        EndControl();
        // Set before SetAxis this time: the stick rests at once, without springing back, and
        // scripts hear of it through the press call alone.
        dontCallEvent = true;
        return SetAxis({});
    }
    if (!_isControlledByHotkey && isAnyHeld)
        BeginControl(ControlType::ByHotkey);
    // Not an else: BeginControl may have refused, or a script may have ended control at once.
    if (_isControlledByHotkey) {
        // Up and right together give (1, 1), which SetAxis shortens to about (0.71, 0.71).
        SetAxis({right - left, up - down});
        dontCallEvent = true;
    }
}

void VirtualJoystick::ReportValue() const
{
    const Vector2 output = JoystickAxis();
    CallGlobalIfRunning("GUIJoystickValueChange", output.x, output.y);
}

void VirtualJoystick::UpdateGraphics()
{
    if (!JoystickGraphic)
        return;
    const Vector2 size = rectTransform().SizeDelta();
    // Uses the raw axis, so the knob also moves inside the dead zone. At full tilt a size of 200
    // by 100 puts it 120 units out.
    const Vector2 knob = _axis * (std::max(size.x, size.y) * 0.6f);
    // Measured from straight up, negative to the right: a knob pointing right turns JoystickRotate
    // by -90 degrees and the graphic itself by -72.
    const float turn = Angle(Vector2{0, 1}, knob) * (knob.x > 0 ? -1.0f : 1.0f);
    JoystickGraphic->Transform().SetLocalPosition({knob.x, knob.y, 0});
    JoystickGraphic->Transform().SetLocalEulerAngles({0, 0, 0.8f * turn});
    if (JoystickRotate)
        JoystickRotate->Transform().SetLocalEulerAngles({0, 0, turn});
}

}   // namespace ui
