/*
 * Carries out what a skill leaves behind: timed logic entries, and the buffs that they or auras
 * give. SkillConditionMgr::Update takes each due entry out of its list and triggers it, which hits
 * and buffs monsters or summons an object. It then updates the buffs, where an aura may add
 * further buffs to the same list. Actors are held by shared pointers, so they can outlast their
 * removal from the scene; that is why IsGone is asked before they are used.
 */
#include "skills/authoring/sandbox/skill_condition_mgr.h"

#include "engine/core/frame.h"
#include "skills/authoring/sandbox/skill_play_data_mgr.h"
#include "skills/authoring/sandbox/skill_player_mgr.h"
#include "skills/authoring/sandbox/skill_summoned.h"

namespace skills::sandbox {

namespace {

// Stands for a time that isn't reached.
constexpr float never = std::numeric_limits<float>::max();

// When the lookup finds no record, AddSkillBuff receives null and adds nothing.
void GiveBuff(const SandboxActor& caster, const SandboxActor& target, int id)
{
    SkillConditionMgr::Instance().AddSkillBuff(caster, target,
                                               SkillPlayDataMgr::Instance().GetSkillData<SkillBuffData>(id));
}

}   // namespace

// Members are initialized in the order of their declaration, so m_targetPos can read m_target,
// which is set before it; the parameter has been moved from by then. Used at 10 s with a
// logic_time_ of 500, the entry is due at 10.5 s.
SkillLogic::SkillLogic(SandboxActor caster, SandboxActor target, const SkillLogicData& data, EBaseAreaType type)
    : TriggerTime(Time::Now() + ToSeconds(data.logic_time_)), m_caster(std::move(caster)), m_target(std::move(target)),
      m_targetPos(m_target ? m_target->GetPos() : Vector3()), m_data(data), m_type(type)
{}

void SkillLogic::Trigger()
{
    if (m_caster->IsGone() || (m_target && m_target->IsGone()))
        return;
    if (m_data.logic_type_ == SkillLogicData::Summon)
        CreateSummoned();
    else if (m_data.logic_type_ == SkillLogicData::Condition)
        TriggerCondition();
}

// Range and direction are taken from the player, not from m_caster, and at the time of the
// trigger.
void SkillLogic::TriggerCondition()
{
    const SkillPlayerMgr& actors = SkillPlayerMgr::Instance();
    const auto player = actors.GetPlayer();
    const auto condition = SkillPlayDataMgr::Instance().GetSkillData<SkillConditionData>(m_data.logic_id_);
    if (!player || !condition)
        return;
    if (m_type == EBaseAreaType::EBaseAreaType_None) {
        if (m_target)
            TriggerHitOrBuff(m_target, *condition);
        return;
    }

    const SkillRange range{.shape = condition->range_type,
                           .para1 = condition->range_para1,
                           .para2 = condition->range_para2,
                           .base = BasePoint(*player),
                           .forward = player->GetForward(),
                           .offset = {condition->range_offset_x, 0, condition->range_offset_z},
                           .offsetAngle = condition->range_angle};
    // Walks a copy of the list, and copies each pointer too, so that a script which changes the
    // list neither breaks the loop nor frees the monster being hit. IsGone is asked anew for each,
    // as an earlier hit may have removed it.
    for (const SandboxActor monster : std::vector(actors.GetMonsters())) {   // a hit may call scripts
        if (!monster->IsGone() && range.Holds(monster->GetPos()))
            TriggerHitOrBuff(monster, *condition);
    }
}

Vector3 SkillLogic::BasePoint(const SkillPlayer& player) const
{
    switch (m_type) {
    case EBaseAreaType::EBaseAreaType_Self:
        return player.GetPos();
    case EBaseAreaType::EBaseAreaType_Pos:
        return m_targetPos;
    case EBaseAreaType::EBaseAreaType_Entity:
        return m_target ? m_target->GetPos() : Vector3();
    default:
        return {};
    }
}

void SkillLogic::TriggerHitOrBuff(const SandboxActor& target, const SkillConditionData& condition)
{
    // One value other than 0 is enough, and several still cause a single reaction. The buffs below
    // don't depend on it.
    if (std::ranges::any_of(condition.hit_effect_, [](int effect) { return effect != 0; }))
        target->OnFsmEvent(FsmBeAttackedEvent(condition.hit_data, m_caster->GetForward()));
    for (const int id : condition.hit_buff)
        GiveBuff(m_caster, target, id);
}

void SkillLogic::CreateSummoned()
{
    const auto data = SkillPlayDataMgr::Instance().GetSkillData<SkillSummonedData>(m_data.logic_id_);
    if (const Transform* caster = m_caster->GeTransform(); caster && data)
        SkillPlayerMgr::Instance().CreateSummoned(*caster, *data);
}

// Reads the record at once, so it must not be null; AddSkillBuff turns null away first. Created at
// 10 s with a delay_time of 1000 and an exist_time of 5000, the buff is put on at 11 s and ends at
// 15 s.
SkillBuff::SkillBuff(SandboxActor caster, SandboxActor target, std::shared_ptr<const SkillBuffData> data)
    : Id(m_buffId++), m_caster(std::move(caster)), m_target(std::move(target)), m_data(std::move(data))
{
    const float now = Time::Now();
    const float lifeTime = ToSeconds(m_data->exist_time);
    m_triggerTime = now + ToSeconds(m_data->delay_time);
    m_endTime = lifeTime < 0 ? never : now + lifeTime;
    // An exist_time of 6000 with a period_num of 4 ticks every 1.5 s.
    m_interval = m_data->period_num >= 1 ? lifeTime / static_cast<float>(m_data->period_num)
                                         : ToSeconds(m_data->period_tick_time);
    // The first tick comes with the first update, not one interval later.
    m_nextTime = now;
}

// An aura needs its caster for the position from which it measures. Other buffs can do without a
// summoned caster, but not without another kind.
bool SkillBuff::HasLostAnActor() const
{
    const bool needsCaster = IsAura() || !dynamic_cast<SkillSummoned*>(m_caster.get());
    return (needsCaster && m_caster->IsGone()) || (m_target && m_target->IsGone());
}

void SkillBuff::Update()
{
    if (HasLostAnActor())
        return End();
    const float now = Time::Now();
    if (m_target && now >= m_triggerTime) {
        // Makes sure that the buff is put on only once.
        m_triggerTime = never;
        m_target->BuffChange(Id, *m_data, BuffChangeType::Add);
    }
    if (IsAura())
        UpdateAura(now);
    // Without a target m_endTime has no effect, and the buff runs on until its owner sets Finish.
    if (m_target && now >= m_endTime)
        End();
}

void SkillBuff::UpdateAura(float now)
{
    // The previous targets are kept to tell who has just come in; swapping reuses the memory of
    // both lists.
    std::swap(m_curTargets, m_lastTargets);
    m_curTargets.clear();
    if (m_data->hit_data.effect_target == ConditionTargetType::ConditionTargetTypeEnemy) {
        for (const auto& monster : SkillPlayerMgr::Instance().GetMonsters()) {
            if (!monster->IsGone() && Distance(monster->GetPos(), m_caster->GetPos()) < m_data->radius)
                m_curTargets.push_back(monster);
        }
    }

    if (now >= m_nextTime) {
        // Counted from now, not from the planned time: a late frame delays the later ticks, and
        // missed ones aren't made up for.
        m_nextTime = now + m_interval;
        for (const SandboxActor& monster : m_curTargets)
            Hit(monster, m_data->period_buff);
    }
    if (m_data->enter_buff == 0)
        return;
    // A monster that comes in during a tick is hit twice in that update, once with each buff.
    for (const SandboxActor& monster : m_curTargets) {
        if (std::ranges::count(m_lastTargets, monster) == 0)
            Hit(monster, m_data->enter_buff);
    }
}

void SkillBuff::Hit(const SandboxActor& monster, int buffId)
{
    GiveBuff(m_caster, monster, buffId);
    monster->OnFsmEvent(FsmBeAttackedEvent(m_data->hit_data, m_caster->GetForward()));
    Trigger = true;
}

// Only marks the buff and tells the target; SkillConditionMgr::Update removes it from the list
// right afterwards.
void SkillBuff::End()
{
    Finish = true;
    if (m_target)
        m_target->BuffChange(Id, *m_data, BuffChangeType::Remove);
}

SkillConditionMgr& SkillConditionMgr::Instance()
{
    // Created at the first call and never deleted, so it stays usable while other static objects
    // are destroyed at exit.
    static SkillConditionMgr& instance = *new SkillConditionMgr;
    return instance;
}

void SkillConditionMgr::AddSkillCondition(SandboxActor caster, SandboxActor target, const SkillLogicData& data,
                                          EBaseAreaType type)
{
    m_skillLogics.emplace_back(std::move(caster), std::move(target), data, type);
}

std::shared_ptr<SkillBuff> SkillConditionMgr::AddSkillBuff(SandboxActor caster, SandboxActor target,
                                                           std::shared_ptr<const SkillBuffData> data)
{
    if (!data)
        return nullptr;
    return m_skillBuffs.emplace_back(
        std::make_shared<SkillBuff>(std::move(caster), std::move(target), std::move(data)));
}

void SkillConditionMgr::Update()
{
    // By index: both lists grow while they are walked.
    for (std::ptrdiff_t i = std::ssize(m_skillLogics) - 1; i >= 0; --i) {
        const auto place = m_skillLogics.begin() + i;
        if (Time::Now() < place->TriggerTime)
            continue;
        // Moved out and erased before it runs, because Trigger may lead to new entries, and a
        // growing vector would invalidate the place. New entries go to the end, behind the walk,
        // and wait for the next update.
        SkillLogic due = std::move(*place);
        m_skillLogics.erase(place);
        due.Trigger();
    }
    for (std::ptrdiff_t i = std::ssize(m_skillBuffs) - 1; i >= 0; --i) {
        // Refers to the buff itself, not to the list's pointer: Update may append buffs and move
        // the list's storage, while the buff stays where it is.
        SkillBuff& buff = *m_skillBuffs.begin()[i];
        buff.Update();
        if (buff.Finish)
            m_skillBuffs.erase(m_skillBuffs.begin() + i);
    }
}

}   // namespace skills::sandbox
