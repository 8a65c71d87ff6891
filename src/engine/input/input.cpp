/*
 * Collects pushed events in a queue and, once a frame, replays them into a single shared state
 * that the static queries read. The replay stops at the first event that this frame can't show
 * beside what it already holds; that one and those behind it stay queued, so their order is kept.
 * StartInput hooks the replay into the frame, and without it pushed events only pile up. Fingers
 * also move the mouse and press its left button, while AsFinger turns the left button into a
 * finger before the event is queued.
 */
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
    // These two tell of the current frame only, while `held` lasts until the opposite event.
    std::bitset<Count> wentDown;
    std::bitset<Count> wentUp;

    bool Changed(std::size_t i) const { return wentDown[i] || wentUp[i]; }

    /// False when this frame already shows a change of it.
    bool Set(std::size_t i, bool down)
    {
        // An unknown number or a repeated "down" counts as taken: there is nothing to show, and an
        // answer of false would hold up the whole queue.
        if (i >= Count || held[i] == down)
            return true;
        // One change a frame for each switch. Down, up and down again, all pushed at once, take
        // three frames to show.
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

// Holds both what lasts from frame to frame and what belongs to a single one; NewFrame clears the
// latter before it replays the queue.
class InputState
{
public:
    void NewFrame();

    // In the order of pushing; NewFrame takes from the front.
    std::vector<InputEvent> waiting;
    std::vector<Touch> touches;
    Switches<3> buttons;
    Switches<KeyCount> keys;
    Vector2 mousePosition;
    Vector2 mouseDelta;
    bool mouseFollowsFinger = false;
    bool multiTouch = true;
    bool mouseIsFinger = false;
    bool mouseFingerDown = false;   // as of the last event pushed
    std::function<bool(int, Vector2)> uiTest;
    std::function<void()> interceptor;
    float wheel = 0;
    std::string typedText;
    bool isTyping = false;
    Vector3 acceleration;
    std::vector<AccelerationEvent> accelerations;

private:
    // Each takes an event into this frame, or answers false when it has to wait for the next one.
    bool Take(const TouchEvent& event);
    bool Take(const MouseMoveEvent& event);
    bool Take(const MouseButtonEvent& event);
    bool Take(const WheelEvent& event);
    bool Take(const KeyEvent& event);
    bool Take(const TextEvent& event);
    bool Take(const AccelerationEvent& event);

    int CountTaps(Vector2 position);

    std::optional<int> m_mouseFinger;   // the finger that the mouse follows
    bool m_hasEditingKey = false;       // one went down in this frame, while typing
    Vector2 m_tapPosition;
    // With a clock that starts at 0, this is further back than the longest pause, so the first
    // touch counts as tap 1.
    float m_tapTime = -1;
    int m_tapCount = 0;
};

InputState& State()
{
    // Never deleted, so that it can still be used while other static objects are destroyed at
    // exit.
    static InputState& state = *new InputState;
    return state;
}

bool HasEnded(const Touch& touch)
{
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

void InputState::NewFrame()
{
    // Has to come before the loop, which would turn ended touches into stationary ones that stay
    // for good.
    std::erase_if(touches, HasEnded);
    for (Touch& touch : touches) {
        // To Take, a stationary touch is one that has had no event yet in this frame.
        touch.phase = TouchPhase::Stationary;
        touch.deltaPosition = {};
        touch.deltaTime = Time::UnscaledDelta();
    }
    buttons.NewFrame();
    keys.NewFrame();
    mouseDelta = {};
    wheel = 0;
    typedText.clear();
    m_hasEditingKey = false;
    accelerations.clear();

    // The search does the work: its test takes each event into the frame and ends at the first
    // refusal. Clearing has to be done by then, since refusals depend on what this frame has
    // shown.
    auto firstToWait = std::find_if_not(waiting.begin(), waiting.end(), [this](const InputEvent& event) {
        return std::visit([this](const auto& e) { return Take(e); }, event);
    });
    waiting.erase(waiting.begin(), firstToWait);
}

bool InputState::Take(const TouchEvent& event)
{
    // Stillness is worked out here from the lack of other events, so a report of it adds nothing.
    if (event.phase == TouchPhase::Stationary)
        return true;
    auto touch = std::find_if(touches.begin(), touches.end(),
                              [&](const Touch& known) { return known.fingerId == event.fingerId; });
    const bool begins = event.phase == TouchPhase::Began;
    if (touch == touches.end()) {
        // The start of this finger was intercepted or ignored, so the rest of its events are
        // dropped too.
        if (!begins)
            return true;
        // True for an empty list as well. Touches that ended in this frame are still listed but
        // don't count as down.
        if (std::all_of(touches.begin(), touches.end(), HasEnded)) {
            // The button can change only once a frame. When one finger lifts and another lands in
            // the same frame, the release shows now and the new touch waits for the next.
            if (buttons.Changed(0))
                return false;
            m_mouseFinger = event.fingerId;
        } else if (!multiTouch) {
            return true;
        }
        touch = touches.insert(touches.end(), {.fingerId = event.fingerId, .position = event.position});
    } else if (touch->phase != TouchPhase::Stationary &&
               !(touch->phase == TouchPhase::Moved && event.phase == TouchPhase::Moved)) {
        // Only a move after a move can be joined. A finger that lands and moves at once shows
        // Began now and Moved in the next frame.
        return false;
    }

    touch->phase = event.phase;
    // Joined moves add up: from 10 to 13 and on to 18 gives 3, then 3 + 18 - 13 = 8. The position
    // must be updated after this, not before.
    touch->deltaPosition = begins ? Vector2() : touch->deltaPosition + event.position - touch->position;
    touch->position = event.position;
    if (begins)
        touch->tapCount = CountTaps(event.position);

    if (event.fingerId == m_mouseFinger) {
        // Zero when the finger has just landed, so the mouse's jump to it doesn't count as
        // movement.
        mouseDelta = touch->deltaPosition;
        mousePosition = event.position;
        mouseFollowsFinger = true;
        buttons.Set(0, !HasEnded(*touch));
        // Other fingers still down don't inherit the mouse; it goes to the next one that lands
        // while none is down.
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
    // A report of the same position leaves the mouse with the finger that put it there.
    if (moves) {
        mouseDelta += event.position - mousePosition;
        mouseFollowsFinger = false;
    }
    mousePosition = event.position;
    return true;
}

bool InputState::Take(const MouseButtonEvent& event)
{
    // The move comes first, so that the press happens at its own position. If Set refuses, a
    // button has already changed in this frame, so the move before it can't have shifted anything,
    // and the event can be tried again whole.
    return Take(MouseMoveEvent{event.position}) && buttons.Set(static_cast<std::size_t>(event.button), event.down);
}

bool InputState::Take(const WheelEvent& event)
{
    wheel += event.delta;
    return true;
}

bool InputState::Take(const KeyEvent& event)
{
    // Text and the keys that edit it keep their order: a frame shows text, then at most one of those.
    static constexpr Key editing[] = {Key::Backspace, Key::Delete, Key::Left,   Key::Right,
                                      Key::Home,      Key::End,    Key::Return, Key::KeypadEnter};
    const bool edits = isTyping && event.down && std::ranges::count(editing, event.key) > 0;
    // With "ab", Backspace and "c" queued, this frame shows "ab" and Backspace; "c" waits, and so
    // would a second Backspace.
    if (edits && std::exchange(m_hasEditingKey, true))
        return false;
    return keys.Set(static_cast<std::size_t>(event.key), event.down);
}

bool InputState::Take(const TextEvent& event)
{
    if (m_hasEditingKey)
        return false;
    typedText += event.text;
    return true;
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
    // A negative value becomes a huge index here, so the range check below answers false for it
    // too.
    const auto i = static_cast<std::size_t>(which);
    return i < Count && switches[i];
}

/// Whether `test` holds for one of the keys or mouse buttons behind a button's name.
template <class F>
bool TestNamed(std::string_view name, F test)
{
    static constexpr struct
    {
        std::string_view name;
        std::array<Key, 4> keys;
        std::optional<MouseButton> button = {};
    } named[] = {
        {"Submit", {Key::Return, Key::KeypadEnter}},
        {"Cancel", {Key::Escape}},
        {"Jump", {Key::Space}},
        {"Fire1", {Key::LeftControl}, MouseButton::Left},
        {"Fire2", {Key::LeftAlt}, MouseButton::Right},
        {"Fire3", {Key::LeftShift}, MouseButton::Middle},
        {"Horizontal", {Key::A, Key::D, Key::Left, Key::Right}},
        {"Vertical", {Key::S, Key::W, Key::Down, Key::Up}},
    };
    for (const auto& each : named) {
        if (each.name == name) {
            // `test` is called with a MouseButton as well as with a Key, so callers pass a generic
            // lambda. One match is enough: "Submit" went up when Return did, even if the keypad's
            // Enter is still held.
            return (each.button && test(*each.button)) ||
                   std::ranges::any_of(each.keys, [&](Key key) { return key != Key::None && test(key); });
        }
    }
    return false;
}

/// What the mouse does with its left button down, as a finger's event; any other event as it is.
InputEvent AsFinger(const InputEvent& event, bool& fingerDown)
{
    if (auto* press = std::get_if<MouseButtonEvent>(&event); press && press->button == MouseButton::Left) {
        // Kept at the time of pushing, not of replay, so that moves queued right behind a press
        // become the finger's as well.
        fingerDown = press->down;
        return TouchEvent{Input::MouseFinger, press->down ? TouchPhase::Began : TouchPhase::Ended, press->position};
    }
    if (auto* move = std::get_if<MouseMoveEvent>(&event); move && fingerDown)
        return TouchEvent{Input::MouseFinger, TouchPhase::Moved, move->position};
    return event;
}

}   // namespace

Key KeyByName(std::string_view name)
{
    if (name.size() == 1) {
        // Letter keys have the codes of the small letters: 'A' is 65 and becomes 65 + 97 - 65 =
        // 97.
        const int code = name[0] >= 'A' && name[0] <= 'Z' ? name[0] + 'a' - 'A' : name[0];
        return *EnumeratorName(static_cast<Key>(code)) ? static_cast<Key>(code) : Key::None;
    }
    return FindEnumerator<Key>(name).value_or(Key::None);
}

void Input::Push(const InputEvent& event)
{
    InputState& state = State();
    const auto* touch = std::get_if<TouchEvent>(&event);
    const auto* button = std::get_if<MouseButtonEvent>(&event);
    // Tested before AsFinger, so a left press is caught as a button and never starts the mouse's
    // finger.
    if (state.interceptor && ((touch && touch->phase == TouchPhase::Began) || (button && button->down)))
        return state.interceptor();
    state.waiting.push_back(state.mouseIsFinger ? AsFinger(event, state.mouseFingerDown) : event);
}

void Input::InterceptPresses(std::function<void()> pressed)
{
    State().interceptor = std::move(pressed);
}

std::span<const Touch> Input::Touches()
{
    // A view into the live list, good until the next frame changes it.
    return State().touches;
}

bool Input::IsMultiTouch()
{
    return State().multiTouch;
}

void Input::SetMultiTouch(bool on)
{
    // Read when a touch is replayed; fingers already down stay.
    State().multiTouch = on;
}

void Input::SetMouseIsFinger(bool on)
{
    State().mouseIsFinger = on;
}

bool Input::IsOverUi(int pointerId)
{
    const InputState& state = State();
    if (!state.uiTest)
        return false;
    // Looked up first, since the mouse's finger has an id here too. An unknown id of 0 or more is
    // a finger that has gone.
    auto touch = std::ranges::find(state.touches, pointerId, &Touch::fingerId);
    if (touch != state.touches.end())
        return state.uiTest(pointerId, touch->position);
    return pointerId < 0 && state.uiTest(pointerId, state.mousePosition);
}

void Input::SetUiTest(std::function<bool(int, Vector2)> test)
{
    State().uiTest = std::move(test);
}

bool Input::MouseFollowsFinger()
{
    return State().mouseFollowsFinger;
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

std::string_view Input::TypedText()
{
    return State().typedText;
}

bool Input::IsTyping()
{
    return State().isTyping;
}

void Input::SetTyping(bool on)
{
    // Applies to key events already queued, as they are judged when taken.
    State().isTyping = on;
}

bool Input::IsAnyHeld()
{
    return State().keys.held.any() || State().buttons.held.any();
}

bool Input::AnyWentDown()
{
    return State().keys.wentDown.any() || State().buttons.wentDown.any();
}

float Input::Axis(std::string_view name)
{
    auto between = [](Key less, Key lessToo, Key more, Key moreToo) {
        // Each side counts once: A with the left arrow gives -1, not -2, and A with D gives 0.
        return static_cast<float>((IsHeld(more) || IsHeld(moreToo)) - (IsHeld(less) || IsHeld(lessToo)));
    };
    if (name == "Horizontal")
        return between(Key::A, Key::Left, Key::D, Key::Right);
    if (name == "Vertical")
        return between(Key::S, Key::Down, Key::W, Key::Up);
    if (name == "Mouse ScrollWheel")
        return Wheel();
    if (name == "Mouse X")
        return State().mouseDelta.x / 10;
    if (name == "Mouse Y")
        return State().mouseDelta.y / 10;
    return 0;
}

bool Input::IsButtonHeld(std::string_view name)
{
    return TestNamed(name, [](auto which) { return IsHeld(which); });
}

bool Input::ButtonWentDown(std::string_view name)
{
    return TestNamed(name, [](auto which) { return WentDown(which); });
}

bool Input::ButtonWentUp(std::string_view name)
{
    return TestNamed(name, [](auto which) { return WentUp(which); });
}

Vector2 Input::MenuMove()
{
    // Sideways wins, so Left with Up gives (-1, 0). Left with Right cancel out, which leaves the
    // vertical keys to decide.
    if (WentDown(Key::Left) != WentDown(Key::Right))
        return {WentDown(Key::Left) ? -1.f : 1.f, 0};
    return {0, static_cast<float>(WentDown(Key::Up) - WentDown(Key::Down))};
}

void Input::ResetAxes()
{
    InputState& state = State();
    // Clears `held` too, so the later release of a key that is still down passes without a WentUp.
    // The queue, the touches and the mouse position stay.
    state.keys = {};
    state.buttons = {};
    state.mouseDelta = {};
    state.wheel = 0;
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
    // Until this phase runs, queries still answer with the frame before.
    Frame::On(Phase::Input, [] { State().NewFrame(); });
}

}   // namespace engine
