#pragma once

#include "engine/render/renderer.h"
#include "foundation/containers/singleton.h"
#include "world/render/instancing/instance_list.h"

namespace world {

class NormalInstancingMgr;

/// A prop that stands many times in a map. At its creation it switches its renderers off, and NormalInstancingMgr draws
/// it together with all others of the same renderer names and materials.
///
/// Renderers whose objects have the same name share the first mesh. All meshes are placed as the first renderer's object
/// is. Of a LodGroup beside it only the lists count: the level follows the distance to the main camera.
class NormalInstancing final : public InstancedObject
{
public:
    static void Describe(ClassRecord<NormalInstancing>& c);

    /// Who has to be switched for this renderer to show or not: the prop that has taken it, else the renderer itself.
    static Component& ShownBy(Renderer& renderer);

private:
    friend class InstanceList;
    friend class NormalInstancingMgr;
    using Renderers = std::vector<MeshRenderer*>;

    void Created() override;
    /// By level.
    std::vector<Renderers> TakeRenderers();
    void CalcBoundingSphere(const Renderers& finest);
    void Initialize(NormalInstancingMgr& manager, const std::vector<Renderers>& levels);
    void Show(const Vector3& cameraPosition, float dt);
    void TakeLevel();
    /// Scripts enlarge a prop, its model, or what it stands on, after its creation.
    void Measure(const engine::Transform& own) override
    {
        const engine::Transform* place = m_isModelBelow ? m_worldTransform.Get() : &own;
        if (place && place->Version() != m_measuredVersion)
            CoverMeshes(own, *place);
    }
    void CoverMeshes(const engine::Transform& own, const engine::Transform& place);

    bool m_isModelBelow = false;                  // on another object; most props have it on their own
    std::uint32_t m_measuredVersion = 0;          // of the model's transform
    Handle<engine::Transform> m_worldTransform;   // the model's
    // Of the present level. Most props have a single renderer, which is so reached without a further array.
    PackageList* m_firstList = nullptr;
    std::span<PackageList* const> m_otherLists;
    std::vector<std::vector<PackageList*>> m_lodInfo;
    std::vector<Handle<Renderer>> m_taken;
    float m_initRadius = 1;   // of the sphere, at its creation
    Bounds m_meshBounds;      // around all meshes, in the space of `m_worldTransform`
};

/// Draws all NormalInstancing that the main camera sees, for every camera and without shadows of their own.
class NormalInstancingMgr final : public foundation::Singleton<NormalInstancingMgr>
{
public:
    static void Describe(ClassRecord<NormalInstancingMgr>& c);

    static constexpr int InstancingSizePerPackage = 300;

    /// Instances in one draw call, 1 to 1023.
    int InstancingPackageSize() const { return static_cast<int>(m_vertexCachePool.rules.size); }
    void SetInstancingPackageSize(int size) { m_vertexCachePool.rules.size = PackageRules::ValidSize(size); }
    bool UseInstancing() const { return m_vertexCachePool.rules.useInstancing; }
    void SetUseInstancing(bool use) { m_vertexCachePool.rules.useInstancing = use; }

    /// A copy at the origin, unturned.
    static GameObject* CreateInstance(const GameObject& prefab);
    void RemoveInstance(NormalInstancing& instance) { m_instancingList.Remove(instance); }
    /// Forgets all instances and meshes. Instances that live on stay invisible.
    void Clear();

    /// A frame's work, in this order: fills the packages; queues their draws and empties them.
    void ApplyBoneMatrix();
    void Render();

private:
    friend class NormalInstancing;

    void Late(float dt) override;
    void Disabled() override { Clear(); }
    void AddInstance(NormalInstancing& instance) { m_instancingList.Add(instance); }
    /// The renderer has a mesh and its materials.
    CacheBlock AddMeshVertex(const MeshRenderer& renderer);

    InstanceList m_instancingList;
    VertexCachePool m_vertexCachePool{{.size = InstancingSizePerPackage}};
};

}   // namespace world
