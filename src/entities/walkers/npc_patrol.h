#pragma once

#include "entities/movement/server_moves.h"

namespace entities {

class ActionComponent;

/// Walks a figure of the scenery from point to point, with pauses. Needs no entity component and no server. It switches
/// itself off without a type, or with fewer than two points.
class NpcPatrol final : public Component
{
public:
    static void Describe(ClassRecord<NpcPatrol>& c);

    /// Values of `m_patrolType`; any other always chooses the first point.
    enum Order
    {
        Off,
        AtRandom,
        BackAndForth,
        InALoop
    };

    void SetPatrolData(std::vector<Vector3> patrolPos, int patrolType, float idleTime, std::string idleAnimation,
                       std::string moveAnimation);

    std::vector<Vector3> m_patrolPos;   // in the world; it begins at the first
    int m_patrolType = Off;
    float m_idleTime = 0;          // seconds at each point
    std::string m_idleAnimation;   // actions of the object's ActionComponent, if it has one
    std::string m_moveAnimation;

private:
    enum class PatrolType
    {
        Idle,
        Move
    };
    static constexpr float m_speed = 1;   // units a second

    void Created() override;
    void Enabled() override;
    void Start() override;
    void Update(float dt) override;

    void ChooseNextPoint();
    void WalkToNextPoint();
    void Play(const std::string& action);

    ECMoveBehavior m_moveBehavior;
    Handle<ActionComponent> m_action;
    PatrolType m_curType = PatrolType::Idle;
    int m_addIndex = 0;   // back and forth: +1 or -1
    int m_posIndex = 0;
    float m_waitTime = 0;   // seconds idled
};

}   // namespace entities
