#pragma once

#include "engine/core/scene/game_object.h"

namespace effects {

using namespace engine;

/// Spins its object.
class SelfRotate final : public Component
{
public:
    static void Describe(ClassRecord<SelfRotate>& c);

    // Degrees a second about its own axes.
    float x = 0;
    float y = 0;
    float z = 0;

private:
    void Update(float dt) override { Transform().Rotate(Vector3{x, y, z} * dt); }
};

/// At its start it deactivates its object and all below it, and later activates them all: also those that were inactive.
class Delay final : public Component
{
public:
    static void Describe(ClassRecord<Delay>& c);

    void DelayFunc() { SetAllActive(true); }

    /// Does once more what it did at its start; while its object is inactive, as soon as that wakes.
    void Restart();
    /// Leaves the objects as they are.
    void Stop();

    float delayTime = 1;   // seconds

private:
    void Start() override;
    void Enabled() override;
    void Wait();
    void SetAllActive(bool active);

    bool m_hasStarted = false;
    bool m_isDue = false;   // waits for its object to wake
};

/// Shifts a transform as the device is tilted: 100 units for each g along the device's x and z.
class AccelerationMove final : public Component
{
public:
    static void Describe(ClassRecord<AccelerationMove>& c);

    Handle<engine::Transform> trans;   // none: its own
    int delta = 5;                     // units: the least change that starts a move

private:
    void Start() override;
    void Update(float dt) override;
    void Follow(float& offset, float tilt);

    Vector3 move;
    Vector3 defaultPos;
    Vector3 targetPos;
    float moveTime = 1.5f;   // the progress of the move; above 1 it rests
};

}   // namespace effects
