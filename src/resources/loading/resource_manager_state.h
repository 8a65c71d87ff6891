#pragma once

#include "resources/loading/asset_cache.h"
#include "resources/loading/resource_manager.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

// How a load goes
// ===============
// A request for an entry (AssetRequest) either joins the entry's load in flight, finds the asset alive, or starts a
// load: the bundle, then a request for each dependency in its header, then the asset, whose references the engine
// resolves against the bundles that are open at that moment. Then all who wait are told, in their order. A synchronous
// request takes the same steps inside one call; an asynchronous one puts each on the loader's queue.
//
// The counts. Dependencies must stay open until the root has its asset, whatever other loads clean up meanwhile. So each
// request raises `dependedLoadingCount` of its entry; one that doesn't walk the dependencies itself, because it found
// the asset or joined a load, raises those of all entries below as well. The root request notes every raise and takes
// exactly these back when it completes: headers may change in between.
//
// Entries point to each other, and requests to entries. So none is ever erased: UnloadAllResources leaves of it its path.
namespace resources {

class ResourceManager::State
{
public:
    State();

    AssetCache* Find(std::string_view path);
    AssetCache& FindOrAdd(std::string_view path);
    /// Null unless the entry answers an asynchronous request at once.
    static AssetCache* IfCached(AssetCache* cache);

    std::shared_ptr<RootRequest> StartRoot(std::string_view path, RootRequest root);
    AssetRef<Asset> LoadNow(std::string_view path, bool cleanUp);
    void ProtectedOnLoadFinish(std::string_view path, const LoadCallback& callback, const AssetRef<Asset>& asset);

    bool ShouldKeepCache(const AssetCache& cache) const;
    bool ShouldKeepBundle(const AssetCache& cache) const { return ShouldKeepCache(cache); }
    void CleanUp(AssetCache& cache);

    /// Scripts ask for cached assets all the time, and the standard hash is a tenth of that. This one takes eight letters
    /// at once, the last ones perhaps twice.
    struct PathHash
    {
        std::size_t operator()(std::string_view path) const
        {
            if (path.size() < 8)
                return std::hash<std::string_view>()(path);
            std::uint64_t hash = path.size();
            for (std::size_t at = 0; at < path.size(); at += 8) {
                std::uint64_t letters;
                std::memcpy(&letters, path.data() + std::min(at, path.size() - 8), 8);
                hash = (hash ^ letters) * 0x9e3779b97f4a7c15;   // odd, so that no bit is lost
            }
            return hash >> 32;
        }
    };

    std::unordered_map<std::string, AssetCache, PathHash> m_assetCacheMap;
    LRUList lru;
    std::unordered_set<std::string> m_donotReleaseOrResolveDepResPathSet;
    std::vector<AssetRef<Asset>> m_donotReleaseAssetHolder;

private:
    // The steps of a load, in their order.
    void LoadOrResolveResource(AssetRequest request);
    Job LoadAfterSweep(AssetRequest request);
    void LoadOrResolveResourceInternal(const AssetRequest& request);
    bool IsHit(const AssetCache& cache, ResolveLevel level) const;
    void LoadBundle(AssetCache& cache);
    void BundleArrived(AssetCache& cache, std::shared_ptr<Bundle> bundle, ResourceLoader::HeaderPtr header);
    void RequestDependencies(AssetCache& cache);
    void DependencyArrived(AssetCache& cache, std::size_t slot, const AssetRef<Asset>& asset);
    static AssetRef<Asset> ResolveMaterial(AssetCache& cache);
    void LoadMainAsset(AssetCache& cache, const AssetRef<Asset>& resolved);
    Job AsyncLoadAsset(AssetCache& cache, std::shared_ptr<Bundle> bundle);
    void MainAssetArrived(AssetCache& cache, const AssetRef<Asset>& asset);
    void CacheFinishLoading(AssetCache& cache, const AssetRef<Asset>& asset);
    void Deliver(const AssetRequest& request, const AssetRef<Asset>& asset);

    static bool IsMaterialHasAllTexture(const AssetCache& cache);
    static void IncChildrenDependedLoadingCount(const AssetRequest& request);
    Job ReleaseByAge();

    std::string m_unified;   // the path that is being looked up; keeps its memory
};

}   // namespace resources
