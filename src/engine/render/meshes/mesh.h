#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/color.h"
#include "engine/maths/geometry.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

class MeshBuffers;

/// A part of a mesh that has a material of its own.
struct SubMesh
{
    static void Describe(ClassRecord<SubMesh>& c);

    std::vector<std::uint32_t> indices;   // three a triangle, clockwise as seen from the front; or two a line
    bool lines = false;
};

/// The bones that one vertex follows.
using BoneIndices = std::array<std::uint8_t, 4>;

/// A surface of triangles, or lines. Its data stay readable; what is written is seen from the next drawing on.
///
/// In files: `vertices`, `normals`, `colors`, `uv`, `uv2`, `uv3` (lists of vectors and colours, all but the first may
/// be absent) and `subMeshes` (a list of SubMesh). With bones also `boneIndices` and `boneWeights` (four numbers a
/// vertex) and `bindPoses` (the upper three rows of a matrix for each bone).
class Mesh final : public Asset
{
public:
    static void Describe(ClassRecord<Mesh>& c);

    Mesh();
    /// A copy with all data; it keeps the source's name.
    Mesh(const Mesh& source);
    ~Mesh() override;

    // A value for every vertex. What has another length than the vertices is drawn as if it were absent: colours as
    // white, the rest as 0. The setters keep their memory, so a mesh may be written anew in every frame.
    const std::vector<Vector3>& Vertices() const { return m_vertices; }
    const std::vector<Vector3>& Normals() const { return m_normals; }
    const std::vector<Color32>& Colors() const { return m_colors; }
    void SetVertices(std::span<const Vector3> vertices);
    void SetNormals(std::span<const Vector3> normals);
    void SetColors(std::span<const Color32> colors);

    /// Texture coordinates: channels 0 to 2, of 2 to 4 components each.
    void SetUv(int channel, std::span<const Vector2> uv) { SetUv(channel, uv.data(), uv.size(), 2); }
    void SetUv(int channel, std::span<const Vector3> uv) { SetUv(channel, uv.data(), uv.size(), 3); }
    void SetUv(int channel, std::span<const Vector4> uv) { SetUv(channel, uv.data(), uv.size(), 4); }
    /// Components that the channel doesn't have are 0.
    std::vector<Vector4> Uv(int channel) const;

    const std::vector<SubMesh>& SubMeshes() const { return m_subMeshes; }
    void SetSubMeshes(std::vector<SubMesh> subMeshes);
    /// Replaces one sub-mesh; those before it are made when missing.
    void SetTriangles(std::span<const std::uint32_t> indices, int subMesh = 0) { Replace(subMesh, indices, false); }
    void SetLines(std::span<const std::uint32_t> indices, int subMesh = 0) { Replace(subMesh, indices, true); }

    // For a SkinnedMeshRenderer: the bones of each vertex, and their shares, which are scaled to a sum of 1.
    static constexpr int MostBones = 256;
    const std::vector<BoneIndices>& BonesOfVertices() const { return m_skin.bones; }
    const std::vector<Vector4>& BoneWeights() const { return m_skin.weights; }
    void SetBonesOfVertices(std::span<const BoneIndices> bones);
    void SetBoneWeights(std::span<const Vector4> weights);
    /// By bone: from the mesh's space into that of the bone, as it stood when the mesh was made.
    const std::vector<Matrix>& BindPoses() const { return m_skin.bindPoses; }
    void SetBindPoses(std::span<const Matrix> poses);
    /// By bone, up to the highest that a vertex names: the box around the vertices that it moves. Empty without bones.
    const std::vector<std::optional<engine::Bounds>>& BoneBounds() const;

    void Clear();
    /// Smooth: each vertex the mean of its triangles, weighted by their size.
    void RecalculateNormals();

    /// The box around the vertices, or the one that was set.
    const engine::Bounds& Bounds() const;
    void SetBounds(const engine::Bounds& bounds);
    void RecalculateBounds();
    /// Grows with every change.
    std::uint32_t Version() const { return m_version; }

    /// The mesh as the graphics side has it, up to date. Private to this module.
    MeshBuffers& Buffers();

private:
    friend class MeshBuffers;

    struct UvChannel
    {
        std::size_t size = 2;
        std::vector<float> values;
    };

    struct Skin
    {
        std::vector<BoneIndices> bones;
        std::vector<Vector4> weights;
        std::vector<Matrix> bindPoses;
    };

    static void DescribeSkin(ClassRecord<Mesh>& c);
    void SetUv(int channel, const void* vectors, std::size_t count, std::size_t size);
    void Replace(int subMesh, std::span<const std::uint32_t> indices, bool lines);
    void Changed();
    void Release() override;

    std::vector<Vector3> m_vertices;
    std::vector<Vector3> m_normals;
    std::vector<Color32> m_colors;
    std::array<UvChannel, 3> m_uv;
    std::vector<SubMesh> m_subMeshes;
    mutable engine::Bounds m_bounds;
    mutable bool m_boundsKnown = false;
    bool m_boundsSet = false;
    std::uint32_t m_version = 1;
    Skin m_skin;
    mutable std::vector<std::optional<engine::Bounds>> m_boneBounds;
    mutable std::uint32_t m_boneBoundsVersion = 0;
    std::unique_ptr<MeshBuffers> m_buffers;
};

}   // namespace engine
