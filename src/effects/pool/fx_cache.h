#pragma once

#include "effects/pool/fx_one.h"
#include "engine/assets/template.h"

namespace effects {

class FxCacheMan;

/// The first child that isn't about to be destroyed at the end of the frame; null for none.
GameObject* FirstLastingChild(const GameObject& folder);

/// One template of the pool: it loads it, and keeps its idle instances as the children of its own object.
class FxCache final : public Component
{
public:
    static void Describe(ClassRecord<FxCache>&) {}

    /// Called once. The load may end inside the call.
    void Load(FxCacheMan& pool, std::string name);
    /// Binds a handle to this cache. Returns false when the load has failed.
    bool Touch(FxOne& fxone);
    /// Whether no handle has been bound to it for so many seconds.
    bool IsIdleFor(float seconds) const;
    /// Stops the handles that wait for the template.
    void SetDestroy();

    void FxEventHandler(FxOne& fxone, FXEVENT_ENUM fxevent);
    /// Attaches an instance, or has the handle wait for the template.
    void OnPlay(FxOne& fxone);
    void OnStop(FxOne& fxone);
    /// Releases the handle and returns it to the pool.
    void OnFxLifeEndHandler(FxOne& fxone, bool isDestroy);

private:
    void Destroyed() override { m_destroy = true; }

    void Loaded(const AssetRef<Asset>& asset);
    /// Plays or stops each waiting handle.
    void SettleDeferred();

    Handle<FxCacheMan> m_pool;
    std::string m_name;
    int m_usedCount = 0;         // bound handles
    float lastReleaseTime = 0;   // game time
    float mDuration = -1;        // the template's own seconds; -1 for none
    StoredObject m_asset;        // none after a failed load
    bool m_loading = true;
    bool m_destroy = false;
    std::vector<Handle<FxOne>> m_deferGetFx;   // played while the template loads
};

}   // namespace effects
