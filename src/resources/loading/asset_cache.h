#pragma once

#include "resources/loading/resource_loader.h"

#include <cstdint>
#include <vector>

// What ResourceManager keeps of each path. Private to this folder and its tests.
namespace resources {

struct AssetCache;

/// Above None, a cached asset counts only while its bundle is open, because references to it are about to be resolved.
enum class ResolveLevel
{
    None = 0,
    Children = 1,
    All = 2
};

constexpr ResolveLevel IncreaseResolveLevel(ResolveLevel)
{
    return ResolveLevel::All;
}

/// A request from outside the manager, and what all requests for its dependencies share.
struct RootRequest
{
    /// Raises the entry's count until this request completes.
    void Protect(AssetCache& cache);

    bool isAsync = false;
    bool syncIO = true;
    bool createImmediate = true;
    bool cleanUp = false;
    std::function<void(const AssetRef<engine::Asset>&)> callback;
    std::vector<AssetCache*> raised;   // once for each road that leads there
};

/// Somebody who wants one entry's asset: a root request itself, or an entry that depends on it.
struct AssetRequest
{
    std::shared_ptr<RootRequest> root;
    AssetCache* cache = nullptr;
    ResolveLevel level = ResolveLevel::None;
    AssetCache* parent = nullptr;   // null for the root
    std::size_t slot = 0;           // among the parent's dependencies
};

struct AssetCache
{
    /// Null when it isn't alive. The cache never keeps it so.
    engine::Asset* Asset() const { return asset.Get(); }
    engine::Asset* GetAssetIfReady() const { return bLoading ? nullptr : Asset(); }
    bool HasOption(BundleOption option) const { return assetDepends && assetDepends->Has(option); }
    bool IsMaterialBundle() const { return assetDepends && assetDepends->specialType == BundleSpecialType::Material; }

    /// Closes the bundle that was open before, if it is another.
    void SetAssetBundle(std::shared_ptr<Bundle> bundle);
    /// What was loaded from the bundle stays.
    void UnloadAssetBundle() { SetAssetBundle(nullptr); }
    void UnloadUnusedAssetBundle();
    /// Forgets the asset, too.
    void Unload();

    void IncDependedLoadingCount() { ++dependedLoadingCount; }
    void DecDependedLoadingCount();

    /// Calls `visit` for every entry below this one, parents first, once for each road that leads there. A road ends
    /// where it would go in a circle.
    template <class Visit>
    void ForEachBelow(const Visit& visit)
    {
        isOnRoad = true;
        for (std::size_t i = 0; i < dependencies.size(); ++i) {
            AssetCache& below = *dependencies[i];
            if (below.isOnRoad)
                continue;
            visit(below);
            below.ForEachBelow(visit);
        }
        isOnRoad = false;
    }
    /// Whether the load of this entry can't finish before that of the other, or they are the same.
    bool WaitsFor(AssetCache& other);

    std::string path;   // unified
    Handle<engine::Asset> asset;
    std::shared_ptr<Bundle> assetBundle;
    ResourceLoader::HeaderPtr assetDepends;   // stays when the bundle is closed
    std::vector<AssetCache*> dependencies;    // the entries of the header's `deps`
    bool createFromFile = false;
    int dependedLoadingCount = 0;   // roads from root requests in flight to here
    bool isOnRoad = false;

    // The load in flight.
    bool bLoading = false;
    bool isNewBundle = false;
    std::vector<AssetRequest> onLoadFinish;   // the one that started it, then those that joined
    std::size_t missingDependencies = 0;
    std::vector<AssetRef<engine::Asset>> slots;   // what a material's dependencies have delivered

    AssetCache* prevLRUCache = nullptr;
    AssetCache* nextLRUCache = nullptr;
    std::int64_t LRUAccessTime = 0;   // a frame's number
};

/// Entries whose bundles stay open for a while after their last use, the one used longest ago first.
class LRUList
{
public:
    LRUList();
    LRUList(const LRUList&) = delete;

    int Count() const { return m_assetLRUCacheCount; }
    /// No kind of asset is admitted at present.
    static bool ShouldKeepInLRU(const engine::Asset*) { return false; }

    static bool IsCacheInLRU(const AssetCache& cache) { return cache.prevLRUCache && cache.nextLRUCache; }
    void PushBackCacheToLRU(AssetCache& cache);
    void RemoveCacheFromLRU(AssetCache& cache);
    void MoveLRUCacheToRear(AssetCache& cache);
    /// The entry and all below it were used in this frame.
    void RefreshLRUAccessTimeRecursively(AssetCache& cache);

    /// The longer the list, the sooner; never with 50 entries or fewer, nor within 20 frames.
    bool ShouldReleaseLRUCache(const AssetCache& cache, std::int64_t now) const;
    /// Closes the bundles that are due and takes their entries out.
    void Release(std::int64_t now);

private:
    AssetCache m_assetLRUCacheHead;   // two sentinels
    AssetCache m_assetLRUCacheRear;
    int m_assetLRUCacheCount = 0;
};

}   // namespace resources
