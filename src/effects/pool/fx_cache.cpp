/*
 * Lends instances of one loaded template to FxOne handles. Touch binds a handle by two handlers: a
 * play event attaches an idle or new instance below the handle, a stop event brings it back here,
 * and the end of life unbinds the handle and tells the pool. Handles that play before the load is
 * done wait in m_deferGetFx for SettleDeferred. Scripts can run in the middle of these steps and
 * call back, so the order of the state changes matters.
 */
#include "effects/pool/fx_cache.h"

#include "effects/pool/fx_cache_man.h"
#include "effects/pool/fx_instance.h"
#include "effects/pool/fx_lod.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "resources/loading/resource_manager.h"

namespace effects {

GameObject* FirstLastingChild(const GameObject& folder)
{
    for (engine::Transform* child : folder.Transform().Children()) {
        if (!Scene::IsDestroyPending(child->Object()))
            return &child->Object();
    }
    return nullptr;
}

void FxCache::Load(FxCacheMan& pool, std::string name)
{
    // Set before the request, whose callback may run inside it.
    m_pool = &pool;
    m_name = std::move(name);
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(m_name, false, false,
                                                            [self = Handle(this)](const AssetRef<Asset>& asset) {
                                                                if (self)
                                                                    self->Loaded(asset);
                                                            });
}

void FxCache::Loaded(const AssetRef<Asset>& asset)
{
    m_asset = AssetRef<Template>(dynamic_cast<Template*>(asset.Get()));
    // Must be false before the waiting handles play, or OnPlay would put them back on the list
    // that the loop empties.
    m_loading = false;
    if (const auto* own = m_asset ? m_asset->Get<FxDuration>() : nullptr)
        mDuration = own->duration;
    SettleDeferred();
}

void FxCache::SettleDeferred()
{
    // One at a time: the end function of one may stop others, which takes them off the list.
    while (!m_deferGetFx.empty()) {
        FxOne* fxone = m_deferGetFx.front().Get();
        m_deferGetFx.erase(m_deferGetFx.begin());
        if (!fxone)
            continue;
        const float duration = fxone->mDuration < 0 ? mDuration : fxone->mDuration;
        // Loading time counts: 2 seconds started at 10 have 0.5 left when the template arrives at
        // 11.5, and at 12.5 the handle is stopped unplayed. A negative duration has no end, so no
        // timer is set.
        const float left = duration + fxone->GetStartTime() - Time::Now();
        if (!m_asset || m_destroy || !fxone->IsPlaying() || (duration >= 0 && !(left > 0))) {
            fxone->Stop(false);
            continue;
        }
        if (duration > 0)
            fxone->SetInvoke(left);
        fxone->PlayDo();   // last: its scripts may end it
    }
}

void FxCache::SetDestroy()
{
    // With this set, SettleDeferred stops the waiting handles instead of playing them.
    m_destroy = true;
    m_loading = false;
    SettleDeferred();
}

bool FxCache::IsIdleFor(float seconds) const
{
    return m_usedCount == 0 && Time::Now() - lastReleaseTime >= seconds;
}

bool FxCache::Touch(FxOne& fxone)
{
    fxone.mName = m_name;
    fxone.SetEndHandler({});
    fxone.SetPlayOrStopHandler({});
    // A failed load leaves the handle uncounted and without handlers; one still under way binds as
    // usual.
    if (!m_loading && !m_asset)
        return false;

    // Balanced by OnFxLifeEndHandler; while it is above 0, IsIdleFor keeps the cache from being
    // swept.
    ++m_usedCount;
    fxone.SetEndHandler([self = Handle(this)](FxOne& sender, bool isDestroy) {
        if (self)
            self->OnFxLifeEndHandler(sender, isDestroy);
        else
            Destroy(&sender.Object());   // it has outlived its pool
    });
    fxone.SetPlayOrStopHandler([self = Handle(this)](FxOne& sender, FXEVENT_ENUM fxevent) {
        if (self)
            self->FxEventHandler(sender, fxevent);
    });
    return true;
}

void FxCache::FxEventHandler(FxOne& fxone, FXEVENT_ENUM fxevent)
{
    if (fxevent == FXEVENT_ENUM::PLAY)
        OnPlay(fxone);
    else if (fxevent == FXEVENT_ENUM::STOP)
        OnStop(fxone);
}

void FxCache::OnPlay(FxOne& fxone)
{
    if (m_loading)
        return m_deferGetFx.push_back(&fxone);
    if (!m_asset)
        return;

    GameObject* idle = FirstLastingChild(Object());
    FxInstance* instance = idle ? idle->Get<FxInstance>() : nullptr;
    if (!instance) {
        // Remembered because a new instance may run scripts that use the same handle: a changed
        // m_use counts as an ended play even if m_playing is true.
        const std::uint32_t use = fxone.m_use;
        instance = &FxInstance::Of(*m_asset, Object());
        if (!fxone.m_playing || fxone.m_use != use)   // the scripts of what woke have ended the play
            return instance->Rest();
    }
    // Linked before the move, so that a stop during SetParent finds the instance and takes it
    // back; the check after the move notices that.
    fxone.mFx = instance;
    instance->handle = &fxone;

    engine::Transform& root = instance->Transform();
    root.SetParent(&fxone.Transform(), false);
    // Below what is switched off a new one falls asleep, and its scripts hear of that, too.
    if (fxone.mFx != Handle(instance))
        return;
    root.SetLocalPosition({});
    root.SetLocalRotation(Quaternion::Identity());
    root.SetLocalScale(Vector3::One());
    instance->Restore();
    if (const int layer = fxone.Object().Layer(); layer != 0)
        instance->SetLayer(layer);
    if (m_pool && m_pool->mRenderHide)
        instance->HideRenderers();
}

void FxCache::OnStop(FxOne& fxone)
{
    std::erase(m_deferGetFx, Handle(&fxone));
    // Emptied before Rest, so a stop from within its scripts returns below without handling the
    // instance twice.
    const Handle<FxInstance> instance = std::exchange(fxone.mFx, nullptr);
    if (!instance)
        return;
    instance->Rest();   // before it leaves its parent: away from one that is switched off it would wake
    if (!instance)      // its scripts may have destroyed it
        return;
    instance->Transform().SetLocalScale({});
    instance->Transform().SetParent(&Transform(), false);
}

void FxCache::OnFxLifeEndHandler(FxOne& fxone, bool isDestroy)
{
    --m_usedCount;
    // Cleared before GiveBack, which takes a set end handler as a sign that the handle is still
    // bound and would stop it again.
    fxone.SetEndHandler({});
    fxone.SetPlayOrStopHandler({});
    lastReleaseTime = Time::Now();
    std::erase(m_deferGetFx, Handle(&fxone));
    if (m_pool)
        isDestroy ? m_pool->RemoveFx(fxone) : m_pool->GiveBack(fxone);
}

}   // namespace effects
