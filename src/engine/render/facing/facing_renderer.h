#pragma once

#include "engine/render/facing/quad_corner.h"
#include "engine/render/renderer.h"

namespace engine {

/// A renderer whose quads are made anew for each camera that draws them, and only then: particles, trails, lines. Any
/// shader draws them, in one call; their normal points at the camera.
class FacingRenderer : public Renderer
{
public:
    /// Appends four corners for each quad.
    virtual void AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const = 0;

protected:
    /// Around the quads, from whichever side they are seen. None when there is nothing to draw.
    virtual std::optional<engine::Bounds> QuadBounds() const = 0;

private:
    Shape GetShape() const final;
    void Face(const Camera& camera) const final;

    mutable AssetRef<engine::Mesh> m_mesh;   // empty: it only holds the buffers
    mutable engine::Bounds m_bounds;
};

}   // namespace engine
