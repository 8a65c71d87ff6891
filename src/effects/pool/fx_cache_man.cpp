/*
 * Hands out FxOne handles for effects by name, and limits them by priority. RequestFx makes room,
 * finds or creates the cache for the name, takes a parked handle and binds it there; the handle
 * comes back through GiveBack and is parked again. A cache's object carries the effect's name,
 * which is also its key in m_fxCaches. Update sweeps caches that have been unused for a while. The
 * LOD level and the budget tables are kept beside this by static functions.
 */
#include "effects/pool/fx_cache_man.h"

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

namespace effects {

namespace {

constexpr int framesBetweenSweeps = 60;
constexpr float idleSeconds = 10;

}   // namespace

void FxCacheMan::Describe(ClassRecord<FxCacheMan>& c)
{
    c.StaticProperty("Instance", [] { return &Instance(); });
    c.Field("RenderHide", &FxCacheMan::mRenderHide);
    c.Property("maxFxCount", &FxCacheMan::MaxFxCount, &FxCacheMan::SetMaxFxCount);
    c.Property("maxUnusedFxCount", &FxCacheMan::MaxUnusedFxCount, &FxCacheMan::SetMaxUnusedFxCount);
    c.StaticProperty("lodLevel", &LodLevel, &SetLodLevel);
    c.StaticField("HighLodLevel", &mHighLodLevel);
    c.StaticField("MidLodLevel", &mMidLodLevel);
    c.StaticProperty("LodIndex", &LodIndex);
    c.StaticField("FX_MAX_PRIORITY", &FX_MAX_PRIORITY);
    c.Static("GetMaxLodCostLevelCount", &GetMaxLodCostLevelCount);
    c.Static("SetMaxLodCostLevelCount", &SetMaxLodCostLevelCount);
    c.Static("GetCurLodCostLevelCount", &GetCurLodCostLevelCount);
    c.Static("SetCurLodCostLevelCount", &SetCurLodCostLevelCount);
    c.Method("RequestFx", &FxCacheMan::RequestFx);
    c.Method("GiveBack", &FxCacheMan::GiveBack);
    c.Method("RemoveFx", &FxCacheMan::RemoveFx);
    c.Method("GetCurFxNum", &FxCacheMan::GetCurFxNum);
    c.Method("GetFxNumInTypeOf", &FxCacheMan::GetFxNumInTypeOf);
    c.Method("PushFxoneType", &FxCacheMan::PushFxoneType);
    c.Method("PrepareFxOneCom", &FxCacheMan::PrepareFxOneCom);
}

FxCacheMan& FxCacheMan::Instance()
{
    if (!s_instance)
        s_instance = Scene::FindComponent<FxCacheMan>();
    if (!s_instance)
        s_instance = &GameObject::Create("FxCacheMan").Add<FxCacheMan>();
    return *s_instance;
}

void FxCacheMan::Created()
{
    IdleFolder();
    CacheFolder();
}

GameObject& FxCacheMan::Folder(Handle<GameObject>& folder, const char* name)
{
    if (!folder)
        folder = &GameObject::Create(name, &Object());
    return *folder;
}

void FxCacheMan::Update(float)
{
    if (Frame::Number() % framesBetweenSweeps != 0)
        return;
    for (engine::Transform* child : CacheFolder().Transform().Children()) {
        auto* cache = child->Object().Get<FxCache>();
        if (cache && cache->IsIdleFor(idleSeconds)) {
            // Leaves the map first, so a request in this frame makes a new cache rather than
            // finding the dying one. One cache goes per sweep, so several idle ones take several
            // sweeps.
            m_fxCaches.erase(child->Object().Name());
            cache->SetDestroy();
            Destroy(&child->Object());
            return;
        }
    }
}

FxOne* FxCacheMan::RequestFx(std::string_view name, int priority)
{
    // Scripts run meanwhile: the end function of an evicted effect, and whoever hears of a failed load.
    if (!MakeRoom(priority) || IsDestroyed())
        return nullptr;
    FxCache& cache = CacheOf(name);
    if (cache.IsDestroyed())
        return nullptr;

    FxOne& fxone = TakeHandle();
    fxone.priority = priority;
    fxone.m_eFxOneType = m_eNewRequestFxType;
    if (!cache.Touch(fxone)) {
        Park(fxone);
        return nullptr;
    }
    m_fxs.push_back(&fxone);
    fxone.m_isCounted = true;
    // RemoveFx subtracts by the same field, so m_eFxOneType must not change while m_isCounted is
    // set.
    ChangeFxoneTypeNumber(fxone.m_eFxOneType, 1);
    return &fxone.Init();
}

bool FxCacheMan::MakeRoom(int priority)
{
    // A number equal to the limit passes. Above it, the effects are counted again without the
    // stable ones.
    if (GetCurFxNum() <= m_maxFxones)
        return true;
    int count = 0, lowest = FX_MAX_PRIORITY;
    for (const Handle<FxOne>& fx : m_fxs) {
        if (fx && !fx->mStable) {
            ++count;
            lowest = std::min(lowest, fx->priority);
        }
    }
    if (count <= m_maxFxones)
        return true;
    // An equal priority isn't refused: with a limit of 2 and priorities 3, 1, 1, a request of 0
    // fails, and one of 1 evicts the first 1.
    if (priority < lowest)
        return false;

    // New handles are appended, so the first match is the oldest. An empty handle matches too;
    // then its entry goes and nothing is stopped.
    const auto first = std::ranges::find_if(
        m_fxs, [&](const Handle<FxOne>& fx) { return !fx || (!fx->mStable && fx->priority <= lowest); });
    if (first == m_fxs.end())
        return true;
    FxOne* evicted = first->Get();
    // Erased before Stop, whose end function may change m_fxs and invalidate the iterator.
    // m_isCounted stays set, so RemoveFx can still lower the type's number later.
    m_fxs.erase(first);
    if (evicted)
        evicted->Stop(false);
    return true;
}

FxCache& FxCacheMan::CacheOf(std::string_view name)
{
    if (const auto found = m_fxCaches.find(name); found != m_fxCaches.end() && found->second)
        return *found->second;
    GameObject& object = GameObject::Create(std::string(name), &CacheFolder());
    object.Transform().SetPositionAndRotation({-1000, -1000, -1000}, Quaternion::Identity());
    object.Transform().SetLocalScale({});
    auto& cache = object.Add<FxCache>();
    // Registered before Load, which may finish inside the call: a request for this name from there
    // finds this cache.
    m_fxCaches[object.Name()] = &cache;
    cache.Load(*this, object.Name());
    return cache;
}

FxOne& FxCacheMan::TakeHandle()
{
    GameObject* idle = FirstLastingChild(IdleFolder());
    GameObject& object = idle ? *idle : GameObject::Create("fx", &Object());
    // From here on a reused object loses what Park did to it and what its last user may have
    // changed.
    object.Transform().SetParent(&Transform(), false);
    object.Transform().SetPositionAndRotation({}, Quaternion::Identity());
    object.Transform().SetLocalScale(Vector3::One());
    object.SetLayer(0);
    object.SetName("fx");
    object.SetActive(true);
    auto& fxone = object.GetOrAdd<FxOne>();
    fxone.HandOut();
    return fxone;
}

void FxCacheMan::GiveBack(FxOne& fxone)
{
    // A bound handle passes here twice: Stop leads to OnFxLifeEndHandler, which clears the end
    // handler and calls this again, and the second pass removes and parks it.
    if (fxone.m_OnLifeEnd) {
        fxone.mStable = false;
        return fxone.Stop(false);   // its cache releases it and comes back here
    }
    RemoveFx(fxone);
    Park(fxone);
}

void FxCacheMan::Park(FxOne& fxone)
{
    fxone.m_spent = true;
    fxone.Object().SetName("fx_del");
    fxone.Transform().SetParent(&IdleFolder().Transform(), false);
    fxone.Transform().SetLocalScale({});
}

void FxCacheMan::RemoveFx(FxOne& fxone)
{
    std::erase(m_fxs, Handle(&fxone));
    // Clears the mark as it reads it, so a repeated call doesn't subtract twice.
    if (std::exchange(fxone.m_isCounted, false))
        ChangeFxoneTypeNumber(fxone.m_eFxOneType, -1);
}

void FxCacheMan::PrepareFxOneCom(int cnt)
{
    // More would be a mistake that takes all memory; handles that are missing later are made then.
    for (int i = 0; i < std::min(cnt, 10000); ++i)
        GameObject::Create("fx", &IdleFolder()).Add<FxOne>().m_spent = true;
}

void FxCacheMan::SetLodLevel(int level)
{
    if (level < 0)
        return;
    m_lodLevel = level;
    // With limits of 30 and 20, a level of 35 gives 1, 25 gives 0 and 10 gives -1, an index that
    // Cell rejects.
    mCurLodIndex = level >= mHighLodLevel ? 1 : level >= mMidLodLevel ? 0 : -1;
}

int& FxCacheMan::Cell(Budget& table, int lodIndex, int costIndex)
{
    // Checked while still signed: a negative index cast to std::size_t would become huge.
    if (lodIndex < 0 || lodIndex > 1 || costIndex < 0 || costIndex > 2) {
        throw std::out_of_range("effect budget: a LOD index of 0 or 1 and a cost index of 0 to 2 expected, found " +
                                ToText(lodIndex) + " and " + ToText(costIndex));
    }
    return table[static_cast<std::size_t>(lodIndex)][static_cast<std::size_t>(costIndex)];
}

int FxCacheMan::GetMaxLodCostLevelCount(int lodIndedx, int costIndex)
{
    return Cell(mMaxLodCostLevelCount, lodIndedx, costIndex);
}

void FxCacheMan::SetMaxLodCostLevelCount(int lodIndedx, int costIndex, int count)
{
    Cell(mMaxLodCostLevelCount, lodIndedx, costIndex) = count;
}

int FxCacheMan::GetCurLodCostLevelCount(int lodIndedx, int costIndex)
{
    return Cell(mCurLodCostLevelCount, lodIndedx, costIndex);
}

void FxCacheMan::SetCurLodCostLevelCount(int lodIndedx, int costIndex, int count)
{
    // Stored as given, without comparing it with the maximum in the other table.
    Cell(mCurLodCostLevelCount, lodIndedx, costIndex) = count;
}

}   // namespace effects
