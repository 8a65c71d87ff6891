/*
 * Runs the engine frame by frame and keeps the clocks that follow. Each Frame::Run call goes
 * through the phases in a fixed order: the core's own work of a phase comes first, then the parts
 * that modules added with Frame::On. Both share one FrameState that has no lock and belongs to the
 * main thread. Only the atomics beside it may be read elsewhere, which is what lets WallClock and
 * Ticks answer on any thread.
 */
#include "engine/core/frame.h"

#include "engine/core/application_pause.h"
#include "engine/core/jobs/jobs.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/core/scene/step_lists.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cassert>
#include <chrono>
#include <ctime>
#include <deque>

namespace engine {

namespace {

using SteadyClock = std::chrono::steady_clock;

struct FrameState
{
    // Indexed by the value of Phase, so PhaseCount has to grow with that enum.
    std::array<std::deque<std::function<void()>>, PhaseCount> parts;
    std::int64_t number = 0;
    double now = 0;
    double unscaledNow = 0;
    double fixedNow = 0;
    float delta = 0;
    float unscaledDelta = 0;
    float smoothDelta = 0;
    float scale = 1;
    int targetRate = 60;
    int exitCode = 0;
    bool quitAsked = false;
    bool isQuitting = false;
    bool isPaused = false;
    EventList<bool> pauseChanged;
};

FrameState& State()
{
    // Never freed, so code that runs while statics are destroyed can still use it.
    static FrameState& state = *new FrameState;
    return state;
}

constexpr float maxScale = 100;   // a frame must not take endless fixed steps

const SteadyClock::time_point startTime = SteadyClock::now();
// While clocks follow the frames: milliseconds since the start, readable by any thread, and the wall clock's at that start.
std::atomic<bool> followsFrames = false;
std::atomic<std::int64_t> followedTicks = 0;
std::atomic<std::int64_t> followedWallStart = 0;

std::int64_t RealWallClock()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void RunParts(Phase phase)
{
    // By index: a part may add others, which leaves those in place where they are.
    std::deque<std::function<void()>>& parts = State().parts[static_cast<std::size_t>(phase)];
    // The size is read anew each round: a part added to the phase that is running still gets its
    // turn in this pass.
    for (std::size_t i = 0; i < parts.size(); ++i)
        RunLogged(parts[i]);
}

void AdvanceClocks(double seconds)
{
    FrameState& state = State();
    state.unscaledDelta = static_cast<float>(seconds);
    state.unscaledNow += seconds;
    // The cap comes before the scale. A frame of 0.5 s at scale 2 adds 1/3 * 2 = 0.67 s to game
    // time, while unscaledNow gains the full 0.5 s.
    double scaled = std::min(seconds, 1.0 / 3) * state.scale;
    state.delta = static_cast<float>(scaled);
    state.now += scaled;
    // The first frame sets the average, which would otherwise climb slowly from 0. Later a
    // smoothDelta of 0.020 and a delta of 0.030 give 0.016 + 0.006 = 0.022.
    state.smoothDelta = state.number == 1 ? state.delta : state.smoothDelta * 0.8f + state.delta * 0.2f;
    // Taken from the total, so cut-off fractions don't add up: three frames of 16.6 ms end at 49,
    // not at 3 * 16 = 48.
    followedTicks = static_cast<std::int64_t>(state.unscaledNow * 1000);
}

}   // namespace

void Frame::Run(double seconds)
{
    assert(MainThread::IsCurrent());
    FrameState& state = State();
    // Raised before anything runs: AdvanceClocks knows the first frame by the number 1, and jobs
    // compare against it to step once a frame.
    ++state.number;

    // Posted actions come before AdvanceClocks, so they see the new frame number but still the
    // time of the frame before.
    MainThread::RunPosted();
    RunParts(Phase::Messages);

    AdvanceClocks(seconds);
    RunParts(Phase::Input);

    // What doesn't fill a step is kept for later frames. With now at 0.05 and fixedNow at 0, two
    // steps run and about 0.01 s is left over.
    while (state.fixedNow + Time::FixedDelta <= state.now) {
        state.fixedNow += Time::FixedDelta;
        StepLists::Instance().Run(Step::Fixed, Time::FixedDelta);
        RunParts(Phase::Fixed);
    }
    RunParts(Phase::Events);

    StepLists::Instance().RunStarts(false);
    StepLists::Instance().Run(Step::Update, state.delta);
    RunParts(Phase::Update);

    Jobs::Run();
    RunParts(Phase::Jobs);
    RunParts(Phase::Tweens);
    RunParts(Phase::Animation);

    StepLists::Instance().RunStarts(true);
    StepLists::Instance().Run(Step::Late, state.delta);
    RunParts(Phase::Late);
    RunParts(Phase::Sound);

    Scene::DestroyPending();
    RunParts(Phase::Destroy);
    RunParts(Phase::Layout);
    RunParts(Phase::Draw);

    Jobs::RunEndOfFrame();
    RunParts(Phase::End);

    // Looked at last, so the frame in which Quit was called runs through all its phases first.
    if (state.quitAsked)
        End();
}

void Frame::On(Phase phase, std::function<void()> part)
{
    State().parts[static_cast<std::size_t>(phase)].push_back(std::move(part));
}

std::int64_t Frame::Number()
{
    return State().number;
}

bool ApplicationPause::IsPaused()
{
    return State().isPaused;
}

EventList<bool>& ApplicationPause::Changed()
{
    return State().pauseChanged;
}

void Frame::Pause(bool paused)
{
    // Handlers hear only of a change, and IsPaused already gives the new value to them. The
    // components below are told at every call, even a repeated one.
    if (std::exchange(State().isPaused, paused) != paused)
        State().pauseChanged(paused);
    Scene::VisitAll([paused](Component& component) { component.Paused(paused); });
}

void Frame::Quit(int exitCode)
{
    FrameState& state = State();
    // The first call decides: Quit(3) followed by Quit(0) leaves the exit code at 3.
    if (state.quitAsked)
        return;
    state.quitAsked = true;
    state.exitCode = exitCode;
}

void Frame::End()
{
    // The flag is set before the visit, so a component that calls End from Quitting doesn't start
    // a second round.
    if (!std::exchange(State().isQuitting, true))
        Scene::VisitAll([](Component& component) { component.Quitting(); });
}

bool Frame::IsQuitting()
{
    return State().isQuitting;
}

int Frame::ExitCode()
{
    return State().exitCode;
}

float Time::Now()
{
    // Summed as double and narrowed only here, so float rounding doesn't build up from frame to
    // frame.
    return static_cast<float>(State().now);
}

float Time::Delta()
{
    return State().delta;
}

float Time::UnscaledNow()
{
    return static_cast<float>(State().unscaledNow);
}

float Time::UnscaledDelta()
{
    return State().unscaledDelta;
}

float Time::SmoothDelta()
{
    return State().smoothDelta;
}

double Time::SinceStartup()
{
    // In this mode the value stands still within a frame.
    if (followsFrames)
        return State().unscaledNow;
    return std::chrono::duration<double>(SteadyClock::now() - startTime).count();
}

float Time::Scale()
{
    return State().scale;
}

void Time::SetScale(float scale)
{
    // At 0 game time and fixed steps stand still while the unscaled clock goes on. Negative values
    // become 0 too, and 250 becomes 100.
    State().scale = scale > 0 ? std::min(scale, maxScale) : 0;   // not a number: 0
}

int Time::TargetFrameRate()
{
    return State().targetRate;
}

void Time::SetTargetFrameRate(int rate)
{
    State().targetRate = rate;
}

std::int64_t Time::WallClock()
{
    return followsFrames ? followedWallStart + followedTicks : RealWallClock();
}

std::string Time::LocalText(const char* format, std::int64_t milliseconds)
{
    const std::time_t seconds = milliseconds / 1000;
    std::tm local{};
    // Fills the caller's own struct; localtime would share one between threads.
    localtime_r(&seconds, &local);
    char text[100];
    // strftime returns 0 when the result and its terminator don't fit into the 100 bytes, and the
    // text is then empty.
    return {text, std::strftime(text, sizeof(text), format, &local)};
}

std::int64_t Time::Ticks()
{
    using namespace std::chrono;
    // Without following, this counts from the steady clock's own origin, so only differences
    // between two calls mean something, and not across a call of FollowFrames.
    return followsFrames ? followedTicks.load()
                         : duration_cast<milliseconds>(SteadyClock::now().time_since_epoch()).count();
}

bool Time::IsFollowingFrames()
{
    return followsFrames;
}

void Time::FollowFrames()
{
    followedTicks = static_cast<std::int64_t>(State().unscaledNow * 1000);
    // Chosen so that WallClock doesn't jump at the switch: at 10000 ms real time and 400 ticks the
    // start is 9600, and the sum is 10000 again. The flag is set last, so a thread that sees it
    // finds both values ready.
    followedWallStart = RealWallClock() - followedTicks;
    followsFrames = true;
}

}   // namespace engine
