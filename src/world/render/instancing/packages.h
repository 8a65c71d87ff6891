#pragma once

#include "engine/render/instancing/draw_queue.h"

#include <map>

// What props, trees and crowds are drawn through.
//
//     VertexCachePool    all of one manager, by the hash of a name
//       VertexCache      one mesh
//         MaterialBlock  one set of materials on it
//           PackageList  one bone texture; props and trees have a single list
//             InstancingPackage   one draw call for each sub-mesh
//
// An instance looks its blocks up once and keeps their addresses, which hold until the pool is cleared. Packages, their
// arrays and their materials are used again in every frame, and only added when a frame needs more.
namespace world {

using namespace engine;

/// The numbers are stored in files.
enum class ShadowCastingMode
{
    Off = 0,
    On = 1,
    TwoSided = 2,
    ShadowsOnly = 3
};

/// What all packages of a pool have in common.
struct PackageRules
{
    static constexpr int MaxInstancingSizePerPackage = 1023;
    /// Brings a package's size into 1 to 1023.
    static std::size_t ValidSize(int size) { return std::clamp(size, 1, MaxInstancingSizePerPackage); }

    std::size_t size = MaxInstancingSizePerPackage;   // instances
    std::size_t firstLength = size;                   // of a new package's arrays, which double up to `size`
    bool useInstancing = true;                        // off: a plain draw for each instance, on layer 0

    // The shader's values for each instance.
    std::optional<ShaderName> color{};
    std::vector<ShaderName> numbers{};
};

struct InstancingPackage
{
    /// Switches the materials to their blended shader ("NAME_alpha", where there is one) for as long as there were more
    /// calls of the first than of the second.
    void AddTransparent();
    void RemoveTransparent();

    std::vector<AssetRef<Material>> material;   // its own copies, by sub-mesh
    std::size_t instancingCount = 0;
    int transparentCount = 0;

    // By instance; all of one length, or empty where the rules name none.
    std::vector<Matrix> worldMatrix;
    std::vector<Vector4> colors;
    std::vector<std::vector<float>> numbers;   // in the order of the rules
};

class PackageList
{
public:
    PackageList(const PackageRules& rules, std::span<const AssetRef<Material>> materials);

    /// Returns the package that it went to, as the last instance there.
    InstancingPackage& Append(const Matrix& matrix)
    {
        if (m_room == 0)
            MakeRoom();
        --m_room;
        m_open->worldMatrix[m_open->instancingCount++] = matrix;
        return *m_open;
    }
    /// A colour for each matrix.
    void Append(std::span<const Matrix> matrices, std::span<const Color> colors);
    /// Forgets the instances.
    void Reset();
    void Draw(Mesh& mesh, DrawOptions options, PropertyBlock& properties);

    /// One at least. Further ones get copies of the first one's materials.
    std::span<InstancingPackage> Packages() { return m_packages; }

private:
    void CreatePackage(std::span<const AssetRef<Material>> materials);
    void MakeRoom();
    void DrawPlain(Mesh& mesh, InstancingPackage& package) const;

    InstancingPackage* m_open = nullptr;   // the last one in use
    std::size_t m_room = 0;                // in its arrays
    std::size_t m_used = 0;                // packages
    const PackageRules* m_rules;
    std::vector<InstancingPackage> m_packages;
};

struct MaterialBlock
{
    std::vector<PackageList> packageList;
};

struct VertexCache
{
    AssetRef<Mesh> mesh;
    std::map<std::int32_t, MaterialBlock> instanceBlockList{};   // by GetIdentify
    int boneTextureIndex = -1;                                   // of crowds, in their manager's list

    ShadowCastingMode shadowcastingMode = ShadowCastingMode::Off;
    bool receiveShadow = false;
    int layer = 0;
};

/// Where one renderer of an instance goes.
struct CacheBlock
{
    VertexCache* cache = nullptr;
    MaterialBlock* block = nullptr;
};

class VertexCachePool
{
public:
    explicit VertexCachePool(PackageRules rules) : rules(std::move(rules)) {}
    VertexCachePool(const VertexCachePool&) = delete;

    /// Null when there is none.
    VertexCache* FindVertexCache(std::int32_t nameCode);
    /// Returns the cache of that code; only a new one takes `mesh`.
    VertexCache& CreateVertexCache(std::int32_t nameCode, AssetRef<Mesh> mesh);
    /// Returns the cache's block for these materials, none of which is null; a new one has so many lists.
    MaterialBlock& CreateBlock(VertexCache& cache, std::span<const AssetRef<Material>> materials,
                               std::size_t lists = 1);

    /// Queues the draws of this frame. The instances stay.
    void Draw();
    /// Forgets the instances.
    void Reset();
    /// Forgets the caches.
    void Clear() { m_caches.clear(); }

    std::map<std::int32_t, VertexCache>& Caches() { return m_caches; }

    PackageRules rules;

private:
    std::map<std::int32_t, VertexCache> m_caches;
    PropertyBlock m_propertyBlock;   // a draw copies it
};

/// With wrap-around.
constexpr std::int32_t AddHashes(std::int32_t a, std::int32_t b)
{
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
}

/// The identity of a set of materials: the sum of the hashes of their names.
std::int32_t GetIdentify(std::span<const AssetRef<Material>> materials);

/// "mesh" or "material"; null when a renderer has all that it takes to be drawn.
const char* MissingPiece(const Mesh* mesh, std::span<const AssetRef<Material>> materials);

}   // namespace world
