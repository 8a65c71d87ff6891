/*
 * Gives a renderer's quads a box for culling first, and their corners only when a camera really
 * draws them. GetShape makes the mesh that Face then fills, so Face needs a GetShape that found
 * bounds before it.
 */
#include "engine/render/facing/facing_renderer.h"

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/mesh_buffers.h"

namespace engine {

namespace {

/// By its view matrix, which may be that of a mirror.
Viewer ViewerOf(const Camera& camera)
{
    const Matrix toWorld = camera.View().AffineInverse();
    const Vector3 up = toWorld.TransformVector(Vector3::Up()).Normalized();
    // View space looks along minus z, hence the sign. Right comes from the cross product, not from
    // the matrix, so the three directions keep their handedness in a mirror.
    const Vector3 forward = toWorld.TransformVector(-Vector3::Forward()).Normalized();
    return {toWorld.Position(), Cross(up, forward), up, forward, camera.orthographic};
}

}   // namespace

Renderer::Shape FacingRenderer::GetShape() const
{
    const std::optional<engine::Bounds> bounds = QuadBounds();
    m_bounds = bounds ? *bounds : engine::Bounds{Transform().Position(), {}};
    if (!bounds)
        return {.bounds = &m_bounds};
    if (!m_mesh)
        m_mesh = Make<engine::Mesh>();
    return {.mesh = m_mesh.Get(), .bounds = &m_bounds, .subMeshCount = 1};
}

void FacingRenderer::Face(const Camera& camera) const
{
    static std::vector<QuadCorner> corners;   // kept for its memory
    corners.clear();
    const Viewer viewer = ViewerOf(camera);
    AddQuads(viewer, corners);
    m_mesh->Buffers().SetQuads(corners, -viewer.forward);
}

}   // namespace engine
