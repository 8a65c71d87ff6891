#pragma once

#include "engine/particles/particle_system.h"
#include "engine/render/facing/facing_renderer.h"

namespace engine {

/// Draws the particles of the ParticleSystem on its object, the oldest first: squares with the whole texture on each.
class ParticleRenderer final : public FacingRenderer
{
public:
    static void Describe(ClassRecord<ParticleRenderer>& c) { c.Parent<Renderer>(); }

    void AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const override;

private:
    std::optional<engine::Bounds> QuadBounds() const override;
    /// Null while it shows nothing.
    const ParticleSystem* ShownSystem() const;

    mutable Handle<ParticleSystem> m_system;
};

}   // namespace engine
