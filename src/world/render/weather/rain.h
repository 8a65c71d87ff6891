#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/meshes/mesh.h"

// Rain and its splashes are meshes of many particles, made beforehand; see rain.glsl for their layout. Each is a child
// object with a MeshRenderer, which takes its mesh from the manager on its parent.
namespace world {

using namespace engine;

/// What the managers of rain and splashes share.
class RainArea : public Component
{
public:
    static void Describe(ClassRecord<RainArea>& c);

    /// The meshes in turn; null when there is none.
    Mesh* GetPreGennedMesh();

    float areaSize = 40;   // the edge of one mesh, and the step of the splashes' grid
    std::vector<AssetRef<Mesh>> preGennedMeshes;
    Handle<GameObject> followTarget;

    // Only stored: how the meshes were made.
    int numberOfParticles;
    float flakeRandom = 0.1f;
    std::string basePath;

protected:
    RainArea(int particles, std::string path) : numberOfParticles(particles), basePath(std::move(path)) {}

private:
    std::size_t _preGennedIndex = 0;
};

/// Keeps the falling rain over its target. When enabled, it stacks the RainBoxes below it from the target's height up.
class RainManager final : public RainArea
{
public:
    static void Describe(ClassRecord<RainManager>& c);

    RainManager() : RainArea(300, "Assets/Models/Weather/RainFx") {}

    float areaHeight = 40;     // of one layer
    float fallingSpeed = 23;   // units a second

    // Only stored.
    Vector2 posOffset;
    float minYPosition = 0;
    float particleSize = 0.2f;

private:
    void Enabled() override;
    void Update(float dt) override;
};

/// One of two layers of rain. It falls, and jumps up by two heights when its top is below -40.
class RainBox final : public Component
{
public:
    static void Describe(ClassRecord<RainBox>&) {}

private:
    void Start() override;
    void Update(float dt) override;

    Handle<RainManager> manager;
    float cachedAreaHeight = 0;
};

/// Keeps nine areas of splashes in a grid of 3 by 3 around its target: rows along x, from -z to +z.
class RainSplashManager final : public RainArea
{
public:
    static void Describe(ClassRecord<RainSplashManager>& c);

    RainSplashManager() : RainArea(700, "Assets/Models/Weather/RainFx/") {}

    bool isUsedDynamicUpdate = true;   // off at the start: the areas stay where they are
    float flakeWidth = 0.4f;           // only stored

private:
    void Start() override;
    void Update(float dt) override;

    std::vector<Handle<engine::Transform>> _splashAreasTrans;
};

/// One area of splashes.
class RainsplashBox final : public Component
{
public:
    static void Describe(ClassRecord<RainsplashBox>&) {}

private:
    void Start() override;
};

}   // namespace world
