#pragma once

#include "entities/ec_behavior.h"

// Moves of the host player that scripts start. They follow the terrain and heed no walls. Speeds are units a second.
namespace entities {

/// Goes straight to a point without turning, and has the entity post its position on the way. Ends up to one step past
/// the destination where that is walkable.
class ECHPMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::HPMove;
    ECHPMoveBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& vDest, float s);
    bool Tick(float dt) override;

private:
    bool Step(float dt);

    inline static float m_lastPosY = 0;   // the last height other than 0; bridges holes in the terrain

    Vector3 m_vDest;
    float m_fSpeed = 0;
};

/// Takes the shorter arc around a centre, facing its way, and stops up to one step short of the end. Keeps the report
/// timer, but reports nothing. Runs beside any other move.
class ECHPArcMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::HPArcMove;
    ECHPArcMoveBehavior() : ECBehavior(type) {}

    /// Stands still while the speed is 0; ends in the next tick when it starts on the centre.
    void SetData(const Vector3& vDest, const Vector3& vO, float s);
    void ChangeSpeed(float s) { SetData(m_vDest, m_vO, s); }
    bool Tick(float dt) override;
    void OnRemoved() override;

private:
    Vector3 m_vDest;
    Vector3 m_vO;                   // the centre
    float m_fAngularVelocity = 0;   // radians a second, clockwise
    float m_ftime = 0;              // seconds left
};

}   // namespace entities
