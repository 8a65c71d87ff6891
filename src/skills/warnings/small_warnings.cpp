/*
 * Drives three independent warnings. The circle passes its material and transform to its
 * FadeAndSpin in each frame. The range outline builds a SkillRange from its fields in each frame
 * and runs the test for the sake of its drawing. The alert compares squared distances on a timer
 * and touches its effects when the state changes.
 */
#include "skills/warnings/small_warnings.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/facing/line_renderer.h"
#include "skills/hits/skill_range.h"

namespace skills {

void UnitAreawarningComponent::Describe(ClassRecord<UnitAreawarningComponent>& c)
{
    c.Property(
        "m_fRotateDegSpeed", [](UnitAreawarningComponent& self) { return self.m_motion.m_fRotateDegSpeed; },
        &UnitAreawarningComponent::SetRotate);
    c.Method("FadeColorAlpha", &UnitAreawarningComponent::FadeColorAlpha);
    c.Method("SetRotate", &UnitAreawarningComponent::SetRotate);
    c.Method("SetRadius", &UnitAreawarningComponent::SetRadius);
}

void UnitAreawarningComponent::Update(float dt)
{
    // The material is null until the first fade has found the renderer, so up to then Step gets
    // just the transform to work on.
    m_motion.Step(FadedMaterial(), Transform(), dt);
}

void UnitAreawarningComponent::FadeColorAlpha(float alphaVal, float fadeTime)
{
    if (!m_stCircleRenderer)
        m_stCircleRenderer = Object().Get<MeshRenderer>();
    m_motion.FadeColorAlpha(FadedMaterial(), alphaVal, fadeTime);
}

void UnitAreawarningComponent::SetRadius(float radius)
{
    constexpr float meshRadius = 5;
    // A radius of 8 gives a scale of 1.6 on all three axes. One that isn't finite leaves the scale
    // as it was.
    if (IsFinite(radius))
        Transform().SetLocalScale(Vector3::One() * (radius / meshRadius));
}

void MonsterWarningArea::Describe(ClassRecord<MonsterWarningArea>& c)
{
    c.Field("m_rangeType", &MonsterWarningArea::m_rangeType).Hidden();
    c.Field("m_rangePara1", &MonsterWarningArea::m_rangePara1).Hidden();
    c.Field("m_rangePara2", &MonsterWarningArea::m_rangePara2).Hidden();
    c.Method("Init", &MonsterWarningArea::Init);
    c.Method("Show", &MonsterWarningArea::Show);
}

void MonsterWarningArea::Update(float)
{
    // The range test draws what it tests against.
    const Vector3 origin = Transform().Position();
    const SkillRange range{static_cast<EAreaType>(m_rangeType), m_rangePara1, m_rangePara2, origin,
                           Transform().Forward()};
    // The tested point is the range's own origin, and the answer is dropped.
    range.Holds(origin, 0, &Transform());
}

void MonsterWarningArea::Init(int rangeType, float rangePara1, float rangePara2)
{
    m_rangeType = rangeType;
    m_rangePara1 = rangePara1;
    m_rangePara2 = rangePara2;
}

void MonsterWarningArea::Show(bool show)
{
    // Disabling this component merely ends the updates; the line would stay visible with its last
    // points.
    if (LineRenderer* line = Object().Get<LineRenderer>())
        line->SetEnabled(show);
    SetEnabled(show);
}

void AlertRange::Describe(ClassRecord<AlertRange>& c)
{
    c.Field("m_target", &AlertRange::m_target).Hidden();
    // Init squares the radii, so a value written straight to these fields must be squared already.
    c.Field("m_alertRadius", &AlertRange::m_alertRadius).Hidden();
    c.Field("m_attackRadius", &AlertRange::m_attackRadius).Hidden();
    c.Field("m_maxIntervalRadius", &AlertRange::m_maxIntervalRadius).Hidden();
    c.Field("m_alertFx", &AlertRange::m_alertFx).Hidden();
    c.Field("m_attackFx", &AlertRange::m_attackFx).Hidden();
    c.Field("m_minInterval", &AlertRange::m_minInterval).Hidden();
    c.Field("m_maxInterval", &AlertRange::m_maxInterval).Hidden();
    c.Field("m_speed", &AlertRange::m_speed).Hidden();
    c.Method("Init", &AlertRange::Init);
}

void AlertRange::Update(float)
{
    if (!m_target)
        return SetEnabled(false);
    if (Time::SinceStartup() < m_checkTime)
        return;
    // Saves the square root. Radii of 10 and 3 are held as 100 and 9, so a target 5 units away
    // gives 25 and means Alert. A target exactly on a radius counts as outside it.
    const float squared = (m_target->Position() - Transform().Position()).SquaredLength();
    const AlertState state = squared < m_attackRadius  ? AlertState::Attack
                             : squared < m_alertRadius ? AlertState::Alert
                                                       : AlertState::Out;
    // With an alert radius of 10 the far limit is 16 squared, 256; a squared distance of 128 is
    // halfway and gives 0.6 s.
    if (state == AlertState::Out)
        m_checkInterval = Lerp(0.2f, 1.0f, squared / m_maxIntervalRadius);
    m_checkTime += m_checkInterval;
    // Stores the new state in passing. Init leaves Null there, which no check yields, so the first
    // check sets both effects whatever they showed before.
    if (std::exchange(m_curState, state) == state)
        return;
    if (m_alertFx)
        m_alertFx->SetActive(state == AlertState::Alert);
    if (m_attackFx)
        m_attackFx->SetActive(state == AlertState::Attack);
}

void AlertRange::Init(engine::Transform* target, float alertRadius, float attackRadius, GameObject* alertFx,
                      GameObject* attackFx)
{
    m_target = target;
    m_alertRadius = alertRadius * alertRadius;
    m_attackRadius = attackRadius * attackRadius;
    // The added 6 units keep the divisor in Update above zero even for an alert radius of 0.
    m_maxIntervalRadius = (alertRadius + 6) * (alertRadius + 6);
    m_alertFx = alertFx;
    m_attackFx = attackFx;
    m_curState = AlertState::Null;
    m_checkTime = 0;
    SetEnabled(true);
}

}   // namespace skills
