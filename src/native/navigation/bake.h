#pragma once

#include "native/navigation/map_file.h"

// Makes a map's files out of its triangles; for tools. Both throw std::runtime_error for a mesh that is empty, too
// large, or has indices without a vertex.
namespace native {

/// Everything that can be walked on or stands in the way, in world coordinates. A triangle is ground when its corners
/// run clockwise seen from above.
struct GroundMesh
{
    std::vector<Point> vertices;
    std::vector<int> indices;   // three for each triangle
};

/// Where the walker of map_file.h can go: up slopes of 45 degrees, keeping its radius, give or take a cell,
/// from walls and edges.
MapFile BakeMap(const GroundMesh& mesh);

/// A floor-height file (world/scene/scene_terrain_height_mgr.h) with a sample every half unit: the lowest ground and,
/// when any lies over other ground, the highest as a second floor. 0 where there is none.
std::string BakeFloors(const GroundMesh& mesh);

}   // namespace native
