/*
 * Collects matrices, and further values where the rules name them, into packages, and queues a
 * draw for each sub-mesh that has a material. Append writes to the open package; once that is
 * full, MakeRoom opens the next one or creates it. Draw goes through the packages in use, and
 * Reset sets their counts to zero but keeps arrays and materials for the next round. Lists read
 * the pool's rules through a pointer, so a new package size also works on lists that exist
 * already.
 */
#include "world/render/instancing/packages.h"

#include "engine/maths/hash.h"
#include "engine/render/shaders/surface_mode.h"

namespace world {

namespace {

constexpr std::string_view blendedEnding = "_alpha";

void SetInstancing(Material& material, bool useInstancing)
{
    material.instancing = useInstancing;
    material.SetKeyword("INSTANCING_ON", useInstancing);
}

void SetBlended(Material& material, bool isBlended)
{
    if (const Shader* shader = material.GetShader()) {
        std::string name = shader->Name();
        // An ending that is already there comes off first, so it can't be added twice:
        // "Leaf_alpha" becomes "Leaf", and "Leaf_alpha" again if blended. Where no such shader is
        // found the old one stays, but surface mode and tag change all the same.
        if (name.ends_with(blendedEnding))
            name.resize(name.size() - blendedEnding.size());
        if (AssetRef<Shader> other = Shader::Find(isBlended ? name.append(blendedEnding) : name))
            material.SetShader(std::move(other));
    }
    SetSurfaceMode(material, isBlended ? SurfaceMode::Transparent : SurfaceMode::Opaque);
    material.SetTag("RenderType", isBlended ? "Transparent" : "Opaque");
}

}   // namespace

void InstancingPackage::AddTransparent()
{
    if (++transparentCount == 1) {
        for (const AssetRef<Material>& each : material)
            SetBlended(*each, true);
    }
}

void InstancingPackage::RemoveTransparent()
{
    // A surplus call is ignored, so the count can't fall below zero and swallow the next
    // AddTransparent.
    if (transparentCount > 0 && --transparentCount == 0) {
        for (const AssetRef<Material>& each : material)
            SetBlended(*each, false);
    }
}

PackageList::PackageList(const PackageRules& rules, std::span<const AssetRef<Material>> materials) : m_rules(&rules)
{
    CreatePackage(materials);
}

void PackageList::CreatePackage(std::span<const AssetRef<Material>> materials)
{
    InstancingPackage package;
    for (const AssetRef<Material>& source : materials) {
        // Own copies let a package be blended, or take the values of a plain draw, without
        // changing the source or another package.
        Material& copy = *package.material.emplace_back(Make<Material>(*source));
        SetInstancing(copy, m_rules->useInstancing);
        copy.EnableKeyword("USE_CONSTANT_BUFFER");
        copy.DisableKeyword("USE_COMPUTE_BUFFER");
    }
    package.numbers.resize(m_rules->numbers.size());
    // Added once it is finished, because `materials` may view the first package of this very
    // vector. Growth can move the packages, so references that Append returned earlier may no
    // longer hold.
    m_packages.push_back(std::move(package));
}

void PackageList::MakeRoom()
{
    // Without instancing a package takes one instance, as DrawPlain reads just the front of each
    // array.
    const std::size_t size = m_rules->useInstancing ? m_rules->size : 1;
    if (!m_open || m_open->instancingCount >= size) {
        if (m_used == m_packages.size()) {
            CreatePackage(m_packages.front().material);
            // The copied materials may already be blended, and the count has to agree with them.
            m_packages.back().transparentCount = m_packages.front().transparentCount;
        }
        m_open = &m_packages[m_used++];
    }
    InstancingPackage& package = *m_open;
    if (package.instancingCount == package.worldMatrix.size()) {
        // With a first length of 64 and a size of 300 the arrays grow to 64, 128, 256 and then
        // 300.
        const std::size_t length = std::min(std::max(2 * package.instancingCount, m_rules->firstLength), size);
        package.worldMatrix.resize(length);
        package.colors.resize(m_rules->color ? length : 0);
        for (std::vector<float>& numbers : package.numbers)
            numbers.resize(length);
    }
    // The arrays can be longer than a size that was lowered since, so the smaller of the two is
    // the limit.
    m_room = std::min(package.worldMatrix.size(), size) - package.instancingCount;
}

void PackageList::Append(std::span<const Matrix> matrices, std::span<const Color> colors)
{
    for (std::size_t done = 0; done < matrices.size();) {
        if (m_room == 0)
            MakeRoom();
        // With both size and first length at 300, 700 matrices go as 300, 300 and 100, which
        // leaves room for 200. The rules must name a colour, since the colour arrays have no
        // length without one.
        const std::size_t count = std::min(m_room, matrices.size() - done);
        std::ranges::copy(matrices.subspan(done, count), &m_open->worldMatrix[m_open->instancingCount]);
        std::ranges::transform(colors.subspan(done, count), &m_open->colors[m_open->instancingCount], &Color::ToVector);
        m_open->instancingCount += count;
        m_room -= count;
        done += count;
    }
}

void PackageList::Reset()
{
    for (InstancingPackage& package : Packages().first(m_used))
        package.instancingCount = 0;
    // No open package and no room send the next Append to MakeRoom, which begins again with the
    // first package.
    m_open = nullptr;
    m_room = m_used = 0;
}

void PackageList::Draw(Mesh& mesh, DrawOptions options, PropertyBlock& properties)
{
    options.properties = &properties;
    for (InstancingPackage& package : Packages().first(m_used)) {
        if (!m_rules->useInstancing) {
            DrawPlain(mesh, package);
            continue;
        }
        const std::size_t count = package.instancingCount;
        if (m_rules->color)
            properties.SetVectorArray(*m_rules->color, std::span(package.colors).first(count));
        for (std::size_t i = 0; i < package.numbers.size(); ++i)
            properties.SetFloatArray(m_rules->numbers[i], std::span(package.numbers[i]).first(count));
        // Materials beyond the last sub-mesh, or sub-meshes beyond the last material, are passed
        // over.
        for (std::size_t s = 0; s < std::min(package.material.size(), mesh.SubMeshes().size()); ++s) {
            Material& material = *package.material[s];
            // The package may have been created while the rules had instancing off.
            if (!material.instancing)
                SetInstancing(material, true);
            DrawQueue::Instanced(mesh, int(s), material, std::span(package.worldMatrix).first(count), options);
        }
    }
}

void PackageList::DrawPlain(Mesh& mesh, InstancingPackage& package) const
{
    for (std::size_t s = 0; s < std::min(package.material.size(), mesh.SubMeshes().size()); ++s) {
        Material& material = *package.material[s];
        // The values can go into the material itself, because the package has its own copy and a
        // single instance.
        if (m_rules->color)
            material.SetVector(*m_rules->color, package.colors.front());
        for (std::size_t i = 0; i < package.numbers.size(); ++i)
            material.SetFloat(m_rules->numbers[i], package.numbers[i].front());
        DrawQueue::Plain(mesh, int(s), material, package.worldMatrix.front());
    }
}

VertexCache* VertexCachePool::FindVertexCache(std::int32_t nameCode)
{
    const auto found = m_caches.find(nameCode);
    return found == m_caches.end() ? nullptr : &found->second;
}

VertexCache& VertexCachePool::CreateVertexCache(std::int32_t nameCode, AssetRef<Mesh> mesh)
{
    // A map's elements stay in place when others are added, so callers can keep this address until
    // the pool is cleared.
    VertexCache& cache = m_caches[nameCode];
    if (!cache.mesh)
        cache.mesh = std::move(mesh);
    return cache;
}

MaterialBlock& VertexCachePool::CreateBlock(VertexCache& cache, std::span<const AssetRef<Material>> materials,
                                            std::size_t lists)
{
    MaterialBlock& block = cache.instanceBlockList[GetIdentify(materials)];
    // Growing can move the lists that are already there, so a block should get its full number
    // before their addresses are kept.
    while (block.packageList.size() < lists)
        block.packageList.emplace_back(rules, materials);
    return block;
}

void VertexCachePool::Draw()
{
    for (auto& [nameCode, cache] : m_caches) {
        if (!cache.mesh)
            continue;
        // The mask keeps the layer within 0 to 31, so 33 becomes 1. On, TwoSided and ShadowsOnly
        // all count as casting.
        const DrawOptions options{.layer = cache.layer & 31,
                                  .castsShadows = cache.shadowcastingMode != ShadowCastingMode::Off,
                                  .receivesShadows = cache.receiveShadow};
        for (auto& [identity, block] : cache.instanceBlockList) {
            for (PackageList& list : block.packageList)
                list.Draw(*cache.mesh, options, m_propertyBlock);
        }
    }
}

void VertexCachePool::Reset()
{
    for (auto& [nameCode, cache] : m_caches) {
        for (auto& [identity, block] : cache.instanceBlockList)
            std::ranges::for_each(block.packageList, &PackageList::Reset);
    }
}

std::int32_t GetIdentify(std::span<const AssetRef<Material>> materials)
{
    std::int32_t sum = 0;
    // A sum doesn't depend on order: hashes 5 and 7 give 12 either way, so the same materials in
    // another order find the same block.
    for (const AssetRef<Material>& material : materials)
        sum = AddHashes(sum, HashText(material->Name()));
    return sum;
}

const char* MissingPiece(const Mesh* mesh, std::span<const AssetRef<Material>> materials)
{
    if (!mesh)
        return "mesh";
    // The test holds for an empty set as well, which is why emptiness is asked for separately.
    const bool hasAll = std::ranges::all_of(materials, [](const AssetRef<Material>& each) { return bool(each); });
    return hasAll && !materials.empty() ? nullptr : "material";
}

}   // namespace world
