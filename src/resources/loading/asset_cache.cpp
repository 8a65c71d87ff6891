/*
 * Handles the bundles of cached assets and the list that decides when they are released. The list
 * runs from the longest unused cache to the latest used: each use stamps a cache with the frame
 * number and moves it to the rear, and Release works from the head. A cache on which loads still
 * depend is passed over.
 */
#include "resources/loading/asset_cache.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"

#include <algorithm>

namespace resources {

void RootRequest::Protect(AssetCache& cache)
{
    raised.push_back(&cache);
    cache.IncDependedLoadingCount();
}

void AssetCache::SetAssetBundle(std::shared_ptr<Bundle> bundle)
{
    if (assetBundle && assetBundle != bundle)
        assetBundle->Close();
    assetBundle = std::move(bundle);
}

void AssetCache::UnloadUnusedAssetBundle()
{
    if (!Asset())
        UnloadAssetBundle();
}

void AssetCache::Unload()
{
    UnloadAssetBundle();
    asset = nullptr;
}

void AssetCache::DecDependedLoadingCount()
{
    // Held at zero, because Release skips every other count and a negative one would keep the
    // cache in the list.
    if (--dependedLoadingCount >= 0)
        return;
    dependedLoadingCount = 0;
    Log::Error("bad dependedLoadingCount, something is wrong");
}

bool AssetCache::WaitsFor(AssetCache& other)
{
    // Upwards from the other, through all who wait for it, each once.
    std::vector<AssetCache*> waiting{&other};
    // By index, since the list grows in the loop. If C's requests name B as parent and B's name A,
    // then A.WaitsFor(C) visits C, B, A and returns true.
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        if (waiting[i] == this)
            return true;
        for (const AssetRequest& request : waiting[i]->onLoadFinish) {
            if (request.parent && std::ranges::find(waiting, request.parent) == waiting.end())
                waiting.push_back(request.parent);
        }
    }
    return false;
}

LRUList::LRUList()
{
    // The two ends are fixed nodes, so adding and removing need no null checks.
    m_assetLRUCacheHead.nextLRUCache = &m_assetLRUCacheRear;
    m_assetLRUCacheRear.prevLRUCache = &m_assetLRUCacheHead;
}

void LRUList::PushBackCacheToLRU(AssetCache& cache)
{
    cache.prevLRUCache = std::exchange(m_assetLRUCacheRear.prevLRUCache, &cache);
    // Needs the link set just above to reach the former last node.
    cache.nextLRUCache = std::exchange(cache.prevLRUCache->nextLRUCache, &cache);
    ++m_assetLRUCacheCount;
}

void LRUList::RemoveCacheFromLRU(AssetCache& cache)
{
    cache.prevLRUCache->nextLRUCache = cache.nextLRUCache;
    cache.nextLRUCache->prevLRUCache = cache.prevLRUCache;
    cache.prevLRUCache = cache.nextLRUCache = nullptr;
    --m_assetLRUCacheCount;
}

void LRUList::MoveLRUCacheToRear(AssetCache& cache)
{
    RemoveCacheFromLRU(cache);
    PushBackCacheToLRU(cache);
}

void LRUList::RefreshLRUAccessTimeRecursively(AssetCache& cache)
{
    if (m_assetLRUCacheCount == 0)
        return;
    auto refresh = [this](AssetCache& used) {
        if (!IsCacheInLRU(used))
            return;
        used.LRUAccessTime = Frame::Number();
        MoveLRUCacheToRear(used);
    };
    refresh(cache);
    cache.ForEachBelow(refresh);
}

bool LRUList::ShouldReleaseLRUCache(const AssetCache& cache, std::int64_t now) const
{
    const auto age = static_cast<double>(now - cache.LRUAccessTime);
    if (age < 20 || m_assetLRUCacheCount < 50)
        return false;
    // Falls due sooner the more caches there are: with 100 at an age of 1491, with 200 at 511.
    return (age - 20) / 2380.0 * ((m_assetLRUCacheCount - 50) / 50.0) > 0.618;
}

void LRUList::Release(std::int64_t now)
{
    for (AssetCache* next = m_assetLRUCacheHead.nextLRUCache; next != &m_assetLRUCacheRear;) {
        // Steps on first, as the removal below clears this cache's links.
        AssetCache& cache = *std::exchange(next, next->nextLRUCache);
        if (cache.dependedLoadingCount != 0)
            continue;
        // Those behind were used no earlier, so none of them is due either.
        if (cache.assetBundle && !ShouldReleaseLRUCache(cache, now))
            return;
        cache.UnloadAssetBundle();
        RemoveCacheFromLRU(cache);
    }
}

}   // namespace resources
