#include "engine/input/input.h"

#include "engine/core/frame.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <vector>

namespace engine {

namespace {

/// Keys or buttons by number.
template <std::size_t Count>
struct Switches
{
    std::bitset<Count> held;
    std::bitset<Count> wentDown;
    std::bitset<Count> wentUp;

    bool Changed(std::size_t i) const { return wentDown[i] || wentUp[i]; }

    /// False when this frame already shows a change of it.
    bool Set(std::size_t i, bool down)
    {
        if (i >= Count || held[i] == down)
            return true;
        if (Changed(i))
            return false;
        held[i] = down;
        (down ? wentDown : wentUp)[i] = true;
        return true;
    }

    void NewFrame()
    {
        wentDown.reset();
        wentUp.reset();
    }
};

class InputState
{
public:
    void NewFrame();

    std::vector<InputEvent> waiting;
    std::vector<Touch> touches;
    Switches<3> buttons;
    Switches<KeyCount> keys;
    Vector2 mousePosition;
    float wheel = 0;
    Vector3 acceleration;
    std::vector<AccelerationEvent> accelerations;

private:
    // Each takes an event into this frame, or answers false when it has to wait for the next one.
    bool Take(const TouchEvent& event);
    bool Take(const MouseMoveEvent& event);
    bool Take(const MouseButtonEvent& event);
    bool Take(const WheelEvent& event);
    bool Take(const KeyEvent& event);
    bool Take(const AccelerationEvent& event);

    int CountTaps(Vector2 position);

    std::optional<int> m_mouseFinger;   // the finger that the mouse follows
    Vector2 m_tapPosition;
    float m_tapTime = -1;
    int m_tapCount = 0;
};

InputState& State()
{
    static InputState& state = *new InputState;
    return state;
}

bool HasEnded(const Touch& touch)
{
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

void InputState::NewFrame()
{
    std::erase_if(touches, HasEnded);
    for (Touch& touch : touches) {
        touch.phase = TouchPhase::Stationary;
        touch.deltaPosition = {};
        touch.deltaTime = Time::UnscaledDelta();
    }
    buttons.NewFrame();
    keys.NewFrame();
    wheel = 0;
    accelerations.clear();

    auto firstToWait = std::find_if_not(waiting.begin(), waiting.end(), [this](const InputEvent& event) {
        return std::visit([this](const auto& e) { return Take(e); }, event);
    });
    waiting.erase(waiting.begin(), firstToWait);
}

bool InputState::Take(const TouchEvent& event)
{
    if (event.phase == TouchPhase::Stationary)
        return true;
    auto touch = std::find_if(touches.begin(), touches.end(),
                              [&](const Touch& known) { return known.fingerId == event.fingerId; });
    const bool begins = event.phase == TouchPhase::Began;
    if (touch == touches.end()) {
        if (!begins)
            return true;
        if (std::all_of(touches.begin(), touches.end(), HasEnded)) {
            if (buttons.Changed(0))
                return false;
            m_mouseFinger = event.fingerId;
        }
        touch = touches.insert(touches.end(), {.fingerId = event.fingerId, .position = event.position});
    } else if (touch->phase != TouchPhase::Stationary &&
               !(touch->phase == TouchPhase::Moved && event.phase == TouchPhase::Moved)) {
        return false;
    }

    touch->phase = event.phase;
    touch->deltaPosition = begins ? Vector2() : touch->deltaPosition + event.position - touch->position;
    touch->position = event.position;
    if (begins)
        touch->tapCount = CountTaps(event.position);

    if (event.fingerId == m_mouseFinger) {
        mousePosition = event.position;
        buttons.Set(0, !HasEnded(*touch));
        if (HasEnded(*touch))
            m_mouseFinger.reset();
    }
    return true;
}

int InputState::CountTaps(Vector2 position)
{
    constexpr float longestPause = 0.3f;
    constexpr float widestStep = 40;
    const bool again =
        Time::UnscaledNow() - m_tapTime <= longestPause && (position - m_tapPosition).Length() <= widestStep;
    m_tapCount = again ? m_tapCount + 1 : 1;
    m_tapTime = Time::UnscaledNow();
    m_tapPosition = position;
    return m_tapCount;
}

bool InputState::Take(const MouseMoveEvent& event)
{
    // What was pressed in this frame was pressed where the mouse is now.
    const bool moves = !Identical(event.position, mousePosition);
    if (moves && (buttons.wentDown | buttons.wentUp).any())
        return false;
    mousePosition = event.position;
    return true;
}

bool InputState::Take(const MouseButtonEvent& event)
{
    return Take(MouseMoveEvent{event.position}) && buttons.Set(static_cast<std::size_t>(event.button), event.down);
}

bool InputState::Take(const WheelEvent& event)
{
    wheel += event.delta;
    return true;
}

bool InputState::Take(const KeyEvent& event)
{
    return keys.Set(static_cast<std::size_t>(event.key), event.down);
}

bool InputState::Take(const AccelerationEvent& event)
{
    acceleration = event.acceleration;
    accelerations.push_back(event);
    return true;
}

template <std::size_t Count, class E>
bool Test(const std::bitset<Count>& switches, E which)
{
    const auto i = static_cast<std::size_t>(which);
    return i < Count && switches[i];
}

}   // namespace

Key KeyByName(std::string_view name)
{
    if (name.size() == 1) {
        const int code = name[0] >= 'A' && name[0] <= 'Z' ? name[0] + 'a' - 'A' : name[0];
        return *EnumeratorName(static_cast<Key>(code)) ? static_cast<Key>(code) : Key::None;
    }
    return FindEnumerator<Key>(name).value_or(Key::None);
}

void Input::Push(const InputEvent& event)
{
    State().waiting.push_back(event);
}

std::span<const Touch> Input::Touches()
{
    return State().touches;
}

Vector2 Input::MousePosition()
{
    return State().mousePosition;
}

bool Input::IsHeld(MouseButton button)
{
    return Test(State().buttons.held, button);
}

bool Input::WentDown(MouseButton button)
{
    return Test(State().buttons.wentDown, button);
}

bool Input::WentUp(MouseButton button)
{
    return Test(State().buttons.wentUp, button);
}

float Input::Wheel()
{
    return State().wheel;
}

bool Input::IsHeld(Key key)
{
    return Test(State().keys.held, key);
}

bool Input::WentDown(Key key)
{
    return Test(State().keys.wentDown, key);
}

bool Input::WentUp(Key key)
{
    return Test(State().keys.wentUp, key);
}

float Input::Axis(std::string_view name)
{
    auto between = [](Key less, Key lessToo, Key more, Key moreToo) {
        return static_cast<float>((IsHeld(more) || IsHeld(moreToo)) - (IsHeld(less) || IsHeld(lessToo)));
    };
    if (name == "Horizontal")
        return between(Key::A, Key::Left, Key::D, Key::Right);
    if (name == "Vertical")
        return between(Key::S, Key::Down, Key::W, Key::Up);
    if (name == "Mouse ScrollWheel")
        return Wheel();
    return 0;
}

Vector3 Input::Acceleration()
{
    return State().acceleration;
}

std::span<const AccelerationEvent> Input::AccelerationEvents()
{
    return State().accelerations;
}

void StartInput()
{
    Frame::On(Phase::Input, [] { State().NewFrame(); });
}

}   // namespace engine
