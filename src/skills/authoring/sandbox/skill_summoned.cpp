/*
 * Runs a summoned object through two phases, told apart by whether m_destroyTime is set. Begin
 * adds the buff and starts the keep timeline; Update then moves the object until its exit time
 * comes or its buff triggers. PlayDestroyEffect starts the second phase, in which Update only
 * waits for the closing timeline and then sets Finish.
 */
#include "skills/authoring/sandbox/skill_summoned.h"

#include "engine/core/frame.h"
#include "skills/authoring/sandbox/skill_play_data_mgr.h"
#include "skills/authoring/skill_act_entity.h"

namespace skills::sandbox {

SkillSummoned::SkillSummoned(Transform* parent, const Vector3& forward, const SkillSummonedData& data)
    : SkillPlayerEntity("fly_object", parent), m_summonedData(data), m_speed(forward * data.speed),
      m_exitTime(Time::Now() + ToSeconds(data.exist_time))
{}

void SkillSummoned::Begin()
{
    m_buff = SkillConditionMgr::Instance().AddSkillBuff(
        std::static_pointer_cast<SkillPlayerEntity>(shared_from_this()), nullptr,
        SkillPlayDataMgr::Instance().GetSkillData<SkillBuffData>(m_summonedData.ring));
    PlayKeepEffect();
}

void SkillSummoned::Update()
{
    SkillPlayerEntity::Update();
    const float now = Time::Now();
    if (m_destroyTime) {
        Finish = now >= *m_destroyTime;
        if (Finish)
            DestroyTimeline(m_destroyActEntity);
        return;
    }
    if (now >= m_exitTime)
        return PlayDestroyEffect();
    if (m_summonedData.speed > 0)
        Move(m_speed);
    if (m_summonedData.disappear_when_trigger && m_buff && m_buff->Trigger)
        PlayDestroyEffect();
}

void SkillSummoned::PlayKeepEffect()
{
    m_keepActEntity = PlayTimeline(m_summonedData.eff_keep);
}

void SkillSummoned::PlayDestroyEffect()
{
    // Being set is what keeps Update from moving the object or starting the end again.
    m_destroyTime = Time::Now();
    if (SkillActEntity* ended = std::exchange(m_keepActEntity, nullptr).Get())
        ended->Destroy();   // without undoing its moves: it bursts where it has got to
    m_destroyActEntity = PlayTimeline(m_summonedData.eff_destroy);
    // Begun at 10 s with a LifeTime of 1.5, the end is over in the first Update at 11.5 s or
    // later; without a timeline, in the next Update.
    if (m_destroyActEntity)
        *m_destroyTime += m_destroyActEntity->LifeTime;
    EndBuff();
}

void SkillSummoned::EndBuff()
{
    // The exchange makes a second call harmless, as when Destroy follows PlayDestroyEffect.
    if (const auto buff = std::exchange(m_buff, nullptr))
        buff->Finish = true;
}

void SkillSummoned::Destroy()
{
    EndBuff();
    DestroyTimeline(m_keepActEntity);
    DestroyTimeline(m_destroyActEntity);
    if (GameObject* parent = Model() ? Model()->Parent() : nullptr)
        engine::Destroy(parent);
    SkillPlayerEntity::Destroy();
}

}   // namespace skills::sandbox
