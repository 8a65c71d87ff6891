#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

/// The parts of a frame, in the order in which they run. What the core does in them is told here; the other modules add
/// theirs with Frame::On.
enum class Phase
{
    Messages,   // what other threads posted, what the Android side sent
    Input,      // clocks, then this frame's touches and keys
    Fixed,      // as many fixed steps as the frame's time holds
    Events,     // the user interface's events
    Update,     // due Start steps, then every Update
    Jobs,       // timed calls, then waiting jobs in the order of their start
    Tweens,
    Animation,   // writes poses
    Late,        // due Start steps of what has a Late step, then every Late
    Sound,
    Destroy,   // what was destroyed in this frame ends
    Layout,    // sizes and meshes of the user interface
    Draw,      // culling, then the cameras
    End        // jobs that wait for the picture
};
inline constexpr int PhaseCount = 14;

/// The frame loop's one step, and the clocks that follow it.
class Frame
{
public:
    /// Runs one frame that lasts `seconds` of real time.
    static void Run(double seconds);

    /// Adds a module's part to a phase, after the core's own and those added before. For the whole run.
    static void On(Phase phase, std::function<void()> part);

    /// 0 while the start scene is loaded, then 1, 2, ...
    static std::int64_t Number();

    /// Calls Paused on every component.
    static void Pause(bool paused);
    /// Asks the application to end after this frame. Quitting steps run first, once.
    static void Quit(int exitCode = 0);
    /// The same at once, for whoever ends the application between two frames; nothing happens when it has ended already.
    static void End();
    static bool IsQuitting();
    static int ExitCode();
};

/// Clocks of the running frame, in seconds.
class Time
{
public:
    /// Game time since the start: scaled, and the same all through a frame.
    static float Now();
    /// Of the last frame, scaled; at most 1/3 s, so that moves that overshoot by a step stay near their goal.
    static float Delta();
    static float UnscaledNow();
    static float UnscaledDelta();
    static float SmoothDelta();
    /// Goes on during a frame. Same origin as UnscaledNow.
    static double SinceStartup();

    static float Scale();
    static void SetScale(float scale);
    /// Frames a second that the program loop aims at; 0 or less: as many as the screen shows.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int rate);

    static constexpr float FixedDelta = 0.02f;

    /// UTC, in milliseconds since 1970. Any thread. While a driver script steps the frames, it follows them.
    static std::int64_t WallClock();
    /// The wall clock, or another instant of it, in the device's time zone. In strftime's notation: "%Y%m%d". Any thread.
    static std::string LocalText(const char* format, std::int64_t milliseconds = WallClock());
    /// Milliseconds that never run backwards; any thread.
    static std::int64_t Ticks();

    /// From now on clocks advance only by what Frame::Run is told, so that a run can be repeated exactly.
    static void FollowFrames();
    /// Then frames also wait for what other threads read for them.
    static bool IsFollowingFrames();
};

}   // namespace engine
