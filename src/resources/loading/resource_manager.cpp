/*
 * Answers requests for assets from a cache keyed by unified paths, and decides when bundles are
 * closed. An asynchronous request looks its path up first: a living, complete asset is delivered
 * inside the call, otherwise StartRoot begins a load that ends in the callback. The requests work
 * on the one State behind Instance, whose entries stay in the map for good, so pointers to them
 * can be kept. Bundles are closed by CleanUp after a request, by the calls that release in bulk,
 * and by a job that runs at intervals.
 */
#include "engine/core/frame.h"
#include "engine/core/jobs/threads.h"
#include "engine/core/log.h"
#include "engine/files/text.h"
#include "engine/input/input.h"
#include "resources/loading/resource_manager_state.h"

#include <algorithm>
#include <array>
#include <cassert>

// The requests, the cache and the release rules. The steps of a load are in resource_manager_steps.cpp.
namespace resources {

namespace {

// Built at compile time, so that a letter costs one lookup: Models\Hero.PNG becomes
// models/hero.png. Bytes above 127 map to themselves, which leaves UTF-8 letters intact.
constexpr auto unifiedLetters = [] {
    std::array<char, 256> letters{};
    for (int i = 0; i < 256; ++i)
        letters[i] = static_cast<char>(i == '\\' ? '/' : i >= 'A' && i <= 'Z' ? i - 'A' + 'a' : i);
    return letters;
}();

void Unify(std::string_view path, std::string& unified)
{
    unified.resize(path.size());
    // The parameter is unsigned because a plain char may be negative from byte 128 on, and would
    // then index in front of the table.
    std::ranges::transform(path, unified.data(), [](unsigned char letter) { return unifiedLetters[letter]; });
}

}   // namespace

ResourceManager::State::State()
{
    ResourceLoader::GetTaskQueue().StartCoroutine(ReleaseByAge());
}

ResourceManager::State& ResourceManager::Instance()
{
    assert(MainThread::IsCurrent());
    // Never deleted, so its destructor doesn't run at exit, when other static objects may be gone
    // already.
    static State& state = *new State;
    return state;
}

std::string ResourceManager::UnifyPath(std::string_view path)
{
    std::string unified;
    Unify(path, unified);
    return unified;
}

AssetCache* ResourceManager::State::Find(std::string_view path)
{
    // m_unified still holds the unified path after the lookup. FindOrAdd relies on this when it
    // adds the entry, so nothing may look up another path in between.
    Unify(path, m_unified);
    const auto found = m_assetCacheMap.find(m_unified);
    return found == m_assetCacheMap.end() ? nullptr : &found->second;
}

AssetCache& ResourceManager::State::FindOrAdd(std::string_view path)
{
    if (AssetCache* known = Find(path))
        return *known;
    AssetCache& cache = m_assetCacheMap[m_unified];
    cache.path = m_unified;
    return cache;
}

const AssetCache* ResourceManager::FindEntry(std::string_view path)
{
    return Instance().Find(path);
}

Asset* ResourceManager::GetResourceInCache(std::string_view path)
{
    const AssetCache* cache = State::IfCached(Instance().Find(path));
    return cache ? cache->Asset() : nullptr;
}

AssetRef<Asset> ResourceManager::State::LoadNow(std::string_view path, bool cleanUp)
{
    const double beginTime = Time::SinceStartup();
    const Request<AssetRef<Asset>> load;   // outlives the call when this request must wait
    const auto root = StartRoot(path, {.callback = [load](const AssetRef<Asset>& asset) { load.Finish(asset); }});
    // Logged before the cleaning up, so that closing bundles isn't counted as loading. The load
    // may be unfinished here, because it joined an asynchronous one or its asset comes through the
    // queue. Then Deliver will read the cleanUp that is set below, and the caller gets the result
    // as it stands now.
    LogSyncLoad(path, beginTime);
    if (!load.IsDone())
        root->cleanUp = cleanUp;   // its counts hold the bundles open until it completes
    else if (cleanUp)
        UnloadCachedBundleRecursively(path);
    return load.Result();
}

AssetRef<Asset> ResourceManager::LoadResource(std::string_view path)
{
    return Instance().LoadNow(path, false);
}

AssetRef<Asset> ResourceManager::LoadResourceAndCleanUp(std::string_view path)
{
    return Instance().LoadNow(UnifyPath(path), true);
}

Asset* ResourceManager::AnswerFromCache(std::string_view path, bool cleanUp)
{
    State& state = Instance();
    AssetCache* cache = State::IfCached(state.Find(path));
    if (!cache)
        return nullptr;
    if (IsLogging())
        Log("AsyncLoad: " + (cleanUp ? cache->path : std::string(path)) + " (cached)");
    state.lru.RefreshLRUAccessTimeRecursively(*cache);
    if (cleanUp)
        state.CleanUp(*cache);
    return cache->Asset();
}

void ResourceManager::AsyncLoadUncached(std::string_view path, bool syncIO, bool createImmediate, bool cleanUp,
                                        LoadCallback callback)
{
    Instance().StartRoot(path, {true, syncIO, createImmediate, cleanUp, std::move(callback)});
}

void ResourceManager::AsyncLoadResource(std::string_view path, bool syncIO, bool createImmediate, LoadCallback callback)
{
    if (Asset* cached = AnswerFromCache(path, false))
        Instance().ProtectedOnLoadFinish(path, callback, cached);
    else
        AsyncLoadUncached(path, syncIO, createImmediate, false, std::move(callback));
}

void ResourceManager::AsyncLoadResourceAndCleanUp(std::string_view path, bool syncIO, bool createImmediate,
                                                  LoadCallback callback)
{
    if (Asset* cached = AnswerFromCache(path, true))
        Instance().ProtectedOnLoadFinish(path, callback, cached);
    else
        AsyncLoadUncached(path, syncIO, createImmediate, true, std::move(callback));
}

void ResourceManager::AsyncLoadResource(const std::vector<std::string>& paths, bool syncIO, bool createImmediate,
                                        ArrayCallback callback)
{
    struct Loads
    {
        std::vector<AssetRef<Asset>> assets;
        std::size_t missing;
        ArrayCallback callback;
    };
    // Shared by the callbacks of the single requests. The count is complete before the first
    // request starts, since cached assets answer inside the call: with three paths, two of them
    // cached, it goes from 3 to 1 in the loop and reaches 0 when the third arrives. A failed load
    // counts down too and leaves null in its place.
    auto loads =
        std::make_shared<Loads>(Loads{std::vector<AssetRef<Asset>>(paths.size()), paths.size(), std::move(callback)});
    // The size is read once: the last request may call back inside the loop, and the caller may
    // drop the paths there.
    for (std::size_t i = 0, count = paths.size(); i < count; ++i) {
        AsyncLoadResource(paths[i], syncIO, createImmediate, [loads, i](const AssetRef<Asset>& asset) {
            loads->assets[i] = asset;
            if (--loads->missing == 0 && loads->callback)
                loads->callback(loads->assets);
        });
    }
}

void ResourceManager::AsyncFinishLoading(std::function<void()> action)
{
    static TaskQueue& m_finishLoadingTaskQueue = *new TaskQueue("AsyncFinishLoading");
    m_finishLoadingTaskQueue.ActionCountLimit = 2;
    m_finishLoadingTaskQueue.AddActionInMainThread(std::move(action));
}

void ResourceManager::AddDonotReleaseOrResolveDepResPath(std::string_view path)
{
    Instance().m_donotReleaseOrResolveDepResPathSet.insert(LowerCase(std::string(path)));
}

bool ResourceManager::State::ShouldKeepCache(const AssetCache& cache) const
{
    // Either the bundle's own options or the program's list of paths is enough to keep an entry.
    return cache.HasOption(BundleOption::DonotRelease) || m_donotReleaseOrResolveDepResPathSet.contains(cache.path);
}

void ResourceManager::State::CleanUp(AssetCache& cache)
{
    auto release = [this](AssetCache& each) {
        // A count above zero means that some request in flight still needs this bundle. Deliver
        // takes back the counts of its own root before it comes here, so a finished load doesn't
        // block its own cleaning up.
        if (!each.assetBundle || each.dependedLoadingCount != 0 || ShouldKeepBundle(each))
            return;
        if (!each.HasOption(BundleOption::DelayRelease))
            each.UnloadAssetBundle();
        LogStep("UnloadAssetBundle: ", each.path);   // last: a script that hears it may start a load of this entry
    };
    release(cache);
    cache.ForEachBelow(release);
}

void ResourceManager::UnloadCachedBundleRecursively(std::string_view path)
{
    if (AssetCache* cache = Instance().Find(path))
        Instance().CleanUp(*cache);
}

void ResourceManager::ReleaseDelayedResource()
{
    for (auto& [path, cache] : Instance().m_assetCacheMap) {
        if (cache.HasOption(BundleOption::DelayRelease))
            cache.UnloadAssetBundle();
    }
}

void ResourceManager::UnloadUsedResources()
{
    for (auto& [path, cache] : Instance().m_assetCacheMap) {
        // An entry whose load is under way may have an open bundle and no asset yet, which would
        // look unused.
        if (!cache.bLoading)
            cache.UnloadUnusedAssetBundle();
    }
}

void ResourceManager::UnloadAllResources()
{
    State& state = Instance();
    // Emptied first and then refilled with the kept assets of entries that a load in flight counts
    // on. The other kept assets lose this reference.
    state.m_donotReleaseAssetHolder.clear();
    for (auto& [path, cache] : state.m_assetCacheMap) {
        if (cache.dependedLoadingCount > 0) {
            if (cache.Asset() && state.ShouldKeepCache(cache))
                state.m_donotReleaseAssetHolder.push_back(cache.Asset());
            continue;
        }
        // The entry itself stays, since others may point to it. Without header and dependencies it
        // has nothing below it, until BundleArrived fills them in again with the next load.
        cache.Unload();
        cache.assetDepends = nullptr;
        cache.dependencies.clear();
        if (LRUList::IsCacheInLRU(cache))
            state.lru.RemoveCacheFromLRU(cache);
    }
}

Job ResourceManager::State::ReleaseByAge()
{
    for (;;) {
        // Age is measured in frames, while the pause between two rounds is in seconds. The loop
        // has no end; the job lives as long as the queue that runs it.
        lru.Release(Frame::Number());
        co_await Seconds(1.359f);
    }
}

int ResourceManager::GetResourceCacheCount(const std::function<bool(const Asset&)>& predicate)
{
    // Entries outlive their assets, so the predicate is asked about living ones only.
    auto counts = [&](const auto& entry) { return entry.second.Asset() && predicate(*entry.second.Asset()); };
    return static_cast<int>(std::ranges::count_if(Instance().m_assetCacheMap, counts));
}

int ResourceManager::AssetCacheSize()
{
    return GetResourceCacheCount([](const Asset&) { return true; });
}

int ResourceManager::AssetBundleCacheSize()
{
    auto isOpen = [](const auto& entry) { return entry.second.assetBundle != nullptr; };
    return static_cast<int>(std::ranges::count_if(Instance().m_assetCacheMap, isOpen));
}

int ResourceManager::DonotReleaseCacheSize()
{
    return static_cast<int>(Instance().m_donotReleaseAssetHolder.size());
}

void ResourceManager::PrintAllResources()
{
    std::vector<std::string_view> open;
    for (const auto& [path, cache] : Instance().m_assetCacheMap) {
        if (cache.assetBundle)
            open.push_back(path);
    }
    // The map has no useful order. The views point at its keys, which stay where they are.
    std::ranges::sort(open);
    std::string text = "Cached Bundle: \n";
    for (std::string_view path : open)
        text.append(path).append("\n");
    engine::Log::Warning(text);
}

void ResourceManager::OnDebugTouch()
{
    static bool lastDebugTouch = false;
    const bool isPressed = Input::IsHeld(MouseButton::Left) || !Input::Touches().empty();
    // True just in the frame of the release: for the states up, down, down, up, the exchange
    // returns the state before, and "down before, up now" occurs once. GetPauseFlag sets the flag
    // again when it is read, so one touch lets one waiting load pass.
    if (std::exchange(lastDebugTouch, isPressed) && !isPressed)
        PauseFlag = false;
}

}   // namespace resources
