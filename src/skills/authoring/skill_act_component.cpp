/*
 * Gives the acts of a timeline their common behaviour. The timeline passes its clock to Update,
 * which fires Trigger once the act's own time is reached, and passes events to OnEvent, which
 * turns a pause event into a call of the virtual Pause. The Describe functions register the
 * classes' members by name.
 */
#include "skills/authoring/skill_act_component.h"

namespace skills {

void SkillActPauseEvent::Describe(ClassRecord<SkillActPauseEvent>& c)
{
    c.Parent<SkillActEventBase>();
    c.Constructor<bool>();
    c.Field("Pause", &SkillActPauseEvent::Pause);
}

void SkillActComponent::Describe(ClassRecord<SkillActComponent>& c)
{
    c.Field("TriggerTime", &SkillActComponent::TriggerTime);
    c.Property("ActType", [](SkillActComponent& self) { return self.ActType; });
    c.Property("m_trigger", &SkillActComponent::m_trigger);
    c.Property("m_pause", &SkillActComponent::m_pause);
    c.Property("m_speed", &SkillActComponent::m_speed);
    c.Method("Trigger", &SkillActComponent::Trigger);
    c.Method("Stop", &SkillActComponent::Stop);
    c.Method("Destroy", &SkillActComponent::Destroy);
    c.Method("GetActDataBase", &SkillActComponent::GetActDataBase);
}

SkillActComponent::SkillActComponent(const SkillActDataBase& record, Actor player)
    : TriggerTime(record.TriggerTime), ActType(record.ActType),
      m_player(player ? std::move(player) : std::make_shared<PlayerEntity>())
{}

void SkillActComponent::Update(float time)
{
    m_localTime = time;
    if (!m_trigger && time >= TriggerTime) {
        // Set before the call, so that a Play made from within Trigger can clear it and the act
        // fires again.
        m_trigger = true;
        Trigger();
    }
}

void SkillActComponent::OnEvent(const SkillActEventBase& event)
{
    if (const auto* pause = dynamic_cast<const SkillActPauseEvent*>(&event))
        Pause(pause->Pause);
}

SkillActRecord SkillActComponent::Saved(SkillActRecord record) const
{
    // The record is shared, not copied: whoever else holds it sees the new time too.
    record->TriggerTime = TriggerTime;
    return record;
}

}   // namespace skills
