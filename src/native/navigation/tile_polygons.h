#pragma once

#include "native/navigation/obstacle.h"

#include <recastnavigation/DetourAlloc.h>

#include <memory>
#include <span>

class dtNavMesh;

namespace native {

/// The flags of every polygon.
inline constexpr std::uint16_t WalkableFlag = 1;

/// Whether the obstacle may cover a cell of the layer.
bool Touches(const Obstacle& obstacle, const TileLayer& layer);

/// The polygons of one layer, as the mesh keeps them.
struct TileData
{
    std::unique_ptr<unsigned char, decltype(&dtFree)> bytes{nullptr, dtFree};   // null where nobody can walk
    int size = 0;
};

// Both throw std::runtime_error when the cells are too intricate.

/// Makes polygons of the layer's cells that no obstacle covers; any thread may do so. `level` tells the layers of one
/// tile apart, and `id` becomes the `userId` of the mesh's tile.
TileData MakeTile(const TileLayer& layer, int level, int id, std::span<const Obstacle> obstacles);

/// Puts them into the mesh in place of those that the layer had. When it throws, the mesh stays as it is.
void PutTile(const TileLayer& layer, int level, TileData tile, dtNavMesh& mesh);

}   // namespace native
