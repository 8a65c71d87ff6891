/*
 * Tells the grid when the pointer enters or leaves the object of this trigger, checking each leave
 * with a ray of its own.
 */
#include "grid/terrain/terrain_trigger.h"

#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"

namespace grid {

bool TerrainTrigger::IsUnderPointer(const GameObject& object, const Camera* camera)
{
    if (!camera)
        return false;
    const Ray ray = camera->ScreenRay(Input::MousePosition());
    std::array<RaycastHit, 20> hits;
    const int count = Physics::RaycastAll(ray.origin, ray.direction, hits);
    return std::any_of(hits.begin(), hits.begin() + count,
                       [&](const RaycastHit& hit) { return &hit.collider->Object() == &object; });
}

void TerrainTrigger::PointerEntered()
{
    if (m_grid.setMouseIsOver)
        m_grid.setMouseIsOver(true);
}

void TerrainTrigger::PointerLeft()
{
    // A leave doesn't count while the ray still meets the object, even behind others. Without a
    // camera it counts at once.
    if (m_grid.setMouseIsOver && !IsUnderPointer(Object(), m_grid.camera()))
        m_grid.setMouseIsOver(false);
}

}   // namespace grid
