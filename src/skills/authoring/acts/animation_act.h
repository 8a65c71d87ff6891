#pragma once

#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/skill_act_component.h"

namespace skills {

/// Plays actions of the actor one after the other, then stops its animation. Actions that the actor lacks are dropped.
/// It stands still in a freeze.
class SkillActAnimation final : public SkillActComponent
{
public:
    using Record = SkillActAnimationData;

    SkillActAnimation(const std::shared_ptr<Record>& record, Actor player);

    void Trigger() override;
    void Update(float time) override;
    void Pause(bool pause) override;
    void Stop() override;
    void Destroy() override;
    void SetLocalTime(float time) override;
    SkillActRecord GetActDataBase() override;

private:
    struct Entry
    {
        /// Seconds of one pass.
        float Lap() const { return clip->Length() / speed; }

        AssetRef<AnimationClip> clip;
        std::string clipName;
        float times;
        float speed;
    };

    void PlayNext();

    std::vector<Entry> m_queue;
    std::size_t m_index = 0;   // of the next clip
    float m_nextTime = 0;      // when that starts, on the timeline
};

}   // namespace skills
