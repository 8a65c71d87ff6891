#pragma once

#include "engine/core/scene/transform.h"
#include "entities/blocks/x_physics_extensions.h"

// A small physics for characters in a world of unit cubes. Scenes fill its table of blocks; the client attaches none of
// its controllers to an entity.
namespace entities {

/// The body that is moved: an upright capsule on its object's position. Its object must be alive when it is used.
struct XPhysicEntity
{
    static constexpr float Radius = 0.25f;
    static constexpr float Height = 1;
    static constexpr float MoveSpeed = 3;              // units a second
    static constexpr float RotateSpeed = 25.132742f;   // radians a second

    Vector3 CenterPos() const { return m_trans->Position() + Vector3{0, Height / 2, 0}; }
    void SetCenterPos(const Vector3& center) const { m_trans->SetPosition(center - Vector3{0, Height / 2, 0}); }

    Handle<Transform> m_trans;
    bool IsHostPlayer = false;
};

enum class XBlockType
{
    Cube = 0,
    Water = 1
};

/// The corrections shorten `motion` so that the body stays out of the block, and return whether they did.
struct XBlock
{
    XCellId id;
    XBlockType block_type = XBlockType::Cube;

    /// Only for a block at the body's height. The body slides along it, but is never turned back on an axis.
    bool CorrectHorizontalPos(const XPhysicEntity& entity, Vector3& motion) const;
    bool CorrectVerticalPos(const XPhysicEntity& entity, Vector3& motion) const;
};

struct XBlockLogicFactory
{
    /// As for a wall of any height over the block's square.
    static bool CorrectHorizontalPos(const Vector3& blockCenter, const XPhysicEntity& entity, Vector3& motion);
};

}   // namespace entities
