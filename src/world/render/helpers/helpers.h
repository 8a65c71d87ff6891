#pragma once

#include "engine/render/renderer.h"
#include "engine/terrain/terrain.h"
#include "script/script_registry.h"

namespace world {

using namespace engine;

class ECFenceingMesh
{
public:
    /// Makes the renderer's own mesh a closed wall through the points, from 1 unit below them to 2 above. Its texture
    /// repeats every 5 units. Nothing for fewer than two points.
    static void CreateMesh(MeshRenderer& renderer, std::span<const Vector3> points);
};

/// Links the terrain on its object with its neighbours, at its start.
class TerrainMger final : public Component
{
public:
    static void Describe(ClassRecord<TerrainMger>& c);

    Handle<Terrain> terrainLeft;
    Handle<Terrain> terrainTop;
    Handle<Terrain> terrainRight;
    Handle<Terrain> terrainBottom;

private:
    void Start() override;
};

void DescribeSceneryHelpers(script::ScriptRegistry& r);

}   // namespace world
