#pragma once

#include "entities/animation/action_component.h"
#include "entities/ec_object_component.h"

namespace world {
class AnimationInstancing;
}

namespace skills {

using namespace engine;

/// A model that leaves a bind point of its owner, charges, flies to a target and strikes it. Each phase follows authored
/// curves (forward, to the side and up, over seconds) out of the ActionComponent beside it, stretched to reach the
/// target. Meanwhile its resting copy below the bind point is hidden.
///
/// The script is called once: after the strike, or as soon as target, owner or a curve is missing. The object stays where
/// it is then. It runs in the late phase, on real time times the time scale.
class SkillCurveBulletUpdater final : public Component
{
public:
    enum class BulletState
    {
        Charge,
        InGo,
        InAttack,
        InBack,   // this one and the next have curves and animations, but never run
        BackToOwner,
        Finish
    };
    enum class PlayAnimationType
    {
        Owner,
        Self
    };
    static constexpr int PhaseCount = 5;                                    // without Finish
    static constexpr std::string_view CURVE_BULLET_NAME = "@curveBullet";   // of the resting copy

    /// Names of curves in the ActionComponent. One that names none leaves its slot as it is.
    struct CurveNames
    {
        std::string_view forward, side, up;
    };

    /// The state of a flight.
    struct Context
    {
        struct Phase
        {
            AssetRef<foundation::SCurve> forward;   // its last key ends the phase
            AssetRef<foundation::SCurve> side;
            AssetRef<foundation::SCurve> up;   // may be missing
            std::string animation;
        };

        bool CheckTargetAndOwner() const { return target && owner && bindPoint && ecObjCom; }
        bool CheckCurve() const { return state == BulletState::Finish || (GetCurForwardCurve() && GetCurSideCurve()); }
        bool CheckDataIsOK() const { return CheckTargetAndOwner() && CheckCurve(); }
        /// Null in Finish.
        foundation::SCurve* GetCurForwardCurve() const { return CurrentCurve(&Phase::forward); }
        foundation::SCurve* GetCurSideCurve() const { return CurrentCurve(&Phase::side); }
        foundation::SCurve* GetCurUpCurve() const { return CurrentCurve(&Phase::up); }

        /// Begins the current phase: faces the bullet and stretches the curves.
        void CalcCurveDataInfo();
        Vector3 GetForwardAxis() const;
        Vector3 GetRightAxis() const { return Cross(GetUpAxis(), GetForwardAxis()); }
        static Vector3 GetUpAxis() { return Vector3::Up(); }
        float GetMoveRate(float /*t*/) const { return _moveRate; }
        /// From seconds of the phase to those of its curves.
        float TransformTimeToCurve(float t) const;
        /// (forward, up, side).
        Vector3 GetLocalPosInCurve(float timeInCurve) const;
        /// The way between two times of the phase: as the curves have it (side, up, forward), and in the world.
        Vector3 GetLocalMoveDis(float L, float R) const;
        Vector3 GetWorldMoveDis(float L, float R) const;

        Phase& Of(BulletState phase) { return phases.at(static_cast<std::size_t>(phase)); }
        foundation::SCurve* CurrentCurve(AssetRef<foundation::SCurve> Phase::*curve) const;

        BulletState state = BulletState::Charge;
        std::array<Phase, PhaseCount> phases;
        Handle<GameObject> target;
        Handle<GameObject> owner;
        Handle<GameObject> self;
        Handle<GameObject> bindPoint;
        Handle<entities::ECObjectComponent> ecObjCom;   // of the owner's parent

        // Of the current phase.
        Vector3 flyInitPos;          // where the bullet began it
        Vector3 initForward;         // its horizontal facing then
        Vector3 parentBaseLastPos;   // where the target of the strike was at the last step
        float flyTime = 0;           // seconds that InGo lasts
        float curveTime = 0;         // seconds of the forward curve
        float _moveRate = 1;         // the horizontal stretch
    };

    static void Describe(ClassRecord<SkillCurveBulletUpdater>& c);

    SkillCurveBulletUpdater& SetForwardCurve(std::string_view forwardCurveName, BulletState state);
    SkillCurveBulletUpdater& SetSideCurve(std::string_view sideCurveName, BulletState state);
    SkillCurveBulletUpdater& SetUpCurve(std::string_view upCurveName, BulletState state);
    /// All phases at once; flying has no up curve, and serves both ways.
    SkillCurveBulletUpdater& SetCurves(const CurveNames& charge, const CurveNames& flying, const CurveNames& attack,
                                       const CurveNames& backToOwner);
    // Actions of the bullet's ActionComponent.
    SkillCurveBulletUpdater& SetChargeAnim(std::string_view name) { return SetAnim(name, BulletState::Charge); }
    SkillCurveBulletUpdater& SetGoAnim(std::string_view name) { return SetAnim(name, BulletState::InGo); }
    SkillCurveBulletUpdater& SetAttackAnim(std::string_view name) { return SetAnim(name, BulletState::InAttack); }
    SkillCurveBulletUpdater& SetBackAnim(std::string_view name) { return SetAnim(name, BulletState::InBack); }
    SkillCurveBulletUpdater& SetBackToOwnerAnim(std::string_view name);
    /// The thrower's model, a child of its entity's object.
    SkillCurveBulletUpdater& SetOwner(GameObject* go);
    SkillCurveBulletUpdater& SetTarget(GameObject* go);
    SkillCurveBulletUpdater& SetBindPoint(GameObject* go);
    SkillCurveBulletUpdater& SetFinishCallBack(script::LUACALLBACKFUNC onFinish);

    /// Starts anew. When anything is missing for the charge, nothing flies and the script is never called.
    void Build();
    void PlayAnimation(const std::string& animationName, PlayAnimationType playAnimationType, float blendTime);

    // For trying a bullet out without scripts: it flies by the hawk's curves whenever `_1` is made to differ from `_2`.
    bool _1 = false;
    bool _2 = false;
    Handle<GameObject> _target;
    Handle<GameObject> _owner;
    Handle<GameObject> _bindpoint;
    std::vector<std::string> anims = std::vector<std::string>(PhaseCount);   // by phase
    /// The flight halts where it would enter this phase, 1 or 2, and the bullet glides home. The script is not called.
    int _edId = 100;

private:
    void Destroyed() override { SwitchOwnerRawBulletVisible(true); }
    void Late(float dt) override;
    void TryOut();
    void Step(float dt);
    void EnterNextPhase();
    void GlideHome(float dt);
    void OnEndOfBulletFinish();
    void SwitchOwnerRawBulletVisible(bool visible);
    void CallOwnerReplayBasicAnimation();
    SkillCurveBulletUpdater& SetCurve(AssetRef<foundation::SCurve>& slot, std::string_view name);
    SkillCurveBulletUpdater& SetAnim(std::string_view name, BulletState state);

    Context m_stFlyCtx;
    // Where there are such, they play the animations in place of the ActionComponent.
    Handle<world::AnimationInstancing> m_stSelfAnimInsCom;
    Handle<world::AnimationInstancing> m_stOwnerAnimInsCom;
    Handle<GameObject> m_hiddenCopy;   // at the bind point that the flight began at
    bool m_bInit = false;
    double m_fInnerTime = 0;                       // real seconds since the start of the client, at the last step
    float m_fPassedTime = 0;                       // seconds of the phase
    Vector3 m_stBulletPreScale = Vector3::One();   // the resting copy is shown again with it
    script::LUACALLBACKFUNC m_fcFinishCB;
};

}   // namespace skills
