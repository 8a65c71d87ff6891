#pragma once

#include "skills/authoring/player_entity.h"
#include "skills/authoring/sandbox/records.h"

#include <map>

// The state machine of a sandbox actor. The states themselves are in states.h.
namespace skills::sandbox {

class SkillPlayerEntity;

enum class FsmStateType
{
    Idle,
    Move,
    Skill,
    BeAttacked,
    Buff
};
/// Each event belongs to the state of its name.
using FsmEventType = FsmStateType;

enum class BuffChangeType
{
    Add,
    Remove
};

struct FsmEvent
{
    static void Describe(ClassRecord<FsmEvent>& c);

    explicit FsmEvent(FsmEventType type) : EventType(type) {}
    virtual ~FsmEvent() = default;

    FsmEventType EventType;
};

struct FsmMoveEvent final : FsmEvent
{
    static void Describe(ClassRecord<FsmMoveEvent>& c) { c.Parent<FsmEvent>().Constructor<Vector3>(); }

    explicit FsmMoveEvent(const Vector3& speed) : FsmEvent(FsmEventType::Move), Speed(speed) {}

    Vector3 Speed;   // units a second
};

struct FsmSkillEvent final : FsmEvent
{
    static void Describe(ClassRecord<FsmSkillEvent>& c) { c.Parent<FsmEvent>().Constructor<SkillData&, Actors>(); }

    FsmSkillEvent(const SkillData& data, Actors targets)
        : FsmEvent(FsmEventType::Skill), Data(data), Targets(std::move(targets))
    {}

    SkillData Data;
    Actors Targets;
};

struct FsmBeAttackedEvent final : FsmEvent
{
    static void Describe(ClassRecord<FsmBeAttackedEvent>& c)
    {
        c.Parent<FsmEvent>().Constructor<SkillHitData, Vector3>();
    }

    FsmBeAttackedEvent(SkillHitData data, const Vector3& dir)
        : FsmEvent(FsmEventType::BeAttacked), Data(std::move(data)), Dir(dir)
    {}

    SkillHitData Data;
    Vector3 Dir;   // the attacker's forward axis
};

struct FsmBuffEvent final : FsmEvent
{
    static void Describe(ClassRecord<FsmBuffEvent>& c)
    {
        c.Parent<FsmEvent>().Constructor<SkillBuffData&, BuffChangeType>();
    }

    FsmBuffEvent(const SkillBuffData& data, BuffChangeType type) : FsmEvent(FsmEventType::Buff), Data(data), Type(type)
    {}

    SkillBuffData Data;
    BuffChangeType Type;
};

class FsmState
{
public:
    FsmState(FsmStateType type, SkillPlayerEntity& player) : m_type(type), m_player(player) {}
    virtual ~FsmState() = default;

    virtual void Enter() {}
    virtual void Exit() {}
    virtual void Update() {}
    virtual void OnEvent(const FsmEvent& event) = 0;

    FsmStateType GetFsmSteteType() const { return m_type; }

protected:
    /// Changes to the event's own state, and sends the event again.
    void Forward(const FsmEvent& event);

    const FsmStateType m_type;
    SkillPlayerEntity& m_player;   // owns the machine
};

/// One current state, if any, and a global one that hears every event after it.
class FsmSytem
{
public:
    void SetGlobalState(std::unique_ptr<FsmState> state) { m_globalState = std::move(state); }
    /// In place of one of the same type.
    void AddState(std::unique_ptr<FsmState> state);
    /// Without Exit and Enter.
    void SetCurState(FsmStateType type);
    /// Does nothing for the current state, and for one that it doesn't have.
    void ChangeState(FsmStateType type);
    FsmState* GetCurState() const { return m_curState; }

    void Update();
    void OnFsmEvent(const FsmEvent& event);

private:
    std::map<FsmStateType, std::unique_ptr<FsmState>> m_fsmStates;
    std::unique_ptr<FsmState> m_globalState;
    FsmState* m_curState = nullptr;
};

}   // namespace skills::sandbox
