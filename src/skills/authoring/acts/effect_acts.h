#pragma once

#include "effects/pool/fx_following_target.h"
#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/acts/actor_effect.h"
#include "skills/authoring/acts/placeholder.h"

// Acts that make effect objects. Each firing replaces the objects of the one before.
namespace skills {

/// An effect at a bind point of the actor. It stands still in a freeze.
class SkillActActorEffect final : public BoundEffectAct<SkillActActorEffectData>
{
public:
    static void Describe(ClassRecord<SkillActActorEffect>& c);

    using BoundEffectAct::BoundEffectAct;

    void Update(float time) override;
    void Trigger() override;
    void Pause(bool pause) override;
    void Stop() override;
    void SetLocalTime(float time) override;

    /// Makes the live effect, without playing it.
    void CreateActorEffect();

private:
    Handle<ActorEffect> m_effect;
};

/// An effect that never leaves its parent: a bind point at first, the camera once an editor has rebuilt the placeholder.
class SkillActScreenEffect final : public BoundEffectAct<SkillActScreenEffectData>
{
public:
    static void Describe(ClassRecord<SkillActScreenEffect>& c);

    using BoundEffectAct::BoundEffectAct;

    void Trigger() override;
    void Stop() override;

    void CreateTempInstance() override { TempInstance.CreateCameraTempInstance(Prefab, Effect()); }
    /// Makes the live effect, without playing it.
    ActorEffect* CreateActorEffect();
};

/// An effect that flies to one of the timeline's targets, or to a point before the actor.
class SkillActFlyEffect final : public BoundEffectAct<SkillActFlyEffectData>
{
public:
    static void Describe(ClassRecord<SkillActFlyEffect>& c);

    using BoundEffectAct::BoundEffectAct;

    void Trigger() override;
};

/// Lines from the actor to the timeline's targets.
class SkillActLine final : public BoundEffectAct<SkillActLineData>
{
public:
    static void Describe(ClassRecord<SkillActLine>& c);

    using BoundEffectAct::BoundEffectAct;

    void Trigger() override;

private:
    void CreateLine(Handle<Transform> start, Handle<Transform> end, const Vector3& offset);
};

/// A warning on the ground, where the actor stood when the act was built.
class SkillActAreaWarning final : public ActOf<SkillActAreaWarningData, PlaceholderAct>
{
public:
    static void Describe(ClassRecord<SkillActAreaWarning>& c);

    SkillActAreaWarning(std::shared_ptr<Record> record, Actor player);

    void Trigger() override;
    void Stop() override;
    SkillActRecord GetActDataBase() override;

    /// Finds the template of the record's shape.
    void LoadPrefab();
    void CreateTempInstance() override;

private:
    /// Returns false for a copy that is no warning.
    bool Shape(GameObject& copy) const;
};

/// An effect that trails the actor until the timeline stops.
class SkillActFollowingEffect final : public ActOf<SkillActFollowingEffectData>
{
public:
    SkillActFollowingEffect(std::shared_ptr<Record> record, Actor player);

    void Trigger() override;
    void Stop() override;
    void Destroy() override { Stop(); }
    SkillActRecord GetActDataBase() override;

private:
    Transform* BindPoint() const { return m_player->GetPlayerBindPoint("pa_follow"); }

    EffectTemplate Prefab;
    Handle<effects::FxFollowingTarget> m_following;   // on the bind point
    Handle<GameObject> m_fx;
};

}   // namespace skills
