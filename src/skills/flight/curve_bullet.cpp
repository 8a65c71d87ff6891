/*
 * Flies a bullet from its owner's bind point to a target by adding up small pieces of authored
 * curves. Build checks the data, detaches the bullet, hides the resting copy and begins the
 * charge. From then on Late calls Step, which moves the bullet or, when the phase's time is over,
 * lets EnterNextPhase go on to the flight and then the strike. The Context holds the current
 * phase's times and stretch; CalcCurveDataInfo works them out from `state`, which must be set
 * before it. A flight ends in OnEndOfBulletFinish, or in GlideHome when `_edId` halts it.
 */
#include "skills/flight/curve_bullet.h"

#include "engine/core/frame.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/placing.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "world/render/crowds/animation_instancing.h"

namespace skills {

using foundation::FloatExtension;
using foundation::SCurve;

namespace {

constexpr float phaseBlendTime = 0.3f;

}   // namespace

// The member pointer picks forward, side or up. Finish must be caught first, as its value, 5, lies
// beyond the five phases of the array.
SCurve* SkillCurveBulletUpdater::Context::CurrentCurve(AssetRef<SCurve> Phase::*curve) const
{
    return state == BulletState::Finish ? nullptr : (phases[static_cast<std::size_t>(state)].*curve).Get();
}

void SkillCurveBulletUpdater::Context::CalcCurveDataInfo()
{
    // Leaves the figures of the previous phase in place. Step checks the same data before it uses
    // any of them, and ends the flight.
    if (state == BulletState::Finish || !CheckDataIsOK() || !self)
        return;
    engine::Transform& bullet = self->Transform();
    const Vector3 toTarget = target->Position() - bullet.Position();
    // Only the charge goes the owner's way; the other phases turn to the target. This must precede
    // `initForward`, which is read from the new facing.
    foundation::Face(bullet, state == BulletState::Charge ? owner->Transform().Forward() : toTarget);
    const Curve& forward = GetCurForwardCurve()->Curve;
    curveTime = forward.EndTime();
    initForward = foundation::Horizontal(bullet.Forward());
    parentBaseLastPos = state == BulletState::InAttack ? target->Position() : bullet.Position();
    _moveRate = 1;

    // Height is left out because the stretch applies to horizontal movement only.
    const float distance = foundation::Vector3Extension::RemoveY(toTarget).Length();
    const SCurve* strike = Of(BulletState::InAttack).forward.Get();
    // How far the strike's forward curve carries unstretched. The flight stops this far short of
    // the target; a missing curve counts as 0.
    const float reach = strike ? strike->Max_Value : 0;
    if (state == BulletState::InAttack) {
        // A target 6 away and a curve that reaches 4 give a rate of 1.5.
        _moveRate = FloatExtension::Div(distance, reach);
    } else if (state == BulletState::InGo) {
        // At the curve's mean speed, up to where the strike begins.
        const float curveLength = forward.Keys().empty() ? 0 : forward.Keys().back().value;
        flyInitPos = bullet.Position();
        // Take a distance of 14, a reach of 4 and a curve that ends at 5 after 2 seconds. The 10
        // to cover at a speed of 2.5 last 4 seconds, and the rate is 10 / 5 = 2. A bullet that is
        // already within the reach gets a negative time, so the next Step goes straight on to the
        // strike.
        flyTime = FloatExtension::Div(distance - reach, FloatExtension::Div(curveLength, curveTime));
        _moveRate = FloatExtension::Div(distance - reach, curveLength);
    }
}

Vector3 SkillCurveBulletUpdater::Context::GetForwardAxis() const
{
    if (!CheckTargetAndOwner() || !self || (state != BulletState::InGo && state != BulletState::InAttack))
        return initForward;
    // The flight measures from its starting point, so swerving to the side doesn't turn the axis,
    // while a moving target does. The strike measures from where the bullet is now.
    return foundation::Horizontal(target->Position() - (state == BulletState::InGo ? flyInitPos : self->Position()));
}

float SkillCurveBulletUpdater::Context::TransformTimeToCurve(float t) const
{
    if (state == BulletState::Finish)
        return 0;
    // The flight plays its curve once over `flyTime`: with 4 seconds for a curve of 2, second 3
    // reads the curve at 1.5. Other phases run at the curve's own pace.
    return state == BulletState::InGo ? FloatExtension::Div(t, flyTime) * curveTime : t;
}

Vector3 SkillCurveBulletUpdater::Context::GetLocalPosInCurve(float timeInCurve) const
{
    const SCurve* forward = GetCurForwardCurve();
    const SCurve* side = GetCurSideCurve();
    const SCurve* up = GetCurUpCurve();
    // Without a forward or side curve nothing moves; a missing up curve just adds no height.
    if (!forward || !side)
        return {};
    return {forward->Evaluate(timeInCurve), up ? up->Evaluate(timeInCurve) : 0, side->Evaluate(timeInCurve)};
}

Vector3 SkillCurveBulletUpdater::Context::GetLocalMoveDis(float L, float R) const
{
    // A difference of two samples, so a curve that doesn't start at 0 causes no jump. The
    // components are swapped on return, from (forward, up, side) to (side, up, forward).
    const Vector3 way = GetLocalPosInCurve(TransformTimeToCurve(R)) - GetLocalPosInCurve(TransformTimeToCurve(L));
    return {way.z, way.y, way.x};
}

Vector3 SkillCurveBulletUpdater::Context::GetWorldMoveDis(float L, float R) const
{
    const Vector3 way = GetLocalMoveDis(L, R);
    // The up part isn't stretched, so a farther target doesn't make the bullet climb higher than
    // authored.
    return (GetForwardAxis() * way.z + GetRightAxis() * way.x) * _moveRate + GetUpAxis() * way.y;
}

void SkillCurveBulletUpdater::Describe(ClassRecord<SkillCurveBulletUpdater>& c)
{
    c.Field("_1", &SkillCurveBulletUpdater::_1);
    c.Field("_2", &SkillCurveBulletUpdater::_2);
    c.Field("_target", &SkillCurveBulletUpdater::_target);
    c.Field("_owner", &SkillCurveBulletUpdater::_owner);
    c.Field("_bindpoint", &SkillCurveBulletUpdater::_bindpoint);
    c.Field("anims", &SkillCurveBulletUpdater::anims);
    c.Field("_edId", &SkillCurveBulletUpdater::_edId);
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetCurve(AssetRef<SCurve>& slot, std::string_view name)
{
    // Curves come from the ActionComponent on this same object, so it must be there before the
    // setters are called; otherwise they change nothing.
    const auto* action = Object().Get<entities::ActionComponent>();
    if (AssetRef<SCurve> curve = action && !name.empty() ? action->GetAnimationCurve(name) : nullptr)
        slot = std::move(curve);
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetForwardCurve(std::string_view forwardCurveName, BulletState state)
{
    return SetCurve(m_stFlyCtx.Of(state).forward, forwardCurveName);
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetSideCurve(std::string_view sideCurveName, BulletState state)
{
    return SetCurve(m_stFlyCtx.Of(state).side, sideCurveName);
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetUpCurve(std::string_view upCurveName, BulletState state)
{
    return SetCurve(m_stFlyCtx.Of(state).up, upCurveName);
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetCurves(const CurveNames& charge, const CurveNames& flying,
                                                            const CurveNames& attack, const CurveNames& backToOwner)
{
    // The up name of `flying` is dropped. As an empty name changes nothing, an up curve set
    // earlier for these phases stays.
    const CurveNames level{flying.forward, flying.side, {}};
    // The order must match BulletState, because the index is cast to it below.
    const CurveNames byPhase[PhaseCount] = {charge, level, attack, level, backToOwner};
    for (int phase = 0; phase < PhaseCount; ++phase) {
        const auto state = static_cast<BulletState>(phase);
        const auto& [forward, side, up] = byPhase[phase];
        SetForwardCurve(forward, state).SetSideCurve(side, state).SetUpCurve(up, state);
    }
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetAnim(std::string_view name, BulletState state)
{
    // Finish has no entry here, and `at` throws std::out_of_range for it. The same holds for the
    // curve setters.
    m_stFlyCtx.Of(state).animation = name;
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetBackToOwnerAnim(std::string_view name)
{
    return SetAnim(name, BulletState::BackToOwner);
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetOwner(GameObject* go)
{
    m_stFlyCtx.owner = go;
    // Looked up once, at this call. Without a parent that has this component, Build refuses to
    // start.
    m_stFlyCtx.ecObjCom = go && go->Parent() ? go->Parent()->Get<entities::ECObjectComponent>() : nullptr;
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetTarget(GameObject* go)
{
    m_stFlyCtx.target = go;
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetBindPoint(GameObject* go)
{
    m_stFlyCtx.bindPoint = go;
    return *this;
}

SkillCurveBulletUpdater& SkillCurveBulletUpdater::SetFinishCallBack(script::LUACALLBACKFUNC onFinish)
{
    m_fcFinishCB = std::move(onFinish);
    return *this;
}

void SkillCurveBulletUpdater::Build()
{
    // Brings back a copy still hidden by an earlier flight, while its bind point's copy and the
    // scale to restore are still remembered; both are overwritten below.
    SwitchOwnerRawBulletVisible(true);
    Context& c = m_stFlyCtx;
    m_fInnerTime = Time::SinceStartup();
    m_fPassedTime = 0;
    // Must be set before the check, which looks at the curves of the current phase only and would
    // ask for none in Finish. A curve missing from a later phase ends the flight when that phase
    // comes.
    c.state = BulletState::Charge;
    c.self = &Object();
    m_bInit = Object().Get<entities::ActionComponent>() && c.CheckDataIsOK();
    if (!m_bInit)
        return m_fcFinishCB.unRef();

    m_stSelfAnimInsCom = Object().Get<world::AnimationInstancing>();
    m_stOwnerAnimInsCom = c.owner->Get<world::AnimationInstancing>();
    // Called before the bullet is placed: it stores the owner's facing in `initForward`, and the
    // charge moves along that although the bullet then takes the bind point's rotation.
    c.CalcCurveDataInfo();
    const Vector3 position = c.bindPoint->Position();
    const Quaternion rotation = c.bindPoint->Transform().Rotation();
    Transform().SetParent(nullptr);
    Transform().SetPositionAndRotation(position, rotation);
    m_stBulletPreScale = Transform().LocalScale();
    SwitchOwnerRawBulletVisible(false);
    PlayAnimation(c.Of(BulletState::Charge).animation, PlayAnimationType::Self, phaseBlendTime);
}

void SkillCurveBulletUpdater::PlayAnimation(const std::string& animationName, PlayAnimationType playAnimationType,
                                            float blendTime)
{
    const bool isSelf = playAnimationType == PlayAnimationType::Self;
    const Handle<GameObject>& model = isSelf ? m_stFlyCtx.self : m_stFlyCtx.owner;
    // The instanced animation goes first, and the ActionComponent serves only without it. For the
    // owner's instanced model the blend time is not used.
    if (world::AnimationInstancing* baked = (isSelf ? m_stSelfAnimInsCom : m_stOwnerAnimInsCom).Get())
        isSelf ? baked->CrossFade(animationName, blendTime) : baked->PlayAnimation(animationName);
    else if (auto* action = model ? model->Get<entities::ActionComponent>() : nullptr)
        action->PlayAnimationWithBlend(animationName, blendTime, 0);
}

void SkillCurveBulletUpdater::Late(float dt)
{
    if (_1 != _2)
        TryOut();
    if (!m_bInit)
        return;
    // Reached only after `_edId` halted the flight, since the normal end clears `m_bInit`.
    if (m_stFlyCtx.state == BulletState::Finish)
        return GlideHome(dt);
    // Kept as double: after 100000 seconds a float could only tell times about 0.008 seconds
    // apart. At a time scale of 0.5, 0.04 real seconds become a step of 0.02.
    const double now = Time::SinceStartup();
    Step(static_cast<float>(now - std::exchange(m_fInnerTime, now)) * Time::Scale());
}

void SkillCurveBulletUpdater::TryOut()
{
    // Made equal first, so that one change of the flag starts one flight.
    _1 = _2;
    SetCurves({"ying_attack_start_forward", "ying_attack_start_side", "ying_attack_start_up"},
              {"ying_attack_loop_forward", "ying_attack_loop_side", {}},
              {"ying_attack_zhuo_forward", "ying_attack_zhuo_side", "ying_attack_zhuo_up"},
              {"ying_attack_end_forward", "ying_attack_end_side", "ying_attack_end_up"});
    // Phases beyond the end of a shortened list get an empty name.
    for (std::size_t phase = 0; phase < PhaseCount; ++phase)
        m_stFlyCtx.phases[phase].animation = phase < anims.size() ? anims[phase] : "";
    SetOwner(_owner.Get()).SetTarget(_target.Get()).SetBindPoint(_bindpoint.Get()).Build();
}

void SkillCurveBulletUpdater::Step(float dt)
{
    Context& c = m_stFlyCtx;
    m_fPassedTime += dt;
    if (!c.CheckDataIsOK())
        return OnEndOfBulletFinish();
    // The step that reaches the end changes the phase without moving the bullet, and its surplus
    // isn't carried over: at 0.98 of 1 second, a step of 0.05 starts the next phase at 0.
    if (!FloatExtension::IsLess(m_fPassedTime, c.state == BulletState::InGo ? c.flyTime : c.curveTime))
        return c.state == BulletState::InAttack ? OnEndOfBulletFinish() : EnterNextPhase();

    const bool strikes = c.state == BulletState::InAttack;
    const Vector3 target = c.target->Position();
    if (strikes)   // against the target's motion
        foundation::Place(Transform(), Object().Position() + std::exchange(c.parentBaseLastPos, target) - target);
    // Takes this step's slice of the phase, such as 0.40 to 0.45. In a strike it must follow the
    // shift above, since the forward axis is measured from the bullet's present position.
    const Vector3 move = c.GetWorldMoveDis(m_fPassedTime - dt, m_fPassedTime);
    if (strikes)
        foundation::Face(Transform(), target - Object().Position());
    foundation::Place(Transform(), Object().Position() + move);
}

void SkillCurveBulletUpdater::EnterNextPhase()
{
    Context& c = m_stFlyCtx;
    const bool wasCharging = c.state == BulletState::Charge;
    // Step comes here only from the charge or the flight; the end of a strike goes to
    // OnEndOfBulletFinish.
    const BulletState next = wasCharging ? BulletState::InGo : BulletState::InAttack;
    c.state = next;
    m_fPassedTime = 0;
    c.CalcCurveDataInfo();
    // `m_bInit` stays set, so Late turns to GlideHome. The animation below goes by `next`, because
    // Finish has none to look up.
    if (static_cast<int>(next) == _edId)
        c.state = BulletState::Finish;
    else if (wasCharging)
        Transform().SetParent(nullptr);

    // Scripts may run from here on.
    PlayAnimation(c.Of(next).animation, PlayAnimationType::Self, phaseBlendTime);
    if (wasCharging)
        CallOwnerReplayBasicAnimation();
}

void SkillCurveBulletUpdater::GlideHome(float dt)
{
    if (!m_stFlyCtx.bindPoint)
        return;
    constexpr float rate = 4;   // a second
    engine::Transform& bullet = Transform();
    bullet.SetParent(&m_stFlyCtx.bindPoint->Transform());
    // Each frame covers a share of what is left: at 0.05 seconds a fifth, so an offset of 1
    // becomes 0.8, then 0.64.
    bullet.SetLocalPosition(Lerp(bullet.LocalPosition(), Vector3(), dt * rate));
    bullet.SetLocalRotation(Lerp(bullet.LocalRotation(), Quaternion::Identity(), dt * rate));
}

void SkillCurveBulletUpdater::OnEndOfBulletFinish()
{
    m_stFlyCtx.state = BulletState::Finish;
    m_bInit = false;
    // The callback is moved out and called last, when the flight is closed and the copy is back.
    // The script may thus set a new callback and Build again from within it.
    script::LUACALLBACKFUNC finished = std::move(m_fcFinishCB);
    SwitchOwnerRawBulletVisible(true);
    finished.CallOnce();
}

void SkillCurveBulletUpdater::SwitchOwnerRawBulletVisible(bool visible)
{
    if (!visible)
        m_hiddenCopy = foundation::ECOzmicHelper::FindChild(m_stFlyCtx.bindPoint.Get(), CURVE_BULLET_NAME);
    // Showing forgets the copy, so a repeated call does nothing; Build, the end of a flight and
    // destruction can each ask for it. It also works on the copy that was hidden, even if the bind
    // point has changed since.
    const Handle<GameObject> copy = visible ? std::exchange(m_hiddenCopy, nullptr) : m_hiddenCopy;
    if (copy) {
        copy->Transform().SetLocalScale(visible ? m_stBulletPreScale : Vector3());
        copy->SetActive(visible);
    }
}

void SkillCurveBulletUpdater::CallOwnerReplayBasicAnimation()
{
    if (m_stFlyCtx.ecObjCom)
        m_stFlyCtx.ecObjCom->CallLuaMemberMethod("RequestReplayStandOrRunAnimation");
}

}   // namespace skills
