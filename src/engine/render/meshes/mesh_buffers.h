#pragma once

#include "engine/render/facing/quad_corner.h"
#include "engine/render/meshes/mesh.h"
#include "engine/render/output/graphics.h"

namespace engine {

/// One object as the vertex shader gets it.
struct Instance
{
    std::array<Vector4, 3> rows;   // of its matrix into the world
    Vector4 lightmapPlacement{1, 1, 0, 0};
};

/// Where the instances' own values lie, for a shader that declares some.
struct InstanceValues
{
    static constexpr GLuint firstLocation = 13;   // see common.glsl

    GLuint buffer = 0;
    std::size_t offset = 0;    // bytes
    std::size_t vectors = 0;   // for each instance; 0: all have those of the material
};

/// A mesh on the graphics side. Private to this module.
class MeshBuffers
{
public:
    MeshBuffers() = default;
    MeshBuffers(const MeshBuffers&) = delete;
    MeshBuffers& operator=(const MeshBuffers&) = delete;
    ~MeshBuffers();

    void Update(const Mesh& mesh);
    /// For a mesh that is empty itself: its one sub-mesh becomes these quads, of four corners each.
    void SetQuads(std::span<const QuadCorner> corners, const Vector3& normal);

    /// Draws sub-meshes that follow each other, once for each instance. Those lie in a buffer, from the given byte on.
    void Draw(int subMesh, int subMeshCount, GLuint instances, std::size_t offset, int instanceCount,
              const InstanceValues& values = {});

    /// For the mesh of a static batch, whose sub-meshes share one instance and no vertex: the placement of one of them
    /// in the lightmap. From the first call on, the instance's is no longer used.
    void PlaceInLightmap(int subMesh, const Vector4& placement);

private:
    struct Range
    {
        std::size_t first = 0;   // index
        GLsizei count = 0;
        GLenum kind = GL_TRIANGLES;
        std::uint32_t firstVertex = 0;
        std::uint32_t vertexCount = 0;
        std::optional<Vector4> placement{};   // as it was uploaded
    };

    void UploadVertices(const Mesh& mesh);
    void UploadIndices(const Mesh& mesh);

    GLuint m_vertexArray = 0;
    GLuint m_vertices = 0;
    GLuint m_indices = 0;
    GLuint m_placements = 0;   // one a vertex; only a static batch has them
    std::size_t m_vertexCount = 0;
    GLenum m_indexType = GL_UNSIGNED_SHORT;
    std::vector<Range> m_ranges;
    std::uint32_t m_version = 0;
    std::size_t m_indexedQuads = 0;   // as many as the indices suffice for
};

}   // namespace engine
