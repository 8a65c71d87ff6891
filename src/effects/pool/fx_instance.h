#pragma once

#include "effects/small/motions.h"
#include "effects/small/texture_effects.h"
#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/particles/particle_system.h"
#include "engine/particles/trail_renderer.h"
#include "engine/toolkit/tweens/ui_tweener.h"
#include "skills/warnings/fx_tweens.h"

namespace effects {

using namespace engine;

class FxOne;

/// On the root of a pooled copy of a template. It lists the copy's parts once, with what the template says of each, so
/// that no play searches for them and none inherits what an earlier one has changed.
class FxInstance final : public Component
{
public:
    static void Describe(ClassRecord<FxInstance>&) {}

    /// A new copy below `parent`.
    static FxInstance& Of(const GameObject& source, GameObject& parent);

    /// Back to the template's layers, particle maxima, emission, speeds, enabled renderers and active objects, which wakes
    /// it: what plays whenever it is shown, as tweens and sounds do, begins anew.
    void Restore();
    void SetLayer(int layer);
    void HideRenderers();
    /// Lowers each system's maximum to that share of the template's, 1 at least.
    void LimitParticles(float share);
    void SetSpeed(float speed);

    /// Particle systems, animation players, tweens, sprite sheets, timed projectors and delays, from their beginning.
    void Restart();
    /// Removes all particles and trails.
    void ClearTraces();
    /// Switches the emission off. Returns the longest duration of a system, in seconds.
    float FadeOut();
    /// Switches it off until its next play.
    void Rest();

    Handle<FxOne> handle;   // that plays it

private:
    struct Part
    {
        Handle<GameObject> object;
        int mOldLayer;
        bool active;   // by its own flag
    };
    struct System
    {
        Handle<ParticleSystem> system;
        int maxParticles;
        bool emission;
        float speed;
    };
    template <class T, class V>
    struct Authored
    {
        Handle<T> component;
        V value;
    };

    void Gather(GameObject& object);
    template <class F>
    void EachActiveSystem(F action);

    std::vector<Part> m_parts;
    std::vector<System> m_particles;
    std::vector<Handle<TrailRenderer>> m_trails;
    std::vector<Authored<Renderer, bool>> m_renderers;      // enabled
    std::vector<Authored<Animation, float>> m_animations;   // the speed of the default clip
    std::vector<Authored<Animator, float>> m_animators;     // speed
    std::vector<Handle<UITweener>> m_tweens;                // those that run by themselves
    std::vector<Handle<AssistSpriteShaderaa>> m_sheets;
    std::vector<Handle<skills::FXTweenControl>> m_controls;
    std::vector<Handle<Delay>> m_delays;
};

}   // namespace effects
