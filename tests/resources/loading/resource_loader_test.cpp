/*
 * Loads bundles through ResourceLoader whole from memory, split into cache files, or bare without
 * a header, and checks what the callback gets. Noting empties `got` and returns a callback that
 * fills it; Load runs the main thread until that has happened and returns a text such as "bundle
 * header file". A separate file is split into a header, kept as ".dep", and the bundle itself, and
 * both cache files must be there for a later load to use them. Threshold and load limit are
 * static, so they are set back after use.
 */
#include "resources/loading/resource_loader.h"

#include "resources/loading/resource_log.h"
#include "resources/resources_fixture.h"

#include <csignal>
#include <future>
#include <sys/resource.h>

namespace resources {
namespace {

class ResourceLoaderTest : public ResourcesFixture
{
protected:
    void TearDown() override { ResourceLoader::SetCreateImmidiateThreshold(0); }

    /// What the callback got: "bundle header file", as far as they were there.
    ResourceLoader::BundleCallback Noting()
    {
        got.reset();
        return [this](auto bundle, auto header, bool fromFile) {
            // A second answer to the same load would find `got` filled and fail here.
            EXPECT_TRUE(MainThread::IsCurrent() && !got);
            got = std::string(bundle && bundle->Load("text") ? "bundle" : "-") + (header ? " header" : "") +
                  (fromFile ? " file" : "");
        };
    }
    std::string Load(const std::string& path, bool syncIO = false, bool createImmediate = false)
    {
        ResourceLoader::AsyncLoadAssetBundle(path, syncIO, createImmediate, Noting());
        RunUntil([&] { return got.has_value(); });
        return *got;
    }

    std::optional<std::string> got;
    const std::string cached = folder + "/cache/maps/big";
};

TEST_F(ResourceLoaderTest, FilesBelowTheThresholdBecomeBundlesInOneAction)
{
    PutText("a");
    const int size = static_cast<int>(File::Size(folder + "/a"));
    for (bool syncIO : {false, true}) {
        // Only a file smaller than the threshold is made at once: at threshold == size it still
        // waits, at size + 1 it doesn't. createImmediate does it even at threshold 0.
        for (auto [threshold, createImmediate, isAtOnce] :
             {std::tuple(0, false, false), {size, false, false}, {size + 1, false, true}, {0, true, true}}) {
            ResourceLoader::SetCreateImmidiateThreshold(threshold);
            ResourceLog::EnableLog(true, false);
            EXPECT_EQ(Load("a", syncIO, createImmediate), "bundle header");
            ResourceLog::EnableLog(false, false);
            // The callback's answer is the same either way, so only the log tells them apart.
            EXPECT_EQ(ResourceLog::GetLog().find("CreateFromMemoryImmediate: a @") != std::string::npos, isAtOnce);
        }
    }
}

TEST_F(ResourceLoaderTest, LargeBundlesThatAreReadyAtOnceKeepToTheBudget)
{
    PutText("a");
    ResourceLoader::SetLoadCountLimit(1);
    int told = 0;
    for (int i = 0; i < 8; ++i)
        ResourceLoader::AsyncLoadAssetBundle("a", true, false, [&](auto...) { ++told; });
    RunUntil([&, before = 0]() mutable {
        // Counts the answers since the last call: with a limit of 1, at most two may come per
        // step. The sleep gives the loads time to be ready, so nothing but the budget holds them
        // back.
        EXPECT_LE(told - std::exchange(before, told), 2);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return told == 8;
    });
    ResourceLoader::SetLoadCountLimit(0);
}

TEST_F(ResourceLoaderTest, EveryFailureIsToldOnceAndNeverInsideTheCall)
{
    // One byte is too short for a header. Thirty zero bytes hold a header but no bundle behind it,
    // as "- header" below shows.
    Put("cut", "\1");
    Put("hollow", std::string(30, '\0'));
    for (bool syncIO : {false, true}) {
        for (const char* path : {"missing", "cut", "hollow"}) {
            ResourceLoader::AsyncLoadAssetBundle(path, syncIO, false, Noting());
            EXPECT_FALSE(got);
            RunUntil([&] { return got.has_value(); });
            EXPECT_EQ(got, "-") << path;
        }
    }
    EXPECT_THAT(Logged(), AllOf(HasSubstr("load asset ailed:missing,"), HasSubstr("Failed to LoadFile: missing")));
    EXPECT_EQ(Load("hollow", false, true), "- header");
    ResourceLoader::LoadAssetBundleImmediate("cut", Noting());
    EXPECT_EQ(got, "-");
}

TEST_F(ResourceLoaderTest, ASeparateFileIsSplitOnceAndThenOpenedFromTheCache)
{
    PutText("maps/big", {"other"}, BundleOption::SepFile);
    const std::string whole = File::ReadAll(folder + "/maps/big");
    ResourceLoader::LoadAssetBundleImmediate("maps/big", Noting());
    EXPECT_EQ(got, "bundle header");
    EXPECT_FALSE(Folder::Exists(folder + "/cache"));

    // Leftovers of a broken-off split: a temporary file and a header without its bundle. Neither
    // may be taken for the cache or hinder the new split.
    Put("cache/maps/big.tmp", std::string(1000, 'x'));
    Put("cache/maps/big.dep", "half a pair counts for nothing");
    EXPECT_EQ(Load("maps/big"), "bundle header file");
    EXPECT_EQ(File::ReadAll(cached + ".dep"), whole.substr(0, 23));
    EXPECT_EQ(File::ReadAll(cached), whole.substr(23));

    File::Delete(folder + "/maps/big");
    EXPECT_EQ(Load("maps/big"), "bundle header file");

    // As after a patch.
    Put("maps/big", whole);
    Folder::Delete(folder + "/cache");
    EXPECT_EQ(Load("maps/big", true), "bundle header file");
}

TEST_F(ResourceLoaderTest, ADamagedCacheFailsOneLoadOnly)
{
    PutText("maps/big", {}, BundleOption::SepFile);
    Load("maps/big");
    File::Write(cached + ".dep", "cut");
    // The failed load must not leave the damaged pair in use, or the next one would fail on it
    // again.
    EXPECT_EQ(Load("maps/big"), "-");
    EXPECT_THAT(Logged(), HasSubstr("LoadAssetBundleFromSepFile failed to read header from " + cached + ".dep: "));
    EXPECT_EQ(Load("maps/big"), "bundle header file");
    File::Write(cached, "cut");
    EXPECT_EQ(Load("maps/big"), "- header file");
    EXPECT_EQ(Load("maps/big"), "bundle header file");
}

TEST_F(ResourceLoaderTest, ALoadFailsWhenItsCacheFilesCannotOrMustNotBeWritten)
{
    PutText("maps/big", {}, BundleOption::SepFile);
    // Seen from cache/, this path leads back to the source itself: cache/maps/../../maps/big is
    // maps/big.
    EXPECT_EQ(Load("maps/../../maps/big"), "-");
    EXPECT_EQ(Load(folder + "/maps/big"), "-");
    // Only the source is there, so neither path has written a file.
    EXPECT_EQ(Folder::Files(folder, true).size(), 1u);
    Put("cache/maps", "a file in the folder's place");
    EXPECT_EQ(Load("maps/big"), "-");
}

TEST_F(ResourceLoaderTest, AFullDiskKeepsNothingOfWhatDidNotFit)
{
    PutText("maps/big", {}, BundleOption::SepFile);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small{20, before.rlim_max};   // room for the header alone
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_EQ(Load("maps/big"), "-");
    setrlimit(RLIMIT_FSIZE, &before);
    // The header fits into 20 bytes and stays. Half a pair counts for nothing, so the next load
    // splits the file anew.
    EXPECT_THAT(Folder::Files(folder + "/cache", true), testing::ElementsAre(cached + ".dep"));
    EXPECT_EQ(Load("maps/big"), "bundle header file");
}

TEST_F(ResourceLoaderTest, BundlesWithoutAHeaderLoadFromAFileOrFromBytes)
{
    const PlainAsset text{"text", "TextAsset", {}};
    Put("bare", WriteBundle("bare", {&text, 1}));
    PutText("packaged");
    std::string told;
    auto tell = [&](auto bundle, auto...) { told += bundle ? '+' : '-'; };
    auto expect = [&](const std::string& wanted) {
        RunUntil([&] { return !told.empty(); });
        EXPECT_EQ(std::exchange(told, {}), wanted);
    };
    // "packaged" has a header in front, so reading it as a bare bundle fails, while
    // LoadAssetBundleCoroutine below reads past the header.
    for (auto [path, wanted] : {std::pair("bare", "+"), {"missing", "-"}, {"packaged", "-"}}) {
        ResourceLoader::AsyncLoadOzmicAssetBundle(path, tell);
        expect(wanted);
    }
    EXPECT_THAT(Logged(), HasSubstr("Failed to AsyncLoadFile: missing"));
    TaskQueue& queue = ResourceLoader::GetTaskQueue();
    queue.AddCoroutineInMainThread(ResourceLoader::LoadMainAssetCoroutine(File::ReadAll(folder + "/bare"), tell));
    expect("+");
    queue.AddCoroutineInMainThread(
        ResourceLoader::LoadAssetBundleCoroutine(FileLoader::LoadFile("packaged"), tell, ""));
    expect("+");
}

TEST_F(ResourceLoaderTest, MapDataDoesNotWaitBehindBundles)
{
    Put("map", "heights");
    std::promise<void> release;
    std::promise<std::string> read;
    // Keeps the bundle reader busy until `release` is set. If both kinds shared a reader, the
    // get() below would never return.
    FileLoader::AsyncLoadFile("map", [held = release.get_future().share()](FileStream) { held.wait(); });
    FileLoader::AsyncLoadFileForMap("map", [&](FileStream stream) { read.set_value(std::string(stream->Bytes())); });
    EXPECT_EQ(read.get_future().get(), "heights");
    release.set_value();
}

TEST_F(ResourceLoaderTest, AStoppedWorkerEndsItsQueueAndFailuresDoNotStopIt)
{
    SingleThreadWorker worker;
    EXPECT_THROW(worker.StartTask(nullptr), std::invalid_argument);
    std::promise<void> started, release;
    std::string heard;
    auto hear = [&](const std::exception& exception) { heard += exception.what(); };
    // Holds the worker until the other three tasks are queued and Stop has been called, so all
    // three run after the Stop.
    worker.StartTask([&] {
        started.set_value();
        release.get_future().wait();
    });
    worker.StartTaskWithCallback<int>([]() -> int { throw std::runtime_error("task"); }, nullptr, hear);
    worker.StartTaskWithCallback<int>([] { return 1; }, [](int) { throw std::runtime_error("in onFinish"); }, hear);
    worker.StartTaskWithCallback<int>([] { return 7; }, [&](int result) { heard += std::to_string(result); }, hear);
    started.get_future().wait();
    worker.Stop();
    release.set_value();
    worker.WaitUntilIdle();
    // The first task's exception goes to `hear`, the second's onFinish fails and is only logged,
    // the third gives 7.
    EXPECT_EQ(heard, "task7");
    EXPECT_THAT(Logged(), HasSubstr("in onFinish"));
}

}   // namespace
}   // namespace resources
