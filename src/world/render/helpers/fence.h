#pragma once

#include "engine/render/renderer.h"

namespace world {

using namespace engine;

class ECFenceingMesh
{
public:
    /// Makes the renderer's own mesh a closed wall through the points, from 1 unit below them to 2 above. Its texture
    /// repeats every 5 units. Nothing for fewer than two points.
    static void CreateMesh(MeshRenderer& renderer, std::span<const Vector3> points);
};

}   // namespace world
