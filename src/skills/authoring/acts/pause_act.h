#pragma once

#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/skill_act_component.h"

namespace skills {

/// Freezes its timeline's acts for a time. Freezes aren't counted: the first one that ends resumes all.
class SkillActPause final : public ActOf<SkillActPauseData>
{
public:
    using ActOf::ActOf;

    void Trigger() override;
    void Update(float time) override;
    void Stop() override;

private:
    void Tell(bool pause) const;

    std::optional<float> m_endTime;
};

}   // namespace skills
