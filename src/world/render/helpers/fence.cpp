/*
 * Builds a fence as one strip of quads through a list of points, with the last point joined to the
 * first.
 */
#include "world/render/helpers/fence.h"

namespace world {

void ECFenceingMesh::CreateMesh(MeshRenderer& renderer, std::span<const Vector3> points)
{
    if (points.size() < 2)
        return;
    std::vector<Vector3> vertices;
    std::vector<Vector2> uv;
    std::vector<std::uint32_t> indices;
    float length = 0;
    for (std::uint32_t i = 0; i < points.size(); ++i) {
        if (i > 0)
            length += std::hypot(points[i].x - points[i - 1].x, points[i].z - points[i - 1].z);
        // Point i owns vertices 2i, its foot, and 2i + 1, its top; the indices below rely on that.
        vertices.insert(vertices.end(), {points[i] - Vector3::Up(), points[i] + Vector3::Up() * 2});
        uv.insert(uv.end(), {Vector2{0.2f * length, 0}, Vector2{0.2f * length, 1}});
        // The last point wraps round: of three, it has foot 4 and next 0.
        const std::uint32_t foot = 2 * i, next = i + 1 < points.size() ? foot + 2 : 0;
        indices.insert(indices.end(), {foot, foot + 1, next, foot + 1, next + 1, next});
    }

    // Gives an empty renderer a mesh first, so that OwnMesh has one to work from.
    if (!renderer.SharedMesh())
        renderer.SetSharedMesh(Make<Mesh>());
    Mesh& mesh = *renderer.OwnMesh();
    mesh.Clear();
    mesh.SetVertices(vertices);
    mesh.SetUv(0, uv);
    mesh.SetTriangles(indices);
}

}   // namespace world
