/*
 * Turns button presses into skills, and skills into state events, moves and condition entries.
 * UseSkill decides by the time since the last skill's start whether a press acts now, waits or is
 * dropped; Update later starts what waits. Both go on to UseSkillInner, which looks up the record,
 * picks the targets and turns to the first, and then to UseSkillImmediately, which carries the
 * skill out and notes it as the current one. That note is what the next press is measured against.
 */
#include "skills/authoring/sandbox/skill_player.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "entities/animation/action_component.h"
#include "skills/authoring/sandbox/skill_condition_mgr.h"
#include "skills/authoring/sandbox/skill_play_data_mgr.h"
#include "skills/authoring/sandbox/skill_player_mgr.h"
#include "skills/authoring/sandbox/states.h"

namespace skills::sandbox {

// Gives back the record, so that the check can stand in an initializer list, ahead of the first
// read of `data`.
const PlayerData& RequirePlayerData(const std::shared_ptr<PlayerData>& data)
{
    if (!data)
        throw std::invalid_argument("a PlayerData was expected, none came");
    return *data;
}

void SkillPlayer::Describe(ClassRecord<SkillPlayer>& c)
{
    c.Parent<SkillPlayerEntity>();
    c.Constructor<std::shared_ptr<PlayerData>, Transform*>();
    c.Property("m_curSkillData", [](SkillPlayer& self) { return self.m_curSkillData; });
    c.Property("m_skillStartTime", &SkillPlayer::m_skillStartTime);
    c.Property("m_curSkillIndex", &SkillPlayer::m_curSkillIndex);
    c.Property("m_nextSkillIndex", &SkillPlayer::m_nextSkillIndex);
    c.Property("m_nextSkillId", &SkillPlayer::m_nextSkillId);
    c.Method("GetIdleAnimationName", &SkillPlayer::GetIdleAnimationName);
    c.Method("GetRunAnimationName", &SkillPlayer::GetRunAnimationName);
    c.Method("SetSkillDatas", &SkillPlayer::SetSkillDatas);
    c.Method("GetSkillId", &SkillPlayer::GetSkillId);
    c.Method("UseSkill", &SkillPlayer::UseSkill);
    c.Method("UseSkillInner", &SkillPlayer::UseSkillInner);
    c.Method("UseSkillImmediately", &SkillPlayer::UseSkillImmediately);
    c.Method("CalculateTargets", &SkillPlayer::CalculateTargets);
    c.Method("SkillMove", &SkillPlayer::SkillMove);
    c.Method("SkillMoveToDest", &SkillPlayer::SkillMoveToDest);
    c.Method("SkillMoveToTarget", &SkillPlayer::SkillMoveToTarget);
}

// The base is built first, so null data throws before `data->Skills` is read. The pointer to the
// list shares ownership of the whole PlayerData: it keeps that alive and sees later edits of its
// skills, until SetSkillDatas puts a separate list in its place.
SkillPlayer::SkillPlayer(const std::shared_ptr<PlayerData>& data, Transform* parent)
    : SkillPlayerEntity(RequirePlayerData(data).Prefab, parent), m_skillDatas(data, &data->Skills), m_runName(data->Run)
{
    m_fsmSytem.AddState(std::make_unique<MoveState>(*this));
    m_fsmSytem.AddState(std::make_unique<SkillState>(*this));
    m_fsmSytem.AddState(std::make_unique<IdleState>(*this));
    m_fsmSytem.AddState(std::make_unique<BeAttackedState>(*this));
    m_fsmSytem.SetCurState(FsmStateType::Idle);
}

void SkillPlayer::Update()
{
    SkillPlayerEntity::Update();
    // UseSkill queues after its check for a current skill, which the dereference here relies on.
    // The queue is emptied before the call, so an id without a record is logged once and not again
    // in each frame.
    if (m_nextSkillId != 0 && Time::Now() >= m_skillStartTime + ToSeconds(m_curSkillData->cast_stiff_time))
        UseSkillInner(std::exchange(m_nextSkillId, 0), std::exchange(m_nextSkillIndex, 0));
}

std::string SkillPlayer::ActionOfBuffs(std::string SkillBuffData::*field, const std::string& own) const
{
    // Goes from the newest buff to the oldest, so the last one to come that names an action wins.
    for (auto buff = m_buffs.rbegin(); buff != m_buffs.rend(); ++buff) {
        if (!(buff->data.*field).empty())
            return buff->data.*field;
    }
    return own;
}

void SkillPlayer::PlayLoop(const std::string& action)
{
    if (entities::ActionComponent* actions = Actions())
        actions->PlayAnimationWithBlend(action, 0, 0);
}

int SkillPlayer::GetSkillId(int index) const
{
    return index >= 0 && index < std::ssize(*m_skillDatas) ? (*m_skillDatas)[static_cast<std::size_t>(index)] : 0;
}

// Times count from the start of the current skill. With a swing of 0.3 s, a stiff time of 0.8 s
// and a next_skill_time of 1.5 s: at 0.2 s another button breaks in and the same one is ignored;
// at 0.5 s the press is queued until 0.8 s; at 1 s the same button starts the follow-up, and at
// 1.6 s its own skill again.
void SkillPlayer::UseSkill(int index)
{
    int id = GetSkillId(index);
    if (id == 0)
        return Log::Error("skillid = 0");
    if (!m_curSkillData)
        return UseSkillInner(id, index);

    const SkillData& current = *m_curSkillData;
    const float elapsed = Time::Now() - m_skillStartTime;
    const bool sameButton = index == m_curSkillIndex;
    const bool hasFollowUp = sameButton && current.next_skill != 0;
    if (elapsed < ToSeconds(current.cast_swing_time)) {
        if (!sameButton)
            UseSkillInner(id, index);
    } else if (elapsed < ToSeconds(current.cast_stiff_time)) {
        m_nextSkillIndex = index;
        id = hasFollowUp ? current.next_skill : id;
        // A press that would repeat the running record puts no id in the queue.
        if (id != current.id)
            m_nextSkillId = id;
    } else {
        UseSkillInner(hasFollowUp && elapsed <= ToSeconds(current.next_skill_time) ? current.next_skill : id, index);
    }
}

void SkillPlayer::UseSkillInner(int id, int index)
{
    const SkillPlayDataMgr& tables = SkillPlayDataMgr::Instance();
    std::shared_ptr<SkillData> data = tables.GetSkillData<SkillData>(id);
    if (!data)
        return Log::Error("skillid = 0");
    // A substitute is followed one step: its own next_change_skill isn't looked at.
    if (const int substitute = data->next_change_skill; substitute != 0) {
        data = tables.GetSkillData<SkillData>(substitute);
        if (!data)
            return Log::Error("next_change_skill = " + ToText(substitute) + ", data = null");
    }

    // shared_from_this needs an actor that is already held by a shared_ptr, so this can't run from
    // the constructor.
    if (data->target_type == SkillData::TargetsItself)
        return UseSkillImmediately(*data, {shared_from_this()}, index);
    // The range is tested with the old heading, and the turn comes after it. It must come before
    // UseSkillImmediately, because the skill's moves follow the forward axis.
    const Actors targets = CalculateTargets(*data);
    if (!targets.empty())
        Face(targets.front()->GetPos() - GetPos());
    UseSkillImmediately(*data, targets, index);
}

void SkillPlayer::UseSkillImmediately(const SkillData& data, const Actors& targets, int index)
{
    OnFsmEvent(FsmSkillEvent(data, targets));
    SkillMove(data, targets.empty() ? nullptr : dynamic_cast<SkillPlayer*>(targets.front().get()));
    // A copy, so the timing of later presses doesn't depend on the table's record, which
    // AddRecords may replace.
    m_curSkillData = data;
    m_curSkillIndex = index;
    m_skillStartTime = Time::Now();
    AddLogicEntries(data, targets);
}

void SkillPlayer::AddLogicEntries(const SkillData& data, const Actors& targets)
{
    SkillConditionMgr& conditions = SkillConditionMgr::Instance();
    const auto self = std::static_pointer_cast<SkillPlayerEntity>(shared_from_this());
    for (const SkillLogicData& logic : data.logic_datas) {
        // An id of 0 ends the list; entries behind it are not read.
        if (logic.logic_id_ == 0)
            break;
        // A summon is entered once and without a target, even if the skill hit nobody. A condition
        // is entered once for each target that is a SkillPlayerEntity, so without targets it has
        // no effect.
        if (logic.logic_type_ == SkillLogicData::Summon)
            conditions.AddSkillCondition(self, nullptr, logic, data.base_pos);
        if (logic.logic_type_ != SkillLogicData::Condition)
            continue;
        for (const Actor& target : targets) {
            if (auto entity = std::dynamic_pointer_cast<SkillPlayerEntity>(target))
                conditions.AddSkillCondition(self, std::move(entity), logic, data.base_pos);
        }
    }
}

// Candidates are the monsters, whoever uses the skill. With monsters in range at 5 and 3 units,
// another outside it at 4 but within lock_target_distance, and a lock_max_count of 2, the result
// is those at 3 and 5: range goes before nearness.
Actors SkillPlayer::CalculateTargets(const SkillData& data) const
{
    const SkillRange range{data.range_type, data.range_para1, data.range_para2, GetPos(), GetForward()};
    const auto distanceTo = [&](const Actor& monster) { return Distance(monster->GetPos(), range.base); };
    Actors inRange, locked;
    for (const auto& monster : SkillPlayerMgr::Instance().GetMonsters()) {
        if (monster->IsGone())
            continue;
        if (range.Holds(monster->GetPos()))
            inRange.push_back(monster);
        else if (distanceTo(monster) < data.lock_target_distance)
            locked.push_back(monster);
    }
    std::ranges::sort(inRange, {}, distanceTo);
    std::ranges::sort(locked, {}, distanceTo);
    inRange.insert(inRange.end(), locked.begin(), locked.end());
    // A negative count is raised to 0 before the cast, which would otherwise make it huge and lift
    // the limit.
    inRange.resize(std::min(inRange.size(), static_cast<std::size_t>(std::max(data.lock_max_count, 0))));
    return inRange;
}

void SkillPlayer::SkillMove(const SkillData& data, const SkillPlayer* target)
{
    for (const SkillMoveData& move : data.move_datas) {
        const float delay = ToSeconds(move.move_point), time = ToSeconds(move.move_time);
        // Type 0 ends the list, while a type that isn't handled below is skipped. The moves start
        // side by side, each with its own delay.
        if (move.move_type == 0)
            break;
        if (move.move_type == 8 || move.move_type == 25)
            SkillMoveToDest(delay, move.move_distance, time);
        else if (move.move_type == 9 || move.move_type == 26)
            SkillMoveToTarget(delay, move.move_distance, move.adjust_distance, time, target);
    }
}

void SkillPlayer::SkillMoveToDest(float delay, float distance, float time)
{
    StartMove(GetForward() * distance, delay, time);
}

void SkillPlayer::SkillMoveToTarget(float delay, float distance, float adjust, float time, const SkillPlayer* target)
{
    if (!target || target->IsGone())
        return SkillMoveToDest(delay, distance, time);
    // The distance to the target, changed by `adjust` and capped by `distance`: a target 6 units
    // away with an adjust of -1 gives 5, or 4 if `distance` is 4. At 1 unit and an adjust of -2
    // the result is below 0, and the actor stays put instead of moving backwards.
    const float wanted = Distance(target->GetPos(), GetPos()) + adjust;
    if (wanted >= 0)
        SkillMoveToDest(delay, std::min(wanted, distance), time);
}

}   // namespace skills::sandbox
