/*
 * Hands four neighbour links to the terrain on the same object, once, when the component starts.
 */
#include "world/render/helpers/terrain_links.h"

namespace world {

void TerrainMger::Describe(ClassRecord<TerrainMger>& c)
{
    c.Field("terrainLeft", &TerrainMger::terrainLeft);
    c.Field("terrainTop", &TerrainMger::terrainTop);
    c.Field("terrainRight", &TerrainMger::terrainRight);
    c.Field("terrainBottom", &TerrainMger::terrainBottom);
}

void TerrainMger::Start()
{
    auto* terrain = Object().Get<Terrain>();
    if (!terrain)
        return;
    // All four are overwritten, so a link left empty here clears the terrain's own; later changes
    // to these fields don't reach it.
    terrain->leftNeighbor = terrainLeft;
    terrain->topNeighbor = terrainTop;
    terrain->rightNeighbor = terrainRight;
    terrain->bottomNeighbor = terrainBottom;
}

}   // namespace world
