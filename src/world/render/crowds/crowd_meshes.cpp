/*
 * Turns the records of a figure's renderers into meshes that carry bone weights and bone rows for
 * each vertex. BindSkin translates the mesh's bone indexes into rows by way of bonesHash, and
 * hands a mesh without a full skin to BindAttachment, which ties all vertices to one bone. Both
 * finish in WithBones, which writes to a copy, so the shared mesh stays as it was.
 */
#include "world/render/crowds/crowd_meshes.h"

#include <algorithm>

namespace world {

namespace {

AssetRef<Mesh> WithBones(const Mesh& source, std::span<const Color32> weights, std::span<const Vector4> rows)
{
    // White stands in for a mesh that doesn't have one colour for each vertex.
    std::vector<Vector4> colors(source.Vertices().size(), {1, 1, 1, 1});
    if (source.Colors().size() == colors.size())
        std::ranges::transform(source.Colors(), colors.begin(), [](Color32 c) { return ToColor(c).ToVector(); });
    auto mesh = Make<Mesh>(source);
    mesh->SetUv(1, colors);
    mesh->SetColors(weights);
    mesh->SetUv(2, rows);
    mesh->SetBonesOfVertices({});
    mesh->SetBoneWeights({});
    return mesh;
}

int RowOfBone(std::span<const std::int32_t> rows, std::int32_t hash)
{
    // The position in the list is the row itself, so the list's order must be that of the baked
    // rows. Of equal hashes the first one wins.
    const auto found = std::ranges::find(rows, hash);
    if (found == rows.end())
        throw std::invalid_argument("the bone of the hash " + std::to_string(hash) + " is not baked");
    return static_cast<int>(found - rows.begin());
}

}   // namespace

void CrowdMeshRendererInfo::Describe(ClassRecord<CrowdMeshRendererInfo>& c)
{
    c.Value();
    c.Field("nameHashCode", &CrowdMeshRendererInfo::nameHashCode);
    c.Field("sharedMaterials", &CrowdMeshRendererInfo::sharedMaterials);
    c.Field("sharedMesh", &CrowdMeshRendererInfo::sharedMesh);
    c.Field("bounds", &CrowdMeshRendererInfo::bounds);
}

// The inherited fields are listed again because the base's Describe isn't called; a field added to
// the base needs a line here too.
void SkinnedMeshRendererInfo::Describe(ClassRecord<SkinnedMeshRendererInfo>& c)
{
    c.Value();
    c.Field("nameHashCode", &SkinnedMeshRendererInfo::nameHashCode);
    c.Field("renderParentNameHashCode", &SkinnedMeshRendererInfo::renderParentNameHashCode);
    c.Field("sharedMaterials", &SkinnedMeshRendererInfo::sharedMaterials);
    c.Field("sharedMesh", &SkinnedMeshRendererInfo::sharedMesh);
    c.Field("bounds", &SkinnedMeshRendererInfo::bounds);
    c.Field("bonesHash", &SkinnedMeshRendererInfo::bonesHash);
}

void CrowdLodInfo::Describe(ClassRecord<CrowdLodInfo>& c)
{
    c.Value();
    c.Field("lodLevel", &CrowdLodInfo::lodLevel);
    c.Field("skinnedMeshRenderer", &CrowdLodInfo::skinnedMeshRenderer);
    c.Field("meshRenderer", &CrowdLodInfo::meshRenderer);
}

AssetRef<Mesh> BindSkin(const SkinnedMeshRendererInfo& info, std::span<const std::int32_t> rows, int bonePerVertex)
{
    const Mesh& mesh = *info.sharedMesh;
    const std::size_t count = mesh.Vertices().size();
    // Without bones and weights for every vertex, the whole mesh follows its render parent.
    if (mesh.BonesOfVertices().size() != count || mesh.BoneWeights().size() != count)
        return BindAttachment(mesh, RowOfBone(rows, info.renderParentNameHashCode), {});

    // Every hash is looked up, so a bone that isn't baked throws even if no vertex uses it. The
    // rows are floats because they travel in a Vector4.
    std::vector<float> rowOfIndex;
    for (std::int32_t hash : info.bonesHash)
        rowOfIndex.push_back(static_cast<float>(RowOfBone(rows, hash)));
    std::vector<Color32> weights(count);
    std::vector<Vector4> boneRows(count);
    for (std::size_t i = 0; i < count; ++i) {
        const Vector4& all = mesh.BoneWeights()[i];
        float w[] = {all.x, all.y, all.z, all.w}, row[4] = {}, sum = 0;
        for (int k = 0; k < 4; ++k) {
            const std::size_t bone = mesh.BonesOfVertices()[i][k];
            // Weights past bonePerVertex are dropped and the others scaled up to a sum of 1 below:
            // 0.5, 0.3, 0.2 with two bones become 0.625 and 0.375.
            w[k] = k < bonePerVertex ? w[k] : 0;
            sum += w[k];
            // An index beyond bonesHash is accepted while its weight is 0, and its row stays 0.
            if (bone < rowOfIndex.size())
                row[k] = rowOfIndex[bone];
            else if (w[k] > 0)
                throw std::invalid_argument("bonesHash lacks bone " + std::to_string(bone));
        }
        // A vertex with no weight left follows its first bone fully, which also avoids dividing by
        // 0.
        weights[i] = sum > 0 ? ToColor32({w[0] / sum, w[1] / sum, w[2] / sum, w[3] / sum}) : Color32{255, 0, 0, 0};
        boneRows[i] = {row[0], row[1], row[2], row[3]};
    }
    return WithBones(mesh, weights, boneRows);
}

AssetRef<Mesh> BindAttachment(const Mesh& mesh, int row, const Matrix& bindPose)
{
    const std::size_t count = mesh.Vertices().size();
    AssetRef<Mesh> bound = WithBones(mesh, std::vector<Color32>(count, {255, 0, 0, 0}),
                                     std::vector<Vector4>(count, {static_cast<float>(row), 0, 0, 0}));
    // The baked matrices start from the mesh at rest in the figure's space, so the vertices are
    // first brought there from the bone's. With a bind pose that only moves by (0, -2, 0), a
    // vertex at the bone's origin lands at (0, 2, 0).
    const Matrix toFigure = bindPose.AffineInverse();
    std::vector<Vector3> vertices = mesh.Vertices(), normals = mesh.Normals();
    for (Vector3& vertex : vertices)
        vertex = toFigure.TransformPoint(vertex);
    for (Vector3& normal : normals)
        normal = toFigure.TransformVector(normal);
    bound->SetVertices(vertices);
    bound->SetNormals(normals);
    return bound;
}

}   // namespace world
