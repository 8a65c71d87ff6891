/*
 * Moves an object after its target in bursts: Init puts it at the goal, and Update holds that
 * world position until the goal is far enough off, then closes in over several frames.
 */
#include "effects/pool/fx_following_target.h"

namespace effects {

void FxFollowingTarget::Describe(ClassRecord<FxFollowingTarget>& c)
{
    c.Field("m_target", &FxFollowingTarget::m_target);
    c.Field("m_distance", &FxFollowingTarget::m_distance);
    c.Field("m_speed", &FxFollowingTarget::m_speed);
    c.Field("m_offset", &FxFollowingTarget::m_offset);
    c.Field("m_stopDistance", &FxFollowingTarget::m_stopDistance);
    c.Method("Init", &FxFollowingTarget::Init);
}

void FxFollowingTarget::Init(engine::Transform* target, float distance, float speed, const Vector3& offset)
{
    m_target = target;
    m_distance = distance;
    m_speed = speed;
    m_offset = offset;
    if (target) {
        m_pos = Goal();
        Transform().SetPosition(m_pos);
    }
    SetEnabled(true);
}

Vector3 FxFollowingTarget::Goal() const
{
    return m_target->Position() + m_target->TransformDirection(m_offset);
}

void FxFollowingTarget::Update(float dt)
{
    constexpr float arrived = 0.01f;   // squared
    if (!m_target)
        return;
    const Vector3 goal = Goal();
    // Once begun, a catch-up goes on below m_distance until at most 0.1 units are left; with 0.2
    // it begins at about 0.45 units.
    if (m_start || !((goal - m_pos).SquaredLength() < m_distance)) {
        const Vector3 next = Lerp(m_pos, goal, dt * m_speed);
        m_start = (goal - next).SquaredLength() > arrived;
        m_pos = m_start ? next : goal;
    }
    // Set even while it stands, so that a moving parent doesn't carry it along.
    Transform().SetPosition(m_pos);
}

}   // namespace effects
