#include "devtools/driver.h"

#include "client/entry_point.h"
#include "client/lua/script_registry.h"
#include "engine/assets/picture.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/device/android.h"
#include "engine/device/screen.h"
#include "engine/files/file.h"
#include "engine/input/input.h"
#include "engine/render/display.h"
#include "engine/render/window.h"

#include <chrono>
#include <cstdio>
#include <optional>
#include <thread>

namespace devtools {

using namespace client;

namespace {

struct LogEntry
{
    LogKind kind;
    std::string text;
};

struct DriverState
{
    double step = 1.0 / 60;   // seconds of a frame
    std::vector<LogEntry> log;
    AndroidRecorder android;
    std::optional<int> exitCode;   // the script has asked for the end
};

DriverState* state;

/// Ends the script where it stands; the client is over.
struct ScriptEnd : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

void RunFrame(bool inRealTime)
{
    using namespace std::chrono;
    auto end = steady_clock::now() + duration_cast<steady_clock::duration>(duration<double>(state->step));
    Frame::Run(state->step);
    if (Frame::IsQuitting())
        throw ScriptEnd("the client has quit");
    if (inRealTime)
        std::this_thread::sleep_until(end);
}

/// wait(n) or wait(f, s)
void Wait(Arguments& in, Results&)
{
    if (in.Kind(1) != ValueKind::Function) {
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
        lua_pushvalue(L, 1);
        lua_call(L, 0, 1);
        bool isTrue = lua_toboolean(L, -1);
        lua_pop(L, 1);
        if (isTrue)
            return;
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

void Press(std::string_view name, bool down)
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

void TakeLog(Arguments&, Results& out)
{
    out.Open(static_cast<int>(state->log.size()));
    int index = 0;
    for (const LogEntry& entry : std::exchange(state->log, {})) {
        out.Open(2);
        out.Text(EnumeratorName(entry.kind));
        out.Put("kind");
        out.Text(entry.text);
        out.Put("text");
        out.Put(++index);
    }
}

void TakeCalls(Arguments&, Results& out)
{
    out.Open(0);
    int index = 0;
    for (const AndroidCall& call : state->android.TakeCalls()) {
        out.Open(3);
        out.Text(call.className);
        out.Put("class");
        out.Text(call.name);
        out.Put("name");
        Marshal<std::vector<Value>>::Push(out, call.arguments);
        out.Put("arguments");
        out.Put(++index);
    }
}

void Pixel(Arguments& in, Results& out)
{
    Color32 color = Display::Pixel(static_cast<int>(in.Number(1)), static_cast<int>(in.Number(2)));
    for (int component : {color.r, color.g, color.b, color.a})
        out.Number(component);
}

int CountObjects(std::string_view className)
{
    const ClassInfo* type = Registry::Instance().Find(className);
    if (!type)
        throw std::invalid_argument("no class: " + std::string(className));
    return EngineObject::Count(*type);
}

void Quit(std::optional<int> code)
{
    state->exitCode = code.value_or(0);
    throw ScriptEnd("the script has quit");
}

void DescribeDriver(ScriptRegistry& r)
{
    r.Table("driver")
        .Function("started", [] { return EntryPoint::Instance() && EntryPoint::Instance()->IsStarted(); })
        .Function("wait", Wait)
        .Function("frame", &Frame::Number)
        .Function("step", [](double seconds) { state->step = seconds; })
        .Function("touch", Touch)
        .Function("mouse",
                  [](MouseButton button, bool down, float x, float y) {
                      Input::Push(MouseButtonEvent{button, down, {x, y}});
                  })
        .Function("wheel", [](float delta) { Input::Push(WheelEvent{delta}); })
        .Function("key", Press)
        .Function("accelerate",
                  [](float x, float y, float z, float dt) {
                      Input::Push(AccelerationEvent{{x, y, z}, dt});
                  })
        .Function("resize", Resize)
        .Function("pause", &Frame::Pause)
        .Function("message", &Android::SendMessage)
        .Function("calls", TakeCalls)
        .Function("log", TakeLog)
        .Function("pixel", Pixel)
        .Function("picture", &Display::Save)
        .Function("objects", CountObjects)
        .Function("quit", Quit);
}

/// The facts are the static properties of the class that scripts know as Device.
constexpr const char* deviceChunk =
    "function driver.device(facts) for name, value in pairs(facts) do Device[name] = value end end";

}   // namespace

void Driver::Start()
{
    state = new DriverState;
    Log::Received().Add([](const std::string& text, const std::string&, LogKind kind) {
        state->log.push_back({kind, text});
    });
    Time::FollowFrames();
    DescribeDriver(ScriptRegistry::Instance());
    EntryPoint::ScriptsMade().Add([](lua_State* L) {
        ScriptRegistry::Instance().RegisterTable(L, "driver");
        wLua::L->DoString(deviceChunk, "driver");
    });
}

int Driver::Run(const std::string& file)
{
    try {
        while (EntryPoint::Instance() && !EntryPoint::Instance()->HasSequenceEnded())
            RunFrame(false);
    } catch (const ScriptEnd&) {
        // A client that gives up at its start still has a log to look at.
    }

    lua_State* L = wLua::L->L();
    lua_getglobal(L, "debug");
    lua_getfield(L, -1, "traceback");
    bool failed = luaL_loadfile(L, file.c_str()) || lua_pcall(L, 0, 0, lua_gettop(L) - 1) != 0;
    if (state->exitCode)
        return *state->exitCode;
    if (failed) {
        const char* text = lua_tostring(L, -1);
        std::fprintf(stderr, "%s\n", text ? text : "the driver script failed without a text");
    }
    return Frame::IsQuitting() ? 2 : failed;
}

}   // namespace devtools
