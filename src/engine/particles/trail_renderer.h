#pragma once

#include "engine/particles/step_list.h"
#include "engine/render/facing/facing_renderer.h"

namespace engine {

/// A ribbon through the places in the world where its object was. It starts at the object and ends at the oldest place.
/// It rests while its scale in the world is 0, and forgets the places when it is switched off.
class TrailRenderer final : public FacingRenderer
{
public:
    static void Describe(ClassRecord<TrailRenderer>& c);

    /// Forgets the places; the next step begins at the one where the object is then.
    void Clear();

    void AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const override;

    float time = 5;         // seconds that a place is kept
    float startWidth = 1;   // units, whatever the scale
    float endWidth = 1;
    Color startColor = Color::White();
    Color endColor = Color::White();
    float minVertexDistance = 0.1f;   // units that the object moves before another place is kept

private:
    friend class StepList<TrailRenderer>;

    void Enabled() override;
    void Disabled() override;
    void Step(float dt);
    /// Shortens the ribbon to where the object was at that time.
    void CutAt(double oldest);
    std::optional<engine::Bounds> QuadBounds() const override;

    // The newest first. That one follows the object until it is far enough from the next.
    std::vector<Vector3> m_places;
    std::vector<double> m_times;
    double m_now = 0;   // seconds
    engine::Bounds m_around;
    StepList<TrailRenderer> m_listed;
};

}   // namespace engine
