/*
 * Lists the fields of the tree records for the class system and does the small work on them.
 * Prototypes are compared and hashed by their meshes. TreePrototypes keeps a list and a map from
 * hash to index, which Set rebuilds together, while a Chunk searches its records one after
 * another.
 */
#include "world/render/instancing/tree_records.h"

namespace world {

void TreeMeshRendererInfo::Describe(ClassRecord<TreeMeshRendererInfo>& c)
{
    c.Value();
    c.Field("NameHash", &TreeMeshRendererInfo::NameHash);
    c.Field("SharedMaterials", &TreeMeshRendererInfo::SharedMaterials);
    c.Field("SharedMesh", &TreeMeshRendererInfo::SharedMesh);
    c.Field("ShadowcastingMode", &TreeMeshRendererInfo::ShadowcastingMode);
    c.Field("ReceiveShadow", &TreeMeshRendererInfo::ReceiveShadow);
    c.Field("Layer", &TreeMeshRendererInfo::Layer);
}

void TreeProtoTypeRendererInfos::Describe(ClassRecord<TreeProtoTypeRendererInfos>& c)
{
    c.Value();
    c.Field("NameHash", &TreeProtoTypeRendererInfos::NameHash);
    c.Field("RendererInfos", &TreeProtoTypeRendererInfos::RendererInfos);
}

// The meshes are compared pair by pair, so their order counts.
bool TreeProtoTypeRendererInfos::operator==(const TreeProtoTypeRendererInfos& other) const
{
    auto haveSameMesh = [](const auto& a, const auto& b) { return a.SharedMesh == b.SharedMesh; };
    return !RendererInfos.empty() && std::ranges::equal(RendererInfos, other.RendererInfos, haveSameMesh);
}

std::int32_t TreeProtoTypeRendererInfos::GetHashCode() const
{
    // Unsigned, because an overflow then wraps around instead of being undefined. Equal prototypes
    // get equal sums; the same meshes in another order do too, without being equal.
    std::uint32_t sum = 0;
    for (const TreeMeshRendererInfo& info : RendererInfos)
        sum += info.SharedMesh ? info.SharedMesh->InstanceId() : 0;
    return static_cast<std::int32_t>(sum);
}

void TerrainTreeInfo::Describe(ClassRecord<TerrainTreeInfo>& c)
{
    c.Value();
    c.Field("NameHash", &TerrainTreeInfo::NameHash);
    c.Field("TreeWorldMats", &TerrainTreeInfo::TreeWorldMats);
    c.Field("ColorArray", &TerrainTreeInfo::ColorArray);
}

void Chunk::Describe(ClassRecord<Chunk>& c)
{
    c.Value();
    c.Field("m_worldPosition", &Chunk::m_worldPosition);
    c.Field("m_worldMax", &Chunk::m_worldMax);
    c.Field("Size", &Chunk::Size);
    c.Field("treeInfos", &Chunk::treeInfos);
    c.Computed("WorldPosition", &Chunk::WorldPosition, &Chunk::SetWorldPosition);
}

// Size has to be set first: at (10, 20) with a Size of (50, 50) the high corner becomes (60, 70),
// and a later change of Size alone doesn't move it.
void Chunk::SetWorldPosition(Vector2 position)
{
    m_worldPosition = position;
    m_worldMax = position + Size;
}

TerrainTreeInfo& Chunk::AddTreeInfo(std::int32_t nameHash)
{
    const auto found = std::ranges::find(treeInfos, nameHash, &TerrainTreeInfo::NameHash);
    // The reference holds until the next record is added, which may move the vector's contents.
    return found != treeInfos.end() ? *found : treeInfos.emplace_back(TerrainTreeInfo{nameHash, {}, {}});
}

void TreePrototypes::Set(std::vector<TreeProtoTypeRendererInfos> all)
{
    m_all = std::move(all);
    m_nameInfoDic.clear();
    // With two prototypes of one hash, emplace keeps the first.
    for (std::size_t i = 0; i < m_all.size(); ++i)
        m_nameInfoDic.emplace(m_all[i].NameHash, i);
}

// The pointer leads into m_all and is good until the next Set.
const TreeProtoTypeRendererInfos* TreePrototypes::Find(std::int32_t nameHash) const
{
    const auto found = m_nameInfoDic.find(nameHash);
    return found == m_nameInfoDic.end() ? nullptr : &m_all[found->second];
}

}   // namespace world
