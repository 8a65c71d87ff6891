/*
 * Flies its object along a Bézier curve whose end follows a target that may move. Play turns the
 * given points into world positions, notes the start and enables the component. Update then places
 * the object each frame by way of PointAt. On arrival it runs the script's callback, which may
 * call Play again and so keep the component alive.
 */
#include "skills/flight/skill_fly_fx.h"

#include "entities/utils_for_lua.h"
#include "foundation/movement/placing.h"

namespace skills {

void SkillFlyFx::Describe(ClassRecord<SkillFlyFx>& c)
{
    c.Method("Play", &SkillFlyFx::Play);
}

void SkillFlyFx::Play(GameObject& player, GameObject* target, const Vector3& defaultPoint,
                      const std::vector<Vector3>& referencePoint, float lifeTime, float pow,
                      script::LUACALLBACKFUNC callback)
{
    using entities::UtilsForLua;
    // Playing again in mid-flight starts a new curve from where the object is now and replaces the
    // old callback without calling it.
    m_callback = std::move(callback);
    m_defaultPos = UtilsForLua::localToGameSpacePosWithoutScaleEffect(player, defaultPoint);
    m_referencePos = referencePoint;
    for (Vector3& point : m_referencePos)
        point = UtilsForLua::localToGameSpacePosWithoutScaleEffect(player, point);
    m_target = target ? &target->Transform() : nullptr;
    // With 0 the first Update arrives at once, so the division by the life time isn't reached.
    m_lifeTime = lifeTime > 0 ? lifeTime : 0;
    m_pow = pow;
    m_time = 0;
    m_startPos = Object().Position();
    m_targetPos = target ? target->Position() : m_defaultPos;
    m_isFlying = true;
    SetEnabled(true);
}

void SkillFlyFx::Update(float dt)
{
    if (!m_isFlying)
        return;
    if (m_target)
        m_targetPos = m_target->Position();
    // Tested before the time advances, so the end is shown in a frame of its own. With a life time
    // of 1 and steps of 0.4 the object is placed at 0, 0.4, 0.8 and 1.
    const bool arrives = m_time >= m_lifeTime;
    const Vector3 next = arrives ? m_targetPos : PointAt(Clamp01(std::pow(m_time / m_lifeTime, m_pow)));
    // Must come before Place, because the direction is taken from the position of the last frame.
    foundation::Face(Transform(), next - Object().Position());
    foundation::Place(Transform(), next);
    m_time = std::min(m_time + dt, m_lifeTime);
    if (!arrives)
        return;

    // Cleared before the callback, so that a flag found set afterwards can only come from a new
    // Play.
    m_isFlying = false;
    SetEnabled(false);
    m_callback.CallOnce();
    if (!IsDestroyed() && !m_isFlying)   // the script may have played it again
        Destroy(this);
}

Vector3 SkillFlyFx::PointAt(float progress) const
{
    // Horner's scheme: each round multiplies what is summed so far by (1 - progress) once more.
    const float degree = static_cast<float>(m_referencePos.size() + 1);
    Vector3 sum = m_startPos;
    float weight = 1;   // the binomial coefficient times the power of progress
    float index = 0;
    auto add = [&](const Vector3& point) {
        // With one reference point and a progress of 0.5 the weight becomes 0.5 * 2 / 1 = 1, then
        // 1 * 0.5 * 1 / 2 = 0.25. The sum ends as 0.25 start + 0.5 reference + 0.25 target.
        weight *= progress * (degree - index) / (index + 1);
        ++index;
        sum = sum * (1 - progress) + point * weight;
    };
    std::ranges::for_each(m_referencePos, add);
    add(m_targetPos);
    return sum;
}

}   // namespace skills
