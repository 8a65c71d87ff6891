/*
 * Registers the particle and trail classes, and has the systems stepped before the trails in the
 * Late phase, both with that frame's time.
 */
#include "engine/particles/particles.h"

#include "engine/core/frame.h"
#include "engine/particles/particle_renderer.h"
#include "engine/particles/trail_renderer.h"

namespace engine {

void DescribeParticles(Registry& registry)
{
    registry.Class<ParticleBurst>().Class<ParticleSystem>().Class<ParticleRenderer>().Class<TrailRenderer>();

    Frame::On(Phase::Late, [] {
        StepList<ParticleSystem>::StepAll(Time::Delta());
        StepList<TrailRenderer>::StepAll(Time::Delta());
    });
}

}   // namespace engine
