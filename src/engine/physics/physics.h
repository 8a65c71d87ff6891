#pragma once

#include "engine/core/scene/layers.h"
#include "engine/physics/colliders.h"

#include <limits>
#include <span>

namespace engine {

/// Queries against the enabled colliders, and the simulation. Main thread only.
///
/// A query sees every collider, triggers too, where its transform is now; no step is needed for that. It misses a
/// collider that it starts in, and the back of a mesh's triangles. `direction` may have any length. A zero direction,
/// or an argument that is no number, hits nothing. `mask` has a bit for each layer to hit: see LayerMask.
class Physics
{
public:
    static constexpr std::uint32_t DefaultMask = ~LayerMask(Layers::IgnoreRaycast);
    static constexpr float Endless = std::numeric_limits<float>::infinity();
    static constexpr Vector3 Gravity{0, -9.81f, 0};

    /// The nearest hit.
    static std::optional<RaycastHit> Raycast(const Vector3& origin, const Vector3& direction, float reach = Endless,
                                             std::uint32_t mask = DefaultMask)
    {
        return SphereCast(origin, 0, direction, reach, mask);
    }
    /// Where a moving ball first touches a collider. The hit's distance is the way of the ball's centre.
    static std::optional<RaycastHit> SphereCast(const Vector3& origin, float radius, const Vector3& direction,
                                                float reach = Endless, std::uint32_t mask = DefaultMask);
    /// Fills `hits` with the nearest hits, one a collider, nearest first. Returns their number.
    static int RaycastAll(const Vector3& origin, const Vector3& direction, std::span<RaycastHit> hits,
                          float reach = Endless, std::uint32_t mask = DefaultMask);

    /// Moves the rigid bodies on by some seconds, at most 1, then raises the trigger events. The engine never calls it.
    static void Simulate(float seconds);
};

void DescribePhysics(Registry& registry);

}   // namespace engine
