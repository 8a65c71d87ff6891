/*
 * Puts ResourceManager through bundles that depend on each other, in circles, damaged, or closed
 * while they load, and checks the answers, the log and the counts left on the cache entries. Ask
 * starts a load whose callback adds the asset's text to `told`, "-" for null; Told runs frames
 * until no load is in flight and hands that text over. The manager is static and outlives each
 * test, so TearDown first checks that it is idle and then unloads everything and sets the loader's
 * limits back.
 */
#include "resources/loading/resource_manager.h"

#include "engine/assets/asset_library.h"
#include "engine/assets/text_asset.h"
#include "engine/render/shaders/material.h"
#include "fuzz.h"
#include "resources/loading/asset_cache.h"
#include "resources/resources_fixture.h"

#include <fstream>

// What `pack` would never make, and what scripts can't see. tests/drive/resources/trees.lua has the usual loads.
namespace resources {
namespace {

using Manager = ResourceManager;

class ResourceManagerTest : public ResourcesFixture
{
protected:
    void TearDown() override
    {
        EXPECT_FALSE(Manager::IsLoadingResource());
        EXPECT_THAT(Logged(), Not(HasSubstr("bad dependedLoadingCount")));
        Manager::UnloadAllResources();
        ResourceLoader::SetLoadCountLimit(0);
        ResourceLoader::SetCreateImmidiateThreshold(0);
    }

    static std::string TextOf(const AssetRef<Asset>& asset)
    {
        return asset ? static_cast<TextAsset&>(*asset).text : "-";
    }
    void Ask(const std::string& path)
    {
        Manager::AsyncLoadResourceAndCleanUp(path, false, false, [this](auto& asset) { told += TextOf(asset) + " "; });
    }
    /// What the callbacks got, once nothing is in flight.
    std::string Told()
    {
        RunUntil([] { return !Manager::IsLoadingResource(); });
        return std::exchange(told, {});
    }
    static int CountOf(const std::string& path)
    {
        const AssetCache* cache = Manager::FindEntry(path);
        return cache ? cache->dependedLoadingCount : 0;
    }

    std::string told;
};

TEST_F(ResourceManagerTest, ACircleOfDependenciesIsCutWhereItCloses)
{
    PutText("a", {"b"});
    PutText("b", {"c", "b"});
    PutText("c", {"a"});
    EXPECT_EQ(TextOf(Manager::LoadResourceAndCleanUp("a")), "a");
    // Loading goes a, b, c. There a is already under way, so c is logged first; back in b, its own
    // name closes a second circle.
    EXPECT_EQ(Logged(), "Failed to resolve dependency when loading c\nFailed to resolve dependency when loading b\n");

    // Entered from all sides at once, no single request goes round it.
    Manager::UnloadAllResources();
    for (const char* path : {"a", "b", "c"})
        Ask(path);
    EXPECT_THAT(Told(), AllOf(HasSubstr("a"), HasSubstr("b"), HasSubstr("c")));
    EXPECT_EQ(CountOf("a") + CountOf("b") + CountOf("c"), 0);
    EXPECT_EQ(Manager::AssetBundleCacheSize(), 0);
}

TEST_F(ResourceManagerTest, AFailedReloadLeavesTheDependenciesOfOtherLoadsOpen)
{
    PutText("shared");
    PutText("old", {"shared"});
    PutText("slow", {"shared", "picture.png.z3kext"});
    PutText("picture.png.z3kext");
    // Destroying the asset and deleting the file make the next load of old try again and fail.
    Manager::LoadResourceAndCleanUp("old")->Destroy();
    File::Delete(folder + "/old");

    Manager::EnablePauseFlag = true;   // holds the picture back
    Ask("slow");
    RunUntil([] { return CountOf("shared") == 1 && Manager::GetResourceInCache("shared"); });
    EXPECT_FALSE(Manager::LoadResourceAndCleanUp("old"));
    // The failed load must give back only its own count. One too many would close shared under
    // slow.
    EXPECT_EQ(CountOf("shared"), 1);
    EXPECT_TRUE(Manager::FindEntry("shared")->assetBundle);
    EXPECT_FALSE(Manager::FindEntry("old")->assetDepends);

    Manager::PauseFlag = false;
    EXPECT_EQ(Told(), "slow ");
    EXPECT_EQ(Manager::DebugString, "picture.png.z3kext");
    Manager::EnablePauseFlag = false;
}

TEST_F(ResourceManagerTest, ACallbackThatThrowsDoesNotSilenceThoseThatJoined)
{
    PutText("a");
    Manager::AsyncLoadResource("a", false, false, [](auto&) { throw std::runtime_error("clumsy"); });
    Ask("a");
    EXPECT_EQ(Told(), "a ");
    EXPECT_THAT(Logged(), AllOf(HasSubstr("Failed to invoke callback when loading: a\n"), HasSubstr("clumsy")));
}

TEST_F(ResourceManagerTest, SeveralPathsAreAnsweredOnceAndInTheirOrder)
{
    PutText("late", {"early"});
    PutText("early");
    auto tell = [&](const std::vector<AssetRef<Asset>>& assets) {
        for (const AssetRef<Asset>& asset : assets)
            told += TextOf(asset) + " ";
        told += ".";
    };
    // An empty list gets no callback; one would add a second dot to the text below.
    Manager::AsyncLoadResource(std::vector<std::string>(), false, false, tell);
    // late needs early, so early is ready first, yet the answers keep the order asked for.
    Manager::AsyncLoadResource(std::vector<std::string>{"late", "missing", "early"}, false, false, tell);
    EXPECT_EQ(Told(), "late - early .");
}

TEST_F(ResourceManagerTest, OddBundlesAreExplained)
{
    const PlainAsset first{"first", "TextAsset", {{"text", "1"}}}, second{"second", "TextAsset", {}};
    const PlainAsset unknown{"odd", "NoSuchClass", {}};
    const ECAssetBundleHeader material{BundleSpecialType::Material, 0, {{"", "plain"}}}, separate{{}, 4};
    PutText("plain");
    // `told` is the whole answer, `logged` a part of the log. A faulty bundle may still answer: of
    // two assets the first is taken, and a TextAsset marked as a material loads too.
    const struct
    {
        ECAssetBundleHeader header;
        std::vector<PlainAsset> assets;
        const char *told, *logged;
    } cases[] = {
        {{}, {first, second}, "1 ", "more than one assets, count: 2, path: x, assetNames: \nfirst\nsecond\n"},
        {{},
         {},
         "- ",
         "has no asset: x\nLoadAsset failed bundle has no asset name: x\nFailed to load main asset of: x"},
        {{}, {unknown}, "- ", "Failed to Load asset with name 'odd' from: x"},
        {material, {first}, "1 ", "failed to load material bundle: x"},
        {separate, {}, "- ", "Failed to LoadAsync because no asset name: x"},
        {separate, {unknown}, "- ", "LoadAsync with name '1' return null:x"},
    };
    for (const auto& each : cases) {
        // Each case writes the same path x, so the entry and cache files of the last one must go
        // first.
        Manager::UnloadAllResources();
        Folder::Delete(folder + "/cache");
        Put("x", Packaged("x", each.header, each.assets));
        Ask("x");
        EXPECT_EQ(Told(), each.told);
        EXPECT_THAT(Logged(), HasSubstr(each.logged));
    }
}

TEST_F(ResourceManagerTest, AMaterialWithoutTheMarkIsCachedOnlyWhileItIsKept)
{
    Put("plain.mat", Packaged("plain.mat", {}, {{"m", "Material", {{"shader", "Lit"}}}}));
    const AssetRef<Asset> first = Manager::LoadResourceAndCleanUp("plain.mat");
    EXPECT_FALSE(Manager::GetResourceInCache("plain.mat"));
    // The capital P shows that paths are compared without regard to case. Only from here on does a
    // load of plain.mat stay in the cache: the second is new, the third the same.
    Manager::AddDonotReleaseOrResolveDepResPath("Plain.mat");
    const AssetRef<Asset> second = Manager::LoadResourceAndCleanUp("plain.mat");
    EXPECT_TRUE(second && second != first);
    EXPECT_EQ(Manager::LoadResourceAndCleanUp("plain.mat"), second);
}

TEST_F(ResourceManagerTest, BundlesClosedUnderALoadEndItWithNull)
{
    PutText("delayed", {"leaf"}, BundleOption::DelayRelease);
    PutText("leaf");
    for (bool isDelayed : {false, true}) {
        Manager::UnloadAllResources();
        Ask("delayed");
        // Stops in mid-load, when leaf is being waited for, so the release below hits a load under
        // way.
        RunUntil([] { return CountOf("leaf") == 1; });
        // UnloadUsedResources spares the delayed bundle and the load succeeds;
        // ReleaseDelayedResource closes it, and the callback gets null.
        isDelayed ? Manager::ReleaseDelayedResource() : Manager::UnloadUsedResources();
        EXPECT_EQ(Told(), isDelayed ? "- " : "delayed ");
    }
    EXPECT_THAT(Logged(), HasSubstr("asset bundle is null when loading asset: delayed"));

    Manager::LoadResource("delayed")->Destroy();
    Manager::UnloadUsedResources();
    EXPECT_EQ(Manager::AssetBundleCacheSize(), 1);
}

TEST_F(ResourceManagerTest, TwoFinishingActionsRunInAFrame)
{
    int done = 0;
    for (int i = 0; i < 7; ++i)
        Manager::AsyncFinishLoading([&] { ++done; });
    for (int before = 0; before < 7; RunFrames(1)) {
        // No more than two since the last frame, so the seven need at least four frames.
        EXPECT_LE(done - before, 2);
        before = done;
    }
}

TEST_F(ResourceManagerTest, TheLongerTheListOfRecentBundlesTheSoonerTheOldestGo)
{
    LRUList list;
    std::vector<AssetCache> entries(100);
    const std::string bytes = WriteBundle("", {});
    for (AssetCache& entry : entries) {
        entry.assetBundle = Bundle::FromBytes(bytes);
        list.PushBackCacheToLRU(entry);
    }
    // With 100 entries listed, the oldest may go once its age passes 1490.
    EXPECT_FALSE(list.ShouldReleaseLRUCache(entries[0], 1490));
    EXPECT_TRUE(list.ShouldReleaseLRUCache(entries[0], 1491));

    // Entry 0 is in use by a load; refreshing entry 1 also moves its dependency 2 away from the
    // old end.
    entries[0].dependedLoadingCount = 1;
    entries[1].dependencies = {&entries[2]};
    list.RefreshLRUAccessTimeRecursively(entries[1]);
    list.Release(10'000'000);
    // However old the entries are, 50 stay listed. Kept are 0, 1, 2 and 53 to 99, which is 3 + 47;
    // entries 3 to 52 go and lose their bundles.
    EXPECT_EQ(list.Count(), 50);
    for (std::size_t i = 0; i < entries.size(); ++i) {
        EXPECT_EQ(LRUList::IsCacheInLRU(entries[i]), i < 3 || i > 52) << i;
        EXPECT_EQ(entries[i].assetBundle != nullptr, i < 3 || i > 52) << i;
    }
}

TEST_F(ResourceManagerTest, ADamagedFileLoadsOrFailsAndLeavesNothingInFlight)
{
    PutText("leaf");
    const std::string good = Packaged("x", {BundleSpecialType::Material, 0, {{"_MainTex", "leaf"}, {"", "x"}}},
                                      {{"m", "Material", {{"shader", "Lit"}}}});
    Fuzz fuzz(300);
    while (fuzz.NextRound()) {
        std::ofstream(folder + "/x") << fuzz.Damaged(good);
        int calls = 0;
        Manager::AsyncLoadResourceAndCleanUp("x", fuzz.Below(2), fuzz.Below(2), [&](auto&) { ++calls; });
        Told();
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(CountOf("x") + CountOf("leaf"), 0);
        Manager::UnloadAllResources();
        // Cache files split from one damaged file would otherwise answer for the next.
        Folder::Delete(folder + "/cache");
    }
}

TEST_F(ResourceManagerTest, TheProgramEndsInTheMiddleOfLoads)
{
    // This style runs the child as a new process from the start of the test, so it isn't a bare
    // fork of a program with reader threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto quitWhileLoading = [&] {
        for (int i = 0; i < 20; ++i)
            PutText(std::to_string(i), {std::to_string(i + 1)});
        for (int i = 0; i < 2000; ++i)
            Ask(std::to_string(i));
        RunFrames(1);
        Frame::End();
        // std::exit doesn't unwind the stack, so the fixture's own clean-up would not run in the
        // child.
        Folder::Delete(folder);
        // Code 0 only if loads are still open, or the test would prove nothing.
        std::exit(Manager::IsLoadingResource() ? 0 : 1);
    };
    EXPECT_EXIT(quitWhileLoading(), testing::ExitedWithCode(0), "");
}

/// Loads of all kinds over a web of bundles, with releases and sweeps between and inside them, while the readers run.
TEST_F(ResourceManagerTest, LoadsReleasesAndSweepsAtOnce)
{
    constexpr std::size_t files = 24;   // and one that is missing
    Fuzz fuzz(3000);
    auto name = [](std::size_t number) { return std::to_string(number); };
    for (std::size_t i = 0; i < files; ++i) {
        std::vector<std::string> below;
        // Dependencies have higher numbers only, from i + 1 to 24, so no circle arises; 24 is the
        // missing file. For i = 23, Below(1) gives 0 and the result is 24.
        for (std::size_t count = fuzz.Below(3); count > 0; --count)
            below.push_back(name(i + 1 + fuzz.Below(files - i)));
        PutText(name(i), below, i % 5 == 0 ? BundleOption::SepFile : BundleOption{});
    }

    int asked = 0, answered = 0;
    std::optional<Request<int>> sweep;
    auto endSweep = [&] {
        if (sweep && sweep->IsDone()) {
            sweep.reset();
            Manager::DecUnloadingUnusedAssetsCount();
        }
    };
    std::function<void()> act = [&] {
        const std::string path = name(fuzz.Below(files + 1));
        // 0 to 5 have a case; 6 to 11, half of the draws, go on to the load below.
        switch (fuzz.Below(12)) {
        case 0:
            return Manager::UnloadAllResources();
        case 1:
            return Manager::UnloadUsedResources();
        case 2:
            Manager::LoadResourceAndCleanUp(path);
            return;
        case 3:
            ResourceLoader::SetLoadCountLimit(static_cast<int>(fuzz.Below(8)));
            return ResourceLoader::SetCreateImmidiateThreshold(static_cast<int>(fuzz.Below(2)) * 1000);
        case 4:
        case 5:
            if (!sweep && !Manager::IsLoadingResource()) {
                Manager::IncUnloadingUnusedAssetsCount();
                sweep = AssetLibrary::Sweep();
            }
            return;
        }
        ++asked;
        Manager::AsyncLoadResourceAndCleanUp(path, fuzz.Below(4) == 0, fuzz.Below(2), [&, path](auto& asset) {
            ++answered;
            EXPECT_EQ(TextOf(asset), path == name(files) ? "-" : path);
            // A third of the answers act again, and half of those acts load, so a load starts 1/6
            // more on average and the chain dies out.
            if (fuzz.Below(3) == 0)
                act();
        });
    };
    // endSweep has to run in each step, or a finished sweep would stay set and the wait never end.
    auto settle = [&] { RunUntil([&] { return endSweep(), !sweep && !Manager::IsLoadingResource(); }); };
    while (fuzz.NextRound()) {
        act();
        RunFrames(static_cast<int>(fuzz.Below(2)));
        endSweep();
        if (fuzz.Below(20) == 0)
            settle();
    }
    settle();

    EXPECT_EQ(answered, asked);
    EXPECT_EQ(Manager::AssetBundleCacheSize(), 0);
    for (std::size_t i = 0; i <= files; ++i)
        EXPECT_EQ(CountOf(name(i)), 0) << i;
}

}   // namespace
}   // namespace resources
