#pragma once

#include "native/navigation/obstacle.h"

#include <span>

class dtNavMesh;

namespace native {

/// The flags of every polygon.
inline constexpr std::uint16_t WalkableFlag = 1;

/// Whether the obstacle may cover a cell of the layer.
bool Touches(const Obstacle& obstacle, const TileLayer& layer);

/// Makes polygons of the layer's cells that no obstacle covers, and puts them into the mesh in place of those that it
/// had. `level` tells the layers of one tile apart, and `id` becomes the `userId` of the mesh's tile. Throws
/// std::runtime_error, and leaves the mesh as it is, when the cells are too intricate.
void BuildPolygons(const TileLayer& layer, int level, int id, std::span<const Obstacle> obstacles, dtNavMesh& mesh);

}   // namespace native
