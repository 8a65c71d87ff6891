/*
 * Moves rigid bodies by one step in a Bullet world that is brought up to date from the components
 * first. Dynamic bodies and what lies near them are taken in, then hinges; DropUnwanted removes
 * what nobody asked for, Advance runs the sub-steps and WriteBack returns poses and speeds. A
 * body's `component` and the `isWanted` flags mark what this step has taken, and must be reset
 * before the next. Overlap stands apart from the step and compares two colliders by means of
 * temporary objects.
 */
#include "engine/physics/world/simulation.h"

#include "engine/maths/limits.h"
#include "engine/physics/physics.h"
#include "engine/physics/world/body_colliders.h"
#include "engine/physics/world/collider_tree.h"

namespace engine {

namespace {

constexpr float longestSubStep = 0.02f;   // seconds
constexpr float fastestBody = 1000;       // units a second
constexpr int hingeAxis = 3;              // of a joint's six: the turn around x

// Bullet allocates these pools up front. When one is full it turns to the heap, so 256 doesn't
// limit the contacts.
btDefaultCollisionConstructionInfo SmallPools()
{
    btDefaultCollisionConstructionInfo pools;
    pools.m_defaultMaxPersistentManifoldPoolSize = 256;
    pools.m_defaultMaxCollisionAlgorithmPoolSize = 256;
    return pools;
}

bool IsDynamic(const Rigidbody& body)
{
    return !body.isKinematic && body.IsActiveAndEnabled();
}

bool IsSamePose(const btTransform& a, const btTransform& b)
{
    const btMatrix3x3 turn = a.getBasis() - b.getBasis();
    return a.getOrigin().distance2(b.getOrigin()) + turn[0].length2() + turn[1].length2() + turn[2].length2() < 1e-5f;
}

// Shortens without changing direction: (3000, 0, 4000) becomes (600, 0, 800). A velocity that
// isn't sane becomes 0.
btVector3 LimitedSpeed(const Vector3& velocity)
{
    return ToBullet(IsSane(velocity) ? MoveTowards(Vector3(), velocity, fastestBody) : Vector3());
}

/// The library counts a joint's angles the other way round.
void SetSpringAndLimits(btGeneric6DofSpring2Constraint& constraint, const HingeJoint& joint)
{
    // The change of sign swaps the limits: -30 and 90 degrees become 30 and -90, so the smaller
    // must be sought again before setLimit, where a lower limit above the upper means a free axis.
    const auto angle = [](float degrees) { return -Within(degrees, -180, 180) * DegToRad; };
    const float a = angle(joint.minLimit);
    const float b = angle(joint.maxLimit);
    if (joint.useLimits && std::abs(a - b) < 359 * DegToRad)
        constraint.setLimit(hingeAxis, std::min(a, b), std::max(a, b));
    else
        constraint.setLimit(hingeAxis, 1, -1);
    // With a bounce of 0 the library stops a fast body dead a whole step before the limit; -1 lets it run up to it.
    constraint.setBounce(hingeAxis, -1);
    constraint.enableSpring(hingeAxis, joint.useSpring);
    constraint.setStiffness(hingeAxis, Within(joint.spring, 0, 1e9f));
    constraint.setDamping(hingeAxis, Within(joint.damper, 0, 1e9f));
    constraint.setEquilibriumPoint(hingeAxis, angle(joint.targetPosition));
}

}   // namespace

Simulation& Simulation::Instance()
{
    static Simulation& simulation = *new Simulation;
    return simulation;
}

Simulation::Simulation() : m_configuration(SmallPools())
{
    m_world.setGravity({0, 0, 0});   // each body has its own
}

void Simulation::Step(float seconds)
{
    for (Rigidbody* component : Rigidbody::All()) {
        if (Body* body = IsDynamic(*component) ? Take(*component) : nullptr)
            TakeSurroundings(*body, seconds);
    }
    for (HingeJoint* joint : HingeJoint::All())
        Take(*joint);
    // Comes before the test for no bodies, so that the last body's surroundings and hinges leave
    // the world with it.
    DropUnwanted();
    if (m_bodies.empty())
        return;
    Advance(seconds);
    WriteBack();
}

Simulation::Body* Simulation::Take(Rigidbody& component)
{
    const btTransform pose = ToBullet(component.Transform().Position(), component.Transform().Rotation());
    if (!IsSane(pose))
        return nullptr;
    Body& body = m_bodies[component.InstanceId()];
    // A component already set means that a neighbour or a joint had this body taken earlier in the
    // step. It is then up to date and must not be set again.
    if (std::exchange(body.component, &component))
        return &body;

    m_parts.clear();
    VisitBodyColliders(component.Object(), [&](Collider& collider) {
        if (!collider.isTrigger && collider.Shape() && IsSane(PoseOf(collider)))
            m_parts.push_back({collider.Shape(), pose.inverseTimes(PoseOf(collider))});
    });
    const auto isSame = [](const Part& a, const Part& b) { return a.shape == b.shape && IsSamePose(a.pose, b.pose); };
    body.isDynamic = IsDynamic(component);
    const float mass = body.isDynamic ? Within(component.mass, 1e-4f, 1e9f) : 0;
    // A new body has mass -1, so it is built the first time. A kinematic one has 0 and a dynamic
    // one at least 0.0001, so switching between them counts as a change too.
    const bool changed = mass != body.mass || !std::ranges::equal(m_parts, body.parts, isSame);
    if (changed) {
        body.mass = mass;
        Rebuild(body);
    }
    m_parts.clear();

    body.to = pose * btTransform(btQuaternion::getIdentity(), body.centerOfMass);
    // A kinematic body that hasn't changed keeps its old transform, which becomes `from`, and
    // Advance moves it to `to`. A rebuilt one is put in place at once; the world transform is set
    // first because Bullet takes it as a kinematic body's previous pose, and would otherwise see a
    // leap.
    if (body.isDynamic || changed) {
        body.object.setWorldTransform(body.to);
        body.object.setCenterOfMassTransform(body.to);
    }
    body.from = body.object.getWorldTransform();
    // Added only now, so that it enters at its new pose. Bullet gives an entering dynamic body the
    // world's gravity, here 0, so its own must be set afterwards.
    if (changed)
        m_world.addRigidBody(&body.object);
    if (body.isDynamic) {
        body.object.setGravity(ToBullet(component.useGravity ? Physics::Gravity : Vector3()));
        body.object.setLinearVelocity(LimitedSpeed(component.velocity));
        body.object.setAngularVelocity(LimitedSpeed(component.angularVelocity));
    }
    return &body;
}

/// From `m_parts`. Leaves the body outside the world.
void Simulation::Rebuild(Body& body)
{
    if (body.shape)
        m_world.removeRigidBody(&body.object);
    body.shape = std::make_unique<btCompoundShape>(false);
    body.parts = m_parts;
    // The mean of the parts' origins, whatever their size: parts at x = 0 and x = 2 give 1, and
    // become children at -1 and 1. Without parts it stays 0.
    body.centerOfMass.setZero();
    for (const Part& part : body.parts)
        body.centerOfMass += part.pose.getOrigin() / static_cast<float>(body.parts.size());
    for (const Part& part : body.parts) {
        const btTransform pose(part.pose.getBasis(), part.pose.getOrigin() - body.centerOfMass);
        body.shape->addChildShape(pose, part.shape.get());
    }

    btVector3 inertia(body.mass, body.mass, body.mass);
    if (!body.parts.empty())
        body.shape->calculateLocalInertia(body.mass, inertia);
    body.object.setCollisionShape(body.shape.get());
    body.object.setMassProps(body.mass, inertia);
    // Must follow setMassProps, which marks a body of mass 0 as static; this replaces that flag.
    body.object.setCollisionFlags(body.isDynamic ? 0 : btCollisionObject::CF_KINEMATIC_OBJECT);
    body.object.setDamping(0, 0.05f);
    body.object.forceActivationState(DISABLE_DEACTIVATION);
}

void Simulation::TakeSurroundings(Body& body, float seconds)
{
    if (body.parts.empty())
        return;
    // As far as it can come in this step, whichever way it turns.
    btVector3 center;
    float radius = 0;
    body.shape->getBoundingSphere(center, radius);
    // Gravity is counted even for a body that doesn't use it, so this errs on the large side. With
    // speed 10, gravity 10, a step of 0.1 and a centred sphere of radius 0.5, the reach is 0.5 +
    // 1.1 + 0.1 = 1.7.
    const float speed = body.object.getLinearVelocity().length() + Physics::Gravity.Length() * seconds;
    const float reach = center.length() + radius + speed * seconds + 0.1f;
    ColliderTree::Instance().VisitWithin({FromBullet(body.to.getOrigin()), Vector3::One() * reach},
                                         [&](Collider& near) {
                                             if (near.isTrigger)
                                                 return;
                                             // Takes the owner with all its parts, but not the
                                             // owner's surroundings, so this doesn't spread from
                                             // body to body. For the body itself, Take returns at
                                             // once.
                                             if (Rigidbody* owner = near.Body())
                                                 Take(*owner);
                                             else
                                                 Take(near);
                                         });
}

void Simulation::Take(Collider& collider)
{
    if (!collider.Shape() || !IsSane(PoseOf(collider)))
        return;
    Obstacle& obstacle = m_obstacles[collider.InstanceId()];
    obstacle.isWanted = true;
    obstacle.object.setWorldTransform(PoseOf(collider));
    // The obstacle holds its shape, so a new shape can't turn up at the same address and pass for
    // the old one.
    if (obstacle.shape == collider.Shape())
        return;
    if (obstacle.shape)
        m_world.removeCollisionObject(&obstacle.object);
    obstacle.shape = collider.Shape();
    obstacle.object.setCollisionShape(obstacle.shape.get());
    m_world.addCollisionObject(&obstacle.object);
}

void Simulation::Take(HingeJoint& joint)
{
    Rigidbody* own = joint.Object().Get<Rigidbody>();
    Rigidbody* connected = joint.ConnectedBody();
    // An id without a body means that the connected body is gone. Such a joint lets go instead of
    // hanging on the ground.
    const bool wasConnected = joint.m_connected.InstanceId() != 0;
    if (!own || own == connected || (wasConnected && !connected))
        return;
    if (!IsDynamic(*own) && !(connected && IsDynamic(*connected)))
        return;
    Body* body = Take(*own);
    Body* holder = connected ? Take(*connected) : nullptr;
    // Poses here have no scale, so the anchor takes it on: 0.5 at a scale of 2 lies at 1. The
    // frame's x is turned onto the joint's axis to match hingeAxis.
    const btTransform inOwn =
        ToBullet(Scale(joint.anchor, joint.Transform().LossyScale()), Quaternion::FromTo(Vector3::Right(), joint.axis));
    const btTransform inHolder = ToBullet(joint.m_restPosition, joint.m_restRotation) * inOwn;
    if (!body || (connected && !holder) || !IsSane(inHolder))
        return;

    const auto fromCenter = [](const btTransform& frame, const Body* of) {
        return of ? btTransform(frame.getBasis(), frame.getOrigin() - of->centerOfMass) : frame;
    };
    btRigidBody& other = holder ? holder->object : m_ground;
    Hinge& hinge = m_hinges[joint.InstanceId()];
    hinge.isWanted = true;
    auto& constraint = hinge.constraint;
    if (!constraint || &constraint->getRigidBodyA() != &other || &constraint->getRigidBodyB() != &body->object) {
        if (constraint)
            m_world.removeConstraint(constraint.get());
        constraint = std::make_unique<btGeneric6DofSpring2Constraint>(other, body->object, inHolder, inOwn);
        // Locks the three shifts and three turns; SetSpringAndLimits then opens the hinge's own
        // axis.
        for (int axis = 0; axis < 6; ++axis) {
            constraint->setLimit(axis, 0, 0);
            constraint->setParam(BT_CONSTRAINT_STOP_ERP, 0.8f, axis);
        }
        m_world.addConstraint(constraint.get(), true);
    }
    // Set each step, since a Rebuild may have moved a centre of mass, from which Bullet measures
    // frames.
    constraint->setFrames(fromCenter(inHolder, holder), fromCenter(inOwn, body));
    SetSpringAndLimits(*constraint, joint);
}

void Simulation::DropUnwanted()
{
    const auto drop = [](auto& entries, auto isDropped) {
        for (auto entry = entries.begin(); entry != entries.end();)
            entry = isDropped(entry->second) ? entries.erase(entry) : std::next(entry);
    };
    // Hinges go first: removing a constraint still reaches into its two bodies, which must exist
    // until then.
    drop(m_hinges, [&](Hinge& hinge) {
        if (std::exchange(hinge.isWanted, false))
            return false;
        m_world.removeConstraint(hinge.constraint.get());
        return true;
    });
    drop(m_obstacles, [&](Obstacle& obstacle) {
        if (std::exchange(obstacle.isWanted, false))
            return false;
        m_world.removeCollisionObject(&obstacle.object);
        return true;
    });
    drop(m_bodies, [&](Body& body) {
        if (!body.component)
            m_world.removeRigidBody(&body.object);
        return !body.component;
    });
}

void Simulation::Advance(float seconds)
{
    // A step of 0.05 gives 2.5 - 0.01, so 3 sub-steps. The 0.01 keeps a step of 0.02 at one when
    // rounding puts the quotient just above 1.
    const int steps = std::max(1, static_cast<int>(std::ceil(seconds / longestSubStep - 0.01f)));
    for (int step = 1; step <= steps; ++step) {
        // The library takes a kinematic body's speed from its way since the sub-step before.
        const float share = static_cast<float>(step) / static_cast<float>(steps);
        for (auto& [id, body] : m_bodies) {
            if (!body.isDynamic) {
                body.object.setWorldTransform(btTransform(body.from.getRotation().slerp(body.to.getRotation(), share),
                                                          body.from.getOrigin().lerp(body.to.getOrigin(), share)));
            }
        }
        // With 0 as the most sub-steps, Bullet makes one step of just this length and carries no
        // time over.
        m_world.stepSimulation(seconds / static_cast<float>(steps), 0);
    }
}

void Simulation::WriteBack()
{
    // Parents first: setting one moves all below it.
    m_byDepth.clear();
    for (auto& [id, body] : m_bodies) {
        int depth = 0;
        for (GameObject* above = body.component->Object().Parent(); above; above = above->Parent())
            ++depth;
        m_byDepth.emplace_back(depth, &body);
    }
    std::ranges::sort(m_byDepth);

    for (auto [depth, body] : m_byDepth) {
        // Cleared for kinematic bodies too, before any skip: a pointer left behind would make the
        // next step's Take return early with the old state.
        Rigidbody& component = *std::exchange(body->component, nullptr);
        const btTransform& pose = body->object.getWorldTransform();
        if (!body->isDynamic || !IsSane(pose))
            continue;
        // Goes back from the centre of mass to the object's origin, undoing the shift made in
        // Take.
        component.Transform().SetPositionAndRotation(FromBullet(pose * -body->centerOfMass),
                                                     FromBullet(pose.getRotation()));
        component.velocity = FromBullet(body->object.getLinearVelocity());
        component.angularVelocity = FromBullet(body->object.getAngularVelocity());
    }
}

bool Simulation::Overlap(Collider& a, Collider& b)
{
    struct Callback final : btCollisionWorld::ContactResultCallback
    {
        btScalar addSingleResult(btManifoldPoint& contact, const btCollisionObjectWrapper*, int, int,
                                 const btCollisionObjectWrapper*, int, int) override
        {
            // Bullet may also report points that are near but apart, with a distance above 0;
            // these don't count.
            overlap = overlap || contact.getDistance() <= 0;
            return 0;
        }
        bool overlap = false;
    } callback;

    btCollisionObject objects[2];
    for (auto [collider, object] : {std::pair(&a, &objects[0]), std::pair(&b, &objects[1])}) {
        if (!collider->Shape() || !IsSane(PoseOf(*collider)))
            return false;
        object->setCollisionShape(collider->Shape().get());
        object->setWorldTransform(PoseOf(*collider));
    }
    m_world.contactPairTest(&objects[0], &objects[1], callback);
    return callback.overlap;
}

}   // namespace engine
