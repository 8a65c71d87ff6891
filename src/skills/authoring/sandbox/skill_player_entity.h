#pragma once

#include "skills/authoring/sandbox/fsm.h"
#include "skills/authoring/sandbox/skill_move.h"

namespace skills::sandbox {

/// An actor of the sandbox: it has a state machine and buffs, and moves by moving its model's parent.
class SkillPlayerEntity : public PlayerEntity
{
public:
    static void Describe(ClassRecord<SkillPlayerEntity>& c);

    /// Its machine has only the global state.
    SkillPlayerEntity(std::string name, Transform* parent);

    void Update() override;
    virtual void PlayAnimationIdle() {}
    virtual void PlayAnimationRun() {}

    void ChangeState(FsmStateType type) { m_fsmSytem.ChangeState(type); }
    void OnFsmEvent(const FsmEvent& event) { m_fsmSytem.OnFsmEvent(event); }
    /// None for an actor without states.
    std::optional<FsmStateType> GetCurSteteType() const;

    /// `id`: of the running buff, not of its record.
    void BuffChange(int id, const SkillBuffData& data, BuffChangeType type);
    /// The timelines that its buffs name, each once, in the order of the buffs.
    std::vector<std::string> GetBuffEffectList() const;

    /// Faces the velocity, and takes this frame's step.
    void Move(const Vector3& velocity);
    /// `time`: milliseconds.
    void BeAttackedMove(const Vector3& direction, float distance, float time);
    /// The model's.
    Transform* GeTransform() const { return Model() ? &Model()->Transform() : nullptr; }

    /// The skill-act file of that name; null for an empty name, a missing file, and a garbled one, which is logged.
    static std::shared_ptr<SkillActEntityData> GetActEntityData(const std::string& name);
    /// Plays that file on a new timeline; null when there is none.
    SkillActEntity* PlayTimeline(const std::string& name, const Actors& targets = {});

protected:
    struct Buff
    {
        int id;
        SkillBuffData data;
    };

    /// A direction without length leaves the model as it is.
    void Face(const Vector3& direction);
    /// Starts a move of its own beside all others. Seconds; a time of 0 or less is no move.
    void StartMove(const Vector3& way, float delay, float time);

    FsmSytem m_fsmSytem;
    std::vector<Buff> m_buffs;   // in the order in which they came

private:
    Handle<SkillMove> m_playerMove;
};

/// Puts the model back to its parent if the timeline has a move act, as its own end does.
void UndoMoves(const SkillActEntity& timeline);
/// Undoes the moves of the timeline, if it is there, destroys it and forgets it.
void DestroyTimeline(Handle<SkillActEntity>& timeline);

}   // namespace skills::sandbox
