/*
 * Corrects a body's motion against the block table, sideways first and then up or down, with each
 * step shortening the vector that the next one reads. XMoveUtils does so for a single motion and
 * keeps nothing. XMoveController gathers the pending movement and gravity in Update, corrects them
 * in Move and commits the new centre there. Its ground flag, fall speed and last landing block
 * carry over from frame to frame: a landing sets the flag, which zeroes the speed and puts the
 * body at the height of its column.
 */
#include "entities/blocks/x_move_controller.h"

#include "entities/blocks/x_terrain.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/x_physics_config.h"

namespace entities {

namespace {

using Cells = XPhysicsExtensions;

const XBlock* BlockAt(const XCellId& cell)
{
    return XTerrain::singleton().GetBlock(cell);
}

/// The next block the way the body walks; null when it doesn't.
const XBlock* BlockAhead(const XCellId& cell, const Vector3& motion)
{
    const bool walks = Cells::XZ(motion).SquaredLength() > 1e-5f;
    return walks ? BlockAt(Cells::XNextIDSign(cell, motion.x, 0, motion.z)) : nullptr;
}

/// Against the blocks around the cell. With `shunsWater`, water beside the body's feet is a wall too.
int CorrectSideways(const XPhysicEntity& entity, const XCellId& cell, Vector3& motion, bool shunsWater)
{
    int flags = 0;
    for (int i = 0; i < 27; ++i) {
        // Counts through the 3x3x3 neighbourhood with z running fastest: i = 5 gives x = -1, y =
        // 0, z = 1.
        const int x = i / 9 - 1, y = i / 3 % 3 - 1, z = i % 3 - 1;
        // The body's own column is left to the vertical corrections.
        if (x == 0 && z == 0)
            continue;
        // Earlier blocks may have used up the motion. A rest shorter than about 0.003 is zeroed so
        // that the body doesn't creep along a wall.
        if (Cells::XZ(motion).SquaredLength() < 1e-5f) {
            motion.x = motion.z = 0;
            break;
        }
        const XBlock* block = BlockAt(Cells::XNextID(cell, x, y, z));
        if (!block)
            continue;
        const bool isShore = shunsWater && y == -1 && block->block_type == XBlockType::Water;
        if (isShore ? XBlockLogicFactory::CorrectHorizontalPos(block->id.Center(), entity, motion)
                    : block->CorrectHorizontalPos(entity, motion))
            flags = XCollision::Sides;
    }
    return flags;
}

int CorrectUpwards(const XPhysicEntity& entity, const XCellId& cell, Vector3& motion)
{
    const XBlock* ceiling = BlockAt(Cells::XUpID(cell));
    return ceiling && ceiling->CorrectVerticalPos(entity, motion) ? XCollision::Above : 0;
}

}   // namespace

int XMoveUtils::CorrectMotion(const XPhysicEntity& entity, Vector3& motion)
{
    if (motion == Vector3() || !entity.m_trans)
        return 0;
    // Only the body's cell and the one beneath it are searched for a floor, so a longer fall could
    // skip a block: -3 becomes -0.5.
    motion.y = std::max(-0.5f, motion.y);
    const XCellId cell = Cells::ToID(entity.CenterPos());
    int flags = CorrectSideways(entity, cell, motion, false);
    if (motion.y > 0)
        return flags | CorrectUpwards(entity, cell, motion);

    const XCellId floor = BlockAt(cell) ? cell : Cells::XDownID(cell);
    for (const XBlock* block : {BlockAt(floor), BlockAhead(floor, motion)}) {
        // The fall is checked again for each block, as the first one may have ended it.
        if (block && motion.y < 0 && block->CorrectVerticalPos(entity, motion))
            flags |= XCollision::Below;
    }
    return flags;
}

void XMoveController::Update(float dt)
{
    if (!IsInit())
        return;
    m_delta_time = dt;
    UpdateSyncServer(dt);
    if (m_is_physics) {
        // Replaces the vertical part of the pending movement; the speed builds up until Move
        // zeroes it on the ground.
        m_speed_y -= foundation::XPhysicsConfig::gravity * dt;
        _movement.y = m_speed_y * dt;
    }
    // Emptied as it is taken, so that a movement is applied once.
    const Vector3 motion = std::exchange(_movement, {});
    if (!m_in_ground || !foundation::Vector3Extension::IsZero(motion))
        Move(motion);
}

void XMoveController::Move(Vector3 motion)
{
    if (!IsInit())
        return;
    const XCellId cell = Cells::ToID(m_entity.CenterPos());
    // Water is a wall only while some block lies right beneath the body's cell.
    collisionFlags = CorrectSideways(m_entity, cell, motion, BlockAt(Cells::XDownID(cell)) != nullptr);
    if (motion.y > 0) {
        m_in_ground = false;
        collisionFlags |= CorrectUpwards(m_entity, cell, motion);
    } else if (motion.y < 0) {
        m_in_ground = false;
        Land(cell, motion);
    }

    // Level 0 stops a fall that no block did: from y = 0.3 a motion of -0.5 becomes -0.3.
    if (const float y = m_entity.m_trans->Position().y; !m_in_ground && y + motion.y < 0) {
        motion.y = -y;
        m_in_ground = true;
        collisionFlags |= XCollision::Below;
        m_last_down_block.reset();
    }

    Vector3 center = m_entity.CenterPos() + motion;
    if (m_in_ground) {
        m_speed_y = 0;
        // Measured at the new position, so that a walking body follows the steps between columns.
        center.y = XTerrain::singleton().GetHeight(center, -2) + XPhysicEntity::Height / 2;
    }
    m_entity.SetCenterPos(center);
}

void XMoveController::Land(const XCellId& cell, Vector3& motion)
{
    // The search goes down as long as the fall does, and up to two cells further.
    const XBlock* under = XTerrain::singleton().FirstBlockDown(cell);
    // With cell.y = 5 and a block at 2 there are two empty cells between: a motion of -1.5 gives
    // 0.5 and keeps the block, -0.5 gives 1.5 and drops it.
    if (under && !(motion.y + static_cast<float>(cell.y - under->id.y - 1) < 1))
        under = nullptr;
    // A copy, because the loop overwrites the member while a candidate still points to the old
    // block.
    const std::optional<XBlock> last = m_last_down_block;
    const XBlock* const candidates[] = {under, BlockAhead(Cells::XDownID(cell), motion), last ? &*last : nullptr};

    for (const XBlock* const& block : candidates) {
        const auto isSame = [&](const XBlock* other) { return other && other->id == block->id; };
        // The range ends at the current candidate, so a block is skipped if an earlier place in
        // the array holds it.
        if (!block || std::any_of(candidates, &block, isSame))
            continue;
        if (motion.y < 0 && block->CorrectVerticalPos(m_entity, motion)) {
            m_in_ground = true;
            collisionFlags |= XCollision::Below;
            m_last_down_block = *block;
        }
    }
}

}   // namespace entities
