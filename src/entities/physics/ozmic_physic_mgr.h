#pragma once

#include "engine/physics/physics.h"
#include "foundation/containers/singleton.h"

namespace entities {

using namespace engine;

/// Steps the engine's simulation while somebody has a use for it. Without that no body moves and no trigger fires.
class OzmicPhysicMgr final : public foundation::Singleton<OzmicPhysicMgr>
{
public:
    static void Describe(ClassRecord<OzmicPhysicMgr>&) {}

    void AddRigidBody() { ++rigidBodyCount; }
    void RemoveRigidBody() { --rigidBodyCount; }

    /// Called by the start-up object, last in its late step.
    void DoTick(float dt) const
    {
        if (rigidBodyCount > 0)
            Physics::Simulate(dt);
    }

private:
    int rigidBodyCount = 0;   // negative after more removals than additions
};

}   // namespace entities
