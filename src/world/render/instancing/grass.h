#pragma once

#include "engine/core/classes/marshal_matrix.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/mesh.h"

namespace world {

using namespace engine;

/// One instanced draw of authored matrices, in every frame. The material needs `instancing`.
class GrassInstancing final : public Component
{
public:
    static void Describe(ClassRecord<GrassInstancing>& c);

    AssetRef<Mesh> mesh;   // its first sub-mesh
    AssetRef<Material> material;
    int layer = 0;
    std::vector<Matrix> matrix4X4s;
    int count = 0;   // of the matrices, from the first on
    bool initialized = false;

private:
    void Update(float dt) override;

    bool m_hasComplained = false;
};

/// Where a map tool has planted grass. The client doesn't read it.
class SceneGrassConfigData final : public Asset
{
public:
    struct Node
    {
        static void Describe(ClassRecord<Node>& c);

        float x = 0;
        float y = 0;
        int grass_id = 0;
    };

    static void Describe(ClassRecord<SceneGrassConfigData>& c);

    float gridSize = 0.5f;
    std::vector<Node> listOfGrassPoint;
};

/// Keeps what "SetZFSeeker" is told. It draws nothing: trees and grass come from a Seeker.
class FoliageSeeker final : public Component
{
public:
    static void Describe(ClassRecord<FoliageSeeker>& c);

    Handle<Camera> camera;
    float treesCheckDistance = 0;
    float seekingDistance = 0;
    float grassCheckDistance = 0;
    bool attackTrees = false;
    bool receiveGrass = false;
};

}   // namespace world
