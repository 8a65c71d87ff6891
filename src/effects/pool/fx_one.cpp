/*
 * Runs the plays of an effect on a handle that can be used again. Play2 counts a new use, plans
 * the end and calls PlayDo, which raises PLAY to wake the instance, takes a slot of the budget,
 * starts the instance and carries out the queued transform requests. Time, Stop and SetInvoke all
 * lead to LifeEnd, which raises STOP and the callbacks. Scripts called on the way can replay or
 * destroy the handle, so the code after them checks IsDestroyed, m_use or mFx again.
 */
#include "effects/pool/fx_one.h"

#include "effects/pool/fx_cache_man.h"
#include "effects/pool/fx_instance.h"
#include "effects/pool/fx_lod.h"
#include "engine/core/frame.h"
#include "foundation/platform/performance.h"
#include "world/camera/main_camera.h"

namespace effects {

void FxOne::Describe(ClassRecord<FxOne>& c)
{
    c.Field("Stable", &FxOne::mStable);
    c.Field("id", &FxOne::id);
    c.Field("mShowTimeInEditor", &FxOne::mShowTimeInEditor).Hidden();
    c.Method("Play", &FxOne::Play);
    c.Method("Play2", &FxOne::Play2);
    c.Method("Stop", &FxOne::Stop);
    c.Method("SetInvoke", &FxOne::SetInvoke);
    c.Method("LifeEnd", &FxOne::LifeEnd);
    c.Method("IsPlaying", &FxOne::IsPlaying);
    c.Method("SetSpeed", &FxOne::SetSpeed);
    c.Method("SetEffectLevel", &FxOne::SetEffectLevel);
    c.Method("SetEndLuaCallback", &FxOne::SetEndLuaCallback);
    c.Method("SetAlwaysLookAtCamera", &FxOne::SetAlwaysLookAtCamera);
    c.Method("SetEasyMove", &FxOne::SetEasyMove);
    c.Method("LockToOriginRot", &FxOne::LockToOriginRot);
    c.Method("SetLocalPosition", &FxOne::SetLocalPosition);
    c.Method("SetLocalEulerAngles", &FxOne::SetLocalEulerAngles);
    c.Method("SetLocalScale", &FxOne::SetLocalScale);
    c.Method("SetPosition", &FxOne::SetPosition);
    c.Method("SetParent", &FxOne::SetParent);
    c.Method("SetForwardBy", &FxOne::SetForwardBy);
    c.Method("MakeRot", &FxOne::MakeRot);
}

FxOne::~FxOne()
{
    DropRequests();
}

// The instance is asked first because its root also gets an FxOne, in InitFxGameObjectBeforePlay,
// which isn't the handle that plays it. An instance at rest gives null, and the search goes no
// higher.
FxOne* FxOne::HandleAbove(const GameObject& object)
{
    for (const GameObject* above = &object; above; above = above->Parent()) {
        if (const auto* instance = above->Get<FxInstance>())
            return instance->handle.Get();
        if (auto* handle = above->Get<FxOne>())
            return handle;
    }
    return nullptr;
}

GameObject* FxOne::InstanceObject() const
{
    return mFx ? &mFx->Object() : nullptr;
}

// A playing handle ignores the call unless it is stable; then it is stopped first. If scripts use
// or destroy it during that stop, this call gives way to them.
void FxOne::Play2(float duration, bool needHighLod, float passedTime)
{
    if (m_playing) {
        if (!mStable)
            return;
        const std::uint32_t use = m_use;
        Stop(false);
        if (IsDestroyed() || m_use != use)
            return;
    }
    if (IsSpent())
        return;

    ++m_use;
    m_playing = true;
    m_spent = false;
    CancelCalls();
    // A play can begin part of the way through: with a duration of 2 and 0.5 seconds passed,
    // LifeEnd comes in 1.5 seconds. A negative duration plans no end.
    mStartTime = Time::Now() - passedTime;
    mDuration = duration >= 0 ? duration : -1;
    if (duration >= 0)
        CallLater("LifeEnd", std::max(0.0f, duration - passedTime));
    mNeedHightLod = needHighLod;
    PlayDo();
}

void FxOne::PlayDo()
{
    Transform().SetLocalScale(Vector3::One());
    Transform().SetLocalPosition({});
    Transform().SetLocalRotation(Quaternion::Identity());
    Raise(FXEVENT_ENUM::PLAY);   // wakes the instance, whose scripts may end the play, or this handle
    if (IsDestroyed())
        return;
    TurnEnable(true);
    if (!mFx)
        return;
    if (foundation::Performance::FXRank < 1)
        mFx->LimitParticles(foundation::Performance::FXRank);
    if (std::abs(Speed - 1) > 0.001f)
        ApplySpeed();
    InitFxGameObjectBeforePlay();
}

void FxOne::InitFxGameObjectBeforePlay()
{
    mFx->Restart();
    // One at a time: a new parent may wake components, whose scripts may use this handle.
    while (!m_arrTransformReqQueue.empty()) {
        TransformReqBase& request = *m_arrTransformReqQueue.front();
        // Taken out before it is handled, so that DropRequests, if a script causes it meanwhile,
        // can't return a request that is still in use.
        m_arrTransformReqQueue.erase(m_arrTransformReqQueue.begin());
        request.SetGameObject(InstanceObject()).HandleReq();
    }
    if (!mFx)
        return;
    mFx->Object().GetOrAdd<FxOne>().mFxPreLocalScale = mFx->Transform().LocalScale();
    // After the requests, as these may have moved the instance and left a trail from its old
    // place.
    mFx->ClearTraces();
    m_bMFxIsInit = true;
}

// A fade keeps the handle playing until LifeEnd, 3 seconds later if the longest system lasts 3.
void FxOne::Stop(bool fadeOut)
{
    SetInvoke(fadeOut && mFx ? mFx->FadeOut() : 0);
}

void FxOne::SetInvoke(float t)
{
    if (!(t > 0))
        return LifeEnd();
    CancelCalls();
    CallLater("LifeEnd", t);
}

void FxOne::LifeEnd()
{
    CancelCalls();
    Clear();
    Speed = 1;
    m_playing = false;
    m_spent = m_spent || !mStable;
    TurnEnable(false);
    Transform().SetLocalScale({});
    id = 0;

    // Scripts hear of it twice: from parts of the instance as it is switched off, and by the end callback. Either time they
    // may play this handle again, destroy it, or stop it and get it anew from the pool.
    const std::uint32_t use = m_use;
    // Taken out before STOP is raised, so that a callback which a script sets during STOP belongs
    // to the next play.
    script::LUACALLBACKFUNC ended = std::move(luaCallback);
    Raise(FXEVENT_ENUM::STOP);
    ended.CallOnce();
    // A changed m_use means that the handle is already in its next use, so this end is no longer
    // reported.
    if (!IsDestroyed() && m_use == use && !mStable)
        RaiseEnd(false);
}

// The budget's counts are static and would keep the slot after the handle is gone. The end
// callback is dropped without a call.
void FxOne::Destroyed()
{
    FreeSlot();
    luaCallback.unRef();
    Destroy(InstanceObject());   // it may have been given another parent
    if (!m_isQuiting)
        RaiseEnd(true);
}

// Both call a copy: the handler may drop itself.

void FxOne::Raise(FXEVENT_ENUM fxevent)
{
    if (const auto handler = m_OnPlayOrStop)
        handler(*this, fxevent);
}

void FxOne::RaiseEnd(bool isDestroy)
{
    if (const auto handler = m_OnLifeEnd)
        handler(*this, isDestroy);
}

// Counts as a new use, which Play2 and LifeEnd notice if it happens within their callbacks. Calls
// and requests of the previous use are dropped, so that they can't reach the next effect.
void FxOne::HandOut()
{
    ++m_use;
    m_spent = mStable = false;
    id = 0;
    Speed = 1;
    mEffectLevel = 3;
    luaCallback.unRef();
    CancelCalls();
    DropRequests();
}

void FxOne::DropRequests()
{
    for (TransformReqBase* request : m_arrTransformReqQueue)
        request->ReturnSelfToPool();
    m_arrTransformReqQueue.clear();
}

void FxOne::Clear()
{
    m_bAlwaysLookAtCamera = m_bApplyEasyMove = m_bLockToOriginRot = false;
    UpdateEnabled();
    Transform().SetRotation(Quaternion::Identity());
    Transform().SetLocalScale(Vector3::One());
    m_bMFxIsInit = false;
    m_eScalingModeType = FxOneScalingModeType::UseConfig;
}

FxOne& FxOne::Init()
{
    Clear();
    return *this;
}

void FxOne::SetSpeed(float speed)
{
    Speed = speed;
    ApplySpeed();
}

void FxOne::ApplySpeed()
{
    if (mFx)
        mFx->SetSpeed(Speed);
}

// Counts a slot; which parts show follows mEffectLevel. With the initial budget, row 1 and cost
// HIGH (index 2) allow 1: a first effect raises the count to 1, a second takes no slot, and one
// with mNeedHightLod raises it to 2.
void FxOne::TurnEnable(bool enable)
{
    FreeSlot();   // also when the instance was destroyed meanwhile
    FxLOD* lod = mFx && enable ? mFx->Object().Get<FxLOD>() : nullptr;   // at its end an instance goes off as a whole
    if (!lod)
        return;
    const int row = FxCacheMan::LodIndex();
    const FxLOD::LodCostLevel cost = lod->CostLevel();
    if (row >= 0 && cost >= FxLOD::LodCostLevel::LOW && cost <= FxLOD::LodCostLevel::HIGH) {
        m_costIndex = static_cast<int>(cost) - 1;
        const int held = FxCacheMan::GetCurLodCostLevelCount(row, m_costIndex);
        if (mNeedHightLod || held < FxCacheMan::GetMaxLodCostLevelCount(row, m_costIndex)) {
            FxCacheMan::SetCurLodCostLevelCount(row, m_costIndex, Narrow<int>(held + 1.0));
            mRealLodIndex = row;
        }
    }
    lod->TurnEnable(true, mEffectLevel);
}

// Uses the row and cost index noted when the slot was taken, as the quality level or the cost may
// have changed since. The exchange leaves -1, so a second call frees nothing.
void FxOne::FreeSlot()
{
    if (const int row = std::exchange(mRealLodIndex, -1); row >= 0) {
        const int held = FxCacheMan::GetCurLodCostLevelCount(row, m_costIndex);
        FxCacheMan::SetCurLodCostLevelCount(row, m_costIndex, Narrow<int>(held - 1.0));
    }
}

void FxOne::SetAlwaysLookAtCamera(bool value)
{
    m_bAlwaysLookAtCamera = value;
    UpdateEnabled();
}

// The speed is per tick, 30 a second, along oriForward: (0, 0, 0.1) becomes 3 units a second. The
// direction is worked out once, so turning the handle later doesn't bend the path.
void FxOne::SetEasyMove(const Vector3& localSpeed, const Vector3& oriForward)
{
    constexpr float ticksASecond = 30;
    const Quaternion looking = Quaternion::LookRotation(oriForward, Vector3::Up(), Transform().Rotation());
    m_stEasyMoveSpeed = looking * localSpeed * ticksASecond;
    m_bApplyEasyMove = true;
    UpdateEnabled();
}

void FxOne::LockToOriginRot(const Vector3& rot)
{
    m_vOriginRot = rot;
    SetLockRotSymbol(true);
}

void FxOne::SetLockRotSymbol(bool value)
{
    m_bLockToOriginRot = value;
    UpdateEnabled();
}

void FxOne::Update(float dt)
{
    if (m_bAlwaysLookAtCamera)
        LookAtCamera();
    if (m_bApplyEasyMove)
        Transform().SetPosition(Transform().Position() + m_stEasyMoveSpeed * dt);
}

void FxOne::Late(float)
{
    if (m_bLockToOriginRot && FxEntityExist())
        mFx->Transform().SetEulerAngles(m_vOriginRot);
}

void FxOne::LookAtCamera()
{
    world::MainCamera* camera = world::MainCamera::Current();
    const engine::Transform* rig = camera ? camera->camMain.transform() : nullptr;
    if (!rig)
        return;
    // LookAt turns the whole object, so the roll is kept aside and put back.
    const float roll = Transform().LocalEulerAngles().z;
    Transform().LookAt(rig->Position());
    const Vector3 angles = Transform().LocalEulerAngles();
    Transform().SetLocalEulerAngles({angles.x, angles.y, roll});
}

}   // namespace effects
