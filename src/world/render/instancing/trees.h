#pragma once

#include "engine/core/scene/game_object.h"
#include "world/render/instancing/tree_records.h"

#include <set>

// Trees and grass without objects of their own. A TerrainTreeInstancingMgr draws what is put into it by one of the two
// beside it: a Seeker with its TerrainTreeData, or a NormalTreeData.
namespace world {

/// Draws its trees in every frame, for every camera and unculled, each with its tint as "OverlayColor".
class TerrainTreeInstancingMgr final : public Component
{
public:
    static void Describe(ClassRecord<TerrainTreeInstancingMgr>& c);

    /// Trees in one draw call, 1 to 1023, from the next filling on.
    int InstancingPackageSize() const { return static_cast<int>(m_vertexCachePool.rules.size); }
    void SetInstancingPackageSize(int size) { m_vertexCachePool.rules.size = PackageRules::ValidSize(size); }

    /// A record that can't be drawn is logged once and skipped.
    void AddTrees(std::span<const TerrainTreeInfo> records, const TreePrototypes& prototypes);
    void ClearTrees() { m_vertexCachePool.Reset(); }
    /// Drops trees, meshes and materials, as being disabled does.
    void ReleaseBuffer();
    /// Grows with every ReleaseBuffer, from 1: who has filled it before must do so again.
    int Generation() const { return m_generation; }

private:
    void Late(float) override { m_vertexCachePool.Draw(); }
    void Disabled() override { ReleaseBuffer(); }
    /// Null when the renderer can't be drawn.
    VertexCache* AddMeshVertex(const TreeMeshRendererInfo& info);
    void Complain(std::int32_t nameHash, const char* missing);

    VertexCachePool m_vertexCachePool{{.color = "OverlayColor"}};
    int m_generation = 1;
    std::set<std::pair<std::int32_t, std::string_view>> m_complaints;
};

/// The trees of a terrain, by chunk.
class TerrainTreeData final : public Component
{
public:
    static void Describe(ClassRecord<TerrainTreeData>& c);

    const TreePrototypes& Prototypes() const { return m_prototypes; }
    void SetPrototypes(std::vector<TreeProtoTypeRendererInfos> prototypes);
    const std::vector<Chunk>& Chunks() const { return m_chunks; }
    void SetChunks(std::vector<Chunk> chunks);
    /// Grows with every change.
    int Version() const { return m_version; }

    int Resolution = 10;   // chunks along a side, for the map tools

private:
    TreePrototypes m_prototypes;
    std::vector<Chunk> m_chunks;
    int m_version = 0;
};

/// Shows the chunks near the look target of the main camera rig. Without a target the trees stay as they are.
class Seeker final : public Component
{
public:
    static void Describe(ClassRecord<Seeker>& c);

    /// What a frame does with the target's position.
    void Seek(const Vector3& target);

    float SeekRadius = 100;   // from a chunk's edges, along x and z

private:
    struct Selection
    {
        int generation = 0;
        int version = 0;
        std::vector<std::size_t> chunks;

        bool operator==(const Selection&) const = default;
    };

    void Start() override;
    void Update(float dt) override;

    Handle<TerrainTreeData> m_terrainTreeData;
    Handle<TerrainTreeInstancingMgr> m_mgr;
    Selection m_shown;
    Selection m_wanted;   // kept for its memory
};

/// A group of trees that are always drawn. Its object's children, the trees as they were authored, are switched off.
class NormalTreeData final : public Component
{
public:
    static void Describe(ClassRecord<NormalTreeData>& c);

    // Read at the start, and when the manager has been off.
    TreePrototypes prototypes;
    std::vector<TerrainTreeInfo> treeInfos;

private:
    void Start() override;
    void Late(float dt) override;

    Handle<TerrainTreeInstancingMgr> m_mgr;
    int m_filledGeneration = 0;
};

/// Sets the wind of the shader "Foliage" for the whole scene, at its start.
class WindSetting final : public Component
{
public:
    static void Describe(ClassRecord<WindSetting>& c);

    float WindAngle = 0;   // degrees from +z towards +x
    float Amplitude = 0.3f;
    Vector4 m_windGlobal;   // x: where in its swing the wind begins; the start sets the others

private:
    void Start() override;
};

}   // namespace world
