#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/quaternion.h"

#include <vector>

namespace engine {

/// Makes the colliders on its object and below it one body, which Physics::Simulate moves. Its transform may be set at
/// any time.
class Rigidbody final : public Component
{
public:
    static void Describe(ClassRecord<Rigidbody>& c);

    /// Those that are enabled, in order of enabling.
    static const std::vector<Rigidbody*>& All();

    float mass = 1;   // kg
    bool useGravity = true;
    /// Moved by its transform only. It still pushes other bodies, holds joints and sets off triggers.
    bool isKinematic = false;
    Vector3 velocity;          // units a second
    Vector3 angularVelocity;   // radians a second, around the world's axes

private:
    void Enabled() override;
    void Disabled() override;
};

/// Lets the body of its object, which it adds where there is none, only turn around one axis of another body. The angle
/// is 0 as the two stand when the joint is enabled or connected.
class HingeJoint final : public Component
{
public:
    static void Describe(ClassRecord<HingeJoint>& c);

    static const std::vector<HingeJoint*>& All();

    /// Null: the world. The joint lets go when the body is destroyed.
    Rigidbody* ConnectedBody() const { return m_connected.Get(); }
    void SetConnectedBody(Rigidbody* body);

    // In the space of the joint's object.
    Vector3 anchor;
    Vector3 axis = Vector3::Right();

    bool useSpring = false;
    float spring = 0;           // torque for each radian away from the target
    float damper = 0;           // torque for each radian a second
    float targetPosition = 0;   // degrees

    bool useLimits = false;   // nothing bounces off them
    float minLimit = 0;       // degrees, -180 to 180
    float maxLimit = 0;

private:
    friend class Simulation;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void TakeRestPose();

    Handle<Rigidbody> m_connected;
    // Of its object at the angle 0, as the connected body sees it; without scale.
    Vector3 m_restPosition;
    Quaternion m_restRotation = Quaternion::Identity();
};

}   // namespace engine
