#pragma once

#include "skills/authoring/sandbox/fsm.h"
#include "skills/authoring/skill_act_entity.h"

namespace skills::sandbox {

/// Gives way to a move, a skill and a hit.
class IdleState final : public FsmState
{
public:
    explicit IdleState(SkillPlayerEntity& player) : FsmState(FsmStateType::Idle, player) {}

    void Enter() override;
    void OnEvent(const FsmEvent& event) override;
};

/// Takes a step for every move event. Hits don't stop it.
class MoveState final : public FsmState
{
public:
    explicit MoveState(SkillPlayerEntity& player) : FsmState(FsmStateType::Move, player) {}

    void Enter() override;
    void OnEvent(const FsmEvent& event) override;
};

/// Plays a skill's timeline until its back swing is over. A move cancels it, unless the caster is stiff.
class SkillState final : public FsmState
{
public:
    explicit SkillState(SkillPlayerEntity& player) : FsmState(FsmStateType::Skill, player) {}

    void Exit() override;
    void Update() override;
    void OnEvent(const FsmEvent& event) override;

private:
    void PerformSkill(const SkillData& data, const Actors& targets);

    float m_startTime = 0;
    float m_endTime = 0;
    float m_stiffFrom = 0;   // seconds from the start
    float m_stiffUntil = 0;
    Handle<SkillActEntity> m_actEntity;
};

/// Reacts to hits, and to nothing else until the last one's time is over.
class BeAttackedState final : public FsmState
{
public:
    explicit BeAttackedState(SkillPlayerEntity& player) : FsmState(FsmStateType::BeAttacked, player) {}

    void Exit() override;
    void Update() override;
    void OnEvent(const FsmEvent& event) override;

private:
    float m_endTime = 0;
    Handle<SkillActEntity> m_actEntity;
};

/// The global state: runs one timeline for each effect that the actor's buffs name.
class BuffState final : public FsmState
{
public:
    explicit BuffState(SkillPlayerEntity& player) : FsmState(FsmStateType::Buff, player) {}

    void OnEvent(const FsmEvent& event) override;

private:
    void Show(const std::string& effect);
    void Remove(const std::string& effect);

    std::map<std::string, Handle<SkillActEntity>> m_skillActs;
};

}   // namespace skills::sandbox
