#pragma once

#include "skills/authoring/sandbox/skill_condition_mgr.h"

namespace skills::sandbox {

/// A summoned object: a copy of the template "fly_object" that may move and carry an aura. When its time is over it plays
/// a last timeline, and then is finished.
class SkillSummoned final : public SkillPlayerEntity
{
public:
    /// Its velocity is `forward`, at whatever length, times the record's speed.
    SkillSummoned(Transform* parent, const Vector3& forward, const SkillSummonedData& data);
    /// Adds its buff and plays its timeline, which both need a std::shared_ptr to hold it.
    void Begin();

    void Update() override;
    /// With its model's parent.
    void Destroy() override;

    void PlayKeepEffect();
    /// Begins its end.
    void PlayDestroyEffect();

    bool Finish = false;

private:
    void EndBuff();

    SkillSummonedData m_summonedData;
    Vector3 m_speed;
    float m_exitTime;
    std::optional<float> m_destroyTime;   // once it is going
    std::shared_ptr<SkillBuff> m_buff;    // which holds this object, too: released when it goes
    Handle<SkillActEntity> m_keepActEntity;
    Handle<SkillActEntity> m_destroyActEntity;
};

}   // namespace skills::sandbox
