#pragma once

#include "entities/ec_behavior.h"

// Moves to a destination and turns, as the server tells them. Speeds are units or degrees a second.
namespace entities {

/// Walks straight on the ground plane, facing its way. Keeps its height until it takes the destination's on arrival.
class ECMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::Move;
    ECMoveBehavior() : ECBehavior(type) {}

    /// For a user without an entity component, who ticks the walk by hand.
    void SetTrans(Transform* trans) { m_Trans = trans; }
    void SetData(const Vector3& destPos, float speed);
    bool Tick(float dt) override;

    /// The speed at which it would arrive together with the server's copy of the unit, within limits.
    float GetRealMoveSpeed(const Vector3& serverPos, float serverSpeed) const;

private:
    Vector3 m_vDest;
    Vector3 m_vDir;
    Quaternion m_facing;   // along m_vDir
    float m_fSpeed = 0;
    float m_distance = 0;   // still to walk
};

/// The same beside any other move; it doesn't turn in its last step.
class ECFlyMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::FlyMove;
    ECFlyMoveBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& vDest, float s);
    bool Tick(float dt) override;

private:
    Vector3 m_vDest;
    Vector3 m_vDir;
    float m_fSpeed = 0;
    float m_fDist = 0;   // still to go
};

/// Follows the floor to a destination on it, without turning. Jumps there when it is far.
class ECShadowMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::ShadowMove;
    static constexpr float MAX_MOVE_DIS = 40;
    ECShadowMoveBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& vDest, float speed);
    bool Tick(float dt) override;

private:
    Vector3 m_sDest;
    float m_speed = 0;
};

/// Turns to a direction on the ground plane; at once with a speed of 0.
class ECTurnBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::Turn;
    ECTurnBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& vDest, float speed);
    bool Tick(float dt) override;

private:
    Vector3 _startdir;
    Vector3 _destdir;
    float _totaltime = 0;   // seconds
    float _timepassed = 0;
};

/// Puts its object on the terrain in every frame.
class ECStandGround final : public Component
{
public:
    static void Describe(ClassRecord<ECStandGround>&) {}

private:
    void Update(float dt) override;
};

}   // namespace entities
