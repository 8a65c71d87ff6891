/*
 * Turns the transforms of the bones into skinning matrices and a bounding box, and computes both
 * anew only after something they depend on has changed. GetShape asks HasChanged, which compares
 * the stamps kept in m_versions, and then has FollowBones refill m_skin and m_bounds. BakeMesh
 * calls GetShape first, so it bends the vertices with the same up-to-date matrices. These methods
 * are const and yet write the mutable caches, so two threads must not call them on one renderer at
 * once.
 */
#include "engine/render/skinning/skinned_mesh_renderer.h"

#include "engine/core/scene/game_object.h"
#include "engine/maths/affine.h"

namespace engine {

void SkinnedMeshRenderer::Describe(ClassRecord<SkinnedMeshRenderer>& c)
{
    c.Parent<Renderer>();
    c.Property("sharedMesh", &SkinnedMeshRenderer::SharedMesh, &SkinnedMeshRenderer::SetSharedMesh);
    c.Field("bones", &SkinnedMeshRenderer::bones);
    c.Method("BakeMesh", &SkinnedMeshRenderer::BakeMesh);
}

Renderer::Shape SkinnedMeshRenderer::GetShape() const
{
    engine::Mesh* mesh = m_mesh.Get();
    if (!mesh) {
        // Static because the Shape holds just a pointer to the bounds, which has to outlive this
        // call.
        static const engine::Bounds nothing;
        return {.space = &Transform(), .bounds = &nothing};
    }
    if (HasChanged(*mesh))
        FollowBones(*mesh);
    return {.mesh = mesh,
            .space = &Transform(),
            .bounds = &m_bounds,
            .subMeshCount = static_cast<int>(mesh->SubMeshes().size()),
            .skin = m_skin};
}

// A stamp has the instance id in its upper 32 bits and the version in the lower ones; a missing
// bone gives 0. So another bone at the same version still differs. The stamps are replaced while
// they are compared: a second call without changes answers false, and whoever gets true has to
// refresh the caches.
bool SkinnedMeshRenderer::HasChanged(const engine::Mesh& mesh) const
{
    // Two more than the bones: the mesh and the object's own transform come first.
    bool changed = m_versions.size() != bones.size() + 2;
    m_versions.resize(bones.size() + 2);
    auto known = m_versions.begin();
    auto compare = [&](const auto* thing, std::uint64_t id) {
        const std::uint64_t version = thing ? id << 32 | thing->Version() : 0;
        // No early exit after the first difference, or the later stamps would stay old and report
        // a change again next time.
        changed |= std::exchange(*known++, version) != version;
    };
    compare(&mesh, mesh.InstanceId());
    compare(&Transform(), 0);
    for (const Handle<engine::Transform>& bone : bones)
        compare(bone.Get(), bone.InstanceId());
    return changed;
}

void SkinnedMeshRenderer::FollowBones(const engine::Mesh& mesh) const
{
    const std::vector<std::optional<engine::Bounds>>& boxes = mesh.BoneBounds();
    const std::vector<Matrix>& bindPoses = mesh.BindPoses();
    const Affine toObject(Transform().WorldToLocal());
    // Least starts above most, so the first box replaces both; if no bone has a box they stay that
    // way round, which the end of this method tests.
    Affine::Column least = Affine::Column{} + std::numeric_limits<float>::infinity(), most = -least;
    m_skin.resize(boxes.size());
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const engine::Transform* bone = i < bones.size() && i < bindPoses.size() ? bones[i].Get() : nullptr;
        // Read from right to left: from the mesh's space into the bone's, on into the world, then
        // into this object's space. Without a bone it is the identity, which leaves the vertices
        // in place.
        const Affine skin = bone ? toObject * bone->LocalToWorld() * bindPoses[i] : Affine(Matrix());
        skin.WriteTo(m_skin[i]);
        if (!boxes[i])
            continue;
        const Vector3& middle = boxes[i]->center;
        const Affine::Column center = skin.Point(middle.x, middle.y, middle.z), reach = skin.Reach(boxes[i]->extents);
        least = center - reach < least ? center - reach : least;
        most = center + reach > most ? center + reach : most;
    }
    m_bounds = least[0] <= most[0]
                   ? engine::Bounds::FromMinMax({least[0], least[1], least[2]}, {most[0], most[1], most[2]})
                   : mesh.Bounds();
}

void SkinnedMeshRenderer::BakeMesh(engine::Mesh& baked) const
{
    const Shape shape = GetShape();
    if (!shape.mesh)
        return baked.Clear();
    const engine::Mesh& mesh = *shape.mesh;
    const Matrix scale = Matrix::TRS({}, Quaternion::Identity(), Transform().LossyScale());
    // Copies, so `baked` may be the very mesh that is read here.
    std::vector<Vector3> vertices = mesh.Vertices(), normals = mesh.Normals();
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        Matrix matrix = scale;
        if (!shape.skin.empty()) {
            const Vector4& w = mesh.BoneWeights()[i];
            const BoneIndices& b = mesh.BonesOfVertices()[i];
            // The weighted sum of four matrices: weights 0.75, 0.25, 0, 0 give three quarters of
            // the first bone's matrix and a quarter of the second's.
            Matrix bent;
            for (int k = 0; k < 16; ++k) {
                bent.m[k] = m_skin[b[0]].m[k] * w.x + m_skin[b[1]].m[k] * w.y + m_skin[b[2]].m[k] * w.z +
                            m_skin[b[3]].m[k] * w.w;
            }
            // The scale comes last, after bending in the object's space, because the baked mesh is
            // meant for an unscaled object.
            matrix = scale * bent;
        }
        vertices[i] = matrix.TransformPoint(vertices[i]);
        if (i < normals.size())
            normals[i] = matrix.TransformVector(normals[i]).Normalized();
    }
    if (&baked != &mesh) {
        baked.SetColors(mesh.Colors());
        for (int channel = 0; channel < 3; ++channel)
            baked.SetUv(channel, mesh.Uv(channel));
        baked.SetSubMeshes(mesh.SubMeshes());
    }
    baked.SetVertices(vertices);
    baked.SetNormals(normals);
    baked.SetBoneWeights({});
    baked.SetBonesOfVertices({});
    baked.RecalculateBounds();
}

}   // namespace engine
