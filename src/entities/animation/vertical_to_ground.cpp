/*
 * Each update a ray finds the surface, the parent's forward is flattened onto it, and the object's
 * own forward follows that direction smoothly. Without a parent or a hit the object keeps the
 * forward it has.
 */
#include "entities/animation/vertical_to_ground.h"

#include "engine/core/scene/game_object.h"
#include "engine/core/scene/layers.h"

namespace entities {

void VerticalToGround::Describe(ClassRecord<VerticalToGround>& c)
{
    c.Field("rayDirction", &VerticalToGround::_rayDirction);
    c.Field("raycastLayer", &VerticalToGround::_raycastLayer);
    c.Field("rayMaxDistance", &VerticalToGround::_rayMaxDistance);
    c.Field("offset", &VerticalToGround::_offset);
}

void VerticalToGround::Start()
{
    _raycastLayer = static_cast<int>(LayerMask(Layers::Terrain));
}

void VerticalToGround::Update(float dt)
{
    const engine::Transform* parent = Transform().Parent();
    if (!parent)
        return;
    const auto hit = Physics::Raycast(Transform().Position() + _offset, _rayDirction, _rayMaxDistance,
                                      static_cast<std::uint32_t>(_raycastLayer));
    if (!hit)
        return;
    const Vector3 heading = parent->Forward();
    // Taking away the part along the normal leaves a direction within the surface. At 0.02 s the
    // blend factor is 0.6.
    _tempDir = Lerp(_tempDir, (heading - hit->normal * Dot(heading, hit->normal)).Normalized(), dt * 30);
    Transform().SetForward(_tempDir);
}

}   // namespace entities
