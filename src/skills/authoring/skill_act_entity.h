#pragma once

#include "skills/authoring/skill_act_component.h"

namespace skills {

/// Plays one timeline on an actor, on whose model it sits. It is off until Play.
///
///     SkillActEntity& timeline = actor->Model()->Add<SkillActEntity>();
///     timeline.Init(*SkillHelper::LoadFileFormDefaultPath("slash"), actor);
///     timeline.Play(0, 3);
///
/// Its clock runs on through the freezes of pause acts; the acts that stand still then make up for it by playing faster.
class SkillActEntity final : public Component
{
public:
    static void Describe(ClassRecord<SkillActEntity>& c);

    using Act = std::shared_ptr<SkillActComponent>;

    /// Destroys the acts that are there, and forgets the targets. The new acts share the records with `data`.
    void Init(const SkillActEntityData& data, const Actor& actor);
    /// `effectLevel`: 1 low, 2 normal, 3 high. To replay, Stop first.
    void Play(float delay, int effectLevel);
    void Stop();
    /// The acts at once, the component at the end of the frame.
    void Destroy();
    /// For editors: every act shows that time. The timeline's own clock stays.
    void SetLocalTime(float time);

    /// The acts get them at the next Play.
    void SetTarget(Actors targets) { m_targets = std::move(targets); }
    void SetDestroyWhenFinish(bool destroy) { m_destroy = destroy; }
    void SetLifeTime(float seconds) { LifeTime = seconds; }

    const std::vector<Act>& GetSkillActs() const { return m_skillActs; }
    void AddSkillActComponent(Act act);
    /// `index`: from 0; one outside the list does nothing.
    void RemoveSkillActComponent(int index);
    /// What to save. Acts whose asset is missing are left out.
    std::shared_ptr<SkillActEntityData> GetActEntityData();

    /// Passes it to every act.
    void OnEvent(const SkillActEventBase& event);

    float LifeTime = 0;     // seconds; 0 or less: it never ends by itself
    int SelectIndex = -1;   // for editors

private:
    void Created() override;
    void Update(float dt) override;
    void Destroyed() override { DestroyActs(); }

    /// Ends early when an act leads to a script that stops, replays or refills the timeline.
    template <class F>
    void ForEachAct(F visit);
    void DestroyActs();

    std::vector<Act> m_skillActs;
    Actors m_targets;
    float m_localTime = 0;   // seconds; negative during the delay
    float m_speed = 1;
    bool m_destroy = false;
    unsigned m_run = 0;   // counts every Play, Stop and change of all acts
};

}   // namespace skills
