#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/rigidbody.h"

#include <btBulletDynamicsCommon.h>

#include <map>

namespace engine {

/// The library's world of bodies, made by the first step that has one.
///
/// The components hold the truth. Each step copies into the library what can matter to it: the dynamic bodies, what
/// their joints hang on, and the colliders near them; what a step didn't ask for is taken out again. So the size of the
/// map costs nothing, and no component has to tell of a change.
class Simulation
{
public:
    static Simulation& Instance();

    void Step(float seconds);
    /// Whether the two shapes share a point. Two meshes never do.
    bool Overlap(Collider& a, Collider& b);

private:
    /// A solid collider of a body.
    struct Part
    {
        std::shared_ptr<btCollisionShape> shape;
        btTransform pose;   // in the body's object, without scale
    };
    struct Body
    {
        Rigidbody* component = nullptr;   // null between steps
        bool isDynamic = false;
        float mass = -1;
        std::vector<Part> parts;
        btVector3 centerOfMass{0, 0, 0};   // in its object, without scale
        btTransform from, to;              // of a kinematic one's centre of mass in this step
        std::unique_ptr<btCompoundShape> shape;
        btRigidBody object{0, nullptr, nullptr};
    };
    /// A collider of the scenery.
    struct Obstacle
    {
        bool isWanted = false;
        std::shared_ptr<btCollisionShape> shape;
        btCollisionObject object;
    };
    struct Hinge
    {
        bool isWanted = false;
        std::unique_ptr<btGeneric6DofSpring2Constraint> constraint;
    };

    Simulation();

    // Each brings the library in line with a component, once a step.
    Body* Take(Rigidbody& component);
    void Take(Collider& collider);
    void Take(HingeJoint& joint);
    void TakeSurroundings(Body& body, float seconds);
    void Rebuild(Body& body);
    void DropUnwanted();
    void Advance(float seconds);
    void WriteBack();

    btDefaultCollisionConfiguration m_configuration;
    btCollisionDispatcher m_dispatcher{&m_configuration};
    btDbvtBroadphase m_broadphase;
    btSequentialImpulseConstraintSolver m_solver;
    btDiscreteDynamicsWorld m_world{&m_dispatcher, &m_broadphase, &m_solver, &m_configuration};
    btRigidBody m_ground{0, nullptr, nullptr};   // what a joint without a connected body hangs on

    // By the instance id of their components.
    std::map<std::uint32_t, Body> m_bodies;
    std::map<std::uint32_t, Obstacle> m_obstacles;
    std::map<std::uint32_t, Hinge> m_hinges;

    // Kept for their memory.
    std::vector<Part> m_parts;
    std::vector<std::pair<int, Body*>> m_byDepth;
};

}   // namespace engine
