/*
 * Draws props through shared packages instead of their own renderers. At its creation a prop
 * switches its renderers off, looks up a package list for each drawable one of each level, and
 * joins the manager's list. In the late step the manager culls, visible props append their matrix
 * to the lists of their present level, and the pool queues the draws and is emptied.
 */
#include "world/render/instancing/normal_instancing.h"

#include "engine/core/log.h"
#include "engine/maths/hash.h"
#include "engine/render/lod_group.h"

namespace world {

void NormalInstancing::Describe(ClassRecord<NormalInstancing>& c)
{
    DescribeInstance(c);
}

void NormalInstancing::Created()
{
    NormalInstancingMgr* manager = NormalInstancingMgr::Instance();
    // Nothing has been taken yet, so without a manager the renderers go on showing the prop
    // themselves.
    if (!manager)
        return;
    const auto* first = Object().GetInChildren<MeshRenderer>(true);
    m_worldTransform = first ? &first->Transform() : &Transform();
    m_isModelBelow = m_worldTransform.Get() != &Transform();
    layer = Object().Layer();
    const std::vector<Renderers> levels = TakeRenderers();
    // The order counts: the radius must be known before AddInstance copies the sphere, and the
    // layer before Initialize copies it to the caches. There is a front level in either case of
    // TakeRenderers, if perhaps an empty one.
    CalcBoundingSphere(levels.front());
    Initialize(*manager, levels);
    manager->AddInstance(*this);
}

Component& NormalInstancing::ShownBy(Renderer& renderer)
{
    auto* prop = static_cast<NormalInstancing*>(renderer.Object().GetInParents(ClassOf<NormalInstancing>(), true));
    // A renderer that was put below the prop after its creation isn't among the taken ones, and so
    // answers for itself.
    const bool isTaken = prop && std::ranges::count(prop->m_taken, Handle<Renderer>(&renderer)) > 0;
    return isTaken ? static_cast<Component&>(*prop) : renderer;
}

std::vector<NormalInstancing::Renderers> NormalInstancing::TakeRenderers()
{
    auto take = [&](Renderer& renderer) {
        renderer.SetEnabled(false);
        m_taken.push_back(&renderer);
    };
    const auto* group = Object().Get<LodGroup>();
    if (!group || group->Levels().empty()) {
        // Also those that are off: the copy of a living instance has no others.
        const Renderers all = Object().GetAllInChildren<MeshRenderer>();
        for (MeshRenderer* renderer : all)
            take(*renderer);
        return {all};
    }
    std::vector<Renderers> levels;
    for (const LodLevel& level : group->Levels()) {
        Renderers& renderers = levels.emplace_back();
        for (const Handle<Renderer>& renderer : level.renderers) {
            // Other kinds of renderer in a level are switched off too, though just the mesh
            // renderers are passed on to be drawn.
            if (renderer)
                take(*renderer);
            if (auto* meshRenderer = dynamic_cast<MeshRenderer*>(renderer.Get()))
                renderers.push_back(meshRenderer);
        }
    }
    return levels;
}

void NormalInstancing::CalcBoundingSphere(const Renderers& finest)
{
    std::vector<Bounds> boxes;
    for (const MeshRenderer* renderer : finest)
        boxes.push_back(renderer->Bounds());
    m_radius = m_initRadius = RadiusAround(boxes);
}

void NormalInstancing::CoverMeshes(const engine::Transform& own, const engine::Transform& place)
{
    m_measuredVersion = place.Version();
    const Bounds meshes = m_meshBounds.Transformed(place.LocalToWorld());
    // The sphere sits at the prop's own position, so it has to reach past the centre of the
    // meshes: with that 3 away and a half diagonal of 2 the radius is 5, unless the initial one is
    // larger.
    m_radius = std::max(m_initRadius, Distance(meshes.center, own.Position()) + meshes.extents.Length());
}

void NormalInstancing::Initialize(NormalInstancingMgr& manager, const std::vector<Renderers>& levels)
{
    for (const Renderers& renderers : levels) {
        std::vector<PackageList*>& lists = m_lodInfo.emplace_back();
        for (const MeshRenderer* renderer : renderers) {
            // A renderer that can't be drawn is left out, and the rest of its level still goes in.
            if (const char* missing = MissingPiece(renderer->SharedMesh(), renderer->SharedMaterials())) {
                Log::Error("NormalInstancing: " + renderer->Object().Name() + " lacks a " + missing);
                continue;
            }
            const auto [cache, block] = manager.AddMeshVertex(*renderer);
            CopySettingsTo(*cache);
            // Overrides the prop's own setting, which the line above has just copied.
            cache->shadowcastingMode = ShadowCastingMode::Off;
            // Measures the cache's mesh, not the renderer's: an earlier renderer of the same name
            // may have brought a different one, and that is what gets drawn.
            m_meshBounds.Grow(cache->mesh->Bounds());
            lists.push_back(&block->packageList.front());
        }
    }
    TakeLevel();
}

void NormalInstancing::TakeLevel()
{
    const std::span<PackageList* const> lists = m_lodInfo[lodLevel];
    m_firstList = lists.empty() ? nullptr : lists.front();
    // This span points into `m_lodInfo`, which therefore mustn't change after Initialize. Of three
    // lists one goes to `m_firstList` and two stay here; an empty level gives null and an empty
    // span, so nothing is drawn.
    m_otherLists = lists.subspan(m_firstList ? 1 : 0);
}

inline void NormalInstancing::Show(const Vector3& cameraPosition, float dt)
{
    const engine::Transform* place = m_worldTransform.Get();
    if (!place)
        return;
    const Matrix& matrix = place->LocalToWorld();
    // UpdateLod stands first so that its timer runs with a single level too. With two levels, a
    // prop 30 away has a squared distance of 900, which asks for level 2 and is cut to 1.
    if (UpdateLod(cameraPosition, matrix.Position(), m_lodInfo.size(), dt) && m_lodInfo.size() > 1)
        TakeLevel();
    if (m_firstList)
        m_firstList->Append(matrix);
    for (PackageList* list : m_otherLists)
        list->Append(matrix);
}

void NormalInstancingMgr::Describe(ClassRecord<NormalInstancingMgr>& c)
{
    using Mgr = NormalInstancingMgr;
    c.Order(Step::Late, 100);   // after whatever moves the props
    c.StaticProperty("Instance", &Mgr::Instance);
    c.Property("InstancingPackageSize", &Mgr::InstancingPackageSize, &Mgr::SetInstancingPackageSize);
    c.Property("UseInstancing", &Mgr::UseInstancing, &Mgr::SetUseInstancing);
}

GameObject* NormalInstancingMgr::CreateInstance(const GameObject& prefab)
{
    return &Instantiate(prefab, {}, Quaternion::Identity());
}

void NormalInstancingMgr::Clear()
{
    // Both have to go together: a prop that stayed listed would append to package lists that no
    // longer exist.
    m_instancingList.Clear();
    m_vertexCachePool.Clear();
}

CacheBlock NormalInstancingMgr::AddMeshVertex(const MeshRenderer& renderer)
{
    VertexCache& cache = m_vertexCachePool.CreateVertexCache(HashText(renderer.Object().Name()), renderer.SharedMesh());
    return {&cache, &m_vertexCachePool.CreateBlock(cache, renderer.SharedMaterials())};
}

void NormalInstancingMgr::Late(float)
{
    // Filling twice without Render in between would append each visible prop twice.
    ApplyBoneMatrix();
    Render();
}

void NormalInstancingMgr::ApplyBoneMatrix()
{
    const std::optional<Vector3> cameraPosition = m_instancingList.FollowMainCamera();
    // Nothing is appended then, and as the last Render emptied the lists, nothing is drawn either.
    if (!cameraPosition)
        return;
    const float dt = Time::Delta();
    m_instancingList.ForEachVisible<NormalInstancing>([&](NormalInstancing& prop) { prop.Show(*cameraPosition, dt); });
}

void NormalInstancingMgr::Render()
{
    m_vertexCachePool.Draw();
    m_vertexCachePool.Reset();
}

}   // namespace world
