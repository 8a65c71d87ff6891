#pragma once

#include "engine/physics/colliders.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

namespace engine {

/// A copy of a mesh's triangles with a tree over them. All colliders of one version of a mesh share it.
class MeshTriangles
{
public:
    static std::shared_ptr<MeshTriangles> Of(Mesh& mesh);
    /// Leaves out lines, and triangles with an index beyond the vertices or a corner that is no number.
    explicit MeshTriangles(const Mesh& mesh);
    ~MeshTriangles();

    // An empty one has none of the rest.
    bool IsEmpty() const { return m_indices.empty(); }
    const engine::Bounds& Bounds() const { return m_bounds; }
    /// The ray and the hit are in the world.
    std::optional<RaycastHit> Sweep(const Matrix& toWorld, const Ray& ray, float radius, float reach);
    /// A shape that keeps the triangles alive; null for a scale of 0.
    static std::shared_ptr<btCollisionShape> Scaled(std::shared_ptr<MeshTriangles> triangles, const Vector3& scale);

private:
    /// Builds the tree on first use.
    btBvhTriangleMeshShape& Shape();
    /// Calls `visit` with the first index of each triangle that a box of these extents may touch along a local ray.
    template <class F>
    void VisitAlong(const Ray& local, const Vector3& extents, float reach, F visit);
    std::optional<RaycastHit> CastRay(const Matrix& toWorld, const Matrix& toLocal, const Ray& ray, float reach);
    const Vector3& Corner(std::size_t index) const { return m_vertices[m_indices[index]]; }

    std::uint64_t m_key;   // the mesh's id and version
    std::vector<Vector3> m_vertices;
    std::vector<Vector2> m_uv;   // empty when the mesh has none
    std::vector<std::uint32_t> m_indices;
    engine::Bounds m_bounds;
    std::optional<btTriangleIndexVertexArray> m_arrays;
    std::optional<btBvhTriangleMeshShape> m_shape;
};

}   // namespace engine
