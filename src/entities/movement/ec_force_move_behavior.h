#pragma once

#include "entities/ec_behavior.h"

namespace entities {

/// A knock-back, knock-up or pull that the server started: a constant velocity plus a hop, for a given time.
class ECForceMoveBehavior final : public ECBehavior
{
public:
    static constexpr BehaviorType type = BehaviorType::ForceMove;
    ECForceMoveBehavior() : ECBehavior(type) {}

    enum class TouchGroundType
    {
        DontTouch,     // flies, but never below the floor
        NormalTouch,   // kept on the floor map
        BulletTouch    // kept on the terrain
    };

    struct Data
    {
        Vector3 speed;             // units a second
        float time = 0;            // seconds
        float middle_height = 0;   // of the hop, half way; its sign doesn't matter
        float face = 0;            // yaw in degrees
        double initTime = 0;       // of the start: the server's milliseconds
        Vector3 initPos;
        TouchGroundType touchGoundType = TouchGroundType::DontTouch;
        float touchGroundHeight = 0;    // above the floor or terrain that it is kept on
        bool canCrossTerrain = false;   // walls don't stop it
    };

    /// Places the entity at the start, ends its turn and its curve charge, and catches up with the server's clock.
    void SetData(const Data& data);
    /// Aims the rest of the move at the x and z of `endPos`, through any wall. It still takes its time.
    void Stop(const Vector3& endPos);
    bool Tick(float dt) override;

private:
    Vector3 CalcMoveDis(float dt) const;
    void UpdateMoveInfo(float dt) { m_fDownV += m_fDownG * dt; }
    void MoveByDt(float dt);
    void ApplyMove(const Vector3& moveDis);
    /// Where the displacement ends; stops the move at a wall.
    Vector3 WalkUpToWall(const Vector3& moveDis);
    void OnMagicCodeHandler();

    float m_fDownG = 0;   // the hop's acceleration
    float m_fDownV = 0;   // and its speed
    Vector3 m_stSpeed;
    float m_fRestTime = 0;   // seconds
    TouchGroundType m_eTouchGroundType = TouchGroundType::DontTouch;
    float m_fTouchGroundHeight = 0;
    bool m_bTestCrossTerrain = false;
    bool m_bStop = false;
    Handle<Component> m_stMagicLadderHandler;   // a piece of dynamic terrain that it carries: its own floor
};

}   // namespace entities
