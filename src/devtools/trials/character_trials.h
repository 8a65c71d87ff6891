#pragma once

#include "engine/assets/template.h"

// Components that try a character's animations, hit effects and ground.
namespace devtools {

using namespace engine;

/// Shows where a hit effect lands: a copy of `fx` lies on the target's sphere collider, on the side of this object.
/// Another `fx` makes another copy; the one before stays where it is.
class ColliderTest final : public Component
{
public:
    static void Describe(ClassRecord<ColliderTest>& c);

    Handle<GameObject> target;   // with a SphereCollider, whose radius counts unscaled
    StoredObject fx;

private:
    void Update(float dt) override;

    Handle<GameObject> m_lastFx;
    Handle<GameObject> fx_ins;
};

/// The key L makes a copy of a character here, and from then on plays its skill.
class TestFireAnimator final : public Component
{
public:
    static void Describe(ClassRecord<TestFireAnimator>& c);

    StoredObject go;

private:
    void Update(float dt) override;

    Handle<GameObject> m_fire;
};

/// Tells in each frame what the floor heights and the navigation mesh say of its position.
class TestShowXBC final : public Component
{
public:
    static void Describe(ClassRecord<TestShowXBC>& c);

    float thisPointHeight = 0;
    bool pointIsVoild = false;   // it is walkable

private:
    void Update(float dt) override;
};

/// Counts down five seconds in the log, then plays the first action of the ActionComponent beside it in every frame.
class RuntimeTest final : public Component
{
public:
    static void Describe(ClassRecord<RuntimeTest>& c) { c.Field("timeRest", &RuntimeTest::timeRest); }

    float timeRest = 0;   // seconds

private:
    void Start() override { timeRest = 5; }
    void Update(float dt) override;
};

}   // namespace devtools
