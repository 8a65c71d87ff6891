#pragma once

#include "engine/render/meshes/mesh.h"
#include "engine/render/output/graphics.h"

namespace engine {

/// One object as the vertex shader gets it: the rows of its matrix into the world.
using Instance = std::array<Vector4, 3>;

/// A mesh on the graphics side. Private to this module.
class MeshBuffers
{
public:
    MeshBuffers() = default;
    MeshBuffers(const MeshBuffers&) = delete;
    MeshBuffers& operator=(const MeshBuffers&) = delete;
    ~MeshBuffers();

    void Update(const Mesh& mesh);

    /// Draws sub-meshes that follow each other, once for each instance. Those lie in a buffer, from the given byte on.
    void Draw(int subMesh, int subMeshCount, GLuint instances, std::size_t offset, int instanceCount);

private:
    struct Range
    {
        std::size_t first = 0;   // index
        GLsizei count = 0;
        GLenum kind = GL_TRIANGLES;
    };

    void UploadVertices(const Mesh& mesh);
    void UploadIndices(const Mesh& mesh);

    GLuint m_vertexArray = 0;
    GLuint m_vertices = 0;
    GLuint m_indices = 0;
    GLenum m_indexType = GL_UNSIGNED_SHORT;
    std::vector<Range> m_ranges;
    std::uint32_t m_version = 0;
};

}   // namespace engine
