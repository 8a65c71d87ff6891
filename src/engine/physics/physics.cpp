/*
 * Runs ray and ball queries, steps the simulation and registers the physics classes. Both queries
 * go through VisitHits, which filters by layer and passes hits to a callback; the callback
 * shortens the caller's reach, so later colliders are cast against a smaller range. Simulate moves
 * bodies first and updates triggers afterwards, so that these see the new poses.
 */
#include "engine/physics/physics.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/collider_events.h"
#include "engine/physics/colliders_2d.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/world/collider_tree.h"
#include "engine/physics/world/simulation.h"
#include "engine/physics/world/triggers.h"
#include "engine/render/meshes/primitives.h"

namespace engine {

namespace {

/// Calls `take` with every hit within `reach`, in any order; it may shorten `reach`.
template <class F>
void VisitHits(const Ray& given, float radius, const float& reach, std::uint32_t mask, F take)
{
    // With a direction of length 1, distances along the ray are world units.
    const Ray ray{given.origin, given.direction.Normalized()};
    // Instance would create a tree, so Exists is asked first. The negated comparison also stops a
    // direction that is not a number.
    if (!ColliderTree::Exists() || mask == 0 || !IsSane(ray.origin) || !(ray.direction.SquaredLength() > 0))
        return;
    ColliderTree::Instance().VisitAlong(ray, radius, reach, [&](Collider& collider) {
        if (auto hit = mask & LayerMask(collider.Object().Layer()) ? collider.Cast(ray, radius, reach) : std::nullopt)
            take(*hit);
    });
}

void AddPrimitiveCollider(GameObject& object, Primitive primitive)
{
    if (primitive == Primitive::Cube)
        object.Add<BoxCollider>();
    else if (primitive == Primitive::Sphere)
        object.Add<SphereCollider>();
    else if (primitive == Primitive::Capsule)
        object.Add<CapsuleCollider>();
    else
        object.Add<MeshCollider>();
}

}   // namespace

std::optional<RaycastHit> Physics::SphereCast(const Vector3& origin, float radius, const Vector3& direction,
                                              float reach, std::uint32_t mask)
{
    std::optional<RaycastHit> nearest;
    // No comparison is needed: reach is already the distance of the best hit so far, and hits come
    // only from within it.
    VisitHits({origin, direction}, radius, reach, mask, [&](const RaycastHit& hit) {
        nearest = hit;
        reach = hit.distance;
    });
    return nearest;
}

int Physics::RaycastAll(const Vector3& origin, const Vector3& direction, std::span<RaycastHit> hits, float reach,
                        std::uint32_t mask)
{
    if (hits.empty())
        return 0;
    std::size_t count = 0;
    VisitHits({origin, direction}, 0, reach, mask, [&](const RaycastHit& hit) {
        // In a full buffer it takes the place of the farthest.
        count = std::min(count + 1, hits.size());
        // Insertion from the back keeps the buffer sorted. With room for two and hits at 3 and 7,
        // one at 5 overwrites the 7, and reach drops to 5. Until the buffer is full, reach must
        // stay as given, or farther hits would be lost.
        std::size_t place = count - 1;
        for (; place > 0 && hits[place - 1].distance > hit.distance; --place)
            hits[place] = hits[place - 1];
        hits[place] = hit;
        if (count == hits.size())
            reach = hits.back().distance;
    });
    return static_cast<int>(count);
}

void Physics::Simulate(float seconds)
{
    static Triggers& triggers = *new Triggers;
    static bool isRunning = false;   // a trigger's handler can't step again
    // The order matters: a negative or not-a-number time returns before the flag is set. A nested
    // call finds it set and leaves it for the outer call to clear.
    if (!(seconds >= 0) || std::exchange(isRunning, true))
        return;
    RunLogged([&] {
        // A time of 0 skips the step but still updates the triggers. Time above 1 is dropped: 2.5
        // moves the bodies by 1.
        if (seconds > 1e-6f && !Rigidbody::All().empty())
            Simulation::Instance().Step(std::min(seconds, 1.f));
        triggers.Update();
    });
    isRunning = false;
}

void DescribePhysics(Registry& registry)
{
    registry.Class<Collider>().Class<BoxCollider>().Class<SphereCollider>().Class<CapsuleCollider>();
    registry.Class<MeshCollider>().Class<Rigidbody>().Class<HingeJoint>().Class<CharacterController>();
    registry.Class<Collider2D>().Class<BoxCollider2D>().Class<PolygonCollider2D>().Class<CircleCollider2D>();

    PrimitiveCreated().Add(AddPrimitiveCollider);
    Frame::On(Phase::Events, ColliderPointerEvents::Raise);
}

}   // namespace engine
