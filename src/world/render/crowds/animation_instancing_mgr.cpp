/*
 * Each frame the figures in view advance and write their matrix, colour and frame numbers into
 * instancing packages, which are then drawn and emptied. Before that, AddMeshVertex resolves a
 * figure's renderers to material blocks, so that Append can fill them without a lookup. Vertex
 * caches are shared by key and bone textures by prototype name, so figures of one prototype use
 * the same ones. A prototype's textures have to be registered before its caches are made, because
 * a cache stores their index.
 */
#include "world/render/crowds/animation_instancing_mgr.h"

#include "engine/core/log.h"
#include "engine/maths/hash.h"
#include "world/render/crowds/baked_files.h"

namespace world {

void AnimationInstancingMgr::Describe(ClassRecord<AnimationInstancingMgr>& c)
{
    using Mgr = AnimationInstancingMgr;
    c.Name("AnimationInstancingMgr", "AnimationInstancing.AnimationInstancingMgr");
    c.Order(Step::Late, 100);   // after whatever moves the figures
    c.StaticProperty("Instance", &Mgr::Instance);
    c.Property("InstancingPackageSize", &Mgr::InstancingPackageSize, &Mgr::SetInstancingPackageSize);
    c.Property("UseInstancing", &Mgr::UseInstancing, &Mgr::SetUseInstancing);
}

GameObject* AnimationInstancingMgr::CreateInstance(const GameObject& prefab)
{
    return &Instantiate(prefab, {}, Quaternion::Identity());
}

void AnimationInstancingMgr::AddInstance(GameObject& object)
{
    auto* instance = object.Get<AnimationInstancing>();
    if (!instance) {
        Log::Error("The created object " + object.Name() + " lacks the AnimationInstancing component.");
        return Destroy(&object);
    }
    // A figure may be in the list already, so it is taken out first and can't be listed, and
    // advanced, twice.
    RemoveInstance(*instance);
    Register(*instance);
}

// A figure enters the list only after InitializeAnimation has returned. If that throws, the
// exception ends here: the figure is logged, switched off and left out of the list.
void AnimationInstancingMgr::Register(AnimationInstancing& instance)
{
    try {
        instance.m_materialBlockList.clear();
        instance.InitializeAnimation();
        m_aniInstancingList.Add(instance);
    } catch (const std::exception& exception) {
        Log::Error(std::string(exception.what()) + "\n" + ToText(&instance));
        Log::Error("Initialize animation failed. Please check out the backed animation infos and regenerate it.");
        instance.SetEnabled(false);
    }
}

// Figures hold plain pointers to blocks in the pool. Emptying the list together with the pool
// keeps ApplyBoneMatrix from reaching those figures; one that is to be drawn again has to be
// registered again.
void AnimationInstancingMgr::Clear()
{
    m_aniInstancingList.Clear();
    m_animationTextureList.clear();
    m_vertexCachePool.Clear();
}

// Any index out of range gives null. That includes the -1 of an unknown prototype and of a stiff
// mesh, which PreparePackageMaterial relies on.
const AnimationTexture* AnimationInstancingMgr::FindTexture(int index) const
{
    return index >= 0 && index < std::ssize(m_animationTextureList) ? &m_animationTextureList[index] : nullptr;
}

// The index may be stored, as caches do, because entries are only appended until Clear drops them
// together with the caches.
int AnimationInstancingMgr::FindTexture(std::string_view prototype) const
{
    const auto found = std::ranges::find(m_animationTextureList, prototype, &AnimationTexture::name);
    return found == m_animationTextureList.end() ? -1 : static_cast<int>(found - m_animationTextureList.begin());
}

void AnimationInstancingMgr::ImportAnimationTextureNew(const std::string& prototype, const AnimationTexture& textures)
{
    if (FindTexture(prototype) < 0)
        m_animationTextureList.emplace_back(textures).name = prototype;
}

void AnimationInstancingMgr::ImportAnimationTexture(const std::string& prototype, ByteReader& in)
{
    // For a known prototype nothing is read, and `in` stays where it was.
    if (FindTexture(prototype) < 0)
        ImportAnimationTextureNew(prototype, ReadTexture(in));
}

void AnimationInstancingMgr::AddMeshVertex(AnimationInstancing& instance, const AnimationInstancing& figure,
                                           std::string_view alias)
{
    const InstanceAnimationData& data = *figure.m_data;
    ImportAnimationTextureNew(data.prototype, data.animationTextureData);
    // -1 means that the figure draws its own meshes. Otherwise the whole mesh is bound to this one
    // bone row of the carrier, with that row's bind pose.
    const int row = &instance == &figure ? -1 : figure.GetBoneIndex(alias);
    instance.m_materialBlockList.clear();
    for (const CrowdLodInfo& level : instance.lodInfo) {
        // Each level gets an entry even if all its renderers fail, since Append uses the level as
        // the index.
        std::vector<MaterialBlock*>& blocks = instance.m_materialBlockList.emplace_back();
        auto add = [&](const CrowdMeshRendererInfo& info, auto unattached) {
            // Deferred, because only a new cache needs a bound mesh; later figures with the same
            // key reuse the first one's.
            auto bind = [&] {
                return row < 0 ? unattached() : BindAttachment(*info.sharedMesh, row, figure.BindPoseOf(row));
            };
            if (MaterialBlock* block = AddRenderer(instance, info, data.prototype, alias, bind))
                blocks.push_back(block);
        };
        for (const SkinnedMeshRendererInfo& info : level.skinnedMeshRenderer)
            add(info, [&] { return BindSkin(info, data.allBonesNameHash, figure.bonePerVertex()); });
        for (const CrowdMeshRendererInfo& info : level.meshRenderer)
            add(info, [&] { return info.sharedMesh; });
    }
    // With 2 levels, a level of 3 becomes 1. With none, the inner minimum is -1 and the outer
    // maximum makes it 0.
    instance.lodLevel = std::max(std::min(instance.lodLevel, int(instance.lodInfo.size()) - 1), 0);
}

// An invalid_argument, from the check below or from binding, costs only this renderer: the caller
// skips the null and goes on with the next. Other exceptions pass through.
MaterialBlock* AnimationInstancingMgr::AddRenderer(const AnimationInstancing& instance,
                                                   const CrowdMeshRendererInfo& info, const std::string& prototype,
                                                   std::string_view alias, const std::function<AssetRef<Mesh>()>& bind)
try {
    if (const char* missing = MissingPiece(info.sharedMesh.Get(), info.sharedMaterials))
        throw std::invalid_argument(std::string("a renderer lacks a ") + missing);
    // The bone's name is part of the key because the same mesh carried on two bones is bound
    // differently and needs two caches.
    const std::int32_t key = AddHashes(AddHashes(HashText(prototype), info.nameHashCode), HashText(alias));
    VertexCache* cache = FindVertexCache(key);
    if (!cache) {
        cache = &m_vertexCachePool.CreateVertexCache(key, bind());
        // A mesh that was not bound stays stiff.
        cache->boneTextureIndex = cache->mesh == info.sharedMesh ? -1 : FindTexture(prototype);
    }
    // Done for a found cache too, so the figure registered last decides the settings of all that
    // share it.
    instance.CopySettingsTo(*cache);
    // Has to be asked before CreateBlock, after which the block would be there in either case.
    // Only a new block's materials need their textures set.
    const bool isNew = !cache->instanceBlockList.contains(GetIdentify(info.sharedMaterials));
    // The inner search succeeds because AddMeshVertex has registered the prototype. The count
    // gives the block one package list for each bone texture.
    const std::size_t textures = FindTexture(FindTexture(prototype))->boneTexture.size();
    MaterialBlock& block = m_vertexCachePool.CreateBlock(*cache, info.sharedMaterials, textures);
    if (isNew)
        PreparePackageMaterial(*cache, block);
    return &block;
} catch (const std::invalid_argument& problem) {
    Log::Error(alias.empty() ? ToText(&instance) + ": " + problem.what() : "Can't find the VertexCache.");
    return nullptr;
}

void AnimationInstancingMgr::PreparePackageMaterial(const VertexCache& cache, MaterialBlock& block) const
{
    const AnimationTexture* textures = FindTexture(cache.boneTextureIndex);
    // A stiff mesh has no textures, so the loop doesn't start. List i gets texture i, which is why
    // Append picks the list by the animation's texture index.
    for (std::size_t i = 0; textures && i < std::min(block.packageList.size(), textures->boneTexture.size()); ++i) {
        const AssetRef<Texture2D>& texture = textures->boneTexture[i];
        if (!texture)
            continue;
        for (InstancingPackage& package : block.packageList[i].Packages()) {
            for (const AssetRef<Material>& material : package.material) {
                material->SetTexture("_boneTexture", texture);
                material->SetFloat("_boneTextureWidth", static_cast<float>(texture->Width()));
                material->SetFloat("_boneTextureHeight", static_cast<float>(texture->Height()));
                material->SetFloat("_boneTextureBlockWidth", static_cast<float>(textures->blockWidth));
                material->SetFloat("_boneTextureBlockHeight", static_cast<float>(textures->blockHeight));
            }
        }
    }
}

void AnimationInstancingMgr::RefreshMaterial()
{
    for (auto& [key, cache] : m_vertexCachePool.Caches()) {
        for (auto& [identity, block] : cache.instanceBlockList)
            PreparePackageMaterial(cache, block);
    }
}

void AnimationInstancingMgr::Late(float)
{
    ApplyBoneMatrix();
    Render();
}

void AnimationInstancingMgr::ApplyBoneMatrix()
{
    const std::optional<Vector3> cameraPosition = m_aniInstancingList.FollowMainCamera();
    // Without a main camera nothing advances and no package is filled in this frame.
    if (!cameraPosition)
        return;
    const float dt = Time::Delta();
    m_aniInstancingList.ForEachVisible<AnimationInstancing>([&](AnimationInstancing& instance) {
        instance.UpdateAnimation(dt);
        instance.MoveAttachments();
        if (!instance.m_parentInstance)
            Append(instance, instance, *cameraPosition, dt);
        else if (instance.IsPlaying())
            m_attached.push_back(&instance);
    });
    // Only now have all parents advanced, whichever came first in the list.
    for (AnimationInstancing* instance : m_attached) {
        // A carrier out of view has not advanced, so what it carries isn't drawn either, even if
        // that is in view itself.
        if (instance->m_parentInstance->visible)
            Append(*instance, *instance->m_parentInstance, *cameraPosition, dt);
    }
    m_attached.clear();
}

// `instance` supplies the place, the level of detail and the blocks; `figure` supplies the
// animation, colour and flash. For a figure that isn't carried both are the same object.
void AnimationInstancingMgr::Append(AnimationInstancing& instance, const AnimationInstancing& figure,
                                    const Vector3& cameraPosition, float dt)
{
    const AnimationInfo* current = figure.GetCurrentAnimationInfo();
    if (!current || instance.m_materialBlockList.empty())
        return;
    const Matrix& matrix = instance.Object().Transform().LocalToWorld();
    // Has to come before the loop below, which picks the blocks by the level set here.
    instance.UpdateLod(cameraPosition, matrix.Position(), instance.m_materialBlockList.size(), dt);

    // A draw has one bone texture: there is no fade out of another.
    const AnimationInfo* previous = figure.GetPreAnimationInfo();
    const bool hasPrevious = previous && previous->textureIndex == current->textureIndex;
    // Frames count from the start of the animation, and adding `animationIndex` places them in the
    // whole bake: frame 12.5 of an animation at 100 becomes 112.5. A previous frame of -1 stands
    // for no fade. The order has to match the names in the pool's rules: frameIndex,
    // preFrameIndex, transitionProgress, hitPower.
    const float numbers[] = {figure.m_curFrame + static_cast<float>(current->animationIndex),
                             hasPrevious ? figure.m_preAniFrame + static_cast<float>(previous->animationIndex) : -1,
                             figure.m_transitionProgress, figure._HitPower};
    for (MaterialBlock* block : instance.m_materialBlockList[instance.lodLevel]) {
        if (current->textureIndex >= std::ssize(block->packageList))
            continue;   // another asset has registered this prototype, with fewer textures
        InstancingPackage& package = block->packageList[current->textureIndex].Append(matrix);
        // The package has already counted this matrix: for its third figure the count is 3 and the
        // place 2. Colour and numbers must go to the same place as the matrix.
        const std::size_t place = package.instancingCount - 1;
        package.colors[place] = figure.mainColor;
        for (std::size_t i = 0; i < std::size(numbers); ++i)
            package.numbers[i][place] = numbers[i];
    }
}

void AnimationInstancingMgr::Render()
{
    m_vertexCachePool.Draw();
    // Empties the packages, or the next frame would add its figures to this one's.
    m_vertexCachePool.Reset();
}

void AnimationInstancingMgr::ApplyRootMotion(AnimationInstancing& instance)
{
    const AnimationInfo* info = instance.GetCurrentAnimationInfo();
    const auto frame = static_cast<std::size_t>(instance.CurFrame());
    // The frame is cut to a whole number, 7.9 to 7, and has to lie within both arrays; otherwise
    // the figure stays where it is.
    if (!info || !info->rootMotion || frame >= std::min(info->velocity.size(), info->angularVelocity.size()))
        return;
    // Velocities are per second: 1.5 over a frame of 0.02 s moves it by 0.03.
    instance.Transform().Translate(info->velocity[frame] * Time::Delta());
    instance.Transform().Rotate(info->angularVelocity[frame] * Time::Delta());
}

// The textures are registered even if the asset has no animations. The result points into the
// asset's own data, so it mustn't outlive them.
const InstanceAnimationInfo* AnimationManager::FindAnimationInfo(const InstanceAnimationData& data)
{
    if (AnimationInstancingMgr* manager = AnimationInstancingMgr::Instance())
        manager->ImportAnimationTextureNew(data.prototype, data.animationTextureData);
    return data.animationInfo ? &*data.animationInfo : nullptr;
}

}   // namespace world
