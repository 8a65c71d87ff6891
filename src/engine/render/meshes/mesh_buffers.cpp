/*
 * Carries a mesh into a vertex array with its vertex and index buffers and draws ranges of it in
 * instanced calls. Update comes first: it makes the GL objects, uploads when the mesh's version
 * has moved, and records one Range for each sub-mesh, which Draw and PlaceInLightmap look up by
 * number. SetQuads fills the same buffers from corners instead and puts a single range in place of
 * those. The vertex array remembers attribute pointers and the index buffer between calls, so it
 * must be bound before either is set.
 */
#include "engine/render/meshes/mesh_buffers.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace engine {

namespace {

/// Up to here indices take two bytes.
constexpr std::size_t smallMesh = 65504;

// Where the vertex shader finds them, see common.glsl.
constexpr GLuint uvLocation = 3;
constexpr GLuint uv2Location = 4;
constexpr GLuint firstRow = 8;
constexpr GLuint placementLocation = 11;
constexpr GLuint lightmapUvLocation = 12;

const void* ByteOffset(std::size_t offset)
{
    return reinterpret_cast<const void*>(offset);
}

}   // namespace

MeshBuffers::~MeshBuffers()
{
    Graphics::DeleteVertexArray(m_vertexArray);
    Graphics::DeleteBuffer(m_vertices);
    Graphics::DeleteBuffer(m_indices);
    Graphics::DeleteBuffer(m_placements);
}

void MeshBuffers::Update(const Mesh& mesh)
{
    if (m_version == mesh.Version())
        return;
    if (m_vertexArray == 0) {
        glGenVertexArrays(1, &m_vertexArray);
        glGenBuffers(1, &m_vertices);
        glGenBuffers(1, &m_indices);
        Graphics::BindVertexArray(m_vertexArray);
        // Locations 8 to 11 advance once an instance, not once a vertex. Draw sets their pointers,
        // as it is given the instance buffer with each call.
        for (GLuint row = firstRow; row <= placementLocation; ++row) {
            glEnableVertexAttribArray(row);
            glVertexAttribDivisor(row, 1);
        }
    }
    Graphics::BindVertexArray(m_vertexArray);
    UploadVertices(mesh);
    UploadIndices(mesh);
    // Comes last, because both uploads take version 0 as a sign of the first time and then ask for
    // static storage; a mesh that changes again gets dynamic.
    m_version = mesh.Version();
}

// Interleaves the attributes that are present: with positions, normals and two-part uv only, a
// vertex takes 12 + 12 + 8 = 32 bytes and its uv start at byte 24. The table's order is that of
// the locations 0 to 7, so an entry put in between moves all those behind it.
void MeshBuffers::UploadVertices(const Mesh& mesh)
{
    // One after the other for each vertex: what the mesh has.
    struct Attribute
    {
        const void* data;
        std::size_t size;   // bytes a vertex, 0 when absent
        GLint components;
        GLenum type;
    };
    std::size_t count = mesh.m_vertices.size();
    auto sizeOf = [count](std::size_t values, std::size_t size) { return values == count ? size : 0; };
    auto uv = [&](std::size_t channel) -> Attribute {
        const Mesh::UvChannel& uv = mesh.m_uv[channel];
        return {uv.values.data(), sizeOf(uv.values.size() / uv.size, uv.size * sizeof(float)),
                static_cast<GLint>(uv.size), GL_FLOAT};
    };
    const Attribute attributes[] = {
        {mesh.m_vertices.data(), sizeof(Vector3), 3, GL_FLOAT},
        {mesh.m_normals.data(), sizeOf(mesh.m_normals.size(), sizeof(Vector3)), 3, GL_FLOAT},
        {mesh.m_colors.data(), sizeOf(mesh.m_colors.size(), sizeof(Color32)), 4, GL_UNSIGNED_BYTE},
        uv(0),
        uv(1),
        uv(2),
        {mesh.m_skin.bones.data(), sizeOf(mesh.m_skin.bones.size(), sizeof(BoneIndices)), 4, GL_UNSIGNED_BYTE},
        {mesh.m_skin.weights.data(), sizeOf(mesh.m_skin.weights.size(), sizeof(Vector4)), 4, GL_FLOAT},
    };
    std::size_t stride = 0;
    for (const Attribute& attribute : attributes)
        stride += attribute.size;

    static std::vector<std::byte> bytes;   // kept: meshes may change in every frame
    bytes.resize(stride * count);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    std::size_t offset = 0;
    GLuint location = 0;
    m_vertexCount = count;
    glDisableVertexAttribArray(lightmapUvLocation);
    for (const Attribute& attribute : attributes) {
        if (attribute.size == 0) {
            // An absent attribute still uses up its location, or those after it would move down by
            // one.
            glDisableVertexAttribArray(location++);
            continue;
        }
        const auto* from = static_cast<const std::byte*>(attribute.data);
        for (std::size_t i = 0; i < count; ++i)
            std::memcpy(&bytes[i * stride + offset], from + i * attribute.size, attribute.size);
        // With both present, uv2 overwrites the pointer that uv has set; with only one of them,
        // that one serves the lightmap.
        if (location == uvLocation || location == uv2Location) {   // the later one holds
            glEnableVertexAttribArray(lightmapUvLocation);
            glVertexAttribPointer(lightmapUvLocation, 2, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                                  ByteOffset(offset));
        }
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location++, attribute.components, attribute.type, attribute.type == GL_UNSIGNED_BYTE,
                              static_cast<GLsizei>(stride), ByteOffset(offset));
        offset += attribute.size;
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bytes.size()), bytes.data(),
                 m_version == 0 ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW);
}

void MeshBuffers::UploadIndices(const Mesh& mesh)
{
    static std::vector<std::uint32_t> large;
    static std::vector<std::uint16_t> small;
    large.clear();
    m_ranges.clear();
    for (const SubMesh& subMesh : mesh.m_subMeshes) {
        const std::vector<std::uint32_t>& indices = subMesh.indices;
        Range range{large.size(), 0, static_cast<GLenum>(subMesh.lines ? GL_LINES : GL_TRIANGLES)};
        auto [lowest, highest] = std::minmax_element(indices.begin(), indices.end());
        if (highest != indices.end() && *highest >= mesh.m_vertices.size()) {
            Graphics::Report("mesh " + mesh.Name() + ": sub-mesh " + std::to_string(m_ranges.size()) +
                             " is not drawn, it uses vertex " + std::to_string(*highest) + " of " +
                             std::to_string(mesh.m_vertices.size()));
        } else if (!indices.empty()) {
            range.firstVertex = *lowest;
            range.vertexCount = *highest - *lowest + 1;
            // Cuts off an incomplete triangle or line at the end: 8 indices give 6 for triangles
            // and 8 for lines. Left in, the rest would shift the grouping of the sub-meshes that
            // Draw takes in the same call.
            range.count = static_cast<GLsizei>(indices.size() - indices.size() % (subMesh.lines ? 2 : 3));
            large.insert(large.end(), indices.begin(), indices.begin() + range.count);
        }
        // Also added for a sub-mesh that isn't drawn, with a count of 0, so that ranges and
        // sub-meshes keep the same numbers.
        m_ranges.push_back(range);
    }

    const void* data = large.data();
    std::size_t size = large.size() * sizeof(std::uint32_t);
    m_indexType = GL_UNSIGNED_INT;
    if (mesh.m_vertices.size() <= smallMesh) {
        small.assign(large.begin(), large.end());
        data = small.data();
        size = small.size() * sizeof(std::uint16_t);
        m_indexType = GL_UNSIGNED_SHORT;
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), data,
                 m_version == 0 ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW);
}

// Writes the placement to the whole stretch from the sub-mesh's lowest vertex to its highest, so
// the stretches of two sub-meshes must not overlap. Vertices 100 to 139, for example, are 40
// vectors from byte 1600 on. Update has to run first, since it makes the vertex array and the
// ranges.
void MeshBuffers::PlaceInLightmap(int subMesh, const Vector4& placement)
{
    Range& range = m_ranges[static_cast<std::size_t>(subMesh)];
    if (range.placement == placement)
        return;
    range.placement = placement;
    if (m_placements == 0) {
        glGenBuffers(1, &m_placements);
        glBindBuffer(GL_ARRAY_BUFFER, m_placements);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(m_vertexCount * sizeof(Vector4)), nullptr,
                     GL_STATIC_DRAW);
        Graphics::BindVertexArray(m_vertexArray);
        glVertexAttribPointer(placementLocation, 4, GL_FLOAT, GL_FALSE, 0, nullptr);
        // Takes back the divisor that Update gave this location: from here on it advances with the
        // vertices, and Draw leaves its pointer alone.
        glVertexAttribDivisor(placementLocation, 0);
    }
    const std::vector<Vector4> values(range.vertexCount, placement);
    glBindBuffer(GL_ARRAY_BUFFER, m_placements);
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(range.firstVertex * sizeof(Vector4)),
                    static_cast<GLsizeiptr>(values.size() * sizeof(Vector4)), values.data());
}

void MeshBuffers::SetQuads(std::span<const QuadCorner> corners, const Vector3& normal)
{
    Graphics::BindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    // The one normal comes first, as a value of the instance.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(sizeof(normal) + corners.size_bytes()), nullptr,
                 GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, sizeof(normal), &normal);
    glBufferSubData(GL_ARRAY_BUFFER, sizeof(normal), static_cast<GLsizeiptr>(corners.size_bytes()), corners.data());

    const std::size_t quads = corners.size() / 4;
    m_ranges.assign(1, {0, static_cast<GLsizei>(quads * 6), GL_TRIANGLES});
    // Nothing more to do for as many quads as before or fewer: the pointers name the buffer, not
    // its old storage, and the indices needed are the first ones of those already there.
    if (quads <= m_indexedQuads)
        return;

    auto point = [](GLuint location, GLint components, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, components, type, type == GL_UNSIGNED_BYTE, sizeof(QuadCorner),
                              ByteOffset(offset));
    };
    point(0, 3, GL_FLOAT, sizeof(normal) + offsetof(QuadCorner, position));
    point(1, 3, GL_FLOAT, 0);
    glVertexAttribDivisor(1, 1);
    point(2, 4, GL_UNSIGNED_BYTE, sizeof(normal) + offsetof(QuadCorner, color));
    point(3, 2, GL_FLOAT, sizeof(normal) + offsetof(QuadCorner, uv));

    // Rounded up to a power of two, so that a growing number of quads seldom needs new indices: 5
    // quads make room for 8, which is 48 indices.
    m_indexedQuads = std::bit_ceil(quads);
    static std::vector<std::uint32_t> indices;   // the same for all
    // Goes on where the list ends, four corners for six indices: after 48 indices the next quad
    // starts at corner 32 and adds 32, 33, 34, 32, 34, 35. Another object may have made the list
    // longer than this one needs.
    for (auto first = static_cast<std::uint32_t>(indices.size() / 6 * 4); first < m_indexedQuads * 4; first += 4)
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    m_indexType = GL_UNSIGNED_INT;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(m_indexedQuads * 6 * sizeof(std::uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

void MeshBuffers::Draw(int subMesh, int subMeshCount, GLuint instances, std::size_t offset, int instanceCount,
                       const InstanceValues& values)
{
    if (static_cast<std::size_t>(subMesh + subMeshCount) > m_ranges.size())
        return;   // somebody has emptied the cube that the sky is drawn on
    const Range& first = m_ranges[static_cast<std::size_t>(subMesh)];
    const Range& last = m_ranges[static_cast<std::size_t>(subMesh + subMeshCount) - 1];
    // Reaches from the first index of the first range to the end of the last: starts at 0 and 36
    // with 12 indices in the last make 48. All are drawn as first.kind, so one call can't mix
    // lines and triangles.
    GLsizei count = static_cast<GLsizei>(last.first - first.first) + last.count;
    if (count == 0)
        return;
    Graphics::BindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    // With a placement for each vertex, the instance's fourth vector is left out, as it would
    // replace their pointer at location 11.
    const GLuint vectors = m_placements == 0 ? 4 : 3;
    for (GLuint row = 0; row < vectors; ++row) {
        glVertexAttribPointer(firstRow + row, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                              ByteOffset(offset + row * sizeof(Vector4)));
    }
    for (GLuint i = 0; i < values.vectors; ++i) {
        const GLuint location = InstanceValues::firstLocation + i;
        glBindBuffer(GL_ARRAY_BUFFER, values.buffer);
        glEnableVertexAttribArray(location);
        glVertexAttribDivisor(location, 1);
        glVertexAttribPointer(location, 4, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(values.vectors * sizeof(Vector4)),
                              ByteOffset(values.offset + i * sizeof(Vector4)));
    }
    std::size_t indexSize = m_indexType == GL_UNSIGNED_INT ? sizeof(std::uint32_t) : sizeof(std::uint16_t);
    glDrawElementsInstanced(first.kind, count, m_indexType, ByteOffset(first.first * indexSize), instanceCount);
    // Off again, as the vertex array would otherwise keep them on for a later drawing without such
    // values.
    for (GLuint i = 0; i < values.vectors; ++i)
        glDisableVertexAttribArray(InstanceValues::firstLocation + i);
}

}   // namespace engine
