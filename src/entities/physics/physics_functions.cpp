/*
 * Registers the physics classes and two counting functions with the scripts, and gives ECUtility a
 * ground query that casts against the engine's colliders.
 */
#include "entities/physics/physics_functions.h"

#include "entities/physics/hinge_joint_builder.h"
#include "entities/physics/ozmic_physic_mgr.h"
#include "foundation/movement/ec_utility.h"

namespace entities {

namespace {

class SceneGround final : public foundation::GroundColliders
{
public:
    std::optional<float> TerrainBelow(const Vector3& from, float reach) const override
    {
        return SupportBelow(from, 0, reach, LayerMask(Layers::Terrain));
    }

    // Gives the height of the point that the sphere touches, not of its centre. No hit within
    // `reach` gives no value, which differs from a height of 0.
    std::optional<float> SupportBelow(const Vector3& from, float radius, float reach, int layerMask) const override
    {
        const auto hit =
            Physics::SphereCast(from, radius, -Vector3::Up(), reach, static_cast<std::uint32_t>(layerMask));
        return hit ? std::optional(hit->point.y) : std::nullopt;
    }
};

// Makes a plain function of a manager's method, as a script table has no object to call it on.
template <void (OzmicPhysicMgr::*Count)()>
void CountBody()
{
    if (OzmicPhysicMgr* manager = OzmicPhysicMgr::Instance())
        (manager->*Count)();
}

}   // namespace

void DescribeEntityPhysics(script::ScriptRegistry& r)
{
    r.Class<OzmicPhysicMgr>().Class<HingeJointBuilder>().Class<DynamicObj>();
    r.Table("GameUtil")
        .Function("AddRigidbody", CountBody<&OzmicPhysicMgr::AddRigidBody>)
        .Function("RemoveRigidbody", CountBody<&OzmicPhysicMgr::RemoveRigidBody>);

    // Static, so that the address handed to ECUtility stays valid after the return.
    static const SceneGround ground;
    foundation::ECUtility::SetGroundColliders(&ground);
}

}   // namespace entities
