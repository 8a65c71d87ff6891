/*
 * Finds the object under the mouse and tells its listeners when that changes. Raise asks
 * ObjectUnder, which goes through the cameras and has SeenAt cast a ray for each candidate. The
 * object found last is kept between calls, so an unchanged one raises nothing.
 */
#include "engine/physics/collider_events.h"

#include "engine/input/input.h"
#include "engine/physics/colliders_2d.h"
#include "engine/physics/physics.h"
#include "engine/physics/world/listeners.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/render_world.h"

namespace engine {

namespace {

GameObject* SeenAt(const Camera& camera, Vector2 pointer)
{
    const Ray ray = camera.ScreenRay(pointer);
    const std::uint32_t mask = camera.layerMask & Physics::DefaultMask;
    // Turns the depth between the planes into a length along the slanted ray: a depth of 100 at a
    // cosine of 0.5 gives 200.
    float reach = (camera.farPlane - camera.nearPlane) / Dot(ray.direction, camera.Transform().Forward());
    GameObject* nearest = nullptr;
    if (auto hit = Physics::Raycast(ray.origin, ray.direction, reach, mask)) {
        nearest = &hit->collider->Object();
        // A flat collider must now be met within this distance to replace the solid one.
        reach = hit->distance;
    }
    for (Collider2D* flat : Collider2D::All()) {
        if (auto distance = mask & LayerMask(flat->Object().Layer()) ? flat->Raycast(ray, reach) : std::nullopt) {
            nearest = &flat->Object();
            reach = *distance;
        }
    }
    return nearest;
}

GameObject* ObjectUnder(Vector2 pointer)
{
    GameObject* found = nullptr;
    float depth = 0;
    for (const Camera* camera : RenderWorld::Cameras()) {
        // At equal depth the later camera wins, as only a smaller depth is passed over.
        if (camera->target || (found && camera->depth < depth) || !camera->PixelRect().Contains(pointer))
            continue;
        if (GameObject* seen = SeenAt(*camera, pointer)) {
            found = seen;
            depth = camera->depth;
        }
    }
    return found;
}

}   // namespace

void ColliderPointerEvents::Raise()
{
    static Handle<GameObject> hovered;
    const Handle<GameObject> now = s_listeners > 0 ? ObjectUnder(Input::MousePosition()) : nullptr;
    if (now == hovered)
        return;
    if (const Handle<GameObject> before = std::exchange(hovered, now))
        TellListeners<ColliderPointerEvents>(*before, std::mem_fn(&ColliderPointerEvents::PointerLeft));
    // Tested after the PointerLeft handlers, since one of them may have destroyed this object.
    if (now)
        TellListeners<ColliderPointerEvents>(*now, std::mem_fn(&ColliderPointerEvents::PointerEntered));
}

}   // namespace engine
