/*
 * Decides how an object can serve as terrain. An engine Terrain component on the object itself
 * wins; otherwise the meshes found by MeshTerrainWrapper::MeshesBelow make it a mesh terrain.
 * GetSuitableTerrain follows the same order.
 */
#include "grid/terrain/terrain_wrapper.h"

#include "grid/geometry/misc.h"
#include "grid/terrain/mesh_terrain_wrapper.h"
#include "grid/terrain/ozmic_terrain_wrapper.h"

namespace grid {

std::unique_ptr<ITerrainWrapper> TerrainWrapperProvider::GetTerrainWrapper(GameObject* terrainObject,
                                                                           std::string& prefix, int heightmapWidth,
                                                                           int heightmapHeight, GameObject* grid)
{
    if (!terrainObject)
        return nullptr;
    if (auto* terrain = terrainObject->Get<Terrain>())
        return std::make_unique<OzmicTerrainWrapper>(*terrain);
    const std::vector<MeshRenderer*> meshes = MeshTerrainWrapper::MeshesBelow(*terrainObject, grid);
    if (meshes.empty())
        return nullptr;
    // `prefix` is the caller's string, so the name chosen here is there again on its next call. A
    // first mesh "Ground_01" gives "Groun". Without meshes the string stays as it was.
    if (prefix.empty())
        prefix = StringExtensions::Truncate(meshes.front()->Object().Name(), 5);
    return std::make_unique<MeshTerrainWrapper>(*terrainObject, prefix, heightmapWidth, heightmapHeight, grid);
}

GameObject* TerrainWrapperProvider::GetSuitableTerrain(GameObject& root)
{
    if (IsEngineTerrain(root))
        return &root;
    const std::vector<MeshRenderer*> meshes = MeshTerrainWrapper::MeshesBelow(root, nullptr);
    return meshes.empty() ? nullptr : &meshes.front()->Object();
}

bool TerrainWrapperProvider::IsEngineTerrain(const GameObject& object)
{
    return object.Get<Terrain>() != nullptr;
}

}   // namespace grid
