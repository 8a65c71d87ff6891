#pragma once

#include "engine/core/classes/marshal_matrix.h"
#include "world/render/instancing/packages.h"

// What a map tool writes down about trees and grass. Hashes are HashText of names.
namespace world {

/// One renderer of a prototype. Those of the same hash share the first one's mesh and materials.
struct TreeMeshRendererInfo
{
    static void Describe(ClassRecord<TreeMeshRendererInfo>& c);

    std::int32_t NameHash = 0;
    std::vector<AssetRef<Material>> SharedMaterials;
    AssetRef<Mesh> SharedMesh;
    ShadowCastingMode ShadowcastingMode = ShadowCastingMode::Off;
    bool ReceiveShadow = false;
    int Layer = 0;
};

/// A kind of tree.
struct TreeProtoTypeRendererInfos
{
    static void Describe(ClassRecord<TreeProtoTypeRendererInfos>& c);

    /// Both go by the meshes alone. One without renderers equals none, and hashes to 0.
    bool operator==(const TreeProtoTypeRendererInfos& other) const;
    std::int32_t GetHashCode() const;

    std::int32_t NameHash = 0;
    std::vector<TreeMeshRendererInfo> RendererInfos;
};

/// Trees of one prototype.
struct TerrainTreeInfo
{
    static void Describe(ClassRecord<TerrainTreeInfo>& c);

    std::int32_t NameHash = 0;   // the prototype's
    std::vector<Matrix> TreeWorldMats;
    std::vector<Color> ColorArray;   // a tint for each
};

/// A rectangle of the map, in the world's x and z.
struct Chunk
{
    static void Describe(ClassRecord<Chunk>& c);

    Vector2 WorldPosition() const { return m_worldPosition; }
    /// The high corner follows by Size.
    void SetWorldPosition(Vector2 position);
    /// Returns the record of that prototype, which is added when there is none.
    TerrainTreeInfo& AddTreeInfo(std::int32_t nameHash);
    /// Whether the point is less than `offset` outside on both axes.
    bool Contains(const Vector3& point, float offset) const
    {
        return point.x > m_worldPosition.x - offset && point.z > m_worldPosition.y - offset &&
               point.x < m_worldMax.x + offset && point.z < m_worldMax.y + offset;
    }

    Vector2 m_worldPosition;   // the low corner
    Vector2 m_worldMax;
    Vector2 Size;
    std::vector<TerrainTreeInfo> treeInfos;
};

/// The prototypes of a map or a group, found by their hash.
class TreePrototypes
{
public:
    const std::vector<TreeProtoTypeRendererInfos>& All() const { return m_all; }
    void Set(std::vector<TreeProtoTypeRendererInfos> all);
    /// Null when there is none.
    const TreeProtoTypeRendererInfos* Find(std::int32_t nameHash) const;

private:
    std::vector<TreeProtoTypeRendererInfos> m_all;
    std::map<std::int32_t, std::size_t> m_nameInfoDic;
};

}   // namespace world
