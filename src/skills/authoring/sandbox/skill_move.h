#pragma once

#include "engine/core/scene/game_object.h"

namespace skills::sandbox {

using namespace engine;

/// On an actor's model: moves the model's parent over the floor, and not into colliders of the layer "Default".
/// Velocities are units a second.
class SkillMove final : public Component
{
public:
    static void Describe(ClassRecord<SkillMove>& c);

    /// Moves for `time` seconds after `delay`, then removes itself. With a wall before `destination` it moves so much
    /// slower that it would get there in the same time.
    void PlaySkillMove(float delay, float time, const Vector3& velocity, const Vector3& destination);
    /// One step.
    void PlayJoystickMove(const Vector3& velocity);
    /// Without end.
    void PlayContinuedMove(const Vector3& velocity);
    /// One step of this frame's length, at the present velocity.
    void SimpleMove();

private:
    void Update(float dt) override;

    /// The parent; the model itself when it has none.
    engine::Transform& Moved() const;

    Vector3 m_dest;
    Vector3 m_speed;
    float m_delay = 0;   // game time of the start
    float m_endTime = 0;
    bool m_isMove = false;
};

}   // namespace skills::sandbox
