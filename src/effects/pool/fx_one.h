#pragma once

#include "effects/pool/transform_requests.h"
#include "script/lua_callback.h"

namespace effects {

class FxInstance;
class FxOne;

/// What the pool counts effects by.
enum class FxOneType
{
    Default,
    Behit,
    Skill,
    Buff
};

enum class FxOneScalingModeType
{
    UseConfig,
    Hierarchy,
    Local
};

enum class FXEVENT_ENUM
{
    PLAY,
    STOP
};

using ECGFXEventHandler = std::function<void(FxOne& sender, bool isDestroy)>;
using ECGFXPlayOrStopEventHandler = std::function<void(FxOne& sender, FXEVENT_ENUM fxevent)>;

/// The handle of one effect out of the pool. While it plays, an instance of the effect's template hangs below it.
///
///     local fx = GameUtil.RequestFx("arts/effects/sparks.prefab.z3kext"):GetComponent("FxOne")
///     fx:SetPosition(place)
///     fx:SetEndLuaCallback(function() ... end)
///     fx:Play(1.5)
///
/// At its end it goes back to the pool, and its owner must forget it. A stable one stays with its owner, to be played
/// again. The component is enabled only while it has work in a frame.
class FxOne final : public Component
{
public:
    static void Describe(ClassRecord<FxOne>& c);
    ~FxOne() override;

    /// The handle that the object is, or lies below; for a part of an instance, the one that plays it. Null for none.
    static FxOne* HandleAbove(const GameObject& object);

    /// Seconds; a negative duration lasts until Stop. A stable handle that plays begins anew; any other ignores the call
    /// from its first play until the pool hands it out again.
    void Play(float duration) { Play2(duration, false, 0); }
    /// `needHighLod`: takes a slot of the budget even when that is full. `passedTime`: seconds that are over already.
    void Play2(float duration, bool needHighLod, float passedTime);
    /// Seconds, as it was last played; -1: until Stop.
    float Duration() const { return mDuration; }
    /// With a fade, the emission ends now and the effect after the longest duration of its particle systems.
    void Stop(bool fadeOut);
    /// Moves the end to so many seconds from now.
    void SetInvoke(float t);
    void LifeEnd();
    /// Attaches the instance and starts it. The cache calls it once more when the template was still loading.
    void PlayDo();

    bool IsPlaying() const { return m_playing; }
    float GetStartTime() const { return mStartTime; }
    /// Whether the instance is there and has been started.
    bool FxEntityExist() const { return m_bMFxIsInit && InstanceObject(); }

    /// A factor for particles and animations, until the end.
    void SetSpeed(float speed);
    void ApplySpeed();
    /// 1 low to 3 high, for the next play; 0 leaves the detail lists as they are.
    void SetEffectLevel(int level) { mEffectLevel = level < 0 ? 1 : std::min(level, 3); }
    /// Takes a slot of the budget, and switches the instance's detail lists; or frees the slot.
    void TurnEnable(bool enable);

    /// Called once, at the end; released uncalled when the handle is destroyed.
    void SetEndLuaCallback(script::LUACALLBACKFUNC callback) { luaCallback = std::move(callback); }
    void SetEndHandler(ECGFXEventHandler handler) { m_OnLifeEnd = std::move(handler); }
    void SetPlayOrStopHandler(ECGFXPlayOrStopEventHandler handler) { m_OnPlayOrStop = std::move(handler); }

    // In every frame, until the end.
    void SetAlwaysLookAtCamera(bool value);
    /// `localSpeed`: units in a thirtieth of a second, as seen by somebody who looks along `oriForward`.
    void SetEasyMove(const Vector3& localSpeed, const Vector3& oriForward);
    /// Holds the instance at these angles in the world.
    void LockToOriginRot(const Vector3& rot);
    void SetLockRotSymbol(bool value);
    /// Stored only.
    void SetScalingModeType(FxOneScalingModeType type) { m_eScalingModeType = type; }

    // These place the instance; until it is there they wait, in their order.
    void SetLocalPosition(const Vector3& v) { Place(ReqSetLocalPosition{v}); }
    void SetLocalEulerAngles(const Vector3& v) { Place(ReqSetLocalEulerAngles{v}); }
    void SetLocalScale(const Vector3& v) { Place(ReqSetLocalScale{v}); }
    void SetPosition(const Vector3& v) { Place(ReqSetPosition{v}); }
    void SetParent(GameObject* parent) { Place(ReqSetParent{parent}); }
    /// Turns it away from the point `yOffset` above the object.
    void SetForwardBy(GameObject* go, float yOffset) { Place(ReqSetForwardBy{go, yOffset}); }
    /// Turns it further, about its own axes.
    void MakeRot(const Vector3& rot) { Place(ReqMakeRot{rot}); }

    /// Ends what it does in every frame, and resets its rotation and scale.
    void Clear();
    FxOne& Init();

    bool mStable = false;                        // never evicted, and not given back at its end
    int id = 0;                                  // for scripts; 0 again at every end
    int priority = 3;                            // the lowest is evicted first
    std::string mName;                           // of the template
    float mShowTimeInEditor = -1;                // stored only
    Vector3 mFxPreLocalScale = Vector3::One();   // of an instance's own FxOne: its scale at the start of the play

private:
    friend class FxCache;
    friend class FxCacheMan;

    void Created() override { UpdateEnabled(); }
    void Update(float dt) override;
    void Late(float dt) override;
    void Destroyed() override;
    void Quitting() override { m_isQuiting = true; }

    /// Forgets what its last owner has left.
    void HandOut();
    bool IsSpent() const { return m_spent && !(mStable && m_OnLifeEnd); }
    void InitFxGameObjectBeforePlay();
    void Raise(FXEVENT_ENUM fxevent);
    void RaiseEnd(bool isDestroy);
    void FreeSlot();
    void UpdateEnabled() { SetEnabled(m_bAlwaysLookAtCamera || m_bApplyEasyMove || m_bLockToOriginRot); }
    void LookAtCamera();
    void DropRequests();
    GameObject* InstanceObject() const;

    template <class Kind>
    void Place(const Kind& request)
    {
        if (FxEntityExist())
            request.Place(InstanceObject()->Transform());
        else if (!IsSpent())
            m_arrTransformReqQueue.push_back(&TransformReq<Kind>::Take(request));
    }

    ECGFXEventHandler m_OnLifeEnd;   // both are set while it is bound to a cache
    ECGFXPlayOrStopEventHandler m_OnPlayOrStop;
    script::LUACALLBACKFUNC luaCallback;
    FxOneType m_eFxOneType = FxOneType::Default;
    bool m_isCounted = false;   // among the live ones of its kind
    bool m_spent = false;       // has ended for good, until it is handed out again
    bool m_isQuiting = false;
    std::uint32_t m_use = 0;   // counts hand-outs and plays: tells whether a script has begun another meanwhile

    bool m_playing = false;
    float mStartTime = 0;   // game time
    float mDuration = -1;   // seconds
    float Speed = 1;
    Handle<FxInstance> mFx;
    bool m_bMFxIsInit = false;
    std::vector<TransformReqBase*> m_arrTransformReqQueue;   // owned until they go back to their free lists

    int mEffectLevel = 3;
    bool mNeedHightLod = false;
    int mRealLodIndex = -1;   // the row of the budget in which it holds a slot; -1 for none
    int m_costIndex = 0;      // its column

    bool m_bAlwaysLookAtCamera = false;
    bool m_bApplyEasyMove = false;
    bool m_bLockToOriginRot = false;
    Vector3 m_vOriginRot;        // degrees
    Vector3 m_stEasyMoveSpeed;   // units a second, in the world
    FxOneScalingModeType m_eScalingModeType = FxOneScalingModeType::UseConfig;
};

}   // namespace effects
