#pragma once

#include "foundation/containers/singleton.h"
#include "world/render/crowds/animation_instancing.h"

namespace engine {
class ByteReader;
}

namespace world {

/// Advances and draws all AnimationInstancing that the main camera sees, for every camera: one draw call for each 1023
/// of a sub-mesh, set of materials and bone texture.
class AnimationInstancingMgr final : public foundation::Singleton<AnimationInstancingMgr>
{
public:
    static void Describe(ClassRecord<AnimationInstancingMgr>& c);

    static constexpr int InstancingSizePerPackage = 32;

    /// The length that a package's arrays begin with, 1 to 1023.
    int InstancingPackageSize() const { return static_cast<int>(m_vertexCachePool.rules.firstLength); }
    void SetInstancingPackageSize(int size) { m_vertexCachePool.rules.firstLength = PackageRules::ValidSize(size); }
    /// While it is off, figures are drawn one by one, and new ones switch their objects off.
    bool UseInstancing() const { return m_vertexCachePool.rules.useInstancing; }
    void SetUseInstancing(bool use) { m_vertexCachePool.rules.useInstancing = use; }

    /// A copy at the origin, unturned.
    static GameObject* CreateInstance(const GameObject& prefab);
    /// Registers the object's figure anew; a figure does so itself at its creation. An object without one is destroyed.
    void AddInstance(GameObject& object);
    void RemoveInstance(AnimationInstancing& instance) { m_aniInstancingList.Remove(instance); }
    /// Forgets all figures, meshes and bone textures. Figures that live on stay invisible.
    void Clear();

    // Null when there is none.
    VertexCache* FindVertexCache(std::int32_t key) { return m_vertexCachePool.FindVertexCache(key); }
    const AnimationTexture* FindTexture(int index) const;
    /// Returns its index, or -1.
    int FindTexture(std::string_view prototype) const;
    /// Both do nothing when the prototype has its textures already. The second reads an older file, see baked_files.h.
    void ImportAnimationTextureNew(const std::string& prototype, const AnimationTexture& textures);
    void ImportAnimationTexture(const std::string& prototype, ByteReader& in);

    /// A frame's work, in this order: advances the figures and fills the packages; queues their draws and empties them.
    void ApplyBoneMatrix();
    void Render();

    /// Moves and turns a figure as its animation's root does in this frame.
    static void ApplyRootMotion(AnimationInstancing& instance);
    /// Gives all packages' materials their bone textures again.
    void RefreshMaterial();

private:
    friend class AnimationInstancing;

    void Late(float dt) override;
    void Disabled() override { Clear(); }

    void Register(AnimationInstancing& instance);
    /// Finds the blocks for all meshes of `instance`. They follow the bones of `figure`: itself, or the one that carries
    /// it on the bone `alias`.
    void AddMeshVertex(AnimationInstancing& instance, const AnimationInstancing& figure, std::string_view alias);
    /// Null, and logged, when it can't be drawn. `bind` makes the mesh of a new cache.
    MaterialBlock* AddRenderer(const AnimationInstancing& instance, const CrowdMeshRendererInfo& info,
                               const std::string& prototype, std::string_view alias,
                               const std::function<AssetRef<Mesh>()>& bind);
    void PreparePackageMaterial(const VertexCache& cache, MaterialBlock& block) const;
    static void Append(AnimationInstancing& instance, const AnimationInstancing& figure, const Vector3& cameraPosition,
                       float dt);

    InstanceList m_aniInstancingList;
    VertexCachePool m_vertexCachePool{{.firstLength = InstancingSizePerPackage,
                                       .color = "MainColor",
                                       .numbers = {"frameIndex", "preFrameIndex", "transitionProgress", "hitPower"}}};
    std::vector<AnimationTexture> m_animationTextureList;
    std::vector<AnimationInstancing*> m_attached;   // of this frame; kept for its memory
};

/// Finds the baked animations of a prototype.
class AnimationManager final : public foundation::Singleton<AnimationManager>
{
public:
    static void Describe(ClassRecord<AnimationManager>& c)
    {
        c.Name("AnimationManager", "AnimationInstancing.AnimationManager");
    }

    /// Registers the asset's bone textures too. Null when it has no animations.
    const InstanceAnimationInfo* FindAnimationInfo(const InstanceAnimationData& data);
    /// It keeps nothing to forget: animations are read out of their assets.
    void Clear() {}
};

}   // namespace world
