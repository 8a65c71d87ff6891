/*
 * Turns the living particles into textured squares that face the viewer. QuadBounds and AddQuads
 * both ask ShownSystem first and then choose the same pose: the identity for particles kept in the
 * world, whose places and sizes are scaled already, else the system's present one. So the box fits
 * the squares that are drawn.
 */
#include "engine/particles/particle_renderer.h"

#include "engine/core/scene/game_object.h"

namespace engine {

const ParticleSystem* ParticleRenderer::ShownSystem() const
{
    if (!m_system)
        m_system = Object().Get<ParticleSystem>();
    // The count matters to QuadBounds too: without particles the system's box can be inside out.
    return m_system && m_system->ParticleCount() > 0 && !IsResting(Transform()) ? m_system.Get() : nullptr;
}

std::optional<Bounds> ParticleRenderer::QuadBounds() const
{
    const ParticleSystem* system = ShownSystem();
    if (!system)
        return {};
    const auto pose = system->m_inWorld ? ParticleSystem::Pose() : system->PresentPose();
    engine::Bounds bounds = engine::Bounds::FromMinMax(system->m_least, system->m_most).Transformed(pose.toWorld);
    // Half a square's diagonal on every side, however it is turned: a width of 2 reaches 1.41 from
    // its centre.
    bounds.extents += Vector3::One() * (system->m_largest * pose.scale / std::numbers::sqrt2_v<float>);
    return bounds;
}

void ParticleRenderer::AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const
{
    const ParticleSystem* system = ShownSystem();
    if (!system)
        return;
    const auto pose = system->m_inWorld ? ParticleSystem::Pose() : system->PresentPose();
    const Vector3 rising = (viewer.right + viewer.up) * (pose.scale / 2);
    const Vector3 falling = (viewer.right - viewer.up) * (pose.scale / 2);
    auto byte = [](float value) { return static_cast<std::uint8_t>(Clamp01(value) * 255 + 0.5f); };

    const std::size_t first = corners.size();
    corners.resize(first + 4 * system->m_particles.size());
    // ShownSystem has made sure of at least one particle, so this element exists.
    QuadCorner* corner = &corners[first];
    for (const ParticleSystem::Particle& particle : system->m_particles) {
        const Vector3 center = pose.toWorld.TransformPoint(particle.position);
        const float size = std::max(particle.size, 0.0f);
        const Color& own = particle.color;
        const Color tint = system->colorOverLife.Evaluate(particle.age);
        const Color32 color{byte(own.r * tint.r), byte(own.g * tint.g), byte(own.b * tint.b), byte(own.a * tint.a)};
        *corner++ = {center - rising * size, color, {0, 0}};
        *corner++ = {center - falling * size, color, {0, 1}};
        *corner++ = {center + rising * size, color, {1, 1}};
        *corner++ = {center + falling * size, color, {1, 0}};
    }
}

}   // namespace engine
