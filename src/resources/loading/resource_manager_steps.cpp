/*
 * Carries a request through the steps of a load: bundle, dependencies, main asset, delivery. Each
 * step calls the next or leaves it to the loader's queue, so a synchronous load can run from
 * StartRoot to its callback in one call stack, and an entry's state must be in order before the
 * next step is called. Dependencies take the same steps; the last to arrive lets its parent go on,
 * until Deliver meets a request without a parent and completes the root. Meanwhile bLoading and
 * onLoadFinish let further requests join, and the root's raised counts protect the bundles below.
 */
#include "engine/core/log.h"
#include "engine/render/shaders/material.h"
#include "resources/loading/resource_manager_state.h"

#include <algorithm>

namespace resources {

namespace {

Material* AsMaterial(Asset* asset)
{
    // Compares the exact class, so an object of a class derived from Material doesn't count,
    // whereas AsTexture accepts derived classes. Null gives null in both.
    return asset && &asset->Class() == &ClassOf<Material>() ? static_cast<Material*>(asset) : nullptr;
}

Texture* AsTexture(Asset* asset)
{
    return asset && asset->Class().IsA(ClassOf<Texture>()) ? static_cast<Texture*>(asset) : nullptr;
}

bool FillsTextureProperty(const AssetCache& cache, std::size_t slot)
{
    // The slot indexes the header's deps, and cache.dependencies has the same order. A dependency
    // without a name belongs to no texture property and must just be loaded.
    return cache.IsMaterialBundle() && !cache.assetDepends->deps[slot].name.empty();
}

bool IsHeldByDebugPause(std::string_view path)
{
    constexpr std::string_view endings[] = {".png.z3kext", ".tga.z3kext", ".bytes.z3kext", ".mp3.z3kext"};
    return std::ranges::any_of(endings, [&](std::string_view ending) { return path.ends_with(ending); });
}

}   // namespace

// Also false for what isn't a material, so callers that accept other assets test AsMaterial first.
// One named property without a texture is enough to have the material loaded again.
bool ResourceManager::State::IsMaterialHasAllTexture(const AssetCache& cache)
{
    const Material* material = AsMaterial(cache.Asset());
    if (!material || !cache.IsMaterialBundle())
        return false;
    const bool hasAll = std::ranges::all_of(cache.assetDepends->deps, [&](const DepInfo& dependency) {
        return dependency.name.empty() || material->GetTexture(dependency.name);
    });
    if (IsLogging())
        ResourceLog::Log("Check Material HasAllTexture: " + cache.path + ": " + (hasAll ? "True" : "False"));
    return hasAll;
}

AssetCache* ResourceManager::State::IfCached(AssetCache* cache)
{
    Asset* asset = cache ? cache->GetAssetIfReady() : nullptr;
    return asset && (!AsMaterial(asset) || IsMaterialHasAllTexture(*cache)) ? cache : nullptr;
}

std::shared_ptr<RootRequest> ResourceManager::State::StartRoot(std::string_view path, RootRequest root)
{
    // Only a view without any data is refused; an empty string passes. The check comes before the
    // counter is raised, since a throw after it would leave IsLoadingResource true for good.
    if (!path.data())
        throw std::invalid_argument("AsyncLoadOrResolveResource, path is null");
    ++m_LoadingResourceCount;
    auto started = std::make_shared<RootRequest>(std::move(root));
    LoadOrResolveResource({.root = started, .cache = &FindOrAdd(path)});
    // A synchronous load may be complete by now. LoadNow uses the root to set cleanUp when it
    // isn't.
    return started;
}

void ResourceManager::State::LoadOrResolveResource(AssetRequest request)
{
    // Runs at once, even during a sweep: a synchronous caller can't wait for later frames.
    if (!request.root->isAsync)
        return LoadOrResolveResourceInternal(request);
    TaskQueue& queue = ResourceLoader::GetTaskQueue();
    if (IsUnloadingUnusedAssets())
        queue.AddCoroutineInMainThread(LoadAfterSweep(std::move(request)));
    else
        queue.AddActionInMainThread([this, request = std::move(request)] { LoadOrResolveResourceInternal(request); });
}

Job ResourceManager::State::LoadAfterSweep(AssetRequest request)
{
    // Asked again after each frame, as another sweep may have begun. Nothing is awaited between
    // the last check and the start of the load, so no sweep can slip in.
    while (IsUnloadingUnusedAssets())
        co_await NextFrame();
    LoadOrResolveResourceInternal(request);
}

void ResourceManager::State::LoadOrResolveResourceInternal(const AssetRequest& request)
{
    AssetCache& cache = *request.cache;
    // Comes before all the ways out below, so that the entry is counted for this root whether the
    // request joins, hits or loads.
    request.root->Protect(cache);
    if (cache.bLoading) {
        // Say A needs B and B needs A. Loading A requests B, which requests A with B as its
        // parent; A is loading and waits for B, so B gets null in place of A and completes, and
        // then A can too. A root request has no parent and simply joins.
        if (request.parent && cache.WaitsFor(*request.parent))
            return Deliver(request, nullptr);   // a circle: neither would ever finish
        return cache.onLoadFinish.push_back(request);
    }
    if (IsHit(cache, request.level)) {
        IncChildrenDependedLoadingCount(request);
        return Deliver(request, cache.Asset());
    }

    if (!cache.onLoadFinish.empty())
        throw std::logic_error("cache.onLoadFinish should be null, got a request for " + cache.path);
    // The state is set before the call at the end, which for a synchronous request may run the
    // whole load. LoadBundle reads the first request in the list, and LoadMainAsset reads
    // isNewBundle.
    cache.bLoading = true;
    cache.onLoadFinish.push_back(request);
    cache.isNewBundle = !cache.assetBundle;
    cache.isNewBundle ? LoadBundle(cache) : RequestDependencies(cache);
}

// At level None a living asset will do, for a material with its textures, even if its bundle is
// closed. At other levels the bundle must be open as well, because references are resolved against
// open bundles; and unless the entry is a complete material or on the list of kept paths, its
// dependencies are walked again to open theirs.
bool ResourceManager::State::IsHit(const AssetCache& cache, ResolveLevel level) const
{
    if (!cache.Asset())
        return false;
    if (level == ResolveLevel::None && (!AsMaterial(cache.Asset()) || IsMaterialHasAllTexture(cache)))
        return true;
    return cache.assetBundle &&
           (IsMaterialHasAllTexture(cache) || m_donotReleaseOrResolveDepResPathSet.contains(cache.path));
}

void ResourceManager::State::IncChildrenDependedLoadingCount(const AssetRequest& request)
{
    request.cache->ForEachBelow([&](AssetCache& below) { request.root->Protect(below); });
}

void ResourceManager::State::LoadBundle(AssetCache& cache)
{
    LogStep("LoadAssetBundle begin: ", cache.path);
    auto onFinish = [this, &cache](std::shared_ptr<Bundle> bundle, ResourceLoader::HeaderPtr header, bool fromFile) {
        cache.createFromFile = fromFile;
        LogStep("LoadAssetBundle finish: ", cache.path);
        BundleArrived(cache, std::move(bundle), std::move(header));
    };
    // The request that started the load decides how files are read. Those that join later don't
    // change it.
    const RootRequest& root = *cache.onLoadFinish.front().root;
    if (root.isAsync)
        ResourceLoader::AsyncLoadAssetBundle(cache.path, root.syncIO, root.createImmediate, onFinish);
    else
        ResourceLoader::LoadAssetBundleImmediate(cache.path, onFinish);
}

void ResourceManager::State::BundleArrived(AssetCache& cache, std::shared_ptr<Bundle> bundle,
                                           ResourceLoader::HeaderPtr header)
{
    // The new header may name other dependencies than the last one did.
    cache.dependencies.clear();
    if (!bundle) {
        engine::Log::Warning("Failed to load assetbundle file: " + cache.path);
        cache.assetDepends = nullptr;
        cache.asset = nullptr;
        return CacheFinishLoading(cache, nullptr);
    }
    // References lead to the living asset, not to a copy. One that refers to others is made anew with them.
    if (cache.Asset() && !AsMaterial(cache.Asset()) && header->deps.empty() && !bundle->AssetNames().empty())
        bundle->Adopt(*cache.Asset());
    cache.SetAssetBundle(std::move(bundle));
    cache.assetDepends = std::move(header);
    // Adding entries may rehash the map, but references to its elements, such as cache, stay
    // valid. The list is complete before the first request goes out, as WaitsFor and ForEachBelow
    // follow it.
    for (const DepInfo& dependency : cache.assetDepends->deps)
        cache.dependencies.push_back(&FindOrAdd(dependency.path));
    RequestDependencies(cache);
}

void ResourceManager::State::RequestDependencies(AssetCache& cache)
{
    const std::size_t count = cache.dependencies.size();
    if (count == 0)
        return LoadMainAsset(cache, nullptr);
    // The full number is set before the first request. With two dependencies that answer inside
    // the call it goes 2, 1, 0, and the main asset is loaded once, after the second.
    cache.missingDependencies = count;
    cache.slots.resize(cache.IsMaterialBundle() ? count : 0);
    // Copies: the last request may finish this load inside the call.
    const std::shared_ptr<RootRequest> root = cache.onLoadFinish.front().root;
    const ResolveLevel level = IncreaseResolveLevel(cache.onLoadFinish.front().level);
    for (std::size_t slot = 0; slot < count; ++slot) {
        // A material is handed its textures, so their bundles needn't be open.
        LoadOrResolveResource({root, cache.dependencies[slot],
                               FillsTextureProperty(cache, slot) ? ResolveLevel::None : level, &cache, slot});
    }
}

void ResourceManager::State::DependencyArrived(AssetCache& cache, std::size_t slot, const AssetRef<Asset>& asset)
{
    // A failed dependency is reported and still counted below, so the load goes on without it.
    if (!asset)
        engine::Log::Warning("Failed to resolve dependency when loading " + cache.path);
    if (FillsTextureProperty(cache, slot)) {
        // Keeps the texture referenced until the material takes it over; the cache alone wouldn't
        // keep it alive.
        cache.slots[slot] = asset;
        if (!AsTexture(asset.Get())) {
            engine::Log::Error("Failed to load texture bundle: " + cache.dependencies[slot]->path +
                               " for material: " + cache.path);
        }
    }
    if (--cache.missingDependencies == 0)
        LoadMainAsset(cache, cache.IsMaterialBundle() ? ResolveMaterial(cache) : nullptr);
}

AssetRef<Asset> ResourceManager::State::ResolveMaterial(AssetCache& cache)
{
    // Taken out of the entry, so that the references to the textures end with this call, whichever
    // way it returns.
    const std::vector<AssetRef<Asset>> slots = std::exchange(cache.slots, {});
    // The bundle may have been closed while the dependencies were loading.
    const AssetRef<Asset> asset = cache.assetBundle ? LoadAsset(*cache.assetBundle, cache.path) : nullptr;
    Material* material = AsMaterial(asset.Get());
    if (!material) {
        engine::Log::Warning("failed to load material bundle: " + cache.path);
        return nullptr;
    }
    for (std::size_t slot = 0; slot < slots.size(); ++slot) {
        if (FillsTextureProperty(cache, slot))
            material->SetTexture(cache.assetDepends->deps[slot].name, AsTexture(slots[slot].Get()));
    }
    return asset;
}

// The order of the cases matters. Without a bundle only a resolved material could still be
// delivered. A bundle that was open before, with its asset alive, needed just its dependencies
// opened, so that asset is delivered again; a material is excluded, as it may lack textures.
void ResourceManager::State::LoadMainAsset(AssetCache& cache, const AssetRef<Asset>& resolved)
{
    if (!cache.assetBundle) {
        engine::Log::Warning("asset bundle is null when loading asset: " + cache.path);
        return MainAssetArrived(cache, resolved);
    }
    if (resolved)
        return MainAssetArrived(cache, resolved);
    if (!cache.isNewBundle && cache.Asset() && !AsMaterial(cache.Asset()))
        return MainAssetArrived(cache, cache.Asset());
    // Also taken by a synchronous request, which then completes in a later step of the queue. The
    // job gets its own share of the bundle, so the bundle object outlives a release by the entry.
    if (cache.createFromFile || EnablePauseFlag)
        return ResourceLoader::GetTaskQueue().AddCoroutineInMainThread(AsyncLoadAsset(cache, cache.assetBundle));
    const AssetRef<Asset> asset = LoadAsset(*cache.assetBundle, cache.path);
    LogStep("AssetBundle.Load finish: ", cache.path);
    MainAssetArrived(cache, asset);
}

std::string ResourceManager::selectFirstAssetName(const Bundle& bundle, const std::string& path)
{
    std::vector<std::string> names = bundle.AssetNames();
    if (names.empty()) {
        engine::Log::Warning("selectFirstAssetName: asset bundle has no asset: " + path);
        return {};
    }
    if (names.size() > 1) {
        std::string text =
            "selectFirstAssetName: asset bundle has more than one assets, count: " + std::to_string(names.size()) +
            ", path: " + path + ", assetNames: \n";
        for (const std::string& name : names)
            text += name + "\n";
        engine::Log::Warning(text);
    }
    // The list is a local copy, so its first name can be moved out.
    return std::move(names.front());
}

AssetRef<Asset> ResourceManager::LoadAsset(Bundle& bundle, const std::string& path)
{
    const std::shared_ptr<Bundle> held = bundle.shared_from_this();   // scripts hear of warnings, and may close it
    const std::string name = selectFirstAssetName(bundle, path);
    if (name.empty()) {
        engine::Log::Warning("LoadAsset failed bundle has no asset name: " + path);
        return nullptr;
    }
    AssetRef<Asset> asset = bundle.Load(name);
    if (!asset)
        engine::Log::Warning("Failed to Load asset with name '" + name + "' from: " + path);
    return asset;
}

Job ResourceManager::State::AsyncLoadAsset(AssetCache& cache, std::shared_ptr<Bundle> bundle)
{
    if (EnablePauseFlag && IsHeldByDebugPause(cache.path)) {
        // Reading a cleared flag sets it again, so among several waiting jobs the first to look
        // passes and the others wait for the next touch.
        while (GetPauseFlag())
            co_await NextFrame();
        engine::Log::Warning(cache.path);
        DebugString = cache.path;
    }
    const std::string name = selectFirstAssetName(*bundle, cache.path);
    if (name.empty()) {
        engine::Log::Warning("Failed to LoadAsync because no asset name: " + cache.path);
        co_return MainAssetArrived(cache, nullptr);
    }
    const Bundle::Loading loading = bundle->LoadAsync(name);
    // A request that failed at once is answered without waiting. One that fails later gets a
    // warning below and passes its null on in the same way.
    if (loading.IsDone() && !loading.Result()) {
        engine::Log::Warning("Failed to LoadAsync with name '" + name + "' from: " + cache.path);
        co_return MainAssetArrived(cache, nullptr);
    }
    co_await Done(loading);
    if (!loading.Result())
        engine::Log::Warning("LoadAsync with name '1' return null:" + cache.path);
    LogStep("AsyncLoadAsset finish: ", cache.path);
    MainAssetArrived(cache, loading.Result());
}

void ResourceManager::State::MainAssetArrived(AssetCache& cache, const AssetRef<Asset>& asset)
{
    if (!asset)
        engine::Log::Error("Failed to load main asset of: " + cache.path);
    // Read before the entry is overwritten. A kept asset is added to the holder when the entry had
    // no living one, so delivering the same asset again doesn't add it twice.
    const bool wasAlive = cache.Asset() != nullptr;
    cache.asset = asset.Get();
    if (asset && !wasAlive && ShouldKeepCache(cache))
        m_donotReleaseAssetHolder.push_back(asset);
    LogStep("LoadAsset finish: ", cache.path);
    CacheFinishLoading(cache, asset);
}

void ResourceManager::State::CacheFinishLoading(AssetCache& cache, const AssetRef<Asset>& asset)
{
    // Both lines come before any delivery, because a callback may request this entry again. It
    // then finds the entry idle with an empty list and can start a new load, while the requests
    // taken out here are still being told.
    cache.bLoading = false;
    const std::vector<AssetRequest> requests = std::exchange(cache.onLoadFinish, {});
    // For all that joined, before the first one cleans up.
    for (std::size_t i = 1; i < requests.size(); ++i)
        IncChildrenDependedLoadingCount(requests[i]);
    if (cache.assetBundle && LRUList::ShouldKeepInLRU(asset.Get()) && !LRUList::IsCacheInLRU(cache))
        lru.PushBackCacheToLRU(cache);
    for (const AssetRequest& request : requests)
        Deliver(request, asset);
}

void ResourceManager::State::Deliver(const AssetRequest& request, const AssetRef<Asset>& asset)
{
    // Goes up one level. If this was the parent's last dependency, the parent's main asset is
    // loaded next, and its own requests are answered in turn.
    if (request.parent)
        return DependencyArrived(*request.parent, request.slot, asset);

    RootRequest& root = *request.root;
    // The list holds an entry once for each raise, so the counts return to what they were without
    // this root. This must precede CleanUp, which passes over entries with a count above zero.
    for (AssetCache* raised : std::exchange(root.raised, {}))
        raised->DecDependedLoadingCount();
    lru.RefreshLRUAccessTimeRecursively(*request.cache);
    if (root.cleanUp)
        CleanUp(*request.cache);
    // Lowered before the callback, which may ask whether anything is loading or start the next
    // request. The callback is moved out of the root, so what it captured is released after the
    // call even if someone still holds the root.
    --m_LoadingResourceCount;
    ProtectedOnLoadFinish(request.cache->path, std::exchange(root.callback, nullptr), asset);
}

void ResourceManager::State::ProtectedOnLoadFinish(std::string_view path, const LoadCallback& callback,
                                                   const AssetRef<Asset>& asset)
{
    if (!callback)
        return;
    // An exception that went on from here would leave the loop in CacheFinishLoading, and the
    // requests after this one would never be answered.
    try {
        callback(asset);
    } catch (const std::exception& exception) {
        engine::Log::Warning("Failed to invoke callback when loading: " + std::string(path));
        engine::Log::Exception(exception);
    }
}

}   // namespace resources
