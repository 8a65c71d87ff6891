/*
 * Shows effects on the actor, the screen, the ground, in flight and as lines. Most of these acts
 * follow one pattern: Trigger removes the copies of an earlier run, MakeCopy makes a new one, and
 * a component added to it (ActorEffect, FlyEffect or LineEffect) is given its data by Init and
 * then drives it. The targets in m_targets are looked up at the trigger, by index and bind point
 * name. The following effect stands apart: it instantiates its own template under a bind point
 * that trails the actor.
 */
#include "skills/authoring/acts/effect_acts.h"

#include "skills/authoring/usable_numbers.h"
#include "skills/warnings/fx_tween_projector_man.h"

namespace skills {

namespace {

// Null if the index is out of range, the target is empty or it has no such bind point. Callers
// rely on the range check for indices that have wrapped around.
Transform* BindPointOf(const Actors& targets, std::size_t index, const std::string& name)
{
    return index < targets.size() && targets[index] ? targets[index]->GetPlayerBindPoint(name) : nullptr;
}

}   // namespace

void SkillActActorEffect::Describe(ClassRecord<SkillActActorEffect>& c)
{
    c.Parent<PlaceholderAct>();
    c.Method("SetBindPoint", &SkillActActorEffect::SetBindPoint);
    c.Method("CreateActorEffect", &SkillActActorEffect::CreateActorEffect);
}

void SkillActActorEffect::Update(float time)
{
    // In a freeze the act's own time stands still too, so it can't trigger meanwhile.
    if (!m_pause)
        SkillActComponent::Update(time);
}

void SkillActActorEffect::Trigger()
{
    DestroyCopies();
    CreateActorEffect();
    if (m_effect) {
        // The component is new and knows nothing of a speed set on the act earlier.
        m_effect->SetSpeed(m_speed);
        m_effect->Play(m_effectLevel);
    }
}

void SkillActActorEffect::Pause(bool pause)
{
    SkillActComponent::Pause(pause);
    // Speed 0 also keeps the effect from ageing. Afterwards it returns to the act's speed, which
    // need not be 1.
    if (m_effect)
        m_effect->SetSpeed(pause ? 0 : m_speed);
}

void SkillActActorEffect::Stop()
{
    if (m_pause)
        Pause(false);   // an effect that plays on would never end
    // Without SyncDestroy the copy outlives the act's end and finishes by its own life time.
    if (Data->SyncDestroy) {
        DestroyCopies();
        m_effect = nullptr;
    }
}

void SkillActActorEffect::SetLocalTime(float time)
{
    // The copy is made at the first call and then posed anew at each later one.
    if (!m_effect)
        CreateActorEffect();
    // With a TriggerTime of 1.5, time 2 shows the effect 0.5 seconds after its start; time 1 stops
    // it.
    if (m_effect)
        time >= TriggerTime ? m_effect->Simulate(time - TriggerTime) : m_effect->Stop();
}

void SkillActActorEffect::CreateActorEffect()
{
    GameObject* copy = MakeCopy(true);
    m_effect = copy ? &copy->Add<ActorEffect>() : nullptr;
    if (!copy)
        return;
    // Detached only after MakeCopy has placed it, so it stays where it appeared and no longer
    // moves with the actor.
    if (!Data->AttachToActor)
        copy->Transform().SetParent(nullptr);
    m_effect->Init(Effect().LifeTime, Data->SyncDestroy);
}

void SkillActScreenEffect::Describe(ClassRecord<SkillActScreenEffect>& c)
{
    c.Parent<PlaceholderAct>();
    c.Method("CreateActorEffect", &SkillActScreenEffect::CreateActorEffect);
}

void SkillActScreenEffect::Trigger()
{
    DestroyCopies();
    if (ActorEffect* effect = CreateActorEffect())
        effect->Play(m_effectLevel);
}

void SkillActScreenEffect::Stop()
{
    SkillActComponent::Stop();
    // Done whatever SyncDestroy says; here that flag only decides whether the life time may end
    // the effect sooner.
    DestroyCopies();
}

ActorEffect* SkillActScreenEffect::CreateActorEffect()
{
    GameObject* copy = MakeCopy(false);
    if (!copy)
        return nullptr;
    ActorEffect& effect = copy->Add<ActorEffect>();
    effect.Init(Effect().LifeTime, Data->SyncDestroy);
    return &effect;
}

void SkillActFlyEffect::Describe(ClassRecord<SkillActFlyEffect>& c)
{
    c.Parent<PlaceholderAct>();
    c.Method("SetBindPoint", &SkillActFlyEffect::SetBindPoint);
}

void SkillActFlyEffect::Trigger()
{
    DestroyCopies();
    GameObject* copy = m_player->IsGone() ? nullptr : MakeCopy(true);
    // Asked again after the copy is made, since Init needs the model.
    if (!copy || m_player->IsGone())
        return;
    // AttackIndex 1 becomes index 0. An AttackIndex of 0 wraps to the largest size_t, which
    // BindPointOf answers with null, and the flight goes to DefaultPoint.
    Transform* target = BindPointOf(m_targets, static_cast<std::size_t>(Data->AttackIndex) - 1, Data->TargetPoint);
    std::vector<Vector3> bends = Data->ReferencePoints;
    std::erase_if(bends, std::not_fn(IsUsable));
    copy->Add<FlyEffect>().Init(*m_player->Model(), target ? &target->Object() : nullptr, UsableOr(Data->DefaultPoint),
                                bends, Effect().LifeTime, Data->Pow);
    ApplyEffectLevel(*copy);
}

void SkillActLine::Describe(ClassRecord<SkillActLine>& c)
{
    c.Parent<PlaceholderAct>();
    c.Method("SetBindPoint", &SkillActLine::SetBindPoint);
}

void SkillActLine::Trigger()
{
    using Type = Record::SkillLineType;
    DestroyCopies();
    const Type type = Data->LineType;
    // The first line takes its offset from TempInstance, so without one no line is drawn. The
    // range check keeps out numbers from the data that are no line type.
    if (!TempInstance.Instance || type < Type::None || type > Type::Chain)
        return;
    const auto target = [&](std::size_t index) { return BindPointOf(m_targets, index, Data->TargetPoint); };
    CreateLine(m_player->GetPlayerBindPoint(Effect().BindPoint), target(0),
               TempInstance.Instance->Transform().LocalPosition());
    // With targets A, B and C, Ejection adds A to B and A to C, Chain adds A to B and B to C, and
    // None adds nothing to the first line.
    for (std::size_t i = 1; type != Type::None && i < m_targets.size(); ++i)
        CreateLine(target(type == Type::Chain ? i - 1 : 0), target(i), {});
}

void SkillActLine::CreateLine(Handle<Transform> start, Handle<Transform> end, const Vector3& offset)
{
    // A line lacking either end is skipped and the others still appear. In a chain A, B, C without
    // B's bind point, both added lines fall away.
    if (GameObject* copy = start && end ? MakeCopy(true) : nullptr) {
        copy->Add<LineEffect>().Init(start.Get(), end.Get(), Effect().LifeTime, offset);
        ApplyEffectLevel(*copy);
    }
}

void SkillActAreaWarning::Describe(ClassRecord<SkillActAreaWarning>& c)
{
    c.Parent<PlaceholderAct>();
    c.Method("LoadPrefab", &SkillActAreaWarning::LoadPrefab);
}

SkillActAreaWarning::SkillActAreaWarning(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player))
{
    // The order matters: CreateTempInstance uses the Prefab that LoadPrefab sets.
    LoadPrefab();
    CreateTempInstance();
}

void SkillActAreaWarning::LoadPrefab()
{
    // By SkillActAreaWarningType.
    static constexpr const char* names[] = {"",
                                            "project_waring_box",
                                            "project_waring_360",
                                            "project_waring_45",
                                            "project_waring_90",
                                            "project_waring_135",
                                            "project_waring_180"};
    const auto index = static_cast<std::size_t>(Data->AreaWarningType);
    // A number beyond the table is treated like Null. A negative one becomes a huge index in the
    // cast and ends up there too.
    Prefab = EffectTemplate::Load(index < std::size(names) ? names[index] : "");
}

void SkillActAreaWarning::CreateTempInstance()
{
    TempInstance.CreateTempInstance(Prefab, *m_player, Data->Offset, Data->Rotation);
}

void SkillActAreaWarning::Trigger()
{
    DestroyCopies();
    GameObject* copy = MakeCopy(false);
    // A template without the projector component can't be shaped, so its copy is removed again
    // instead of being shown at a wrong size.
    if (!copy || !Shape(*copy))
        return DestroyCopies();
    ActorEffect& effect = copy->Add<ActorEffect>();
    // Passing false lets the warning end by its own Time, even if the timeline runs on. A Time of
    // 0 or less lasts until Stop.
    effect.Init(Data->Time, false);
    effect.Play(m_effectLevel);
}

bool SkillActAreaWarning::Shape(GameObject& copy) const
{
    constexpr float projectorHeight = 20;
    auto* warning = copy.Get<FXTweenProjectorMan>();
    if (!warning)
        return false;
    const Vector3 size = UsableOr(Data->Scale);
    warning->SetPosition(copy.Position(), projectorHeight);
    // A Scale of (2, 5) gives a rectangle 2 wide and 5 long, but a circle of radius 2. The fans
    // take the same call as the circle and differ from it only by the template chosen in
    // LoadPrefab.
    if (Data->AreaWarningType == Record::SkillActAreaWarningType::Rect)
        warning->SetFxSize(size.x, size.y, 0, 0, 0, false);
    else
        warning->SetFxRadius(size.x, 360, 1, 0, false);
    return true;
}

void SkillActAreaWarning::Stop()
{
    SkillActComponent::Stop();
    DestroyCopies();
}

SkillActRecord SkillActAreaWarning::GetActDataBase()
{
    if (!Prefab)
        return nullptr;
    TempInstance.SetPosition(*m_player, Data->Offset, Data->Rotation);
    return Saved(Data);
}

SkillActFollowingEffect::SkillActFollowingEffect(std::shared_ptr<Record> record, Actor player)
    : ActOf(std::move(record), std::move(player)), Prefab(EffectTemplate::Load(Data->EffectName))
{
    // Moves the bind point itself, already at construction; Trigger and GetActDataBase later read
    // the offset back from there.
    if (Transform* bindPoint = BindPoint())
        bindPoint->SetLocalPosition(UsableOr(Data->Offset));
}

void SkillActFollowingEffect::Trigger()
{
    // Removes the effect of an earlier run, which would otherwise stay behind when m_fx is
    // overwritten.
    Stop();
    const Handle<Transform> bindPoint = BindPoint();
    if (!bindPoint || !Prefab)
        return;
    m_fx = &Instantiate(*Prefab.object, &bindPoint->Object());
    if (!m_fx || m_player->IsGone())
        return;
    // The effect sits exactly on the bind point, whatever placement its template has; all movement
    // comes from the point.
    m_fx->Transform().SetLocalPosition({});
    m_fx->Transform().SetLocalRotation(Quaternion::Identity());
    m_fx->Transform().SetLocalScale(Vector3::One());

    // The bind point may have been moved since construction, so its present place becomes the
    // offset to follow at.
    Data->Offset = bindPoint->LocalPosition();
    // Stop only disables the follower and leaves it on the bind point, so another Trigger finds it
    // there and adds no second one.
    m_following = &bindPoint->Object().GetOrAdd<effects::FxFollowingTarget>();
    m_following->Init(&m_player->Model()->Transform(), Data->Distance, Data->Speed, Data->Offset);
}

void SkillActFollowingEffect::Stop()
{
    SkillActComponent::Stop();
    engine::Destroy(std::exchange(m_fx, nullptr).Get());
    if (m_following)
        m_following->SetEnabled(false);
}

SkillActRecord SkillActFollowingEffect::GetActDataBase()
{
    const Transform* bindPoint = BindPoint();
    if (!Prefab || !bindPoint)
        return nullptr;
    // Updates the act's own record before saving, so the offset saved is the bind point's place at
    // this moment.
    Data->EffectName = Prefab.name;
    Data->Offset = bindPoint->LocalPosition();
    return Saved(Data);
}

}   // namespace skills
