#pragma once

#include "effects/pool/fx_cache.h"

#include <map>

namespace effects {

/// The effect pool. It hands out handles for templates, limits how many are alive, and discards templates that nobody
/// has used for ten seconds. Handles and instances are used again; they wait at the scale 0, instances switched off:
///
///     FxCacheMan
///         unused FxOne    idle handles
///         assets          an FxCache for each template, with its idle instances
///         fx ...          live handles, until scripts move them
class FxCacheMan final : public Component
{
public:
    static void Describe(ClassRecord<FxCacheMan>& c);

    /// Found in the scene, or made.
    static FxCacheMan& Instance();

    /// A handle for the template at that path, which may still be loading. With more than MaxFxCount handles alive that
    /// aren't stable, the oldest of the lowest priority is stopped for it. Null when its own priority is lower still, or
    /// the template has failed to load.
    FxOne* RequestFx(std::string_view name, int priority);
    /// Takes a handle back, also a stable one. It is stopped if need be.
    void GiveBack(FxOne& fxone);
    /// Only takes it out of the live list and the counts.
    void RemoveFx(FxOne& fxone);
    /// Makes idle handles in advance.
    void PrepareFxOneCom(int cnt);

    int GetCurFxNum() const { return static_cast<int>(m_fxs.size()); }
    int GetFxNumInTypeOf(FxOneType type) { return GetFxoneTypeNumber(type); }
    int GetFxoneTypeNumber(FxOneType type) { return m_mapFxOneTypeNumRecorder[type]; }
    void ChangeFxoneTypeNumber(FxOneType type, int changeVal) { m_mapFxOneTypeNumRecorder[type] += changeVal; }
    /// The kind of all requests from now on.
    void PushFxoneType(FxOneType fxType) { m_eNewRequestFxType = fxType; }

    // Both ignore 0 and less. The second is stored only.
    int MaxFxCount() const { return m_maxFxones; }
    void SetMaxFxCount(int count) { m_maxFxones = count > 0 ? count : m_maxFxones; }
    int MaxUnusedFxCount() const { return m_maxUnusedFxs; }
    void SetMaxUnusedFxCount(int count) { m_maxUnusedFxs = count > 0 ? count : m_maxUnusedFxs; }

    /// The quality of effects, 0 and up. Setting it chooses the row of the budget.
    static int LodLevel() { return m_lodLevel; }
    static void SetLodLevel(int level);
    /// 1 high, 0 middle, -1 low: no budget.
    static int LodIndex() { return mCurLodIndex; }

    // The budget: effects at once, by row (0 or 1) and cost level minus one (0 to 2). Other indexes throw.
    static int GetMaxLodCostLevelCount(int lodIndedx, int costIndex);
    static void SetMaxLodCostLevelCount(int lodIndedx, int costIndex, int count);
    static int GetCurLodCostLevelCount(int lodIndedx, int costIndex);
    static void SetCurLodCostLevelCount(int lodIndedx, int costIndex, int count);

    bool mRenderHide = false;   // instances that are attached from now on don't show

    // The lowest quality levels that count as high and as middle, from the next SetLodLevel on.
    inline static int mHighLodLevel = 3;
    inline static int mMidLodLevel = 2;
    inline static int FX_MAX_PRIORITY = 10000;   // effects above it are never evicted

private:
    using Budget = std::array<std::array<int, 3>, 2>;
    static int& Cell(Budget& table, int lodIndex, int costIndex);

    void Created() override;
    void Update(float dt) override;

    /// Returns false when the request is refused.
    bool MakeRoom(int priority);
    FxCache& CacheOf(std::string_view name);
    FxOne& TakeHandle();
    void Park(FxOne& fxone);
    /// Made again when a script has destroyed it.
    GameObject& Folder(Handle<GameObject>& folder, const char* name);
    GameObject& IdleFolder() { return Folder(m_unusedFxOne, "unused FxOne"); }
    GameObject& CacheFolder() { return Folder(m_fxAssets, "assets"); }

    inline static Handle<FxCacheMan> s_instance;
    inline static int m_lodLevel = 3;
    inline static int mCurLodIndex = 1;
    inline static Budget mMaxLodCostLevelCount = {{{5, 3, 1}, {5, 3, 1}}};
    inline static Budget mCurLodCostLevelCount = {};

    std::map<std::string, Handle<FxCache>, std::less<>> m_fxCaches;
    std::vector<Handle<FxOne>> m_fxs;   // the live ones, in the order of their requests
    int m_maxFxones = 20;
    int m_maxUnusedFxs = 20;
    Handle<GameObject> m_unusedFxOne;
    Handle<GameObject> m_fxAssets;
    FxOneType m_eNewRequestFxType = FxOneType::Default;
    std::map<FxOneType, int> m_mapFxOneTypeNumRecorder;
};

}   // namespace effects
