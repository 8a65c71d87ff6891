#include "engine/toolkit/events/hit_test.h"

#include "engine/core/scene/game_object.h"
#include "engine/physics/physics.h"

namespace engine {

namespace {

/// Every collider between the camera's planes, nearest first. Valid until the next call.
std::span<const RaycastHit> CollidersUnder(const Camera& camera, Vector2 screenPoint)
{
    static auto& hits = *new std::vector<RaycastHit>(32);
    const Ray ray = camera.ScreenRay(screenPoint);
    const float reach = (camera.farPlane - camera.nearPlane) / Dot(ray.direction, camera.Transform().Forward());
    for (;; hits.resize(hits.size() * 2)) {
        const int count = Physics::RaycastAll(ray.origin, ray.direction, hits, reach, camera.layerMask);
        if (count < std::ssize(hits))
            return std::span(hits).first(static_cast<std::size_t>(count));
    }
}

}   // namespace

GameObject* HitTest(const Camera& camera, Vector2 screenPoint)
{
    if (camera.target || !camera.PixelRect().Contains(screenPoint))
        return nullptr;
    const std::span<const RaycastHit> hits = CollidersUnder(camera, screenPoint);
    return hits.empty() ? nullptr : &hits.front().collider->Object();
}

}   // namespace engine
