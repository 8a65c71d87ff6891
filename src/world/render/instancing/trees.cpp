/*
 * Fills an instancing manager with trees and refills it when that is needed. Seeker does so when
 * the chunks near its target change, NormalTreeData once for each generation of the manager. Both
 * compare the manager's Generation with the one they filled last, which is how they learn that
 * ReleaseBuffer has emptied it. WindSetting stands apart from this and writes two global shader
 * vectors at its start.
 */
#include "world/render/instancing/trees.h"

#include "engine/core/log.h"
#include "engine/maths/limits.h"
#include "engine/terrain/terrain.h"
#include "world/camera/main_camera.h"

namespace world {

namespace {

/// Logs when it is missing.
template <class T>
T* NeededBeside(const Component& component)
{
    T* found = component.Object().Get<T>();
    if (!found)
        Log::Error(ToText(&component) + " needs a " + ClassOf<T>().Name() + " beside it");
    return found;
}

}   // namespace

void TerrainTreeInstancingMgr::Describe(ClassRecord<TerrainTreeInstancingMgr>& c)
{
    using Mgr = TerrainTreeInstancingMgr;
    c.Order(Step::Late, 100);   // after those that fill it
    c.Property("InstancingPackageSize", &Mgr::InstancingPackageSize, &Mgr::SetInstancingPackageSize);
}

void TerrainTreeInstancingMgr::AddTrees(std::span<const TerrainTreeInfo> records, const TreePrototypes& prototypes)
{
    for (const TerrainTreeInfo& trees : records) {
        const TreeProtoTypeRendererInfos* prototype = prototypes.Find(trees.NameHash);
        // Colours and matrices are paired by index, so a record with unequal counts is left out
        // whole; the records after it still go in.
        if (!prototype || trees.ColorArray.size() != trees.TreeWorldMats.size()) {
            Complain(trees.NameHash, prototype ? "colour for each matrix" : "prototype");
            continue;
        }
        // The trees are added once for each renderer: 50 trees of a prototype with a trunk and a
        // crown become 100 instances. A renderer that can't be drawn leaves the others in place.
        for (const TreeMeshRendererInfo& info : prototype->RendererInfos) {
            if (VertexCache* cache = AddMeshVertex(info)) {
                MaterialBlock& block = cache->instanceBlockList.begin()->second;   // its only one
                block.packageList.front().Append(trees.TreeWorldMats, trees.ColorArray);
            }
        }
    }
}

VertexCache* TerrainTreeInstancingMgr::AddMeshVertex(const TreeMeshRendererInfo& info)
{
    // The hash alone decides. A later renderer of the same hash therefore also gets the shadow
    // modes and the layer of the first.
    if (VertexCache* known = m_vertexCachePool.FindVertexCache(info.NameHash))
        return known;
    // Tested before anything is created, so that a failed renderer leaves no half-filled cache for
    // the next lookup to find.
    if (const char* missing = MissingPiece(info.SharedMesh.Get(), info.SharedMaterials)) {
        Complain(info.NameHash, missing);
        return nullptr;
    }
    VertexCache& cache = m_vertexCachePool.CreateVertexCache(info.NameHash, info.SharedMesh);
    cache.shadowcastingMode = info.ShadowcastingMode;
    cache.receiveShadow = info.ReceiveShadow;
    cache.layer = info.Layer;
    m_vertexCachePool.CreateBlock(cache, info.SharedMaterials);
    return &cache;
}

void TerrainTreeInstancingMgr::ReleaseBuffer()
{
    m_vertexCachePool.Clear();
    // ClearTrees doesn't do this, so a Seeker that clears and refills isn't sent round again by
    // its own work.
    ++m_generation;
}

void TerrainTreeInstancingMgr::Complain(std::int32_t nameHash, const char* missing)
{
    // The set stores a view of the text, not a copy, so `missing` has to outlive the manager, as a
    // string literal does.
    if (m_complaints.insert({nameHash, missing}).second)
        Log::Error(ToText(this) + ": the trees of the hash " + std::to_string(nameHash) + " lack a " + missing);
}

void TerrainTreeData::Describe(ClassRecord<TerrainTreeData>& c)
{
    c.Field("Resolution", &TerrainTreeData::Resolution);
    c.Property(
        "TreeProtoTypeRendererInfos", [](TerrainTreeData& self) { return self.m_prototypes.All(); },
        &TerrainTreeData::SetPrototypes);
    c.Property("Chunks", &TerrainTreeData::Chunks, &TerrainTreeData::SetChunks);
}

void TerrainTreeData::SetPrototypes(std::vector<TreeProtoTypeRendererInfos> prototypes)
{
    m_prototypes.Set(std::move(prototypes));
    ++m_version;
}

void TerrainTreeData::SetChunks(std::vector<Chunk> chunks)
{
    m_chunks = std::move(chunks);
    // Seeker remembers chunks by index, so without a new version it would go on showing the old
    // trees of replaced chunks.
    ++m_version;
}

void Seeker::Describe(ClassRecord<Seeker>& c)
{
    c.Field("SeekRadius", &Seeker::SeekRadius);
}

void Seeker::Start()
{
    // Otherwise the terrain would draw its own trees besides the instanced ones.
    if (auto* terrain = Object().Get<Terrain>())
        terrain->drawTrees = false;
    m_terrainTreeData = NeededBeside<TerrainTreeData>(*this);
    m_mgr = NeededBeside<TerrainTreeInstancingMgr>(*this);
}

void Seeker::Update(float)
{
    const MainCamera* rig = MainCamera::Current();
    if (const engine::Transform* target = rig && rig->CurCam() ? rig->CurCam()->LookTarget() : nullptr)
        Seek(target->Position());
}

void Seeker::Seek(const Vector3& target)
{
    if (!m_terrainTreeData || !m_mgr || !m_mgr->IsActiveAndEnabled())
        return;
    const std::vector<Chunk>& chunks = m_terrainTreeData->Chunks();
    // A fresh m_shown has generation 0 and the manager begins at 1, so the first call fills even
    // when the rest is equal.
    m_wanted.generation = m_mgr->Generation();
    m_wanted.version = m_terrainTreeData->Version();
    m_wanted.chunks.clear();
    for (std::size_t i = 0; i < chunks.size(); ++i) {
        // With a radius of 100, a chunk that begins at x = 200 is wanted from just above x = 100,
        // if z is near enough as well.
        if (chunks[i].Contains(target, SeekRadius))
            m_wanted.chunks.push_back(i);
    }
    if (m_wanted == m_shown)
        return;
    // Noted before the filling, so records that fail aren't tried again in each frame.
    m_shown = m_wanted;
    // Trees of several chunks lie mixed in the same packages, so one chunk can't be taken out
    // alone; everything is filled anew.
    m_mgr->ClearTrees();
    for (std::size_t i : m_shown.chunks)
        m_mgr->AddTrees(chunks[i].treeInfos, m_terrainTreeData->Prototypes());
}

void NormalTreeData::Describe(ClassRecord<NormalTreeData>& c)
{
    c.Property(
        "TreeProtoTypeRendererInfos", [](NormalTreeData& self) { return self.prototypes.All(); },
        [](NormalTreeData& self, std::vector<TreeProtoTypeRendererInfos> all) { self.prototypes.Set(std::move(all)); });
    c.Field("treeInfos", &NormalTreeData::treeInfos);
}

void NormalTreeData::Start()
{
    m_mgr = NeededBeside<TerrainTreeInstancingMgr>(*this);
    // Without a manager the children stay on, as nothing would be drawn in their place.
    for (int i = 0; m_mgr && i < Transform().ChildCount(); ++i)
        Transform().Child(i)->Object().SetActive(false);
}

void NormalTreeData::Late(float)
{
    // m_filledGeneration starts at 0, so the first pass with an active manager fills it. After a
    // ReleaseBuffer the generation is 2 and the trees go in once more. No ClearTrees is needed,
    // since a new generation starts empty.
    if (!m_mgr || !m_mgr->IsActiveAndEnabled() || m_mgr->Generation() == m_filledGeneration)
        return;
    m_filledGeneration = m_mgr->Generation();
    m_mgr->AddTrees(treeInfos, prototypes);
}

void WindSetting::Describe(ClassRecord<WindSetting>& c)
{
    c.Field("WindAngle", &WindSetting::WindAngle);
    c.Field("Amplitude", &WindSetting::Amplitude);
    c.Field("m_windGlobal", &WindSetting::m_windGlobal);
}

void WindSetting::Start()
{
    // An angle of 90 gives about (1, 0, 0). An infinite angle or not-a-number counts as 0, as it
    // would otherwise spoil the whole direction.
    const Vector3 direction = Quaternion::AngleAxis(FiniteOrZero(WindAngle), Vector3::Up()) * Vector3::Forward();
    m_windGlobal = {FiniteOrZero(m_windGlobal.x), 0.2f, FiniteOrZero(Amplitude), 1.25f};
    // These are global values: of several WindSettings, the one that starts last decides.
    Shader::Globals().SetVector("_ST_WindVector", {direction.x, direction.y, direction.z, 0});
    Shader::Globals().SetVector("_ST_WindGlobal", m_windGlobal);
}

}   // namespace world
