/*
 * Runs the client process from command line to exit code. ReadOptions turns the arguments into an
 * Options value, but writes some of them straight into static settings that the engine reads
 * later. Run then sets up device, input, screen and window, loads the start scene and gives the
 * frame loop either to RunFrames or to the script driver. RunClient wraps both: it describes the
 * script classes first, turns exceptions into exit codes, and goes through the same closing steps
 * whether Run succeeded or raised.
 */
#include "client/program.h"

#include "client/client.h"
#include "client/entry_point.h"
#include "client/input_hooks.h"
#include "client/warm_heap.h"
#include "cutscenes/cutscenes.h"
#include "devtools/bug_submit.h"
#include "devtools/console/lua_console.h"
#include "devtools/console_output.h"
#include "devtools/driver.h"
#include "devtools/level/level.h"
#include "devtools/trials/trials.h"
#include "effects/effects.h"
#include "effects/image/image_effects.h"
#include "engine/assets/template.h"
#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/files/app_folders.h"
#include "engine/files/text_pieces.h"
#include "engine/input/input.h"
#include "engine/render/output/display.h"
#include "engine/render/output/window.h"
#include "engine/render/overlays/gizmos.h"
#include "entities/entities.h"
#include "foundation/foundation.h"
#include "foundation/log/ec_log_file.h"
#include "grid/camps/grid_functions.h"
#include "net/net.h"
#include "proto/proto.h"
#include "resources/resources.h"
#include "richtext/richtext.h"
#include "script/engine/engine_classes.h"
#include "skills/skills.h"
#include "sound/sound.h"
#include "startup/game_update_manager.h"
#include "startup/startup.h"
#include "ui/ui.h"
#include "world/world.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

namespace client {

namespace {

constexpr const char* usage = R"(client [options]

  --set Name=value       a start-up setting, such as SepFile=true
  --assets DIR           the writable asset folder (AssetsPath)
  --data DIR             where "resources" and "SkillConfig" lie, unless beside the program
  --lua DIR              the folder of the scripts (LuaPath)
  --headless             no window
  -batchmode             no window either, and the log goes to the server of --consoleoutput
  --consoleoutput H:P    that server's host and port, see docs/tools.md
  --size WxH             the picture's size in pixels, 1280x720 unless given
  --frames N             end after N frames; those in which an update works don't count
  --picture FILE         write the last frame as a PNG file
  --gizmos               paint the lines of markers and other tools over the picture, see docs/tools.md
  --drive FILE.lua       let a script play the client, see docs/driver.md
  --early                that script begins after frame 0, before the start-up sequence goes on
  --help                 this text
)";

// Exit codes of their own; a script that plays the client gives others.
constexpr int failedToStart = 1;
// Kept apart from failedToStart, so that a caller can tell a mistyped command line from a start
// that failed.
constexpr int wrongOptions = 64;

// Holds only what Run and RunClient need later. The other options take effect while they are read,
// so they stay set even if a later option raises.
struct Options
{
    bool help = false;
    bool headless = false;
    bool early = false;
    int width = 1280;
    int height = 720;
    std::int64_t frames = 0;   // 0: until somebody ends it
    std::string picture;
    std::string drive;
};

/// Raises with the reason when an option can't be understood.
Options ReadOptions(int argc, char** argv)
{
    Options options;
    for (int i = 1; i < argc; ++i) {
        std::string option = argv[i];
        // Moves i on to the value, so that the loop's own step then lands on the next option.
        // Whatever follows counts as the value, even a text that begins with dashes.
        auto value = [&]() -> std::string {
            if (i + 1 == argc)
                throw std::invalid_argument(option + " needs a value");
            return argv[++i];
        };
        // Made absolute at once, so a relative path counts from the working folder at the time of
        // reading.
        auto path = [&] { return std::filesystem::absolute(value()).string(); };
        if (option == "--help") {
            options.help = true;
        } else if (option == "--headless" || option == "-batchmode") {
            options.headless = true;
        } else if (option == "--consoleoutput") {
            if (i + 1 < argc)   // without an address the log stream warns
                devtools::ConsoleOutput::ReadAddress(value());
        } else if (option == "--early") {
            options.early = true;
        } else if (option == "--set") {
            EntryPoint::Override(value());
        } else if (option == "--assets") {
            // The same as --set with AssetsPath, except that the path is made absolute first.
            EntryPoint::Override("AssetsPath=" + path());
        } else if (option == "--data") {
            AppFolders::Instance().data = path();
        } else if (option == "--lua") {
            EntryPoint::Override("LuaPath=" + path());
        } else if (option == "--size") {
            std::string size = value();
            int length = 0;
            // %n stores how many characters were read, and only if all before it matched, so
            // length stays 0 for "1280" or "x720". For "1280x720" it is 8 and size[8] is the
            // closing zero; in "1280x720p" a 'p' stands there and the option is refused. Five
            // characters a side at most keep the numbers within an int.
            std::sscanf(size.c_str(), "%5dx%5d%n", &options.width, &options.height, &length);
            if (length == 0 || size[length] || options.width < 1 || options.height < 1)
                throw std::invalid_argument("--size takes a size such as 1280x720, not " + size);
            if (std::max(options.width, options.height) > Texture::LargestSide)
                throw std::invalid_argument("--size takes sides of at most " + std::to_string(Texture::LargestSide) +
                                            " pixels, not " + size);
        } else if (option == "--frames") {
            const std::string frames = value();
            // Text that isn't a number becomes 0 and so is refused by the same check as a real 0.
            // That matters because 0 in Options means a run without an end.
            options.frames = ParseDigits<std::int64_t>(frames).value_or(0);
            if (options.frames < 1)
                throw std::invalid_argument("--frames takes a number from 1, not " + frames);
        } else if (option == "--gizmos") {
            Gizmos::arePainted = true;
        } else if (option == "--picture") {
            options.picture = path();
        } else if (option == "--drive") {
            options.drive = path();
        } else {
            throw std::invalid_argument("unknown option " + option);
        }
    }
    // Checked after the loop, so that --early may stand before --drive.
    if (options.early && options.drive.empty())
        throw std::invalid_argument("--early needs --drive");
    return options;
}

/// The start-up sequence takes a step a frame. The first frames follow each other at once, so that it doesn't wait for
/// the clock; a later one may wait for the player.
constexpr std::int64_t startFrames = 10;

/// Until somebody ends the application. The answer is its exit code.
int RunFrames(bool inRealTime)
{
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    // In real time the first step is measured from here, so it is close to zero rather than a full
    // frame.
    Clock::time_point last = Clock::now();
    while (!Frame::IsQuitting()) {
        double step = 1.0 / (Time::TargetFrameRate() > 0 ? Time::TargetFrameRate() : 60);
        if (inRealTime) {
            // From frame 10 on, a frame begins no sooner than one step after the last: about 33 ms
            // at a target rate of 30. If the frame before took longer, that moment has passed and
            // there is no wait. Lost time isn't caught up, since last is set to the actual time
            // and not to the planned one.
            if (Frame::Number() >= startFrames)
                std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(Seconds(step)));
            Clock::time_point now = Clock::now();
            // The frame gets the time that really went by, not the target step used for waiting.
            step = Seconds(now - last).count();
            last = now;
        } else if (startup::GameUpdateManager::IsUpdating()) {
            // A run that follows frames otherwise never waits in this loop. During an update it is
            // slowed to about one step a frame, since the update needs real time to get on.
            std::this_thread::sleep_for(Seconds(step));
        }
        // Asked before the frame, because the frame may handle the same key press and end the
        // typing. Asked afterwards, one press could both leave the field and quit the client.
        const bool wasTyping = Input::IsTyping();
        Frame::Run(step);
        // In a field the back key only ends the typing. Where scripts hear of it, they decide what it does.
        if (Window::IsOpen() && Input::WentDown(Key::Escape) && !wasTyping && !Scene::FindComponent<ShowQuitTips>())
            Frame::Quit();
    }
    return Frame::ExitCode();
}

void StartDriver()
{
    // The driver gets functions, not values, as the answers change during the run. The entry point
    // may not exist yet when they are called, hence the test of Instance() before each use.
    devtools::Driver::Start({
        .isRunning = [] { return EntryPoint::Instance() && !EntryPoint::Instance()->HasSequenceEnded(); },
        .hasStarted = [] { return EntryPoint::Instance() && EntryPoint::Instance()->IsStarted(); },
        .needsRealTime = startup::GameUpdateManager::IsUpdating,
    });
    // Added before Run loads the start scene, so that it is in place when the scripts are made.
    EntryPoint::ScriptsMade().Add(devtools::Driver::Register);
}

int Run(const Options& options)
{
    if (!options.drive.empty())
        StartDriver();
    devtools::ConsoleOutput::InitializeInBatchMode();
    StartDevice();
    StartInput();
    // Done without a window too, since the size also holds for the picture.
    Screen::Resize(options.width, options.height);
    if (!options.headless)
        Window::Open("Client", options.width, options.height);
    if (options.frames > 0) {
        // The copy of the limit belongs to the callback and moves on with each frame in which the
        // update works. With --frames 100 and 40 such frames it ends up at 140.
        Frame::On(Phase::End, [last = options.frames]() mutable {
            last += startup::GameUpdateManager::IsWorking();
            if (Frame::Number() < last)
                return;
            const EntryPoint* client = EntryPoint::Instance();
            // The sequence is over but the client never counted as started. A run that ends while
            // the sequence is still going on isn't a failure by this test; one that ends during an
            // update is, by the next line.
            bool gaveUp = client && client->HasSequenceEnded() && !client->IsStarted();
            Frame::Quit(gaveUp || startup::GameUpdateManager::IsUpdating() ? failedToStart : 0);
        });
    }

    // A counted run without a window is for a picture or a check: it takes no longer than it must, and is the same each
    // time. Its clocks are set before anybody reads them.
    const bool inRealTime = Window::IsOpen() || options.frames == 0;
    // So --headless --frames 300 takes its time from the frames, while the same count with a
    // window keeps to the real clock.
    if (!inRealTime)
        Time::FollowFrames();

    if (!LoadScene("start"))
        return failedToStart;
    devtools::LuaConsole::Start();
    int exitCode = options.drive.empty() ? RunFrames(inRealTime) : devtools::Driver::Run(options.drive, options.early);
    // Written whatever the exit code is, and before RunClient calls Frame::End.
    if (!options.picture.empty())
        Display::Save(options.picture);
    if (!Window::IsOpen())
        MainThread::RunPosted();   // what the last look at the picture has reported
    return exitCode;
}

}   // namespace

void DescribeAll()
{
    ScriptRegistry& scripts = ScriptRegistry::Instance();
    DescribeEngine(scripts);
    foundation::DescribeFoundation(scripts);
    resources::DescribeResources(scripts);
    proto::DescribeProto(scripts);
    net::DescribeNet(scripts);
    sound::DescribeSound(scripts);
    entities::DescribeEntities(scripts);
    skills::DescribeSkills(scripts);
    effects::DescribeEffects(scripts);
    effects::DescribePostFunctions(scripts);
    ui::DescribeUi(scripts);
    richtext::DescribeRichText(scripts);
    world::DescribeWorld(scripts);
    cutscenes::DescribeCutscenes(scripts);
    grid::DescribeGrid(scripts);
    devtools::DescribeLevelTools(scripts);
    devtools::DescribeTrials(scripts);
    startup::DescribeStartup(scripts);
    scripts.Class<devtools::ZORBBugSubmit>();
    DescribeClient(scripts);
}

int RunClient(int argc, char** argv)
{
    // Comes first, before anything that may ask which thread is the main one.
    MainThread::Claim();   // phones start it on a thread of its own
    WarmHeap();
    DescribeAll();
    Options options;
    try {
        options = ReadOptions(argc, argv);
    } catch (const std::exception& error) {
        // Errors go to stderr with the usage below them; the text asked for by --help goes to
        // stdout.
        std::fprintf(stderr, "%s\n\n%s", error.what(), usage);
        return wrongOptions;
    }
    // Looked at only after all options were read, so --help beside an unknown option still ends
    // with 64.
    if (options.help) {
        std::fputs(usage, stdout);
        return 0;
    }
    devtools::ConsoleOutput::SetCommandLine({argv + 1, argv + argc});
    // Stays at this value when Run raises; otherwise Run's answer replaces it.
    int exitCode = failedToStart;
    try {
        exitCode = Run(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    // After a failure too: the log is needed most then.
    Frame::End();
    // Run may have ended before the console was started, for instance when the scene didn't load,
    // so this and the steps below must bear being called without a start.
    devtools::LuaConsole::Stop();
    startup::ReleaseUpdates();
    FinishDownloads();
    foundation::ECLogFile::Finish();
    // Comes last, so that what the steps above log can still go out.
    devtools::ConsoleOutput::Shutdown();
    return exitCode;
}

}   // namespace client
