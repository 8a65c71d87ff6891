#pragma once

#include "engine/core/scene/game_object.h"

namespace entities {

using namespace engine;

/// Hangs an object on its own by a hinge with a spring. Keeps the simulation running while it is enabled.
class HingeJointBuilder final : public Component
{
public:
    static void Describe(ClassRecord<HingeJointBuilder>& c);
    ~HingeJointBuilder() override;

    /// Lets `AttachCube` swing around its y axis, and moves it to the top of the scene. Builds once at most.
    void Build();
    bool EnsureCanBuild() const { return AttachCube && !m_bHaveBuild; }

    Handle<GameObject> AttachCube;   // destroyed with the builder
    Vector3 SelfOffsetPos;           // for scripts only
    float SpringVal = 0;             // see HingeJoint
    float SpringDamper = 0;
    float SwingAngle = 0;   // degrees to either side

private:
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    bool m_bHaveBuild = false;
};

/// A marker without behaviour.
class DynamicObj final : public Component
{
public:
    static void Describe(ClassRecord<DynamicObj>&) {}
};

}   // namespace entities
