#pragma once

#include "entities/ec_behavior.h"

namespace entities {

/// Goes straight to a destination in all three axes, without turning.
class ECClimbBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::Climb;
    ECClimbBehavior() : ECBehavior(type) {}

    void SetData(const Vector3& dest, float speed);
    bool Tick(float dt) override;

private:
    Vector3 m_stDest;
    float m_fSpeed = 0;   // units a second
};

/// Rises and falls along two parabolas to a destination on the terrain. Scripts can't add it.
class ECJumpBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::Jump;
    ECJumpBehavior() : ECBehavior(type) {}

    /// Rises by `height` in the share `up_ratio` of `last_time` seconds. Changes nothing unless that share lies between
    /// 0 and 1 and the time is positive.
    void SetData(const Vector3& dest, float height, float last_time, float up_ratio);
    bool Tick(float dt) override;
    void OnRemoved() override { _CurPhase = JUMP_PHASE::JP_END; }

private:
    enum class JUMP_PHASE
    {
        JP_UPWARD,
        JP_DOWNWARD,
        JP_END
    };

    Vector3 _Destination;
    Vector3 _HoriVelocity;
    float _StartHeight = 0;
    float _MaxHeight = 0;
    float _StartYVelocity = 0;
    float _UpAcceleration = 0;   // both pull down
    float _DownAcceleration = 0;
    float _LastScecond = 0;   // seconds in this phase
    JUMP_PHASE _CurPhase = JUMP_PHASE::JP_END;
};

}   // namespace entities
