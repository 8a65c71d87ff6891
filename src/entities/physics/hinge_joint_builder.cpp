/*
 * Turns the builder's own object into a kinematic anchor and hangs AttachCube on it by a sprung,
 * limited hinge. Enabled and Disabled add and take back one count at OzmicPhysicMgr, which steps
 * the simulation only while its count is above zero. Build takes the attached object out of the
 * hierarchy, so it would not go with a parent, and the builder destroys it itself.
 */
#include "entities/physics/hinge_joint_builder.h"

#include "engine/core/frame.h"
#include "engine/physics/rigidbody.h"
#include "entities/physics/ozmic_physic_mgr.h"

namespace entities {

void HingeJointBuilder::Describe(ClassRecord<HingeJointBuilder>& c)
{
    c.Field("AttachCube", &HingeJointBuilder::AttachCube);
    c.Field("SelfOffsetPos", &HingeJointBuilder::SelfOffsetPos);
    c.Field("SpringVal", &HingeJointBuilder::SpringVal);
    c.Field("SpringDamper", &HingeJointBuilder::SpringDamper);
    c.Field("SwingAngle", &HingeJointBuilder::SwingAngle);
    c.Method("Build", &HingeJointBuilder::Build);
}

void HingeJointBuilder::Enabled()
{
    if (OzmicPhysicMgr* manager = OzmicPhysicMgr::Instance())
        manager->AddRigidBody();
}

void HingeJointBuilder::Disabled()
{
    if (OzmicPhysicMgr* manager = OzmicPhysicMgr::Instance())
        manager->RemoveRigidBody();
}

void HingeJointBuilder::Destroyed()
{
    if (AttachCube)
        Destroy(AttachCube.Get());
}

HingeJointBuilder::~HingeJointBuilder()
{
    if (m_bHaveBuild && !Frame::IsQuitting())
        Destroy(AttachCube.Get());   // that of an object that was never active, which has no Destroyed
}

void HingeJointBuilder::Build()
{
    if (!EnsureCanBuild())
        return;
    // Set before the joint is made, so that a script woken by SetParent at the end can't build a
    // second one.
    m_bHaveBuild = true;

    auto& anchor = Object().GetOrAdd<Rigidbody>();
    anchor.useGravity = false;
    // A kinematic body isn't moved by the joint's forces, so only AttachCube swings.
    anchor.isKinematic = true;

    auto& joint = AttachCube->Add<HingeJoint>();
    joint.SetConnectedBody(&anchor);
    joint.axis = Vector3::Up();
    joint.useSpring = true;
    joint.spring = SpringVal;
    joint.damper = SpringDamper;
    joint.useLimits = true;
    // A SwingAngle of 30 lets the hinge turn from -30 to 30 degrees.
    joint.minLimit = -SwingAngle;
    joint.maxLimit = SwingAngle;

    AttachCube->SetName(Object().Name() + "'s Joint");
    AttachCube->SetLayer(Layers::Player);
    // Last: out of an inactive parent the object wakes, and its components may do anything.
    AttachCube->Transform().SetParent(nullptr);
}

}   // namespace entities
