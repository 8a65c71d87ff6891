#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Carries its object from where it stands to a target, along a Bézier curve. On arrival it calls the script once and
/// destroys itself; the object stays.
class SkillFlyFx final : public Component
{
public:
    static void Describe(ClassRecord<SkillFlyFx>& c);

    /// `defaultPoint`, the end without a target, and the reference points that bend the curve are given in the axes of
    /// `player` as it stands now. The progress is (seconds / `lifeTime`) to the power of `pow`.
    void Play(GameObject& player, GameObject* target, const Vector3& defaultPoint,
              const std::vector<Vector3>& referencePoint, float lifeTime, float pow,
              script::LUACALLBACKFUNC callback = {});

private:
    void Update(float dt) override;
    Vector3 PointAt(float progress) const;

    Handle<engine::Transform> m_target;
    // In the world.
    Vector3 m_defaultPos;
    std::vector<Vector3> m_referencePos;
    Vector3 m_startPos;
    Vector3 m_targetPos;   // where the target was seen last

    float m_lifeTime = 0;   // seconds
    float m_pow = 1;
    float m_time = 0;   // seconds, up to the life time
    bool m_isFlying = false;
    script::LUACALLBACKFUNC m_callback;
};

}   // namespace skills
