#pragma once

#include "skills/authoring/player_entity.h"
#include "skills/authoring/skill_act_data.h"

namespace skills {

enum class SkillActEventType
{
    Pause
};

/// What one act tells all acts of its timeline.
struct SkillActEventBase
{
    static void Describe(ClassRecord<SkillActEventBase>& c) { c.Property("EventType", &SkillActEventBase::EventType); }

    virtual ~SkillActEventBase() = default;

    SkillActEventType EventType = SkillActEventType::Pause;
};

struct SkillActPauseEvent final : SkillActEventBase
{
    static void Describe(ClassRecord<SkillActPauseEvent>& c);

    explicit SkillActPauseEvent(bool pause) : Pause(pause) {}

    bool Pause;   // true freezes, false resumes
};

/// One act of a timeline at work. It fires once in a run, in the first Update whose time has reached its own.
class SkillActComponent
{
public:
    static void Describe(ClassRecord<SkillActComponent>& c);

    using Broadcast = std::function<void(const SkillActEventBase&)>;

    SkillActComponent(const SkillActComponent&) = delete;
    SkillActComponent& operator=(const SkillActComponent&) = delete;
    virtual ~SkillActComponent() = default;

    /// Only kinds that say so stand still in a freeze.
    virtual void Pause(bool pause) { m_pause = pause; }
    /// `time`: seconds on the timeline.
    virtual void Update(float time);
    virtual void Trigger() {}
    /// Releases the scene objects that it has made.
    virtual void Destroy() {}
    /// Ends a run; the act may be played again.
    virtual void Stop() { m_pause = false; }
    /// For editors: shows how things are at that time, without playing.
    virtual void SetLocalTime(float /*time*/) {}
    /// Its record, brought up to date with what an editor has changed. Null for an act whose asset is missing.
    virtual SkillActRecord GetActDataBase() = 0;
    virtual void OnEvent(const SkillActEventBase& event);

    void RegisterEvent(Broadcast sendEvent) { m_sendEvent = std::move(sendEvent); }
    /// Lets it fire again. The timeline counts the delay.
    void Play(float /*delay*/) { m_trigger = false; }
    void SetTarget(Actors targets) { m_targets = std::move(targets); }
    void SetSpeed(float speed) { m_speed = speed; }
    void SetEffectLevel(int level) { m_effectLevel = level; }

    float TriggerTime;   // seconds
    const SkillActType ActType;

protected:
    SkillActComponent(const SkillActDataBase& record, Actor player);

    /// Writes the trigger time back into the record, and returns that.
    SkillActRecord Saved(SkillActRecord record) const;

    const Actor m_player;   // never null: without an actor, one that has no model
    Actors m_targets;       // may hold nulls
    Broadcast m_sendEvent;
    float m_localTime = 0;
    float m_speed = 1;
    int m_effectLevel = 3;    // 1 low, 2 normal, 3 high
    bool m_trigger = false;   // has fired in this run
    bool m_pause = false;
};

/// An act that keeps its record, and saves it with no other change than the trigger time.
template <class R, class Base = SkillActComponent>
class ActOf : public Base
{
public:
    using Record = R;

    ActOf(std::shared_ptr<R> record, Actor player) : Base(*record, std::move(player)), Data(std::move(record)) {}

    SkillActRecord GetActDataBase() override { return this->Saved(Data); }

    const std::shared_ptr<R> Data;
};

}   // namespace skills
