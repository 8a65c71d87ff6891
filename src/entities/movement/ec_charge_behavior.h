#pragma once

#include "entities/ec_behavior.h"

namespace entities {

/// A dash for a given time, with a hop: straight, eased or along a circle. Walls hold it up. While it runs, grounding
/// leaves the entity's height alone.
class ECChargeBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::Charge;
    ECChargeBehavior() : ECBehavior(type) {}

    struct Data
    {
        Vector3 move_speed;        // units a second
        float t = 0;               // seconds
        float middle_height = 0;   // of the hop, half way; negative: falls four times as far instead
        float passedTime = 0;      // seconds to catch up
        float turnSpeed = 0;       // degrees a second, clockwise from above
        bool EasingMode = false;   // starts fast and slows down, in a straight line
    };

    /// Ends the entity's curve charge.
    void SetData(const Data& data);
    /// Level, at a yaw in degrees.
    void SetData(float speed, float angle, float t, float middle_height, float passedTime = 0);
    /// Goes on from here with other speeds and another rest of time. Nothing once it has ended.
    void ResetMoveData(const Vector3& newSpeed, float newTurnSpeed, float newRemainTime);
    /// Spends the rest of its time on the straight way to `vDest`, or to the first wall before it. Nothing in the last
    /// 0.05 s.
    void ChangeTargetPos(const Vector3& vDest);
    void SetPauseState(bool letPause) { m_bPause = letPause; }

    bool IsEnd() const { return m_bForceMoveIsEnd; }
    bool Tick(float dt) override;
    void OnRemoved() override { OnEndOfForceMove(); }

private:
    void SetSpeedData(const Vector3& speed, float turnSpeed);
    void SetYSpeedData(float middle_height, float t);
    void OnEndOfForceMove() { m_bForceMoveIsEnd = true; }
    void MoveByDt(float dt);
    Vector3 NextEased(float dt);
    /// On the path, without any wall.
    Vector3 CalPosFromStart(float time) const;

    bool EasingMode = false;
    float _RestTime = 0;     // seconds
    float _PassedTime = 0;   // seconds since the start or the last reset
    Vector3 m_velocity;
    Vector3 startPos;

    float m_fMiddleHeight = 0;
    float m_fDownG = 0;       // the hop's acceleration
    float m_fInitDownV = 0;   // its speed at the start
    float m_fDownV = 0;       // and now

    Vector3 endPos;             // of the eased line
    float mFactor = 0;          // progress on it, 0 to 1
    float amountPerDelta = 0;   // progress a second

    bool m_bHaveTurn = false;
    float m_fTurnSpeed = 0;
    Vector3 m_stTurnCirclePoint;

    bool m_bForceMoveIsEnd = false;
    bool m_bPause = false;
};

}   // namespace entities
