/*
 * Keeps what ties a mesh to its bones: four bone numbers and weights for each vertex, a bind pose
 * for each bone. The stored properties use plain vectors, which the helpers convert and check
 * before they call the setters. Each setter replaces its whole list and calls Changed; BoneBounds
 * computes its boxes again when m_version has moved on.
 */
#include "engine/render/meshes/mesh.h"

#include <algorithm>

// The members of Mesh that are about bones.
namespace engine {

namespace {

std::vector<Vector4> GetStoredBones(Mesh& mesh)
{
    std::vector<Vector4> stored;
    for (const BoneIndices& b : mesh.BonesOfVertices())
        stored.push_back({float(b[0]), float(b[1]), float(b[2]), float(b[3])});
    return stored;
}

void SetStoredBones(Mesh& mesh, const std::vector<Vector4>& stored)
{
    auto index = [&](float number) {
        // Written with "!" so that NaN, which fails every comparison, is refused too. A fraction
        // is cut off: 3.7 becomes 3.
        if (!(number >= 0 && number < Mesh::MostBones))
            throw std::out_of_range("mesh " + mesh.Name() + ": a bone from 0 to 255 expected, found " + ToText(number));
        return static_cast<std::uint8_t>(number);
    };
    // Collected first, so that a bad number leaves the mesh as it was.
    std::vector<BoneIndices> bones;
    for (const Vector4& v : stored)
        bones.push_back({index(v.x), index(v.y), index(v.z), index(v.w)});
    mesh.SetBonesOfVertices(bones);
}

using StoredRows = std::vector<Vector4>;

std::vector<StoredRows> GetStoredBindPoses(Mesh& mesh)
{
    std::vector<StoredRows> stored;
    for (const Matrix& m : mesh.BindPoses()) {
        StoredRows& rows = stored.emplace_back();
        // The fourth row isn't stored; SetStoredBindPoses puts 0, 0, 0, 1 in its place.
        for (int row = 0; row < 3; ++row)
            rows.push_back({m(row, 0), m(row, 1), m(row, 2), m(row, 3)});
    }
    return stored;
}

void SetStoredBindPoses(Mesh& mesh, const std::vector<StoredRows>& stored)
{
    std::vector<Matrix> poses;
    for (const StoredRows& r : stored) {
        if (r.size() != 3)
            throw std::invalid_argument("mesh " + mesh.Name() + ": 3 rows expected in a bind pose, found " +
                                        std::to_string(r.size()));
        // Rows come in, but the matrix is listed column by column.
        poses.push_back({{r[0].x, r[1].x, r[2].x, 0, r[0].y, r[1].y, r[2].y, 0, r[0].z, r[1].z, r[2].z, 0, r[0].w,
                          r[1].w, r[2].w, 1}});
    }
    mesh.SetBindPoses(poses);
}

}   // namespace

void Mesh::DescribeSkin(ClassRecord<Mesh>& c)
{
    c.Property("boneIndices", GetStoredBones, SetStoredBones);
    c.Property("boneWeights", &Mesh::BoneWeights, [](Mesh& m, const std::vector<Vector4>& v) { m.SetBoneWeights(v); });
    c.Property("bindPoses", GetStoredBindPoses, SetStoredBindPoses);
}

void Mesh::SetBonesOfVertices(std::span<const BoneIndices> bones)
{
    m_skin.bones.assign(bones.begin(), bones.end());
    Changed();
}

void Mesh::SetBoneWeights(std::span<const Vector4> weights)
{
    m_skin.weights.assign(weights.begin(), weights.end());
    for (Vector4& w : m_skin.weights) {
        // With 0 as the first argument, std::max turns NaN into 0 as well as negative weights.
        w = {std::max(0.0f, w.x), std::max(0.0f, w.y), std::max(0.0f, w.z), std::max(0.0f, w.w)};
        const float sum = w.x + w.y + w.z + w.w;
        // (2, 2, 0, 0) becomes (0.5, 0.5, 0, 0). Without a usable sum the first bone gets the
        // whole weight.
        w = sum > 0 && std::isfinite(sum) ? w / sum : Vector4{1, 0, 0, 0};
    }
    Changed();
}

void Mesh::SetBindPoses(std::span<const Matrix> poses)
{
    m_skin.bindPoses.assign(poses.begin(), poses.end());
    Changed();
}

const std::vector<std::optional<Bounds>>& Mesh::BoneBounds() const
{
    // The version is noted before the work, so an empty result is remembered as well.
    if (std::exchange(m_boneBoundsVersion, m_version) == m_version)
        return m_boneBounds;
    m_boneBounds.clear();
    if (m_skin.bones.size() != m_vertices.size() || m_skin.weights.size() != m_vertices.size())
        return m_boneBounds;
    for (std::size_t i = 0; i < m_vertices.size(); ++i) {
        const Vector4& w = m_skin.weights[i];
        const float weights[] = {w.x, w.y, w.z, w.w};
        for (std::size_t k = 0; k < 4; ++k) {
            const std::size_t bone = m_skin.bones[i][k];
            // Grows even for a weight of 0. A highest bone number of 5 gives six entries, and a
            // bone that moves no vertex keeps an empty one.
            m_boneBounds.resize(std::max(m_boneBounds.size(), bone + 1));
            std::optional<engine::Bounds>& box = m_boneBounds[bone];
            if (weights[k] > 0)
                box ? box->Grow(m_vertices[i]) : void(box = engine::Bounds{m_vertices[i], {}});
        }
    }
    return m_boneBounds;
}

}   // namespace engine
