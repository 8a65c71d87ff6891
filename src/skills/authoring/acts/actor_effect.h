#pragma once

#include "effects/pool/fx_lod.h"
#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "skills/authoring/acts/skill_effect.h"

namespace skills {

/// Plays the copy of an effect's template that it sits on: at a speed, for a time, or standing at one moment.
class ActorEffect final : public TimedEffect
{
public:
    static void Describe(ClassRecord<ActorEffect>& c);

    /// `lifeTime`: seconds; 0 or less is endless. `syncDestroy`: its end is left to the act.
    void Init(float lifeTime, bool syncDestroy);
    /// `effectLevel`: 1 low, 2 normal, 3 high.
    void Play(int effectLevel);
    /// Of its particles and animations. At 0 it doesn't age.
    void SetSpeed(float speed);
    /// Shows it as it is `time` seconds after its start, at the low level.
    void Simulate(float time);

    void OnUpdate() override;

private:
    std::vector<Handle<ParticleSystem>> m_ps;
    std::vector<Handle<Animation>> m_animations;
    std::vector<Handle<Animator>> m_animators;
    Handle<effects::FxLOD> m_fxLod;
    bool m_syncDestroy = false;
    float m_speed = 1;
};

}   // namespace skills
