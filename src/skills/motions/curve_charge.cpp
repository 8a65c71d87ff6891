/*
 * Moves a host by the differences between successive values of its curves. CurveSteps keeps the
 * time and the last values, and yields a displacement only after a successful Prepare.
 * CurveChargeComponent feeds it scaled real time and corrects each move for obstacles, while
 * XSkillCharge is stepped by its caller and places the host directly.
 */
#include "skills/motions/curve_charge.h"

#include "engine/core/frame.h"
#include "entities/collision/custom_collider_component.h"
#include "entities/movement/motion.h"

#include <cassert>

namespace skills {

using foundation::ECUtility;

namespace {

/// Runs `step` for each whole 1/60 s of the time, and returns the rest.
template <class Step>
float CatchUp(float seconds, Step step)
{
    // 0.04 s gives two steps and a rest of about 0.0067 s. When MaxCatchUpSteps cuts the loop
    // short, the rest can be longer than one step.
    constexpr float length = 1.0f / 60;
    for (int steps = 0; steps < entities::MaxCatchUpSteps && seconds >= length; ++steps, seconds -= length)
        step(length);
    return seconds;
}

}   // namespace

bool CurveSteps::Prepare(const ChargeCurves& curves, float time_offset)
{
    // Leaves a running charge as it is, unlike the refusal below.
    if (!curves.curve_forward || !curves.host)
        return false;
    const float span = curves.curve_forward->Curve.EndTime();
    // Written as a negation so that NaN is refused too. The elapsed 0.1 then exceeds the span of
    // 0, which makes the next Step report the end.
    if (!(time_offset < span)) {
        _timeElapsed = 0.1f;
        _span = 0;
        return false;
    }
    m_curves = curves;
    if (!curves.using_up)
        m_curves.curve_up = nullptr;
    _span = span;
    _timeElapsed = 0;
    ClearOffsets();
    _land_time = m_curves.curve_up ? m_curves.curve_up->Land_Value : 0;
    _height_drop = curves.standon ? std::max(0.0f, curves.host->Position().y) : 0;
    return true;
}

std::optional<Vector3> CurveSteps::Step(float dt)
{
    // The test comes before the time is added, so the step that crosses the end still moves: with
    // a span of 0.5, a step from 0.49 to 0.51 counts, and the next call returns none.
    if (_timeElapsed > _span || !Host())
        return std::nullopt;
    _timeElapsed += dt;
    // Stores the new value and returns its difference from the old: 2 followed by 2.5 gives 0.5. A
    // missing curve adds 0.
    auto advance = [&](const AssetRef<foundation::SCurve>& curve, float& last) {
        const float value = curve ? curve->Evaluate(_timeElapsed) : 0;
        return value - std::exchange(last, value);
    };
    // The axes are read at every step, so a host that turns during the charge bends its path.
    const Transform& host = Host()->Transform();
    const Vector3 forward = foundation::Horizontal(host.Forward());
    const Vector3 right = foundation::Horizontal(Cross(host.Up(), forward));
    // A height of 3 over a landing time of 0.5 s sinks 0.6 in a step of 0.1 s.
    const float drop = _land_time > 0 ? _height_drop / _land_time * dt : _height_drop;
    return forward * advance(m_curves.curve_forward, _last_offset_forward) +
           right * advance(m_curves.curve_side, _last_offset_side) +
           Vector3::Up() * (advance(m_curves.curve_up, _last_offset_up) - drop);
}

void CurveChargeComponent::SetData(const ChargeCurves& curves, float time_offset)
{
    if (!m_steps.Prepare(curves, time_offset))
        return;
    assert(m_steps.Host() == &Object() && "it moves its own entity");
    if (auto* entity = Object().Get<entities::ECObjectComponent>())
        entity->FlyTo(entity->Object().Position());
    // Cleared before catching up, because a step there may already end the charge; clearing them
    // afterwards would revive it.
    m_bIsOver = m_pause = false;
    Step(CatchUp(time_offset, [this](float dt) { Step(dt); }));
    // Set after the catch-up, so that the next Update counts from here and not from an earlier
    // charge's last step.
    m_fInnerTime = Time::SinceStartup();
}

void CurveChargeComponent::StopOn(const GameObject& object)
{
    if (auto* charge = object.Get<CurveChargeComponent>())
        charge->Stop();
}

void CurveChargeComponent::Update(float)
{
    if (m_bIsOver || m_pause)
        return;
    const double now = Time::SinceStartup();
    Step(static_cast<float>(now - std::exchange(m_fInnerTime, now)) * Time::Scale());
}

void CurveChargeComponent::Step(float dt)
{
    const std::optional<Vector3> move = m_steps.Step(dt);
    if (!move)
        return Stop();
    const Vector3 from = Object().Position();
    auto* entity = Object().Get<entities::ECObjectComponent>();
    const Vector3 to = ECUtility::ApplyToCorrectPosition(entity, from, from + *move).position;
    if (!entity)
        return;   // ApplyToCorrectPosition has logged that it is missing

    const auto* collider = Object().Get<entities::CustomColliderComponent>();
    // When the collider objects, the horizontal part is dropped and only a noticeable change of
    // height is kept. The curves run on meanwhile, so the lost way isn't made up later.
    if (!collider || !collider->NeedStopMove(to))
        entity->FlyTo(to);
    else if (std::abs(to.y - from.y) > 0.001f)
        entity->FlyTo({from.x, to.y, from.z});
}

XSkillCharge& XSkillCharge::Instance()
{
    // Never deleted, so no destructor runs for it at exit.
    static XSkillCharge& _instance = *new XSkillCharge;
    return _instance;
}

void XSkillCharge::SetData(const ChargeCurves& curves, float time_offset)
{
    // Prepare has zeroed the last values. With an offset of 0.2, a first step of 0.02 therefore
    // moves by the curves' whole value at 0.22.
    if (m_steps.Prepare(curves, time_offset))
        m_steps._timeElapsed = time_offset;
}

void XSkillCharge::SetTimeAt(float nowTimeVal)
{
    if (m_steps.Span() < nowTimeVal)
        return;
    m_steps.ClearOffsets();
    const float rest = CatchUp(nowTimeVal, [this](float dt) { UpdateInner(dt); });
    if (rest > foundation::EPS::NORMAL)
        UpdateInner(rest);
}

bool XSkillCharge::UpdateInner(float deltaTime)
{
    const std::optional<Vector3> move = m_steps.Step(deltaTime);
    // Step yields a move only while the host exists, so the host needs no second check here.
    if (move)
        foundation::Place(m_steps.Host()->Transform(), m_steps.Host()->Position() + *move);
    return !move;
}

}   // namespace skills
