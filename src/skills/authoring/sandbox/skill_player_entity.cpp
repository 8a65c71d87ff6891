/*
 * Gives an actor its state machine, buffs, moves and timelines. Buff changes are stored first and
 * then sent to the machine as events. Steps from Move go through one lasting SkillMove component,
 * while knock-backs and skill moves each get a further one from StartMove. Timelines are loaded by
 * name and put on the model, and DestroyTimeline ends them and resets the model's place.
 */
#include "skills/authoring/sandbox/skill_player_entity.h"

#include "engine/core/log.h"
#include "skills/authoring/sandbox/states.h"
#include "skills/authoring/skill_helper.h"
#include "skills/authoring/usable_numbers.h"

namespace skills::sandbox {

void SkillPlayerEntity::Describe(ClassRecord<SkillPlayerEntity>& c)
{
    c.Parent<PlayerEntity>();
    c.Constructor<std::string, Transform*>();
    c.Method("PlayAnimationIdle", &SkillPlayerEntity::PlayAnimationIdle);
    c.Method("PlayAnimationRun", &SkillPlayerEntity::PlayAnimationRun);
    c.Method("ChangeState", &SkillPlayerEntity::ChangeState);
    c.Method("OnFsmEvent", [](SkillPlayerEntity& self, FsmEvent& event) { self.OnFsmEvent(event); });
    c.Method("GetCurSteteType", &SkillPlayerEntity::GetCurSteteType);
    c.Method("BuffChange", &SkillPlayerEntity::BuffChange);
    c.Method("GetBuffEffectList", &SkillPlayerEntity::GetBuffEffectList);
    c.Method("Move", &SkillPlayerEntity::Move);
    c.Method("BeAttackedMove", &SkillPlayerEntity::BeAttackedMove);
    c.Method("GeTransform", &SkillPlayerEntity::GeTransform);
}

SkillPlayerEntity::SkillPlayerEntity(std::string name, Transform* parent) : PlayerEntity(std::move(name))
{
    // Set before the check for a model, so an actor without one still handles buff events.
    m_fsmSytem.SetGlobalState(std::make_unique<BuffState>(*this));
    if (Transform* model = GeTransform()) {
        model->SetParent(parent, false);
        model->SetLocalScale(Vector3::One());
        Reset();
        m_playerMove = &model->Object().Add<SkillMove>();
    }
}

void SkillPlayerEntity::Update()
{
    PlayerEntity::Update();
    m_fsmSytem.Update();
}

std::optional<FsmStateType> SkillPlayerEntity::GetCurSteteType() const
{
    const FsmState* state = m_fsmSytem.GetCurState();
    return state ? std::optional(state->GetFsmSteteType()) : std::nullopt;
}

void SkillPlayerEntity::BuffChange(int id, const SkillBuffData& data, BuffChangeType type)
{
    // Adding an id that is already there replaces the buff and puts it at the end, where it counts
    // as the newest. A type other than Add just removes it.
    std::erase_if(m_buffs, [&](const Buff& buff) { return buff.id == id; });
    if (type == BuffChangeType::Add)
        m_buffs.push_back({id, data});
    // Sent after the list has changed, so states that ask for the buffs' effects or actions get
    // the new ones.
    OnFsmEvent(FsmBuffEvent(data, type));
}

std::vector<std::string> SkillPlayerEntity::GetBuffEffectList() const
{
    std::vector<std::string> effects;
    for (const Buff& buff : m_buffs) {
        // An empty name is listed like the others; PlayTimeline gives null for it.
        if (std::ranges::count(effects, buff.data.buff_effect) == 0)
            effects.push_back(buff.data.buff_effect);
    }
    return effects;
}

void SkillPlayerEntity::Face(const Vector3& direction)
{
    if (Transform* model = GeTransform(); model && IsUsable(direction))
        model->SetRotation(Quaternion::LookRotation(direction, Vector3::Up(), model->Rotation()));
}

void SkillPlayerEntity::Move(const Vector3& velocity)
{
    Face(velocity);
    if (m_playerMove && !IsGone())
        m_playerMove->PlayJoystickMove(velocity);
}

void SkillPlayerEntity::BeAttackedMove(const Vector3& direction, float distance, float time)
{
    // The length of `direction` scales the way. With length 1, a distance of 2 and 500 ms it is 2
    // units in 0.5 s, a velocity of 4.
    StartMove(direction * distance, 0, ToSeconds(time));
}

void SkillPlayerEntity::StartMove(const Vector3& way, float delay, float time)
{
    // The check of `time` also guards the division. The destination is reckoned from the position
    // at this call, not from where the actor stands when the delay is over.
    if (Model() && time > 0)
        Model()->Add<SkillMove>().PlaySkillMove(delay, time, way / time, GetPos() + way);
}

std::shared_ptr<SkillActEntityData> SkillPlayerEntity::GetActEntityData(const std::string& name)
{
    std::shared_ptr<SkillActEntityData> data;
    if (!name.empty())
        RunLogged([&] { data = SkillHelper::LoadFileFormDefaultPath(name); });
    return data;
}

SkillActEntity* SkillPlayerEntity::PlayTimeline(const std::string& name, const Actors& targets)
{
    const auto data = GetActEntityData(name);
    SkillActEntity* timeline = data ? AttachTimeline(*data) : nullptr;
    if (timeline) {
        // Targets are set before Play, so they are known when the first act starts.
        timeline->SetTarget(targets);
        timeline->Play(0, 3);
    }
    return timeline;
}

void UndoMoves(const SkillActEntity& timeline)
{
    if (std::ranges::any_of(timeline.GetSkillActs(), [](auto& act) { return act->ActType == SkillActType::Move; }))
        timeline.Transform().SetLocalPosition({});
}

void DestroyTimeline(Handle<SkillActEntity>& timeline)
{
    // The handle is cleared first, so a second call finds nothing to do. The moves are undone
    // while the timeline still exists, since its acts tell whether there were any.
    if (SkillActEntity* ended = std::exchange(timeline, nullptr).Get()) {
        UndoMoves(*ended);
        ended->Destroy();
    }
}

}   // namespace skills::sandbox
