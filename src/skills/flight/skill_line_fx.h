#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

namespace skills {

using namespace engine;

/// Lays an object that is 1 long along its forward axis from `start` along `way`. Without a way its rotation stays.
void Stretch(Transform& transform, const Vector3& start, const Vector3& way);

/// Stretches its object from one scene object to another.
class SkillLineFx final : public Component
{
public:
    static void Describe(ClassRecord<SkillLineFx>& c);

    /// Shows its object, or hides it when an end is missing. `offset`, in the axes of `start`, shifts the whole line. It
    /// stops after `lifeTime` seconds, if that is above 0.
    void Play(GameObject* start, GameObject* end, float lifeTime, const Vector3& offset,
              script::LUACALLBACKFUNC callback = {});
    /// Null hides its object.
    void ChangeTarget(GameObject* end);
    /// Calls the script once and destroys the component.
    void Stop();

private:
    void Update(float dt) override;

    Handle<engine::Transform> m_start;
    Handle<engine::Transform> m_end;
    Vector3 m_offset;
    float m_lifeTime = 0;   // seconds
    float m_time = 0;       // seconds; a second Play doesn't reset it
    script::LUACALLBACKFUNC m_callback;
};

}   // namespace skills
