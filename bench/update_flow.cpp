// The update before the game, against a server on this machine that answers at once: a client that is up to date, many
// sound banks, and the frames during a large patch.

#include "bench.h"
#include "engine/assets/resources.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/files/file.h"
#include "engine/files/text_pieces.h"
#include "engine/web/loopback_file_server.h"
#include "foundation/foundation.h"
#include "foundation/platform/platform_config.h"
#include "foundation/platform/streaming_asset_helper.h"
#include "foundation/start_up_object.h"
#include "patch/archives.h"
#include "script/engine/engine_classes.h"
#include "startup/audio_update.h"
#include "startup/bank_index.h"
#include "startup/resource_update.h"
#include "startup/screens/screens.h"
#include "startup/startup.h"
#include "startup/update_texts.h"

#include <curl/curl.h>
#include <random>

namespace {

using namespace startup;

constexpr std::chrono::microseconds frameTime{16'667};

void Check(bool success, const char* what)
{
    if (!success)
        throw std::runtime_error(what);
}

// The generator keeps its default seed and lives on between calls: every run of the program gets
// the same bytes, yet each call gets new ones. Random bytes hardly compress, so the sizes asked
// for are about the sizes sent.
std::string Noise(std::size_t size)
{
    static std::mt19937 random;
    std::string bytes(size, 0);
    std::ranges::generate(bytes, [] { return static_cast<char>(random()); });
    return bytes;
}

// Counts the calling thread alone. Neither sleep nor the work of other threads shows up in it.
double ThreadSeconds()
{
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + 1e-9 * static_cast<double>(now.tv_nsec);
}

/// At 60 frames a second. Returns the processor time of the longest frame after the first five.
double RunFrames(Job job)
{
    double longest = 0;
    // The schedule moves on by a fixed step from here, not from the end of each frame. After a
    // late frame, sleep_until returns at once until the loop has caught up.
    auto next = std::chrono::steady_clock::now();
    for (int frame = 0;; ++frame) {
        // Taken before the job's step, so that the job's work on this thread counts as part of its
        // frame. The step that ends the job isn't counted, and a job that ends within the first
        // five frames yields 0.
        const double start = ThreadSeconds();
        if (!job.Step())
            return longest;
        Frame::Run(1.0 / 60);
        if (frame >= 5)
            longest = std::max(longest, ThreadSeconds() - start);
        std::this_thread::sleep_until(next += frameTime);
    }
}

// Does nothing for the given number of frames and so gives RunFrames a baseline. Zero or less ends
// it at the first step.
Job Rest(int frames)
{
    while (frames-- > 0)
        co_await NextFrame();
}

// A client's folder and the server it asks, both at version 1.0.1 and with the bank index "1", so
// that at first there is nothing to update. The later measurements put newer files on the same
// server.
struct Scenery
{
    Scenery()
    {
        folder.Write("a/streamingassets/res_base/res_base_version.xml", "<v value='1.0.1'/>");
        folder.Write("a/streamingassets/config/platform.xml", "<platform value='default'/>");
        // The server gets its address when it is constructed, before this body runs, so the
        // configuration can name it.
        folder.Write("a/streamingassets/config/all_platform_config.xml",
                     "<all><android><resource_update project='game' packext='.zp' importantlist='' address='" +
                         server.Url() + "'/></android></all>");
        folder.Write("a/index.idx", "1");
        server.Put("/version.txt", "Version:    1.0.1/1.0.1\nProject:    game\n");
        server.Put("/version.xml",
                   "<v><maintenance status='' reason=''/><update method=''/><description content=''/></v>");
        server.Put("/audio/index.idx", "1");
    }

    TemporaryFolder folder;
    LoopbackFileServer server;
};

// Starts the real client as a process of its own and lets a script tell how many frames had passed
// when the game started.
void MeasureUpToDate(const Scenery& scenery)
{
    // The number is printed only if the assertion holds; otherwise the reader below finds nothing
    // and its check fails.
    scenery.folder.Write("frame.lua", "assert(driver.started()) io.write(driver.frame())");
    const auto framesUntilStart = [&](const std::string& options) {
        // CLIENT and EMPTY_PROJECT have to be string literals, as they are joined with the texts
        // beside them.
        const std::string command = "XDG_DATA_HOME=" + scenery.folder / "data" + " " CLIENT " --headless --assets " +
                                    scenery.folder / "a" + " --lua " EMPTY_PROJECT " --set IsBeta=true " + options +
                                    " --drive " + scenery.folder / "frame.lua" + " 2> /dev/null";
        FILE* client = popen(command.c_str(), "r");
        double frames = 0;
        // Both are needed: a number on the standard output and a clean exit of the client.
        Check(std::fscanf(client, "%lf", &frames) == 1 && pclose(client) == 0, "the client doesn't start");
        return frames;
    };
    bench::Times frames;
    // The least of four starts counts, since the number of frames that pass while answers are
    // awaited varies.
    for (int i = 0; i < 4; ++i)
        frames.ours = std::min(frames.ours, framesUntilStart("--set NoAudioUpdate=false"));
    frames.baseline = framesUntilStart("--set NoResourceUpdate=true");
    bench::Report("frames until the game starts, up to date", frames, "without the update",
                  {.amount = frames.baseline + 30}, bench::Unit::Pieces);
}

void MeasureComparison()
{
    std::string server, local;
    // The prefixes keep the names apart: new_7.bnk is only in the server's index and old_7.bnk
    // only in the local one. No entry finds its match, so the whole of the server's list is new.
    for (int i = 0; i < 10'000; ++i) {
        const std::string rest = std::to_string(i) + ".bnk,0123456789abcdef0123456789abcdef,262144\n";
        server += "new_" + rest;
        local += "old_" + rest;
    }
    // An index ends with a bare number after its lines, here 2 against 1.
    server += "2";
    local += "1";
    const auto compare = [&] {
        bench::Use(BankIndex::Parse(server, BankIndex::Sizes::Required)
                       .ChangedSince(BankIndex::Parse(local, BankIndex::Sizes::Ignored)));
    };
    // The baseline goes over the same two texts but only cuts them into lines and fields; it
    // neither stores nor looks up anything.
    const auto split = [&] {
        for (const std::string* text : {&server, &local}) {
            for (const std::string_view line : engine::SplitText(*text, '\n'))
                bench::Use(engine::SplitText(line, ','));
        }
    };
    bench::Report("comparing indexes of 10,000 sound banks", bench::BestTimes(compare, split),
                  "splitting both into fields", {.times = 10});
}

// Makes a new handle for each file, so no connection is kept from one to the next.
void FetchBare(const std::string& url, const std::string& path)
{
    FILE* file = std::fopen(path.c_str(), "wb");
    CURL* transfer = curl_easy_init();
    curl_easy_setopt(transfer, CURLOPT_URL, url.c_str());
    // The asterisk turns proxies off for every host, so one set in the environment can't get
    // between the program and its own server.
    curl_easy_setopt(transfer, CURLOPT_NOPROXY, "*");
    // Without a write function of its own, the library writes to this FILE with fwrite.
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, file);
    Check(curl_easy_perform(transfer) == CURLE_OK, "the bare download fails");
    curl_easy_cleanup(transfer);
    std::fclose(file);
}

void MeasureBanks(Scenery& scenery, UIPanelUpdate& panel)
{
    constexpr int count = 200;
    const auto nameOf = [](int bank) { return std::to_string(bank) + ".bnk"; };
    std::string index;
    for (int bank = 0; bank < count; ++bank) {
        // 256 << 10 is 262,144 bytes, the size that the index line below states; the two must
        // change together.
        scenery.server.Put("/audio/" + nameOf(bank), Noise(256 << 10));
        index += nameOf(bank) + ",new,262144\n";
    }
    // Ends in 2, while the client's index from the scenery says 1, which gives the update
    // something to do.
    scenery.server.Put("/audio/index.idx", index + "2");

    bench::Times times;
    times.ours = bench::Seconds([&] { RunFrames(AudioUpdate::UpdateCoroutine(&panel, false)); });
    // The client's index must have become the server's, or the time would belong to an update that
    // didn't finish.
    Check(scenery.folder.Read("a/index.idx") == index + "2", "the banks haven't come");
    times.baseline = bench::Seconds([&] {
        for (int bank = 0; bank < count; ++bank)
            FetchBare(scenery.server.Url("/audio/" + nameOf(bank)), scenery.folder / nameOf(bank));
    });
    // The amount allows for two frames per file: 200 files at 60 frames a second make about 6.7
    // seconds on top of twice the baseline.
    bench::Report("updating 200 sound banks of 256 KB", times, "the bare library; two frames a file on top",
                  {.amount = 2 * times.baseline + count * 2.0 / 60});
}

void MeasurePatchFrames(Scenery& scenery, UIPanelUpdate& panel)
{
    patch::Files files;
    // 100 files of 1 MB of noise, so the archive stays near 100 MB despite its compression.
    for (int i = 0; i < 100; ++i)
        files["models/" + std::to_string(i)] = Noise(1'000'000);
    const std::string archive = patch::SevenZip(patch::PatchOf("1.0.1-1.0.2", files));
    // The ending is the packext of the scenery's configuration.
    scenery.server.Put("/patches/Q7-1.0.1-1.0.2.zp", archive);
    // Replaces the list that offered nothing beyond 1.0.1. A client started after this would find
    // a patch.
    scenery.server.Put("/version.txt", patch::IndexOf({{"1.0.1-1.0.2", archive}}));

    bool result = false;
    bench::Times longest;
    longest.ours = RunFrames(ResourceUpdate::UpdateCoroutine(&panel, false, result));
    // The last figure of 1.0.2 shows that the patch was really installed while the frames were
    // measured.
    Check(Patcher::instance().getLocalVersion().ver2 == 2, "the patch isn't installed");
    // Two seconds with the same panel open, so the difference is the update's own work.
    longest.baseline = RunFrames(Rest(120));
    bench::Report("longest frame during a patch of 100 MB", longest, "the same screen at rest",
                  {.amount = 2 * longest.baseline + 0.002});
}

}   // namespace

int main()
{
    Scenery scenery;
    // Has to come first, while the server still offers just what the client has; the two
    // measurements at the end change that.
    MeasureUpToDate(scenery);
    MeasureComparison();

    // The client's code runs inside this process from here on, so its log is silenced here as the
    // shell did it for the child process above.
    Check(std::freopen("/dev/null", "w", stderr), "the log can't be silenced");
    script::DescribeEngine(script::ScriptRegistry::Instance());
    foundation::DescribeFoundation(script::ScriptRegistry::Instance());
    DescribeUpdateScreens(script::ScriptRegistry::Instance());
    foundation::MainThreadTask::Init();
    Resources::SetFolder(RESOURCES);
    // The same folder that the scenery filled, so the updates below find version 1.0.1 and index 1
    // there.
    script::EntryPointSettings::AssetsPath = scenery.folder / "a";
    script::EntryPointSettings::BackupAssetsPath = foundation::StartUpObject::GetResBaseFullPath();
    foundation::StreamingAssetHelper::SetDebugBaseDir(scenery.folder / "a");

    UIPanelUpdate& panel = UIPanelUpdate::Open();
    MeasureBanks(scenery, panel);
    MeasurePatchFrames(scenery, panel);
    ReleaseUpdates();
}
