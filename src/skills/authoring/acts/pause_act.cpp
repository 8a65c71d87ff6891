/*
 * Trigger sets an end time on the local clock and sends the pause; the first Update at or past it
 * clears it, so the resume goes out once.
 */
#include "skills/authoring/acts/pause_act.h"

namespace skills {

void SkillActPause::Trigger()
{
    m_endTime = m_localTime + Data->LifeTime;
    Tell(true);
}

void SkillActPause::Update(float time)
{
    SkillActComponent::Update(time);
    if (m_endTime && time >= *m_endTime) {
        m_endTime.reset();
        Tell(false);
    }
}

void SkillActPause::Stop()
{
    SkillActComponent::Stop();
    m_endTime.reset();
}

void SkillActPause::Tell(bool pause) const
{
    if (const Broadcast send = m_sendEvent)
        send(SkillActPauseEvent(pause));
}

}   // namespace skills
