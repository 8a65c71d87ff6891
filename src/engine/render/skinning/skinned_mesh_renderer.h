#pragma once

#include "engine/render/renderer.h"

namespace engine {

/// Draws a mesh that bones bend. Each vertex follows up to four of them (see Mesh::SetBoneWeights); that is computed on
/// the graphics side, before any shader's own text, from where the bones are when the picture is drawn.
///
/// Bone i belongs to the mesh's bind pose i. A vertex whose bone is missing or destroyed stays where the mesh has it.
class SkinnedMeshRenderer final : public Renderer
{
public:
    static void Describe(ClassRecord<SkinnedMeshRenderer>& c);

    engine::Mesh* SharedMesh() const { return m_mesh.Get(); }
    void SetSharedMesh(AssetRef<engine::Mesh> mesh) { m_mesh = std::move(mesh); }

    /// Writes the mesh as it is bent now into another one without bones. It looks the same on an unscaled object with
    /// this one's position and rotation.
    void BakeMesh(engine::Mesh& baked) const;

    std::vector<Handle<engine::Transform>> bones;

private:
    Shape GetShape() const override;
    /// Whether the mesh, the object or any bone is another or has moved since the last call.
    bool HasChanged(const engine::Mesh& mesh) const;
    void FollowBones(const engine::Mesh& mesh) const;

    AssetRef<engine::Mesh> m_mesh;
    mutable std::vector<std::uint64_t> m_versions;   // of all that HasChanged looks at
    mutable std::vector<Matrix> m_skin;              // by bone: from the mesh's space into the object's
    mutable engine::Bounds m_bounds;                 // in the object's space
};

}   // namespace engine
