#pragma once

#include "engine/core/scene/component.h"
#include "engine/input/input.h"

#include <vector>

namespace entities {

using namespace engine;

/// Calls the scripts' "OnShake", if they have one, when the acceleration changes by much within a short time.
class ShakeDetector final : public Component
{
public:
    static void Describe(ClassRecord<ShakeDetector>&) {}

    /// Makes the object "ShakeDetector", which scene loads leave in place.
    static void Init();
    static void SetParam(float accelerationThreshold, float timeThreshold, float interval);

private:
    void Update(float dt) override;
    void Take(const AccelerationEvent& event);
    /// Returns the dropped event's time.
    float DropOldest();
    static void RaiseShake();

    inline static float m_shakeAccelerationThreshold = 1;   // the least change, in multiples of the earth's
    inline static float m_shakeTimeThreshold = 0.1f;        // seconds within which it must happen
    inline static float m_shakeInterval = 0.18f;            // seconds of quiet after a shake

    std::vector<AccelerationEvent> m_eventQueue;   // the oldest first
    float m_leftShakeInterval = 0;                 // seconds, counted by the events' own times
};

}   // namespace entities
