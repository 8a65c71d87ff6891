#pragma once

#include "engine/core/scene/game_object.h"

namespace effects {

using namespace engine;

/// Keeps its object near a place beside a target: it stands until that place is some way off, then catches up.
class FxFollowingTarget final : public Component
{
public:
    static void Describe(ClassRecord<FxFollowingTarget>& c);

    /// Also jumps to the place, and enables the component.
    void Init(engine::Transform* target, float distance, float speed, const Vector3& offset);

    Handle<engine::Transform> m_target;
    float m_distance = 0.2f;    // the squared distance that starts a catch-up
    float m_speed = 5.5f;       // the share of the way left that it covers in a second
    Vector3 m_offset;           // units along the target's right, up and forward
    float m_stopDistance = 0;   // stored only

private:
    void Update(float dt) override;
    Vector3 Goal() const;

    Vector3 m_pos;
    bool m_start = false;   // catching up
};

}   // namespace effects
