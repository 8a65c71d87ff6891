/*
 * Lets a Lua script steer the client frame by frame. Start creates the shared `state`, hooks the
 * log and describes the table `driver`; Register then puts that table into the Lua state, and Run
 * plays the start-up frames before the script file. The script moves time on with driver.wait,
 * which comes down to RunFrame; other functions push events into Input or read back log, picture,
 * sound and objects. A quit by the script or by the client travels as ScriptEnd, and Run turns the
 * outcome into the exit code.
 */
#include "devtools/driver.h"

#include "engine/audio/mixer/sound_meter.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/device/android.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/render/output/display.h"
#include "engine/render/output/window.h"
#include "engine/render/overlays/gizmos.h"
#include "script/script_registry.h"

#include <chrono>
#include <cstdio>
#include <mutex>
#include <optional>
#include <thread>

namespace devtools {

struct LogEntry
{
    std::string kind;
    std::string text;
};

}   // namespace devtools

// Has to stand before DescribeDriver binds TakeLog, whose entries become script values through it.
template <>
struct engine::Marshal<devtools::LogEntry> : engine::MarshalFields<devtools::LogEntry>
{
    static constexpr auto fields =
        std::tuple(NamedField{"kind", &devtools::LogEntry::kind}, NamedField{"text", &devtools::LogEntry::text});
};

template <>
struct engine::Marshal<engine::AndroidCall> : engine::MarshalFields<engine::AndroidCall>
{
    // Scripts read the field as "class", a word that C++ reserves, hence the member's other name.
    static constexpr auto fields =
        std::tuple(NamedField{"class", &AndroidCall::className}, NamedField{"name", &AndroidCall::name},
                   NamedField{"arguments", &AndroidCall::arguments});
};

template <>
struct engine::Marshal<engine::Gizmos::Line> : engine::MarshalFields<engine::Gizmos::Line>
{
    static constexpr auto fields =
        std::tuple(NamedField{"from", &Gizmos::Line::from}, NamedField{"to", &Gizmos::Line::to},
                   NamedField{"color", &Gizmos::Line::color});
};

namespace devtools {

using namespace script;

namespace {

struct DriverState
{
    Driver::StartUp startUp;
    double step = 1.0 / 60;   // seconds of a frame
    std::mutex logMutex;      // any thread writes
    std::vector<LogEntry> log;
    AndroidRecorder android;
    SoundMeter ears;
    // Set around Frame::Run, so that RunFrame can refuse a call from inside a frame.
    bool isInFrame = false;
    std::optional<int> exitCode;   // somebody has called driver.quit
};

// Null until Driver::Start. The functions below use it unchecked, so Start has to come first.
DriverState* state;

// Run recognises this end by the beginning of the error text, so RaiseAtEnd must throw a text that
// starts with it.
constexpr std::string_view clientHasQuit = "the client has quit";

/// Ends the script where it stands: there is no next frame.
struct ScriptEnd : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// Asked before and after a frame. The exit code stays set even if something on the way catches the
// exception from Quit, so the next wait for a frame raises it again.
void RaiseAtEnd()
{
    if (state->exitCode)
        throw ScriptEnd("the script has quit");
    if (Frame::IsQuitting())
        throw ScriptEnd(std::string(clientHasQuit));
}

void RunFrame(bool inRealTime)
{
    using namespace std::chrono;
    if (state->isInFrame)
        throw std::logic_error(
            "driver.wait was called by what runs in a frame: it waits for frames between two of them");
    RaiseAtEnd();
    // Taken before the frame, so that the frame's own work counts: at 1/60 second a frame that
    // needs 5 ms is followed by a sleep of about 11.7 ms, and one that takes longer than the step
    // by none.
    auto end = steady_clock::now() + duration_cast<steady_clock::duration>(duration<double>(state->step));
    state->isInFrame = true;
    Frame::Run(state->step);
    state->isInFrame = false;
    RaiseAtEnd();
    if (inRealTime)
        std::this_thread::sleep_until(end);
}

/// wait(n) or wait(f, s)
void Wait(Arguments& in, Results&)
{
    if (in.Kind(1) != ValueKind::Function) {
        // Nothing or nil means one frame. A fraction is cut off, so wait(2.9) runs two frames;
        // zero and negative numbers run none.
        int frames = in.Kind(1) <= ValueKind::Nil ? 1 : static_cast<int>(in.Number(1));
        for (int i = 0; i < frames; ++i)
            RunFrame(false);
        return;
    }

    using namespace std::chrono;
    lua_State* L = StateOf(in);
    double seconds = in.Kind(2) <= ValueKind::Nil ? 10 : in.Number(2);
    auto deadline = steady_clock::now() + duration<double>(seconds);
    for (;;) {
        // lua_call takes the function off the stack, so each round calls a copy and the argument
        // stays at index 1.
        lua_pushvalue(L, 1);
        lua_call(L, 0, 1);
        bool isTrue = lua_toboolean(L, -1);
        lua_pop(L, 1);
        if (isTrue)
            return;
        // Looked at only after the condition has failed, so a condition that comes true in the
        // last frame still counts. The deadline goes by the clock, which is why these frames keep
        // real time while those of wait(n) run as fast as they can.
        if (steady_clock::now() > deadline)
            throw std::runtime_error("waited " + ToText(seconds) + " seconds in vain");
        RunFrame(true);
    }
}

void Touch(int id, std::string_view phase, float x, float y)
{
    std::optional<TouchPhase> found = FindEnumerator<TouchPhase>(phase);
    if (!found)
        throw std::invalid_argument("no touch phase: " + std::string(phase));
    Input::Push(TouchEvent{id, *found, {x, y}});
}

void PressButton(MouseButton button, bool down, float x, float y)
{
    // Scripts pass the button as a number; an empty name means that no enumerator has this value.
    if (!*EnumeratorName(button))
        throw std::invalid_argument("no mouse button: " + std::to_string(static_cast<int>(button)));
    Input::Push(MouseButtonEvent{button, down, {x, y}});
}

void PressKey(std::string_view name, bool down)
{
    Key key = KeyByName(name);
    if (key == Key::None)
        throw std::invalid_argument("no key: " + std::string(name));
    Input::Push(KeyEvent{key, down});
}

void Resize(int width, int height)
{
    if (Window::IsOpen())
        Window::Resize(width, height);
    else
        Screen::Resize(width, height);
}

std::vector<LogEntry> TakeLog()
{
    std::lock_guard lock(state->logMutex);
    // Leaves an empty list behind, so each call returns what was logged since the one before. The
    // lock is held until the entries are moved out.
    return std::exchange(state->log, {});
}

void Pixel(Arguments& in, Results& out)
{
    Color32 color = Display::Pixel(static_cast<int>(in.Number(1)), static_cast<int>(in.Number(2)));
    for (int component : {color.r, color.g, color.b, color.a})
        out.Number(component);
}

std::tuple<float, float> Listen(std::optional<float> hertz)
{
    const Loudness loudness = hertz ? state->ears.Measure(*hertz) : state->ears.Measure();
    // Comes after the measurement, so that the next call starts afresh.
    state->ears.Reset();
    return {loudness.left, loudness.right};
}

int CountObjects(std::string_view className)
{
    const ClassInfo* type = Registry::Instance().Find(className);
    if (!type || !type->IsA(ClassOf<EngineObject>()))
        throw std::invalid_argument("no class whose objects are counted: " + std::string(className));
    return EngineObject::Count(*type);
}

void Quit(std::optional<int> code)
{
    // Stored before the throw: RunScript sees just an error text, and Run tells a wanted end from
    // a failure by this value.
    state->exitCode = code.value_or(0);
    throw ScriptEnd("the script has quit");
}

void DescribeDriver(ScriptRegistry& r)
{
    r.Table("driver")
        .Function("started", [] { return state->startUp.hasStarted(); })
        .Function("wait", Wait)
        .Function("frame", &Frame::Number)
        .Function("step", [](double seconds) { state->step = seconds; })
        .Function("timescale", &Time::SetScale)
        .Function("touch", Touch)
        .Function("mouse", PressButton)
        .Function("wheel", [](float delta) { Input::Push(WheelEvent{delta}); })
        .Function("key", PressKey)
        .Function("text", [](std::string text) { Input::Push(TextEvent{std::move(text)}); })
        .Function("accelerate",
                  [](float x, float y, float z, float dt) {
                      Input::Push(AccelerationEvent{{x, y, z}, dt});
                  })
        .Function("resize", Resize)
        .Function("pause", &Frame::Pause)
        .Function("message", &Android::SendMessage)
        .Function("calls", [] { return state->android.TakeCalls(); })
        .Function("answer",
                  [](std::string call, Value value) { state->android.answers[std::move(call)] = std::move(value); })
        .Function("log", TakeLog)
        .Function("pixel", Pixel)
        .Function("picture", &Display::Save)
        .Function("gizmos", [] { return Gizmos::Collect(); })
        .Function("sound", Listen)
        .Function("objects", CountObjects)
        .Function("roots", [] { return Scene::Roots(); })
        .Function("quit", Quit);
}

/// The facts are the static properties of the class that scripts know as Device.
constexpr const char* deviceChunk = R"(
local Device = Device
function driver.device(facts)
    for name, value in pairs(facts) do Device[name] = value end
end)";

/// The error that ended the script; none when it has run to its end.
std::optional<std::string> RunScript(lua_State* L, const std::string& file)
{
    // The traceback function stays below the loaded chunk. After loading, the chunk is on top, so
    // lua_gettop(L) - 1 is the index of the error handler.
    lua_getglobal(L, "debug");
    lua_getfield(L, -1, "traceback");
    if (luaL_loadfile(L, file.c_str()) == 0 && lua_pcall(L, 0, 0, lua_gettop(L) - 1) == 0)
        return {};
    return LuaState::ErrorText(L);
}

}   // namespace

void Driver::Start(StartUp startUp)
{
    state = new DriverState;
    state->startUp = std::move(startUp);
    // Needs `state`, which the recorder writes to. It may run on any thread, hence the lock.
    Log::SetRecorder([](LogKind kind, std::string_view text) {
        std::lock_guard lock(state->logMutex);
        state->log.push_back({EnumeratorName(kind), std::string(text)});
    });
    Time::FollowFrames();
    DescribeDriver(ScriptRegistry::Instance());
}

void Driver::Register(lua_State* L)
{
    ScriptRegistry::Instance().RegisterTable(L, "driver");
    // The chunk adds a function to `driver` and picks up the global Device at once, so both have
    // to exist by now, and wLua::L must be set.
    wLua::L->DoString(deviceChunk, "driver");
}

int Driver::Run(const std::string& file, bool isEarly)
{
    try {
        // Not early, at least one frame runs before isRunning is asked. needsRealTime is asked
        // anew for each frame.
        for (bool goesOn = !isEarly; goesOn; goesOn = state->startUp.isRunning())
            RunFrame(state->startUp.needsRealTime());
    } catch (const ScriptEnd&) {
        // A client that gives up at its start still has a log to look at.
    }
    if (!wLua::L)
        throw std::runtime_error("the start scene has no start-up object, which would run scripts");

    std::optional<std::string> error;
    // A quit during the start-up frames skips the script file altogether.
    if (!state->exitCode)
        error = RunScript(wLua::L->L(), file);
    if (state->exitCode)
        return *state->exitCode;
    if (error)
        std::fprintf(stderr, "%s\n", error->c_str());
    // The traceback follows the message, so only the beginning is compared. A client that quits in
    // mid-script thus gets past this to 2, while another error gives 1 even if the client is
    // quitting as well.
    if (error && !error->starts_with(clientHasQuit))
        return 1;
    return Frame::IsQuitting() ? 2 : 0;
}

}   // namespace devtools
