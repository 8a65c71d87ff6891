/*
 * Copies a template for the pool and lets the copy be played many times. Of makes the copy and has
 * Gather walk it once, noting the parts beside the values they have then. Restore writes those
 * values back, after which layer, limits and speed can be set for one play and Restart begins it.
 * FadeOut and Rest end it; the emission and active flags they switch off come back with the next
 * Restore. Parts that have been destroyed meanwhile are passed over.
 */
#include "effects/pool/fx_instance.h"

#include "engine/core/scene/game_object.h"

#include <ranges>

namespace effects {

namespace {

/// The state that is named after the default clip; null when there is none.
std::shared_ptr<AnimationState> OwnState(const Animation* animation)
{
    return animation && animation->clip ? animation->State(animation->clip->Name()) : nullptr;
}

}   // namespace

FxInstance& FxInstance::Of(const GameObject& source, GameObject& parent)
{
    GameObject& copy = Instantiate(source, &parent);
    auto& instance = copy.GetOrAdd<FxInstance>();
    instance.Gather(copy);
    return instance;
}

// Works from the root down, so m_parts holds a parent before its children, which Restore relies on
// when it goes backwards. Parts added to the copy later are in no list. The tests aren't
// exclusive: a component of two of these kinds goes into both lists.
void FxInstance::Gather(GameObject& object)
{
    m_parts.push_back({&object, object.Layer(), object.IsActiveSelf()});
    for (Component* component : object.Components()) {
        if (auto* system = dynamic_cast<ParticleSystem*>(component))
            m_particles.push_back({system, system->maxParticles, system->emission, system->simulationSpeed});
        if (auto* trail = dynamic_cast<TrailRenderer*>(component))
            m_trails.push_back(trail);
        if (auto* renderer = dynamic_cast<Renderer*>(component))
            m_renderers.push_back({renderer, renderer->IsEnabled()});
        if (auto* animation = dynamic_cast<Animation*>(component))
            m_animations.push_back({animation, OwnState(animation) ? OwnState(animation)->speed : 1});
        if (auto* animator = dynamic_cast<Animator*>(component))
            m_animators.push_back({animator, animator->Speed()});
        // Restart plays what it finds in this list, so a tween that the template has disabled must
        // stay out of it.
        if (auto* tween = dynamic_cast<UITweener*>(component); tween && tween->IsEnabled())
            m_tweens.push_back(tween);
        if (auto* sheet = dynamic_cast<AssistSpriteShaderaa*>(component))
            m_sheets.push_back(sheet);
        if (auto* control = dynamic_cast<skills::FXTweenControl*>(component))
            m_controls.push_back(control);
        if (auto* delay = dynamic_cast<Delay*>(component))
            m_delays.push_back(delay);
    }
    for (engine::Transform* child : object.Transform().Children())
        Gather(child->Object());
}

// Goes by the state in the hierarchy at the time of the call, so a system below an inactive parent
// is left alone too.
template <class F>
void FxInstance::EachActiveSystem(F action)
{
    for (const System& entry : m_particles) {
        if (entry.system && entry.system->Object().IsActive())
            action(*entry.system);
    }
}

// Values go back before the active flags, so that what wakes starts with the template's values and
// not with those of the last play.
void FxInstance::Restore()
{
    for (const Part& part : m_parts) {
        if (part.object)
            part.object->SetLayer(part.mOldLayer);
    }
    for (const auto& [system, maxParticles, emission, speed] : m_particles) {
        if (!system)
            continue;
        system->maxParticles = maxParticles;
        system->emission = emission;
        system->simulationSpeed = speed;
    }
    for (const auto& [renderer, enabled] : m_renderers) {
        if (renderer)
            renderer->SetEnabled(enabled);
    }
    for (const auto& [animation, speed] : m_animations) {
        if (const auto state = OwnState(animation.Get()))
            state->speed = speed;
    }
    for (const auto& [animator, speed] : m_animators) {
        if (animator)
            animator->SetSpeed(speed);
    }
    // The root comes last, and wakes them all at once: each has its own flag again by then.
    for (const Part& part : std::views::reverse(m_parts)) {
        if (part.object)
            part.object->SetActive(part.active);
    }
}

void FxInstance::SetLayer(int layer)
{
    for (const Part& part : m_parts) {
        if (part.object)
            part.object->SetLayer(layer);
    }
}

void FxInstance::HideRenderers()
{
    for (const auto& entry : m_renderers) {
        if (entry.component)
            entry.component->SetEnabled(false);
    }
}

// The share is taken of the noted maximum, not of the present one, so repeated calls don't add up:
// 0.5 of 100 gives 50 each time. A share of 0 still leaves 1.
void FxInstance::LimitParticles(float share)
{
    for (const System& entry : m_particles) {
        if (entry.system)
            entry.system->maxParticles = std::max(1, Narrow<int>(Clamp01(share) * entry.maxParticles));
    }
}

// Replaces the speeds instead of multiplying them: a system that the template runs at 0.5 runs at
// 2 after SetSpeed(2), until Restore.
void FxInstance::SetSpeed(float speed)
{
    for (const System& entry : m_particles) {
        if (entry.system)
            entry.system->simulationSpeed = speed;
    }
    for (const auto& entry : m_animations) {
        if (const auto state = OwnState(entry.component.Get()))
            state->speed = speed;
    }
    for (const auto& entry : m_animators) {
        if (entry.component)
            entry.component->SetSpeed(speed);
    }
}

// Restore has to come first, since systems, animations and animators that are inactive are skipped
// here.
void FxInstance::Restart()
{
    EachActiveSystem([](ParticleSystem& system) {
        if (system.scalingMode != ParticleScaling::Shape)
            system.scalingMode = ParticleScaling::Hierarchy;
        system.Simulate(0, false, true);
        system.Play(false);
    });
    for (const auto& [animation, speed] : m_animations) {
        if (animation && animation->playAutomatically && animation->IsActiveAndEnabled())
            animation->Play();
    }
    for (const auto& [animator, speed] : m_animators) {
        if (animator && animator->Controller() && animator->Object().IsActive())
            animator->Play("", 0, 0);
    }
    for (const Handle<UITweener>& tween : m_tweens) {
        if (!tween)
            continue;
        tween->PlayForward();   // first: the beginning is that of the present direction
        tween->ResetToBeginning();
    }
    for (const Handle<AssistSpriteShaderaa>& sheet : m_sheets) {
        if (sheet)
            sheet->Play();
    }
    for (const Handle<skills::FXTweenControl>& control : m_controls) {
        if (control)
            control->Restart();
    }
    // Last: they put to sleep what has just begun, as at their start.
    for (const Handle<Delay>& delay : m_delays) {
        if (delay)
            delay->Restart();
    }
}

void FxInstance::ClearTraces()
{
    for (const Handle<TrailRenderer>& trail : m_trails) {
        if (trail)
            trail->Clear();
    }
    EachActiveSystem([](ParticleSystem& system) { system.Clear(false); });
}

// Inactive systems don't count. With durations of 1.5 and 3 seconds the result is 3; with no
// active system it is 0, which makes FxOne::Stop end the play at once.
float FxInstance::FadeOut()
{
    float longest = 0;
    EachActiveSystem([&](ParticleSystem& system) {
        system.emission = false;
        longest = std::max(longest, system.duration);
    });
    return longest;
}

// The handle goes first: scripts that run while the object is switched off then get null from
// FxOne::HandleAbove, not the handle of the finished play.
void FxInstance::Rest()
{
    handle = nullptr;
    for (const Handle<Delay>& delay : m_delays) {
        if (delay)
            delay->Stop();   // its call would come all the same
    }
    Object().SetActive(false);
}

}   // namespace effects
