/*
 * Shortens a body's motion against one unit cube by how deep it would enter. Sideways the body
 * counts as a circle against the cube's square; up and down its rounded ends count too.
 */
#include "entities/blocks/x_block.h"

namespace entities {

namespace {

/// On the ground: from a point to the nearest one of a block's square.
Vector3 WayToSquare(const Vector3& point, const Vector3& blockCenter)
{
    // Within half a unit of the centre no way is left: 0.4 gives 0, 0.8 gives 0.3.
    const auto along = [](float offset) { return std::copysign(std::max(0.f, std::abs(offset) - 0.5f), offset); };
    return {along(blockCenter.x - point.x), 0, along(blockCenter.z - point.z)};
}

}   // namespace

bool XBlockLogicFactory::CorrectHorizontalPos(const Vector3& blockCenter, const XPhysicEntity& entity, Vector3& motion)
{
    const Vector3 way = WayToSquare(entity.CenterPos(), blockCenter);
    const float towards = Dot(motion, way);
    // Over the square `way` is zero, so this also keeps a zero distance out of the divisions
    // below.
    if (XPhysicsExtensions::XZ(motion) == Vector3() || !(towards > 0))
        return false;
    const float distance = way.Length();
    // At a distance of 0.3 the gap is 0.05, so a step of 0.1 straight at the block goes 0.05 too
    // deep.
    const float penetration = towards / distance - (distance - XPhysicEntity::Radius);
    if (!(penetration > 0))
        return false;
    motion -= way * (penetration / distance);
    return true;
}

bool XBlock::CorrectHorizontalPos(const XPhysicEntity& entity, Vector3& motion) const
{
    Vector3 corrected = motion;
    if (std::abs(entity.CenterPos().y - id.Center().y) > 0.74f ||
        !XBlockLogicFactory::CorrectHorizontalPos(id.Center(), entity, corrected))
        return false;
    motion.x = motion.x * corrected.x < 0 ? 0 : corrected.x;
    motion.z = motion.z * corrected.z < 0 ? 0 : corrected.z;
    return true;
}

bool XBlock::CorrectVerticalPos(const XPhysicEntity& entity, Vector3& motion) const
{
    constexpr float radius = XPhysicEntity::Radius;
    const Vector3 center = entity.CenterPos();
    const float above = center.y - id.Center().y;
    const float beside = WayToSquare(center + motion, id.Center()).Length();
    if (above * motion.y >= 0 || !(beside < radius))
        return false;

    // Over an edge the body's round end sinks lower.
    const float roundEnd = std::sqrt(radius * radius - beside * beside);
    // With `beside` 0 the centres stay 1 apart: from 1.2 above, a fall of 0.3 is cut to 0.2. From
    // 0.9 the gap is -0.1, and the fall becomes a rise of 0.1.
    const float gap = std::abs(above) - (roundEnd + 0.5f + (XPhysicEntity::Height / 2 - radius));
    if (!(std::abs(motion.y) > gap))
        return false;
    motion.y = motion.y > 0 ? gap : -gap;
    return true;
}

}   // namespace entities
