/*
 * Drives the acts of one timeline from a single clock. Init fills the list, Play winds the clock
 * and hands speed, targets and an event callback to the acts, and Update advances them until the
 * life time is over. An act may run a script that stops, replays or refills this same timeline, so
 * m_run is raised at each such change and loops over the acts compare it to notice that their run
 * is over.
 */
#include "skills/authoring/skill_act_entity.h"

#include "skills/authoring/acts/pause_act.h"
#include "skills/authoring/skill_helper.h"

namespace skills {

void SkillActEntity::Describe(ClassRecord<SkillActEntity>& c)
{
    c.Field("LifeTime", &SkillActEntity::LifeTime);
    c.Field("SelectIndex", &SkillActEntity::SelectIndex);
    c.Property("m_localTime", &SkillActEntity::m_localTime);
    c.Property("m_speed", &SkillActEntity::m_speed);
    c.Method("Init", &SkillActEntity::Init);
    c.Method("Play", &SkillActEntity::Play);
    c.Method("Stop", &SkillActEntity::Stop);
    c.Method("Destroy", &SkillActEntity::Destroy);
    c.Method("SetLocalTime", &SkillActEntity::SetLocalTime);
    c.Method("SetTarget", &SkillActEntity::SetTarget);
    c.Method("SetDestroyWhenFinish", &SkillActEntity::SetDestroyWhenFinish);
    c.Method("SetLifeTime", &SkillActEntity::SetLifeTime);
    c.Method("GetSkillActs", &SkillActEntity::GetSkillActs);
    c.Method("AddSkillActComponent", &SkillActEntity::AddSkillActComponent);
    c.Method("RemoveSkillActComponent", &SkillActEntity::RemoveSkillActComponent);
    c.Method("GetActEntityData", &SkillActEntity::GetActEntityData);
    c.Method("OnEvent", [](SkillActEntity& self, SkillActEventBase& event) { self.OnEvent(event); });
}

template <class F>
void SkillActEntity::ForEachAct(F visit)
{
    // Walks by index, because a visit may add acts and so move the vector's storage. The copy of
    // the pointer keeps an act alive even if it is removed during its own visit.
    const unsigned run = m_run;
    for (std::size_t i = 0; i < m_skillActs.size() && m_run == run; ++i)
        visit(*Act(m_skillActs[i]));
}

void SkillActEntity::Created()
{
    // A count above 0 means that Init, Play or Stop has already decided whether the component is
    // on; switching it off here would silence a Play.
    if (m_run == 0)   // on an inactive model this step may come after Play
        SetEnabled(false);
}

void SkillActEntity::Update(float dt)
{
    const unsigned run = m_run;
    m_localTime += dt;
    ForEachAct([&](SkillActComponent& act) { act.Update(m_localTime); });
    // If an act has stopped or replayed the timeline in this step, the new run must not be ended
    // by the old one's check.
    if (m_run == run && LifeTime > 0 && m_localTime >= LifeTime)
        m_destroy ? Destroy() : Stop();
}

void SkillActEntity::Init(const SkillActEntityData& data, const Actor& actor)
{
    SetEnabled(false);
    // Also raises m_run, so a loop that led here doesn't go on into the new acts.
    DestroyActs();
    LifeTime = data.LifeTime;
    SelectIndex = -1;
    m_targets.clear();
    for (std::size_t i = 0; i < data.SkillActDatas.size(); ++i)
        AddSkillActComponent(SkillHelper::CreateSkillActComponent(data.SkillActDatas[i], actor));
}

void SkillActEntity::Play(float delay, int effectLevel)
{
    ++m_run;
    // A delay of 0.5 starts the clock at -0.5, so an act with trigger time 0 fires half a second
    // later.
    m_localTime = IsFinite(delay) ? -delay : 0;
    SetEnabled(true);

    float pauseTotal = 0;
    for (const Act& act : m_skillActs) {
        if (const auto* pause = dynamic_cast<SkillActPause*>(act.get()))
            pauseTotal += pause->Data->LifeTime;
    }
    // Worked out from the current acts and LifeTime, so changes made since Init count; a later
    // SetLifeTime affects the speed only at the next Play.
    m_speed = PauseCompensation(LifeTime, pauseTotal);

    for (const Act& act : m_skillActs) {
        act->SetEffectLevel(effectLevel);
        act->SetSpeed(m_speed);
        act->SetTarget(m_targets);
        // The callback holds a handle that it tests first, since an act can be held elsewhere and
        // outlive the timeline.
        act->RegisterEvent([self = Handle(this)](const SkillActEventBase& event) {
            if (self)
                self->OnEvent(event);
        });
        act->Play(delay);
    }
}

void SkillActEntity::Stop()
{
    // Raised before the loop below: a loop that is already running ends, while the new one starts
    // with the new count.
    ++m_run;
    SetEnabled(false);
    ForEachAct([](SkillActComponent& act) { act.Stop(); });
}

void SkillActEntity::Destroy()
{
    SetEnabled(false);
    engine::Destroy(this);
    // Destroyed calls this again later and then finds an empty list.
    DestroyActs();
}

void SkillActEntity::DestroyActs()
{
    ++m_run;
    // The list is emptied first, so an act whose Destroy leads back here finds nothing to destroy
    // twice; the exchanged list keeps the acts alive until the loop is done.
    for (const Act& act : std::exchange(m_skillActs, {}))
        act->Destroy();
}

void SkillActEntity::SetLocalTime(float time)
{
    if (IsFinite(time))
        ForEachAct([&](SkillActComponent& act) { act.SetLocalTime(time); });
}

void SkillActEntity::AddSkillActComponent(Act act)
{
    // Null stands for a record of an unknown kind. Dropping it here lets the loops use every act
    // unchecked.
    if (act)
        m_skillActs.push_back(std::move(act));
}

void SkillActEntity::RemoveSkillActComponent(int index)
{
    if (index < 0 || index >= std::ssize(m_skillActs))
        return;
    // Keeps the act alive after the erase, so that it can still be destroyed.
    const Act act = m_skillActs[static_cast<std::size_t>(index)];
    m_skillActs.erase(m_skillActs.begin() + index);
    act->Destroy();
}

std::shared_ptr<SkillActEntityData> SkillActEntity::GetActEntityData()
{
    auto data = std::make_shared<SkillActEntityData>();
    data->LifeTime = LifeTime;
    for (const Act& act : m_skillActs) {
        if (SkillActRecord record = act->GetActDataBase())
            data->SkillActDatas.push_back(std::move(record));
    }
    return data;
}

void SkillActEntity::OnEvent(const SkillActEventBase& event)
{
    ForEachAct([&](SkillActComponent& act) { act.OnEvent(event); });
}

}   // namespace skills
