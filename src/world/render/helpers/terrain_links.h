#pragma once

#include "engine/terrain/terrain.h"

namespace world {

using namespace engine;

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

}   // namespace world
