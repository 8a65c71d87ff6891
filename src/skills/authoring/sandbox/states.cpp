/*
 * Implements what an actor does in each of its states: which events it answers itself, which it
 * hands on with Forward, and which it drops. Skill and hit states keep a timeline and an end time;
 * their Update goes back to idle once that time is reached, and their Exit removes the timeline.
 * The buff state has no end time and keeps a map of timelines by effect name.
 */
#include "skills/authoring/sandbox/states.h"

#include "engine/core/frame.h"
#include "skills/authoring/sandbox/skill_player_entity.h"

namespace skills::sandbox {

void IdleState::Enter()
{
    m_player.PlayAnimationIdle();
}

void IdleState::OnEvent(const FsmEvent& event)
{
    // A buff change only picks the idle animation anew. An idle event is dropped, since the actor
    // is idle already.
    if (event.EventType == FsmEventType::Buff)
        m_player.PlayAnimationIdle();
    else if (event.EventType != FsmEventType::Idle)
        Forward(event);
}

void MoveState::Enter()
{
    m_player.PlayAnimationRun();
}

void MoveState::OnEvent(const FsmEvent& event)
{
    if (const auto* move = dynamic_cast<const FsmMoveEvent*>(&event))
        m_player.Move(move->Speed);
    else if (event.EventType == FsmEventType::Idle || event.EventType == FsmEventType::Skill)
        Forward(event);
    else if (event.EventType == FsmEventType::Buff)
        m_player.PlayAnimationRun();
}

void SkillState::Exit()
{
    DestroyTimeline(m_actEntity);
}

void SkillState::Update()
{
    if (Time::Now() >= m_endTime)
        m_player.ChangeState(FsmStateType::Idle);
}

void SkillState::OnEvent(const FsmEvent& event)
{
    // The stiff window includes its start but not its end: with m_stiffFrom 0.2 and m_stiffUntil
    // 0.6, a move passes at 0.1, is dropped from 0.2 on, and passes again at 0.6.
    const float elapsed = Time::Now() - m_startTime;
    if (const auto* skill = dynamic_cast<const FsmSkillEvent*>(&event))
        PerformSkill(skill->Data, skill->Targets);
    else if (event.EventType == FsmEventType::Move && (elapsed < m_stiffFrom || elapsed >= m_stiffUntil))
        Forward(event);
}

void SkillState::PerformSkill(const SkillData& data, const Actors& targets)
{
    // A skill event that comes during a skill replaces it at once, stiff or not, so the old
    // timeline must go before its handle is overwritten.
    DestroyTimeline(m_actEntity);
    m_startTime = Time::Now();
    m_endTime = m_startTime + ToSeconds(data.cast_back_swing_time);
    m_stiffFrom = ToSeconds(data.cast_swing_time);
    m_stiffUntil = ToSeconds(data.cast_stiff_time);
    m_actEntity = m_player.PlayTimeline(data.magic_performance_id, targets);
}

void BeAttackedState::Exit()
{
    DestroyTimeline(m_actEntity);
}

void BeAttackedState::Update()
{
    if (Time::Now() >= m_endTime)
        m_player.ChangeState(FsmStateType::Idle);
}

void BeAttackedState::OnEvent(const FsmEvent& event)
{
    const auto* attack = dynamic_cast<const FsmBeAttackedEvent*>(&event);
    if (!attack)
        return;
    const SkillHitData& hit = attack->Data;
    // Each hit sets the end anew instead of adding to it, so a short hit after a long one can
    // bring the end forward.
    m_endTime = Time::Now() + ToSeconds(hit.beaten_time);
    if (const auto reaction = SkillPlayerEntity::GetActEntityData(hit.am_beaten)) {
        if (m_actEntity) {
            // Must come before Init, which destroys the acts of the previous reaction.
            UndoMoves(*m_actEntity);
            m_actEntity->Init(*reaction, m_player.shared_from_this());
        } else {
            m_actEntity = m_player.AttachTimeline(*reaction);
        }
        if (m_actEntity)
            m_actEntity->Play(0, 3);
    }
    // No handle is kept for this timeline, so it has to remove itself; it may play on after the
    // state has ended.
    if (SkillActEntity* effect = m_player.PlayTimeline(hit.am_beaten_eff))
        effect->SetDestroyWhenFinish(true);
    if (hit.beat_dis > 0)
        m_player.BeAttackedMove(attack->Dir, hit.beat_dis, static_cast<float>(hit.beat_back_move_time));
}

void BuffState::OnEvent(const FsmEvent& event)
{
    if (const auto* buff = dynamic_cast<const FsmBuffEvent*>(&event))
        buff->Type == BuffChangeType::Add ? Show(buff->Data.buff_effect) : Remove(buff->Data.buff_effect);
}

void BuffState::Show(const std::string& effect)
{
    // Buffs that name the same effect share the one timeline that is already running.
    const auto data = m_skillActs.contains(effect) ? nullptr : SkillPlayerEntity::GetActEntityData(effect);
    if (SkillActEntity* timeline = data ? m_player.AttachTimeline(*data) : nullptr) {
        // Leaves the end to Remove. Set before Play, it also brings the speed to 1, as ordinary
        // pauses vanish beside so large a life time.
        timeline->SetLifeTime(std::numeric_limits<float>::max());
        timeline->Play(0, 3);
        m_skillActs[effect] = timeline;
    }
}

void BuffState::Remove(const std::string& effect)
{
    // Another buff still names the effect. This relies on the list no longer holding the buff that
    // has gone.
    if (std::ranges::count(m_player.GetBuffEffectList(), effect) > 0)
        return;
    if (auto running = m_skillActs.extract(effect))
        DestroyTimeline(running.mapped());
}

}   // namespace skills::sandbox
