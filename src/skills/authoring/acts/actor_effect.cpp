/*
 * Runs the particle systems, animations and animators of one effect copy as a unit. Init has to
 * come first, since it collects the handles that the other methods work on; Play then starts the
 * effect, SetSpeed slows or halts it, and Simulate shows a single moment.
 */
#include "skills/authoring/acts/actor_effect.h"

#include "effects/posing.h"
#include "engine/core/scene/subtree.h"
#include "ui/widgets/animation/ec_play_tween.h"

namespace skills {

void ActorEffect::Describe(ClassRecord<ActorEffect>& c)
{
    c.Parent<TimedEffect>();
    c.Method("Init", &ActorEffect::Init);
    c.Method("Play", &ActorEffect::Play);
    c.Method("SetSpeed", &ActorEffect::SetSpeed);
    c.Method("Simulate", &ActorEffect::Simulate);
}

void ActorEffect::Init(float lifeTime, bool syncDestroy)
{
    m_lifeTime = lifeTime;
    m_syncDestroy = syncDestroy;
    LifeOver = true;
    m_ps = HandlesBelow<ParticleSystem>(Object(), true);
    m_animations = HandlesBelow<Animation>(Object(), true);
    m_animators = HandlesBelow<Animator>(Object(), true);
    m_fxLod = Object().Get<effects::FxLOD>();
}

void ActorEffect::Play(int effectLevel)
{
    Reset();
    Object().SetActive(true);
    if (auto* tweens = Object().Get<ui::ECPlayTween>())
        tweens->Play(m_lifeTime);
    if (m_fxLod)
        m_fxLod->TurnEnable(true, effectLevel);
}

void ActorEffect::SetSpeed(float speed)
{
    m_speed = speed;
    // Parts can be destroyed while the effect lives, so each handle is checked before use.
    for (const Handle<ParticleSystem>& system : m_ps) {
        if (system)
            system->simulationSpeed = speed;
    }
    for (const Handle<Animation>& animation : m_animations) {
        if (const auto state = animation ? animation->DefaultState() : nullptr)
            state->speed = speed;
    }
    for (const Handle<Animator>& animator : m_animators) {
        if (animator)
            animator->SetSpeed(speed);
    }
}

void ActorEffect::Simulate(float time)
{
    // Play must come before the pose, because it resets and activates the copy.
    Play(1);
    effects::PoseEffect(m_ps, m_animations, time);
}

void ActorEffect::OnUpdate()
{
    // At speed 0 no update runs, so a freeze uses up no life time. With m_syncDestroy the call
    // goes past TimedEffect to its base.
    if (m_speed > 0)
        m_syncDestroy ? SkillEffect::OnUpdate() : TimedEffect::OnUpdate();
}

}   // namespace skills
