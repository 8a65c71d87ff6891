/*
 * Keeps a surface's vertices, normals, colours, texture coordinates and sub-meshes in main memory
 * and hands them to the graphics side on demand. The setters copy their input and end in Changed,
 * which raises the version and drops a computed box. Nothing is uploaded there: Buffers compares
 * versions through MeshBuffers::Update, so many writes before one drawing cost one upload. The
 * box, too, is computed only when Bounds is asked for it.
 */
#include "engine/render/meshes/mesh.h"

#include "engine/maths/limits.h"
#include "engine/render/meshes/mesh_buffers.h"

#include <algorithm>

namespace engine {

void SubMesh::Describe(ClassRecord<SubMesh>& c)
{
    c.Value();
    c.Field("indices", &SubMesh::indices).Field("lines", &SubMesh::lines);
}

namespace {

template <int Channel>
std::vector<Vector4> GetStoredUv(Mesh& mesh)
{
    return mesh.Uv(Channel);
}

template <int Channel>
void SetStoredUv(Mesh& mesh, const std::vector<Vector4>& uv)
{
    // Nearly all have two components: half the memory.
    if (std::any_of(uv.begin(), uv.end(), [](const Vector4& v) { return v.z != 0 || v.w != 0; }))
        return mesh.SetUv(Channel, uv);
    // Drops z and w, which are 0 in every vector here; Uv gives them back as 0. So {0.5, 1, 0, 0}
    // takes 8 bytes instead of 16 and reads the same afterwards.
    std::vector<Vector2> pairs;
    for (const Vector4& v : uv)
        pairs.push_back({v.x, v.y});
    mesh.SetUv(Channel, pairs);
}

std::vector<Color> GetStoredColors(Mesh& mesh)
{
    std::vector<Color> colors;
    for (Color32 color : mesh.Colors())
        colors.push_back(ToColor(color));
    return colors;
}

void SetStoredColors(Mesh& mesh, const std::vector<Color>& colors)
{
    std::vector<Color32> bytes;
    for (const Color& color : colors)
        bytes.push_back(ToColor32(color));
    mesh.SetColors(bytes);
}

}   // namespace

void Mesh::Describe(ClassRecord<Mesh>& c)
{
    c.Weight([](const Mesh& m) {
        std::size_t bytes = (m.m_vertices.size() + m.m_normals.size()) * sizeof(Vector3);
        bytes += m.m_colors.size() * sizeof(Color32);
        for (const UvChannel& channel : m.m_uv)
            bytes += channel.values.size() * sizeof(float);
        for (const SubMesh& part : m.m_subMeshes)
            bytes += part.indices.size() * sizeof(std::uint32_t);
        return bytes;
    });
    // All through the setters: scripts write them too, and what is drawn follows.
    c.Property("vertices", &Mesh::Vertices, [](Mesh& m, const std::vector<Vector3>& v) { m.SetVertices(v); });
    c.Property("normals", &Mesh::Normals, [](Mesh& m, const std::vector<Vector3>& v) { m.SetNormals(v); });
    c.Property("colors", GetStoredColors, SetStoredColors);
    // The names count from 1 but the channels from 0: uv2 is channel 1.
    c.Property("uv", GetStoredUv<0>, SetStoredUv<0>);
    c.Property("uv2", GetStoredUv<1>, SetStoredUv<1>);
    c.Property("uv3", GetStoredUv<2>, SetStoredUv<2>);
    c.Property("subMeshes", &Mesh::SubMeshes, &Mesh::SetSubMeshes);
    DescribeSkin(c);
}

// Both are defined here and not in the header, where MeshBuffers is only declared: the unique_ptr
// needs the whole type to delete it.
Mesh::Mesh() = default;
Mesh::~Mesh() = default;

// The version and the graphics buffers aren't copied. The copy starts at version 1 without buffers
// and gets its own from its first call of Buffers.
Mesh::Mesh(const Mesh& source)
    : Asset(), m_vertices(source.m_vertices), m_normals(source.m_normals), m_colors(source.m_colors), m_uv(source.m_uv),
      m_subMeshes(source.m_subMeshes), m_bounds(source.m_bounds), m_boundsKnown(source.m_boundsKnown),
      m_boundsSet(source.m_boundsSet), m_skin(source.m_skin)
{
    SetName(source.Name());
}

void Mesh::Changed()
{
    ++m_version;
    // A box that was set stays valid whatever the vertices do; a computed one is thrown away.
    m_boundsKnown = m_boundsSet;
}

void Mesh::SetVertices(std::span<const Vector3> vertices)
{
    m_vertices.assign(vertices.begin(), vertices.end());
    Changed();
}

void Mesh::SetNormals(std::span<const Vector3> normals)
{
    m_normals.assign(normals.begin(), normals.end());
    Changed();
}

void Mesh::SetColors(std::span<const Color32> colors)
{
    m_colors.assign(colors.begin(), colors.end());
    Changed();
}

void Mesh::SetUv(int channel, const void* vectors, std::size_t count, std::size_t size)
{
    UvChannel& uv = m_uv.at(static_cast<std::size_t>(channel));
    // Kept with the values, since only it tells where one vector ends: 30 floats are 10 vectors at
    // size 3, or 15 at size 2.
    uv.size = size;
    const auto* values = static_cast<const float*>(vectors);
    uv.values.assign(values, values + count * size);
    Changed();
}

std::vector<Vector4> Mesh::Uv(int channel) const
{
    const UvChannel& uv = m_uv.at(static_cast<std::size_t>(channel));
    std::vector<Vector4> vectors(uv.values.size() / uv.size);
    for (std::size_t i = 0; i < vectors.size(); ++i) {
        float v[4] = {};
        std::copy_n(&uv.values[i * uv.size], uv.size, v);
        vectors[i] = {v[0], v[1], v[2], v[3]};
    }
    return vectors;
}

void Mesh::SetSubMeshes(std::vector<SubMesh> subMeshes)
{
    m_subMeshes = std::move(subMeshes);
    Changed();
}

void Mesh::Replace(int subMesh, std::span<const std::uint32_t> indices, bool lines)
{
    if (subMesh < 0)
        throw std::out_of_range("mesh " + Name() + " has no sub-mesh " + std::to_string(subMesh));
    auto index = static_cast<std::size_t>(subMesh);
    // Asking for sub-mesh 3 of a mesh with one makes the list four long; numbers 1 and 2 stay
    // empty until they are filled.
    if (index >= m_subMeshes.size())
        m_subMeshes.resize(index + 1);
    m_subMeshes[index].indices.assign(indices.begin(), indices.end());
    m_subMeshes[index].lines = lines;
    Changed();
}

void Mesh::Clear()
{
    m_vertices.clear();
    m_normals.clear();
    m_colors.clear();
    for (UvChannel& uv : m_uv)
        uv.values.clear();
    m_subMeshes.clear();
    m_skin = {};
    m_boundsSet = false;
    Changed();
}

void Mesh::RecalculateNormals()
{
    m_normals.assign(m_vertices.size(), {});
    for (const SubMesh& subMesh : m_subMeshes) {
        if (subMesh.lines)
            continue;
        const std::vector<std::uint32_t>& indices = subMesh.indices;
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            std::uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
            if (std::max({a, b, c}) >= m_vertices.size())
                continue;
            // As long as the triangle is large.
            Vector3 normal = Cross(m_vertices[b] - m_vertices[a], m_vertices[c] - m_vertices[a]);
            m_normals[a] += normal;
            m_normals[b] += normal;
            m_normals[c] += normal;
        }
    }
    for (Vector3& normal : m_normals) {
        float length = normal.Length();
        // A vertex that no triangle uses, or whose triangles cancel each other out, has length 0
        // and gets a zero normal instead of a division by 0.
        normal = length > 0 ? normal / length : Vector3();
    }
    Changed();
}

const Bounds& Mesh::Bounds() const
{
    if (!m_boundsKnown) {
        // Starts at the first vertex and not at the origin, or the box would reach back there:
        // vertices with x from 5 to 7 must give 5 to 7, not 0 to 7.
        m_bounds = m_vertices.empty() ? engine::Bounds() : engine::Bounds{m_vertices[0], {}};
        Vector3 min = m_bounds.center, max = m_bounds.center;
        for (const Vector3& v : m_vertices) {
            min = Lowest(min, v);
            max = Highest(max, v);
        }
        m_bounds = engine::Bounds::FromMinMax(min, max);
        m_boundsKnown = true;
    }
    return m_bounds;
}

void Mesh::SetBounds(const engine::Bounds& bounds)
{
    m_bounds = bounds;
    // Has to come before Changed, which copies it into m_boundsKnown; the other way round the next
    // call of Bounds would compute over the box.
    m_boundsSet = true;
    Changed();
}

void Mesh::RecalculateBounds()
{
    m_boundsSet = false;
    Changed();
}

MeshBuffers& Mesh::Buffers()
{
    if (!m_buffers)
        m_buffers = std::make_unique<MeshBuffers>();
    m_buffers->Update(*this);
    return *m_buffers;
}

void Mesh::Release()
{
    // Frees only the graphics side. The next call of Buffers makes new ones, whose version 0 leads
    // to a full upload.
    m_buffers.reset();
}

}   // namespace engine
