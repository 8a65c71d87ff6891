#pragma once

#include "skills/authoring/sandbox/skill_player_entity.h"

namespace skills::sandbox {

/// Throws for null.
const PlayerData& RequirePlayerData(const std::shared_ptr<PlayerData>& data);

/// The player, or a monster: stands, runs, uses skills and is hit. Skills are counted by their buttons, from 0.
class SkillPlayer final : public SkillPlayerEntity
{
public:
    static void Describe(ClassRecord<SkillPlayer>& c);

    /// It shares the list of skills with `data`.
    SkillPlayer(const std::shared_ptr<PlayerData>& data, Transform* parent);

    /// Also uses a queued skill whose time has come.
    void Update() override;

    /// Those of the last buff that names one, else its own.
    std::string GetIdleAnimationName() const { return ActionOfBuffs(&SkillBuffData::buff_idle, m_idleName); }
    std::string GetRunAnimationName() const { return ActionOfBuffs(&SkillBuffData::buff_run, m_runName); }
    void PlayAnimationIdle() override { PlayLoop(GetIdleAnimationName()); }
    void PlayAnimationRun() override { PlayLoop(GetRunAnimationName()); }

    void SetSkillDatas(std::vector<int> ids) { m_skillDatas = std::make_shared<std::vector<int>>(std::move(ids)); }
    /// 0 outside the list.
    int GetSkillId(int index) const;

    /// A press of the button. During another skill it may be ignored, be queued, or become the follow-up: see SkillData.
    void UseSkill(int index);
    /// Finds the record and the targets, and faces the first.
    void UseSkillInner(int id, int index);
    void UseSkillImmediately(const SkillData& data, const Actors& targets, int index);
    /// Monsters in the skill's range, then others that are near enough, each nearest first.
    Actors CalculateTargets(const SkillData& data) const;

    /// Starts all moves of the skill. `target` may be null.
    void SkillMove(const SkillData& data, const SkillPlayer* target);
    // Along its forward axis. Seconds.
    void SkillMoveToDest(float delay, float distance, float time);
    void SkillMoveToTarget(float delay, float distance, float adjust, float time, const SkillPlayer* target);

private:
    std::string ActionOfBuffs(std::string SkillBuffData::*field, const std::string& own) const;
    void PlayLoop(const std::string& action);
    void AddLogicEntries(const SkillData& data, const Actors& targets);

    std::shared_ptr<std::vector<int>> m_skillDatas;
    std::string m_idleName = "@idle";
    std::string m_runName;

    std::optional<SkillData> m_curSkillData;   // the last one used
    float m_skillStartTime = 0;
    int m_curSkillIndex = 0;
    int m_nextSkillIndex = 0;
    int m_nextSkillId = 0;   // 0: nothing is queued
};

}   // namespace skills::sandbox
