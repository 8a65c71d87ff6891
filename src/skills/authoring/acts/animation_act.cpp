/*
 * Plays a queue of clips on the actor. The constructor turns action names into clips, Trigger
 * starts the first, and Update calls PlayNext whenever m_nextTime is reached. SetLocalTime works
 * apart from this: it poses the actor for a given moment and leaves m_index alone.
 */
#include "skills/authoring/acts/animation_act.h"

#include "entities/animation/motiqan_animation_data.h"

namespace skills {

SkillActAnimation::SkillActAnimation(const std::shared_ptr<Record>& record, Actor player)
    : SkillActComponent(*record, std::move(player))
{
    for (const AnimationData& wanted : record->Animation) {
        if (const auto* action = m_player->FindAction(wanted.AnimationName); action && action->clip)
            m_queue.push_back({action->clip, action->clipName, wanted.Times, wanted.Speed});
    }
}

void SkillActAnimation::Trigger()
{
    m_index = 0;
    m_player->SetAnimationSpeed(m_speed);
    PlayNext();
}

void SkillActAnimation::Update(float time)
{
    if (m_pause)
        return;
    SkillActComponent::Update(time);
    if (m_trigger && time >= m_nextTime)
        PlayNext();
}

void SkillActAnimation::PlayNext()
{
    // After the last clip m_nextTime stays in the past, so later updates of the triggered act come
    // here again and repeat the stop.
    if (m_index >= m_queue.size())
        return m_player->StopAnimation();
    const Entry entry = m_queue[m_index++];   // a copy: playing may call scripts
    // A clip of 1.2 seconds at speed 2 has a lap of 0.6; played 3 times, it hands over after 1.8.
    m_nextTime = m_localTime + entry.Lap() * entry.times;
    m_player->PlayAnimationByClipName(entry.clipName);
    m_player->SetAnimationSpeed(entry.speed);
}

void SkillActAnimation::Pause(bool pause)
{
    SkillActComponent::Pause(pause);
    m_player->SetAnimationSpeed(pause ? 0 : m_speed);
}

void SkillActAnimation::Stop()
{
    // Otherwise the actor would keep animation speed 0.
    if (m_pause)
        Pause(false);
    m_player->StopAnimation();
}

void SkillActAnimation::Destroy()
{
    m_queue.clear();
    Stop();
}

void SkillActAnimation::SetLocalTime(float time)
{
    float left = time - TriggerTime;
    if (left < 0)
        return;
    for (const Entry& entry : m_queue) {
        const float lap = entry.Lap();
        // With laps of 0.6 played 3 times, 1.5 seconds falls in the third lap, halfway through
        // (0.3 / 0.6). 2.0 passes on to the next entry with 0.2 left. Beyond the whole queue the
        // pose isn't touched.
        if (left < lap * entry.times) {
            m_player->PlayAnimationByClipName(std::string(entry.clipName));
            return m_player->SetCurrentClipPosition(Clamp01(std::fmod(left, lap) / lap));
        }
        left -= lap * entry.times;
    }
}

SkillActRecord SkillActAnimation::GetActDataBase()
{
    if (m_queue.empty())
        return nullptr;
    auto record = std::make_shared<Record>();
    for (const Entry& entry : m_queue) {
        // Records name actions, not clips, so the name is looked up backwards; without a match it
        // is saved empty.
        const std::string action = m_player->GetActionNameByAnimationName(entry.clipName).value_or("");
        record->Animation.push_back({action, entry.times, entry.speed});
    }
    return Saved(record);
}

}   // namespace skills
