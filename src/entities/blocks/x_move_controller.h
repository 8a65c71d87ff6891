#pragma once

#include "entities/blocks/x_controller.h"

namespace entities {

/// Bits: where a move has met a block.
struct XCollision
{
    static constexpr int Sides = 1;
    static constexpr int Above = 2;
    static constexpr int Below = 4;
};

struct XMoveUtils
{
    /// Shortens a motion of about a cell at most by the blocks around the body, a fall also to 0.5. Moves nothing.
    /// Returns XCollision bits.
    static int CorrectMotion(const XPhysicEntity& entity, Vector3& motion);
};

/// Walks a body towards the server's position through the block table. It falls, lands, and stops at walls, ceilings
/// and the edge of water. On the ground it stands on the highest block of its column, or at -2 without one.
class XMoveController final : public XController
{
public:
    using XController::Init;
    void Update(float dt);
    void Move(Vector3 motion);

    void SetEnablePhysics(bool enable) { m_is_physics = enable; }

    int collisionFlags = 0;   // XCollision bits of the last move

private:
    void Land(const XCellId& cell, Vector3& motion);
};

}   // namespace entities
