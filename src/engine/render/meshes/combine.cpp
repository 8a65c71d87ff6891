/*
 * Joins sub-meshes, each with its own placement, into one mesh. CombineMeshes feeds the parts to a
 * MeshSum, which transforms and renumbers the vertices they use, and then hands the lists to the
 * target. StaticBatch makes such parts from the renderers of many objects, placed relative to a
 * root, and notes in each renderer which sub-meshes of the joined mesh are its own.
 */
#include "engine/render/meshes/combine.h"

#include "engine/render/renderer.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

/// A mesh in the making. Lists that no part has stay empty; where only some have them, the others are filled up.
class MeshSum
{
public:
    // Has to be known before the first part is added, because parts without a second UV set then
    // get a substitute.
    explicit MeshSum(std::span<const MeshPart> parts)
        : m_hasUv2(std::ranges::any_of(parts, [](const MeshPart& p) { return p.mesh && !p.mesh->Uv(1).empty(); }))
    {}

    /// Adds the sub-mesh's triangles and only those vertices that they use.
    void Add(const MeshPart& part, SubMesh& to)
    {
        const Mesh& mesh = *part.mesh;
        // Thrown while the target is still untouched.
        if (part.subMesh < 0 || part.subMesh >= std::ssize(mesh.SubMeshes())) {
            throw std::out_of_range("combining meshes: \"" + mesh.Name() + "\" has no sub-mesh " +
                                    std::to_string(part.subMesh));
        }
        const SubMesh& from = mesh.SubMeshes()[static_cast<std::size_t>(part.subMesh)];
        std::vector<Vector4> uv[] = {mesh.Uv(0), mesh.Uv(1), mesh.Uv(2)};
        if (m_hasUv2 && uv[1].empty())
            uv[1] = uv[0];   // where its lightmap was read so far
        const Matrix back = part.place.AffineInverse();

        constexpr auto none = static_cast<std::uint32_t>(-1);
        // Maps a vertex of this part to its number in the sum, so corners that share a vertex go
        // on sharing it. The map lasts for one Add: a mesh that is added twice gets its vertices
        // twice.
        std::vector<std::uint32_t> numbers(mesh.Vertices().size(), none);   // of the vertices in the sum
        auto add = [&](std::uint32_t vertex) {
            std::uint32_t& number = numbers[vertex];
            if (number != none)
                return number;
            number = static_cast<std::uint32_t>(m_vertices.size());
            // The attributes go in before the position, because Append takes the size of
            // m_vertices as the new vertex's number.
            if (vertex < mesh.Normals().size())
                Append(m_normals, TurnNormal(back, mesh.Normals()[vertex]), {});
            if (vertex < mesh.Colors().size())
                Append(m_colors, mesh.Colors()[vertex], {255, 255, 255, 255});
            for (std::size_t channel = 0; channel < m_uv.size(); ++channel) {
                if (vertex < uv[channel].size())
                    Append(m_uv[channel], uv[channel][vertex], {});
            }
            m_vertices.push_back(part.place.TransformPoint(mesh.Vertices()[vertex]));
            return number;
        };

        // In a mirrored part the triangles run the other way round.
        std::size_t second = part.place.IsMirrored() ? 2 : 1, third = 3 - second;
        // One or two indices left over at the end are ignored: 7 make two triangles. The sum on
        // the left avoids an unsigned underflow for short lists.
        for (std::size_t i = 0; i + 2 < from.indices.size(); i += 3) {
            // The whole triangle is tested before any corner is added, so a bad one leaves no
            // stray vertices.
            if (std::max({from.indices[i], from.indices[i + 1], from.indices[i + 2]}) >= numbers.size())
                continue;   // no such vertex
            for (std::size_t corner : {std::size_t(0), second, third})
                to.indices.push_back(add(from.indices[i + corner]));
        }
    }

    void MoveInto(Mesh& mesh, std::vector<SubMesh> subMeshes)
    {
        // The target is cleared only after the parts have been read, so it may be one of them.
        mesh.Clear();
        mesh.SetVertices(m_vertices);
        mesh.SetNormals(Filled(m_normals, {}));
        mesh.SetColors(Filled(m_colors, {255, 255, 255, 255}));
        for (std::size_t channel = 0; channel < m_uv.size(); ++channel)
            mesh.SetUv(static_cast<int>(channel), Filled(m_uv[channel], {}));
        mesh.SetSubMeshes(std::move(subMeshes));
    }

private:
    /// For the vertex that comes next.
    template <class T>
    void Append(std::vector<T>& list, const T& value, const T& filling)
    {
        // Catches up on vertices that had no such value. If three came without a colour, the
        // fourth's first makes three white ones and then adds its own.
        list.resize(m_vertices.size(), filling);
        list.push_back(value);
    }
    template <class T>
    const std::vector<T>& Filled(std::vector<T>& list, const T& filling)
    {
        // Fills up for parts at the end that lacked the list. An empty one stays empty, so the
        // target gets no made-up values.
        if (!list.empty())
            list.resize(m_vertices.size(), filling);
        return list;
    }

    static Vector3 TurnNormal(const Matrix& back, const Vector3& n)
    {
        // With the transposed inverse a normal stays upright on a surface that is scaled unevenly.
        return Vector3{Dot(n, {back(0, 0), back(1, 0), back(2, 0)}), Dot(n, {back(0, 1), back(1, 1), back(2, 1)}),
                       Dot(n, {back(0, 2), back(1, 2), back(2, 2)})}
            .Normalized();
    }

    bool m_hasUv2;
    std::vector<Vector3> m_vertices;
    std::vector<Vector3> m_normals;
    std::vector<Color32> m_colors;
    std::array<std::vector<Vector4>, 3> m_uv;
};

}   // namespace

void CombineMeshes(std::span<const MeshPart> parts, Mesh& target, bool merge)
{
    MeshSum sum(parts);
    // Unmerged, a part without a mesh still keeps an empty sub-mesh, so that part i is always
    // sub-mesh i. StaticBatch relies on this.
    std::vector<SubMesh> subMeshes(merge ? 1 : parts.size());
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].mesh)
            sum.Add(parts[i], subMeshes[merge ? 0 : i]);
    }
    sum.MoveInto(target, std::move(subMeshes));
}

void StaticBatch(std::span<GameObject* const> objects, GameObject& root)
{
    auto joined = Make<Mesh>();
    joined->SetName("Joined below " + root.Name());
    std::vector<MeshPart> parts;
    Matrix toRoot = root.Transform().WorldToLocal();
    for (GameObject* object : objects) {
        MeshRenderer* renderer = object ? object->Get<MeshRenderer>() : nullptr;
        Mesh* mesh = renderer ? renderer->SharedMesh() : nullptr;
        // Renderers that an earlier call has joined stay in their batch.
        if (!mesh || renderer->IsStaticBatch())
            continue;
        const std::vector<SubMesh>& subMeshes = mesh->SubMeshes();
        // MeshSum reads indices as triangles, so an object with lines in any sub-mesh is left out
        // whole.
        if (std::any_of(subMeshes.begin(), subMeshes.end(), [](const SubMesh& s) { return s.lines; }))
            continue;
        Matrix place = toRoot * object->Transform().LocalToWorld();
        // Objects with 2 and 3 sub-meshes get the ranges 0 to 1 and 2 to 4 of the joined mesh.
        int first = static_cast<int>(parts.size()), count = static_cast<int>(subMeshes.size());
        for (int i = 0; i < count; ++i)
            parts.push_back({mesh, i, place});
        // The joined mesh is still empty here and is filled below. The bounds are in the root's
        // space, like its vertices.
        renderer->m_batch = {joined, &root.Transform(), mesh->Bounds().Transformed(place), first, count};
    }
    CombineMeshes(parts, *joined, false);
}

void StaticBatch(GameObject& root)
{
    std::vector<GameObject*> objects;
    root.VisitInChildren(ClassOf<MeshRenderer>(), false, [&](Component& c) { objects.push_back(&c.Object()); });
    StaticBatch(objects, root);
}

}   // namespace engine
