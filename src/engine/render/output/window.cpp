/*
 * Opens the one SDL window with its OpenGL ES context and passes on what the system reports about
 * it. Open sets up window, context and screen sizes, in that order, before anything is drawn.
 * TakeEvents then empties SDL's queue and turns what it knows into input, a new screen size, a
 * pause or a request to quit; Present shows the picture. `openWindow` is null whenever there is no
 * window, and the variables beside it hold what must be remembered from one event to the next.
 * Close takes everything down, also after an Open that failed halfway.
 */
#include "engine/render/output/window.h"

#include "engine/core/frame.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/render/output/graphics.h"

#include <SDL.h>

#include <optional>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

SDL_Window* openWindow = nullptr;
// Remembered so that a pause begins and ends once, however often the system reports the same.
bool isMinimized = false;
float lastInput = 0;                      // seconds of Time::UnscaledNow
// Empty until the first measurement, which then counts as 0 seconds long.
std::optional<Uint32> lastAcceleration;   // milliseconds of the system's clock

/// Keys that type a character have its number on both sides; the others come in rows.
Key KeyOf(SDL_Keycode code)
{
    // A row maps `count` codes to as many keys, so both sides must run in the same order: SDLK_F3
    // is SDLK_F1 + 2 and becomes Key::F1 + 2. Keypad 0 has its own row because SDL puts it after
    // 9.
    static constexpr struct
    {
        SDL_Keycode first;
        int count;
        Key key;
    } rows[] = {
        {SDLK_F1, 12, Key::F1},
        {SDLK_F13, 3, Key::F13},
        {SDLK_KP_1, 9, Key::Keypad1},
        {SDLK_KP_0, 1, Key::Keypad0},
        {SDLK_KP_PERIOD, 1, Key::KeypadPeriod},
        {SDLK_KP_DIVIDE, 1, Key::KeypadDivide},
        {SDLK_KP_MULTIPLY, 1, Key::KeypadMultiply},
        {SDLK_KP_MINUS, 1, Key::KeypadMinus},
        {SDLK_KP_PLUS, 1, Key::KeypadPlus},
        {SDLK_KP_ENTER, 1, Key::KeypadEnter},
        {SDLK_KP_EQUALS, 1, Key::KeypadEquals},
        {SDLK_UP, 1, Key::Up},
        {SDLK_DOWN, 1, Key::Down},
        {SDLK_RIGHT, 1, Key::Right},
        {SDLK_LEFT, 1, Key::Left},
        {SDLK_INSERT, 1, Key::Insert},
        {SDLK_HOME, 1, Key::Home},
        {SDLK_END, 1, Key::End},
        {SDLK_PAGEUP, 1, Key::PageUp},
        {SDLK_PAGEDOWN, 1, Key::PageDown},
        {SDLK_PAUSE, 1, Key::Pause},
        {SDLK_NUMLOCKCLEAR, 1, Key::NumLock},
        {SDLK_CAPSLOCK, 1, Key::CapsLock},
        {SDLK_SCROLLLOCK, 1, Key::ScrollLock},
        {SDLK_RSHIFT, 1, Key::RightShift},
        {SDLK_LSHIFT, 1, Key::LeftShift},
        {SDLK_RCTRL, 1, Key::RightControl},
        {SDLK_LCTRL, 1, Key::LeftControl},
        {SDLK_RALT, 1, Key::RightAlt},
        {SDLK_LALT, 1, Key::LeftAlt},
        // The back key of phones.
        {SDLK_AC_BACK, 1, Key::Escape},
    };
    // SDLK_a is 97 and becomes key 97. Code 0 is SDL's unknown key and falls through to None.
    if (code > 0 && code < 128)
        return static_cast<Key>(code);
    for (const auto& row : rows) {
        if (code >= row.first && code < row.first + row.count)
            return static_cast<Key>(static_cast<int>(row.key) + code - row.first);
    }
    // Also for characters past ASCII, such as 246 for "ö". The event is still pushed, with None as
    // its key.
    return Key::None;
}

/// The system counts from the upper left.
Vector2 FromLowerLeft(int x, int y)
{
    // Rows count from 0, hence the 1: in a window 600 high, row 0 becomes 599 and row 599 becomes
    // 0.
    return {static_cast<float>(x), static_cast<float>(Screen::Height() - 1 - y)};
}

void HandOn(const SDL_WindowEvent& event)
{
    switch (event.event) {
    // Comes whether the player or the program changed the size, so Window::Resize needn't tell
    // Screen itself.
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        Screen::Resize(event.data1, event.data2);
        break;
    case SDL_WINDOWEVENT_MINIMIZED:
        // The old value tells whether this is news; a second report changes nothing.
        if (!std::exchange(isMinimized, true))
            Frame::Pause(true);
        break;
    // A minimized window can come back either way.
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED:   // also from being maximized, which ends no pause
        if (std::exchange(isMinimized, false))
            Frame::Pause(false);
        break;
    default:
        break;
    }
}

void HandOn(const SDL_MouseButtonEvent& event)
{
    // In the order of SDL's numbers, which start at 1 for the left button. Buttons past the right
    // one are dropped.
    static constexpr MouseButton buttons[] = {MouseButton::Left, MouseButton::Middle, MouseButton::Right};
    if (event.button >= SDL_BUTTON_LEFT && event.button <= SDL_BUTTON_RIGHT) {
        Input::Push(MouseButtonEvent{buttons[event.button - SDL_BUTTON_LEFT], event.state == SDL_PRESSED,
                                     FromLowerLeft(event.x, event.y)});
    }
}

void HandOn(const SDL_TouchFingerEvent& event)
{
    TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                       : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                    : TouchPhase::Moved;
    // SDL gives fingers as parts of the window, from the upper left: 0.25 down in a height of 800
    // becomes 0.75 * 800 = 600 from below.
    Vector2 position{event.x * static_cast<float>(Screen::Width()),
                     (1 - event.y) * static_cast<float>(Screen::Height())};
    Input::Push(TouchEvent{static_cast<int>(event.fingerId), phase, position});
}

/// The only sensor that is ever opened, where the device has one. SDL_Quit closes it.
void OpenAccelerometer()
{
    // Having no sensor is no error; there are just no acceleration events then. One that won't
    // open is passed over for the next.
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0)
        return;
    for (int i = 0; i < SDL_NumSensors(); ++i) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL && SDL_SensorOpen(i))
            return;
    }
}

/// The system measures the force that holds the device up, in metres a second squared.
void HandOn(const SDL_SensorEvent& event)
{
    // Unsigned, so it stays right when the clock starts again at 0: from 4294967290 to 10 are 16
    // milliseconds.
    const Uint32 milliseconds = event.timestamp - lastAcceleration.value_or(event.timestamp);
    lastAcceleration = event.timestamp;
    // Lying flat with the screen up, a device measures about 9.8 on z. That becomes -1: in units
    // of gravity, and pointing the way it pulls.
    Input::Push(AccelerationEvent{Vector3{event.data[0], event.data[1], event.data[2]} / -SDL_STANDARD_GRAVITY,
                                  static_cast<float>(milliseconds) / 1000});
}

/// The system counts the seconds without input, too: once it is allowed to, it darkens the screen when its own are over.
void KeepScreenOn()
{
    // With a timeout of 30 and the last input at second 100, the screen is kept on until second
    // 130.
    const int timeout = Screen::SleepTimeout();
    const bool staysOn =
        timeout == Screen::NeverSleeps || Time::UnscaledNow() - lastInput < static_cast<float>(timeout);
    if (staysOn && SDL_IsScreenSaverEnabled())
        SDL_DisableScreenSaver();
    else if (!staysOn && !SDL_IsScreenSaverEnabled())
        SDL_EnableScreenSaver();
}

}   // namespace

void Window::Open(const std::string& title, int width, int height)
{
    // Textures and programs belong to the context they were made in; the window's new one wouldn't
    // know them.
    if (Graphics::IsRunning())
        throw std::logic_error("the window must be opened before anything is drawn");
    // Fingers come as fingers only, and programs without a window keep their signals.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // Without a display there would be a window that nobody sees. Who wants that one sets the variable of this name.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,KMSDRM");
    // These must come before the window is made, since SDL chooses its pixel format by them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    if (SDL_Init(SDL_INIT_VIDEO) == 0) {
        openWindow = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    }
    // If SDL_Init failed, `openWindow` is still null, so one branch handles all three failures.
    if (!openWindow || !SDL_GL_CreateContext(openWindow)) {
        // Copied first: SDL_GetError points into SDL's own memory, which Close may change.
        std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error("no window can be opened: " + reason);
    }
    // Swaps wait for the screen's refresh. This needs a current context, which
    // SDL_GL_CreateContext has just provided.
    SDL_GL_SetSwapInterval(1);
    Graphics::StartWithWindow();
    Input::SetMouseIsFinger(true);
    OpenAccelerometer();

    // The system may have given another size than was asked for.
    SDL_GetWindowSize(openWindow, &width, &height);
    Screen::Resize(width, height);
    // If the system can't tell, Screen keeps what it had; the same goes for the density.
    if (SDL_DisplayMode mode; SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(openWindow), &mode) == 0)
        Screen::SetDisplaySize(mode.w, mode.h);
    float density = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(openWindow), &density, nullptr, nullptr) == 0)
        Screen::SetDensity(density);
}

bool Window::IsOpen()
{
    return openWindow != nullptr;
}

bool Window::IsShown()
{
    return IsOpen() && !isMinimized;
}

// Works without a window, too, which Open relies on when it fails.
void Window::Close()
{
    if (openWindow) {
        // Before the context goes, so that whatever is destroyed later makes no more OpenGL calls.
        Graphics::End();
        SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
        SDL_DestroyWindow(openWindow);
        openWindow = nullptr;
        isMinimized = false;
    }
    SDL_Quit();
}

void Window::Resize(int width, int height)
{
    SDL_SetWindowSize(openWindow, width, height);
}

void Window::TakeEvents()
{
    // Switched only when the two differ, as starting text input can bring up a phone's keyboard.
    if (IsOpen() && Input::IsTyping() != (SDL_IsTextInputActive() == SDL_TRUE))
        Input::IsTyping() ? SDL_StartTextInput() : SDL_StopTextInput();
    SDL_Event event;
    // Asked anew before each event, so that the loop ends if handling one closes the window.
    while (IsOpen() && SDL_PollEvent(&event)) {
        // SDL numbers its events in groups, and this range runs from keys over mouse and
        // controllers to fingers. Sensor and window events lie outside, so moving the device
        // doesn't count as input.
        if (event.type >= SDL_KEYDOWN && event.type <= SDL_FINGERMOTION)
            lastInput = Time::UnscaledNow();
        switch (event.type) {
        case SDL_QUIT:
            Frame::Quit();
            break;
        case SDL_WINDOWEVENT:
            HandOn(event.window);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // A key held down sends more key events, which aren't new presses. Text repeats all
            // the same, through SDL_TEXTINPUT.
            if (!event.key.repeat)
                Input::Push(KeyEvent{KeyOf(event.key.keysym.sym), event.type == SDL_KEYDOWN});
            break;
        case SDL_TEXTINPUT:
            Input::Push(TextEvent{event.text.text});
            break;
        case SDL_MOUSEMOTION:
            Input::Push(MouseMoveEvent{FromLowerLeft(event.motion.x, event.motion.y)});
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            HandOn(event.button);
            break;
        case SDL_MOUSEWHEEL:
            // Holds fractions as well, which smooth wheels and touchpads send.
            Input::Push(WheelEvent{event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            HandOn(event.tfinger);
            break;
        case SDL_SENSORUPDATE:
            HandOn(event.sensor);
            break;
        default:
            break;
        }
    }
    if (IsOpen())
        KeepScreenOn();
}

void Window::Present()
{
    // While nothing is shown, this doesn't wait for the refresh, so it won't slow the caller's
    // loop.
    if (IsShown())
        SDL_GL_SwapWindow(openWindow);
}

}   // namespace engine
