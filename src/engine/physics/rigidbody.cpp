/*
 * Lists enabled bodies and joints, and records the pose from which a joint's angle counts. A joint
 * makes sure of a body on its object when created, then takes its rest pose when enabled and
 * whenever its connected body is set.
 */
#include "engine/physics/rigidbody.h"

#include "engine/physics/world/listeners.h"

namespace engine {

void Rigidbody::Describe(ClassRecord<Rigidbody>& c)
{
    c.Field("mass", &Rigidbody::mass);
    c.Field("useGravity", &Rigidbody::useGravity);
    c.Field("isKinematic", &Rigidbody::isKinematic);
    c.Field("velocity", &Rigidbody::velocity);
    c.Field("angularVelocity", &Rigidbody::angularVelocity);
}

const std::vector<Rigidbody*>& Rigidbody::All()
{
    return EnabledList<Rigidbody>();
}

void Rigidbody::Enabled()
{
    EnabledList<Rigidbody>().push_back(this);
}

void Rigidbody::Disabled()
{
    std::erase(EnabledList<Rigidbody>(), this);
}

void HingeJoint::Describe(ClassRecord<HingeJoint>& c)
{
    // A property, so that setting it by this route also runs TakeRestPose.
    c.Property("connectedBody", &HingeJoint::ConnectedBody, &HingeJoint::SetConnectedBody);
    c.Field("anchor", &HingeJoint::anchor);
    c.Field("axis", &HingeJoint::axis);
    c.Field("useSpring", &HingeJoint::useSpring);
    c.Field("spring", &HingeJoint::spring);
    c.Field("damper", &HingeJoint::damper);
    c.Field("targetPosition", &HingeJoint::targetPosition);
    c.Field("useLimits", &HingeJoint::useLimits);
    c.Field("minLimit", &HingeJoint::minLimit);
    c.Field("maxLimit", &HingeJoint::maxLimit);
}

const std::vector<HingeJoint*>& HingeJoint::All()
{
    return EnabledList<HingeJoint>();
}

void HingeJoint::Created()
{
    Object().GetOrAdd<Rigidbody>();
}

void HingeJoint::Enabled()
{
    EnabledList<HingeJoint>().push_back(this);
    // Disabling and enabling a joint again makes its current pose the new angle 0.
    TakeRestPose();
}

void HingeJoint::Disabled()
{
    std::erase(EnabledList<HingeJoint>(), this);
}

void HingeJoint::SetConnectedBody(Rigidbody* body)
{
    // Must come first, as TakeRestPose measures against the new body.
    m_connected = body;
    TakeRestPose();
}

void HingeJoint::TakeRestPose()
{
    m_restPosition = Transform().Position();
    m_restRotation = Transform().Rotation();
    if (m_connected) {
        const Quaternion back = Inverse(m_connected->Transform().Rotation());
        // Starts from the world position stored above. With the connected body at (5, 0, 0), half
        // turned around y, and this object at (7, 0, 0), the difference (2, 0, 0) becomes (-2, 0,
        // 0).
        m_restPosition = back * (m_restPosition - m_connected->Transform().Position());
        m_restRotation = back * m_restRotation;
    }
}

}   // namespace engine
