#pragma once

#include "engine/animation/animation.h"
#include "engine/particles/particle_system.h"

#include <vector>

namespace effects {

using namespace engine;

/// Shows the particles and animations of an effect as they stand `time` seconds after its start, for timelines that
/// are dragged back and forth.
inline void PoseEffect(const std::vector<Handle<ParticleSystem>>& systems,
                       const std::vector<Handle<Animation>>& animations, float time)
{
    for (const Handle<ParticleSystem>& system : systems) {
        if (system)
            system->Simulate(time, false, true);
    }
    for (const Handle<Animation>& animation : animations) {
        if (const auto state = animation ? animation->DefaultState() : nullptr) {
            animation->Play();
            state->time = time;
            animation->Sample();
            animation->Stop();
        }
    }
}

}   // namespace effects
