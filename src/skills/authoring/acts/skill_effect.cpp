/*
 * Ages effects frame by frame and destroys their objects when the life time runs out. Each update
 * adds the frame's delta to a clock, which TimedEffect then compares with the life time. Init in
 * the flying and line effects sets that life time and starts the added component that does the
 * moving; before Init it is 0, and nothing expires.
 */
#include "skills/authoring/acts/skill_effect.h"

#include "engine/core/frame.h"

namespace skills {

void SkillEffectData::Describe(ClassRecord<SkillEffectData>& c)
{
    c.Value().Constructor<>();
    c.Field("EffectName", &SkillEffectData::EffectName);
    c.Field("BindPoint", &SkillEffectData::BindPoint);
    c.Field("Position", &SkillEffectData::Position);
    c.Field("Rotation", &SkillEffectData::Rotation);
    c.Field("Scale", &SkillEffectData::Scale);
    c.Field("LifeTime", &SkillEffectData::LifeTime);
}

void SkillEffect::Describe(ClassRecord<SkillEffect>& c)
{
    c.Property("LifeOver", &SkillEffect::LifeOver);
    c.Method("Reset", &SkillEffect::Reset);
    c.Method("Stop", &SkillEffect::Stop);
}

void SkillEffect::OnUpdate()
{
    m_time += Time::Delta();
}

// Clears the stop as well as the age, so a stopped effect gets its full life time again.
void SkillEffect::Reset()
{
    LifeOver = false;
    m_time = 0;
}

void TimedEffect::OnUpdate()
{
    SkillEffect::OnUpdate();
    // After Stop the clock runs on, but no longer ends the effect. With a life time of 3 and
    // frames of 0.5, the sixth update destroys it.
    if (!LifeOver && m_lifeTime > 0 && m_time >= m_lifeTime)
        Destroy();
}

void FlyEffect::Describe(ClassRecord<FlyEffect>& c)
{
    c.Parent<TimedEffect>();
    c.Method("Init", &FlyEffect::Init);
}

void FlyEffect::Init(GameObject& player, GameObject* target, const Vector3& defaultPoint,
                     const std::vector<Vector3>& referencePoint, float lifeTime, float pow)
{
    m_lifeTime = lifeTime;
    Object().Add<SkillFlyFx>().Play(player, target, defaultPoint, referencePoint, lifeTime, pow);
}

void LineEffect::Describe(ClassRecord<LineEffect>& c)
{
    c.Parent<TimedEffect>();
    c.Method("Init", &LineEffect::Init);
}

void LineEffect::Init(engine::Transform* start, engine::Transform* end, float lifeTime, const Vector3& offset)
{
    m_lifeTime = lifeTime;
    m_lineFx = &Object().Add<SkillLineFx>();
    m_lineFx->Play(start ? &start->Object() : nullptr, end ? &end->Object() : nullptr, lifeTime, offset);
}

}   // namespace skills
