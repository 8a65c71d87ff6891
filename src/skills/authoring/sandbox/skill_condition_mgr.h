#pragma once

#include "skills/authoring/sandbox/skill_player.h"

namespace skills::sandbox {

using SandboxActor = std::shared_ptr<SkillPlayerEntity>;

/// One logic entry of a skill that was used, waiting for its time. When its caster or target is gone by then, nothing
/// happens.
class SkillLogic
{
public:
    /// `target` may be null.
    SkillLogic(SandboxActor caster, SandboxActor target, const SkillLogicData& data, EBaseAreaType type);

    void Trigger();
    /// Hits every monster in the condition's range.
    void TriggerCondition();
    void TriggerHitOrBuff(const SandboxActor& target, const SkillConditionData& condition);
    void CreateSummoned();
    /// No entry of the tables leads here.
    void CreateMonster() {}

    float TriggerTime;

private:
    Vector3 BasePoint(const SkillPlayer& player) const;

    SandboxActor m_caster;
    SandboxActor m_target;
    Vector3 m_targetPos;   // when the skill was used
    SkillLogicData m_data;
    EBaseAreaType m_type;
};

/// A running buff. With a target it lies on that for its time; without one it lasts until its owner sets `Finish`. It
/// ends early when its target or caster is gone, but what a summoned object gave outlives that object.
class SkillBuff
{
public:
    SkillBuff(SandboxActor caster, SandboxActor target, std::shared_ptr<const SkillBuffData> data);

    void Update();

    const int Id;
    bool Trigger = false;   // as an aura it has hit somebody
    bool Finish = false;

private:
    bool IsAura() const { return m_data->radius > 0; }
    bool HasLostAnActor() const;
    void UpdateAura(float now);
    void Hit(const SandboxActor& monster, int buffId);
    void End();

    inline static int m_buffId = 0;

    SandboxActor m_caster;
    SandboxActor m_target;
    std::shared_ptr<const SkillBuffData> m_data;
    float m_triggerTime;   // when it is put on the target
    float m_endTime;
    float m_interval;   // seconds between the ticks of an aura
    float m_nextTime;
    std::vector<SandboxActor> m_curTargets;   // the monsters in the aura, in this frame and the last
    std::vector<SandboxActor> m_lastTargets;
};

/// Runs logic entries and buffs.
class SkillConditionMgr
{
public:
    static SkillConditionMgr& Instance();

    void AddSkillCondition(SandboxActor caster, SandboxActor target, const SkillLogicData& data, EBaseAreaType type);
    /// Null, and no buff, without a record.
    std::shared_ptr<SkillBuff> AddSkillBuff(SandboxActor caster, SandboxActor target,
                                            std::shared_ptr<const SkillBuffData> data);

    /// Entries first, then buffs, each from the newest to the oldest.
    void Update();

private:
    std::vector<SkillLogic> m_skillLogics;
    std::vector<std::shared_ptr<SkillBuff>> m_skillBuffs;
};

}   // namespace skills::sandbox
