#pragma once

#include "engine/core/asset.h"
#include "resources/loading/resource_log.h"

#include <cassert>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Bundle;
}

namespace resources {

using namespace engine;

struct AssetCache;

/// Loads assets by their paths in the packages, each with what it depends on. Main thread only.
///
///     ResourceManager::AsyncLoadResourceAndCleanUp("models/hero.prefab.z3kext", false, false,
///         [self = Handle(this)](const AssetRef<Asset>& asset) { if (self) self->Show(asset); });
///
/// Case and the kind of slash don't count in a path. A scene object arrives as a Template. The cache holds assets
/// weakly: they last until a sweep finds that nobody uses them. Requests for one path share one load. A failure is
/// logged and delivers null; an asset whose dependency has failed arrives without it.
///
/// "AndCleanUp" closes the bundles once the asset is out of them, which is what most callers want.
class ResourceManager : public ResourceLog
{
public:
    /// What it throws is logged.
    using LoadCallback = std::function<void(const AssetRef<Asset>&)>;
    using ArrayCallback = std::function<void(const std::vector<AssetRef<Asset>>&)>;

    /// Null also while an asynchronous load of the asset, or of one of its dependencies, is in flight.
    static AssetRef<Asset> LoadResource(std::string_view path);
    static AssetRef<Asset> LoadResourceAndCleanUp(std::string_view path);

    /// The callback is called once; for a cached asset inside the call. `syncIO`: files are read on the main thread.
    /// `createImmediate`: large bundles too are made in one step.
    static void AsyncLoadResource(std::string_view path, bool syncIO, bool createImmediate, LoadCallback callback);
    static void AsyncLoadResourceAndCleanUp(std::string_view path, bool syncIO, bool createImmediate,
                                            LoadCallback callback);
    /// Calls back after the last one, with the assets in the order of the paths; never for no paths.
    static void AsyncLoadResource(const std::vector<std::string>& paths, bool syncIO, bool createImmediate,
                                  ArrayCallback callback);

    /// The two halves of an asynchronous request, for a caller who makes a callback only when it must wait: the cached
    /// asset, and after null the load.
    static Asset* AnswerFromCache(std::string_view path, bool cleanUp);
    static void AsyncLoadUncached(std::string_view path, bool syncIO, bool createImmediate, bool cleanUp,
                                  LoadCallback callback);

    /// Null unless it is loaded and alive, and, for a material, has all its textures.
    static Asset* GetResourceInCache(std::string_view path);
    /// In lower case, with forward slashes.
    static std::string UnifyPath(std::string_view path);

    /// The bundle's one asset, or the first of several. `path` is for the warnings.
    static AssetRef<Asset> LoadAsset(Bundle& bundle, const std::string& path);
    /// Empty when the bundle has no asset.
    static std::string selectFirstAssetName(const Bundle& bundle, const std::string& path);

    /// Spreads what callers do with their assets over frames: two such actions run in each.
    static void AsyncFinishLoading(std::function<void()> action);

    // Release. Closing a bundle leaves its asset as it is.

    /// The path's bundle stays open and its asset loaded, and its dependencies are not asked for again.
    static void AddDonotReleaseOrResolveDepResPath(std::string_view path);
    /// Closes the bundles of a path and of all below it, but for those that a load in flight needs, the kept
    /// ones and those with the option DelayRelease.
    static void UnloadCachedBundleRecursively(std::string_view path);
    /// Closes every bundle with the option DelayRelease. A load in flight that loses its own bundle fails.
    static void ReleaseDelayedResource();
    /// Closes the bundles whose assets are gone.
    static void UnloadUsedResources();
    /// Closes all bundles and forgets all assets, the kept ones too. Loads in flight keep what they need and complete.
    static void UnloadAllResources();

    // A sweep of the asset library starts only while nothing is loading; asynchronous requests wait for its end.
    static bool IsLoadingResource() { return m_LoadingResourceCount > 0; }
    static bool IsUnloadingUnusedAssets() { return m_UnloadingUnusedAssetsCount > 0; }
    static void IncUnloadingUnusedAssetsCount() { ++m_UnloadingUnusedAssetsCount; }
    static void DecUnloadingUnusedAssetsCount()
    {
        assert(IsUnloadingUnusedAssets());
        --m_UnloadingUnusedAssetsCount;
    }

    // For developers.

    static int GetResourceCacheCount(const std::function<bool(const Asset&)>& predicate);
    /// Living assets, open bundles, and assets that are kept loaded.
    static int AssetCacheSize();
    static int AssetBundleCacheSize();
    static int DonotReleaseCacheSize();
    /// Logs the paths of the open bundles.
    static void PrintAllResources();
    /// Null for a path that was never asked for.
    static const AssetCache* FindEntry(std::string_view path);

    /// The debug pause: pictures, data and sounds load one by one, each after a touch.
    inline static bool EnablePauseFlag = false;
    inline static bool PauseFlag = true;
    /// The path that passed last, for the overlay.
    inline static std::string DebugString;
    /// Whether to go on waiting. False once each time the flag was cleared.
    static bool GetPauseFlag() { return std::exchange(PauseFlag, true); }
    /// Once a frame: the end of a press clears the flag.
    static void OnDebugTouch();

private:
    class State;
    /// Made on first use, with the job that releases bundles by age.
    static State& Instance();

    inline static int m_LoadingResourceCount = 0;   // root requests in flight
    inline static int m_UnloadingUnusedAssetsCount = 0;
};

}   // namespace resources
