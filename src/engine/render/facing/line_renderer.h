#pragma once

#include "engine/render/facing/facing_renderer.h"

namespace engine {

/// A band through points of the world that faces the camera. Without a material it draws with "Colored".
class LineRenderer final : public FacingRenderer
{
public:
    static void Describe(ClassRecord<LineRenderer>& c);

    void AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const override;

    /// In the world, wherever the object stands. Fewer than two draw nothing; one that isn't finite is left out.
    std::vector<Vector3> positions;
    float startWidth = 1;   // units, whatever the scale
    float endWidth = 1;
    Color color = Color::White();   // of the vertices

private:
    std::optional<engine::Bounds> QuadBounds() const override;
    Material* DefaultMaterial() const override;
};

}   // namespace engine
