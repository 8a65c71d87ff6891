/*
 * Gives scripts the loading side of GameUtil: loads, loader settings and the caches. An
 * asynchronous load first asks ResourceManager's cache and, on a hit, can call the script back
 * before the call returns; otherwise a shared ScriptLoad carries the callback until the asset or a
 * failure arrives, if need be through a test delay. Sweeps and the effect check wait over several
 * frames and so run as jobs on the start-up object. The defaults and the delay are variables of
 * this file, which the settings functions change and later loads read.
 */
#include "engine/assets/asset_library.h"
#include "engine/files/file.h"
#include "engine/files/xml.h"
#include "engine/maths/random.h"
#include "engine/render/textures/texture.h"
#include "foundation/start_up_object.h"
#include "resources/loading/file_loader.h"
#include "resources/loading/res_cache_man.h"
#include "resources/loading/resource_loader.h"
#include "resources/loading/resource_manager.h"
#include "resources/script_functions.h"
#include "script/lua_callback.h"

#include <algorithm>

namespace resources {

using namespace script;
using foundation::StartUpObject;

namespace {

// The defaults of "AsyncLoad".
bool m_bDefaultSyncIO = false;
bool m_bDefaultCreateImmediate = false;

// For testers: its callbacks come between half of this time and all of it later, in seconds.
float m_resDelay = 0;
bool m_resDelayOnCache = false;   // also those that would come inside the call

/// One call of "AsyncLoad", until its callback has been called.
struct ScriptLoad
{
    void Complete(const AssetRef<Asset>& asset) const
    {
        // A failure is logged and still reaches the callback, with an empty asset. The log text
        // needs the Lua state to describe the function, hence the test of wLua::L.
        if (!asset && wLua::L) {
            Log::Warning("LuaAsyncLoadResource failed to load: " + path +
                         ", cb: " + wLua::L->GetRegistryFunctionInfo(callback.ref));
        }
        callback.CallNamed(asset);
    }

    std::string path;
    LUACALLBACKFUNC callback;
    // Fixed when the load starts. A later SetResDelay no longer decides whether this load waits,
    // only how long, because CompleteLater reads m_resDelay afresh.
    bool isDelayed = m_resDelay != 0;
    bool isInsideCall = true;
};

Job CompleteLater(std::shared_ptr<ScriptLoad> load, AssetRef<Asset> asset)
{
    // With m_resDelay at 2 the factor of 0.5 to 1 gives a wait of 1 to 2 seconds. Load and asset
    // are taken by value, so the suspended job keeps both.
    co_await Seconds(m_resDelay * GlobalRandom().Float(0.5f, 1));
    load->Complete(asset);
}

void Arrived(const std::shared_ptr<ScriptLoad>& load, const AssetRef<Asset>& asset)
{
    // Completes at once without a delay, and also for an answer inside the call unless
    // m_resDelayOnCache is set. Otherwise a job waits first; with no start-up component to run it,
    // the callback is dropped.
    if (!load->isDelayed || (load->isInsideCall && !m_resDelayOnCache))
        load->Complete(asset);
    else if (StartUpObject::component)
        StartUpObject::component->StartJob(CompleteLater(load, asset));
}

/// Calls the function at position 2 from the stack: a cached asset costs no reference and no allocation.
void CallBackAtOnce(lua_State* L, Asset* asset)
{
    // Cuts the optional flags off, so that the function is on top at position 2. Its copy and the
    // asset are then what the call with one argument and no results uses up.
    lua_settop(L, 2);
    lua_pushvalue(L, 2);
    Push(L, asset);
    if (!wLua::L->PCallWithFunctionInfo(1, 0))
        Log::Error(LuaState::ErrorText(L));
}

void LuaAsyncLoadResource(Arguments& in, Results&)
{
    const std::string_view path = in.Read<std::string_view>(1);
    // An empty path ends here, and the callback isn't called.
    if (path.empty())
        return;
    const int count = in.Count();
    auto flag = [&](int position, bool otherwise) {
        // A flag that is left out and one that is nil both give the default; only an explicit true
        // or false overrides it.
        return position <= count ? in.Read<std::optional<bool>>(position).value_or(otherwise) : otherwise;
    };
    const bool cleanUp = flag(3, true);

    Asset* cached = ResourceManager::AnswerFromCache(path, cleanUp);
    // A hit goes on below only if testers want cached answers delayed too: that wait outlasts this
    // call and needs a ScriptLoad to hold the callback.
    if (cached && (m_resDelay == 0 || !m_resDelayOnCache))
        return CallBackAtOnce(StateOf(in), cached);

    auto load = std::make_shared<ScriptLoad>();
    load->path = path;
    load->callback = in.Read<LUACALLBACKFUNC>(2);
    if (cached) {
        Arrived(load, cached);
    } else {
        ResourceManager::AsyncLoadUncached(path, flag(4, m_bDefaultSyncIO), flag(5, m_bDefaultCreateImmediate), cleanUp,
                                           [load](const AssetRef<Asset>& asset) { Arrived(load, asset); });
    }
    // The loader's callback shares this object, so an answer that comes from now on counts as
    // outside the call and is subject to the delay.
    load->isInsideCall = false;
}

AssetRef<Asset> LuaSyncLoadResource(const std::string& path, std::optional<bool> cleanUp)
{
    // A missing or nil second argument means clean-up. A failed load is logged and returned to the
    // script as an empty reference.
    AssetRef<Asset> asset =
        cleanUp.value_or(true) ? ResourceManager::LoadResourceAndCleanUp(path) : ResourceManager::LoadResource(path);
    if (!asset)
        Log::Warning("LuaSyncLoadResource failed to load: " + path);
    return asset;
}

/// Holds back asynchronous loads while it lives, also in a job that is ended early.
struct SweepInFlight
{
    SweepInFlight() { ResourceManager::IncUnloadingUnusedAssetsCount(); }
    ~SweepInFlight() { ResourceManager::DecUnloadingUnusedAssetsCount(); }
};

Job SweepAssets(LUACALLBACKFUNC finished)
{
    // Looks again in every frame until no load is under way, so the sweep doesn't start in the
    // middle of one.
    while (ResourceManager::IsLoadingResource())
        co_await NextFrame();
    {
        // Made in the same step as the last check above. With a co_await in between, a new load
        // could begin before loads are held back.
        const SweepInFlight inFlight;
        const Request<int> sweep = AssetLibrary::Sweep();
        co_await Done(sweep);
    }
    // The block above has ended, so loads are released again before the script hears of it and may
    // start new ones.
    finished.CallOnce();
}

void UnloadUnusedAssets(LUACALLBACKFUNC finished)
{
    Log::Warning("UnloadUnusedAssets + now !!!!!!!!!!!!!!!!");
    StartUpObject::Get().StartJob(SweepAssets(std::move(finished)));
}

/// Loads every skill effect once. After a crash the report's last line names the effect that caused it.
Job CheckSkillGfx()
{
    const std::string report = EntryPointSettings::AssetsPath + "/checkskillgfx.txt";
    // Empties the report of an earlier run, since the lines below are only appended.
    File::Write(report, "");
    pugi::xml_document document;
    const pugi::xml_node table = ParseXml(document, AFileWrapper::af_ReadAllText("Configs/SkillGfxData.xml"));
    int count = 0;
    for (pugi::xml_node effect = table.child("SkillGfx"); effect; effect = effect.next_sibling("SkillGfx")) {
        const std::string path = effect.attribute("FilePath").value();
        if (path.empty())
            continue;
        // Counts the effects that have a path, whether or not they load.
        ++count;
        Log::Warning("gfx load: " + path);
        File::Append(report, path + "\n");
        const Request<bool> load;
        ResourceManager::AsyncLoadResourceAndCleanUp(path, false, false, [load](const AssetRef<Asset>& asset) {
            // Finished on failure too, or the job would wait for ever at the first effect that
            // can't be loaded.
            load.Finish(true);
            if (!asset)
                Log::Warning("load failed");
        });
        co_await Done(load);
    }
    const std::string last = "Check skill gfx finished, count = " + std::to_string(count);
    Log::Warning(last);
    File::Append(report, last);
}

void DescribeLoads(FunctionTable& gameUtil)
{
    gameUtil
        .Function("AsyncLoad", LuaAsyncLoadResource, {"string", "function"},
                  "LuaAsyncLoadResource: {nth} param must be {word}")
        .Function("SyncLoad", LuaSyncLoadResource, {"string"}, "LuaSyncLoadResource: {nth} param must be {word}")
        .Function("LoadAsset", [] {})
        .Function("CheckSkillGfx", [] { StartUpObject::Get().StartJob(CheckSkillGfx()); });
}

void SetFileLoaderHighPriority(int level)
{
    using enum ThreadPriority;
    // Level 0 gives BelowNormal and 1 Normal; any other number, negative ones included, gives
    // AboveNormal.
    FileLoader::SetThreadPriority(level == 0 ? BelowNormal : level == 1 ? Normal : AboveNormal);
}

void DescribeLoaderSettings(FunctionTable& gameUtil)
{
    using enum ThreadPriority;
    gameUtil.Function("SetDefaultSyncIO", [](bool on) { m_bDefaultSyncIO = on; })
        .Function("SetDefaultCreateImmidiate", [](bool on) { m_bDefaultCreateImmediate = on; })
        .Function("SetLoadTimeLimit", &ResourceLoader::SetLoadTimeLimit)
        .Function("SetLoadCountLimit", &ResourceLoader::SetLoadCountLimit)
        .Function("SetCreateImmidiateThreshold", &ResourceLoader::SetCreateImmidiateThreshold)
        .Function("SetResDelay",
                  [](float seconds, bool onCache) {
                      m_resDelay = seconds;
                      m_resDelayOnCache = onCache;
                  })
        .Function("GetResDelay", [] { return std::tuple(m_resDelay, m_resDelayOnCache); })
        .Function("SetFileLoaderLowPriority",
                  [](bool low) { FileLoader::SetThreadPriority(low ? BelowNormal : Normal); })
        .Function("SetFileLoaderHighPriority", SetFileLoaderHighPriority)
        .Function("SetFileLoaderPriorityForMap", [](ThreadPriority level) {
            // The level is a number from a script, so one outside the enumeration is brought to
            // the nearest end of its range.
            FileLoader::SetThreadPriorityForMap(std::clamp(level, Lowest, Highest));
        });
}

int TextureAssetCacheCount()
{
    // IsA also accepts classes derived from Texture, so those are counted as well.
    return ResourceManager::GetResourceCacheCount(
        [](const Asset& asset) { return asset.Class().IsA(ClassOf<Texture>()); });
}

void DescribeAssetCache(FunctionTable& gameUtil)
{
    gameUtil.Function("PrintResourceCache", &ResourceManager::PrintAllResources)
        .Function("ClearResourceCache", &ResourceManager::UnloadAllResources)
        .Function("ReleaseDelayedResource", &ResourceManager::ReleaseDelayedResource)
        .Function("UnloadUnusedAssets", UnloadUnusedAssets)
        .Function("getTextureAssetCacheCount", TextureAssetCacheCount)
        .Function("EnableIOLog", &FileLoader::EnableLog)
        .Function("GetIOLog", &FileLoader::GetLog)
        .Function("EnableResLog", &ResourceLog::EnableLog)
        .Function("GetResLog", [] { return std::string_view(ResourceLog::GetLog()); });
}

std::tuple<ObjectRef, ObjectRef> FindResCache(std::string_view path)
{
    ResCacheMan::entry found;
    // The result of the search is ignored: after a miss the script gets what a fresh entry holds.
    ResCacheMan::Instance().FindResCache(path, found);
    return {found.res, found.asset};
}

void AddResCache(Arguments& in, Results&)
{
    auto object = [&](int position) {
        const ObjectRef* found = in.Find(position);
        if (!found)
            throw std::invalid_argument(in.MissingText(position, ClassOf<EngineObject>()));
        return *found;
    };
    const ObjectRef res = object(2);
    // The third object is optional, and nil or nothing is passed on as null. The second is
    // required, and its absence throws.
    ResCacheMan::Instance().AddResCache(in.Read<std::string>(1), res,
                                        in.Kind(3) > ValueKind::Nil ? object(3) : nullptr);
}

void DescribeObjectCache(FunctionTable& gameUtil)
{
    gameUtil.Function("FindResCache", FindResCache)
        .Function("AddResCache", AddResCache)
        .Function("UpdateResCache", [](int count) { return ResCacheMan::Instance().UpdateResCache(count); })
        .Function("RemoveAllResCache", [] { ResCacheMan::Instance().RemoveAll(); })
        .Function("GetResCacheCount", [] { return ResCacheMan::Instance().CacheCount(); })
        .Function("SetMaxResCacheCount", [](int count) { ResCacheMan::Instance().max_cache_count = count; })
        .Function("SetMaxResCacheTime", [](float seconds) { ResCacheMan::Instance().max_cache_time = seconds; });
}

}   // namespace

void DescribeLoadingFunctions(FunctionTable& gameUtil)
{
    DescribeLoads(gameUtil);
    DescribeLoaderSettings(gameUtil);
    DescribeAssetCache(gameUtil);
    DescribeObjectCache(gameUtil);
}

}   // namespace resources
