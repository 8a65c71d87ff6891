#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"

namespace grid {

using namespace engine;

/// How a texture lies on a surface.
struct TexturePlacement
{
    Vector2 scale{1, 1};
    Vector2 offset;
    float rotation = 0;   // degrees
    /// Scaled and turned about the surface's middle, not about the grid's.
    bool rotateInLocalSpace = false;

    bool operator==(const TexturePlacement&) const = default;
};

/// Triangles in the grid's local space, clockwise as seen from above.
struct SurfaceMesh
{
    std::vector<Vector3> points;
    std::vector<std::uint32_t> indices;
};

/// Makes the scene objects of the grid.
class Drawing
{
public:
    /// An empty object on its parent's layer, lifted off the ground by `lift`.
    static GameObject& CreateChild(std::string name, GameObject& parent, float lift = 0);
    /// Without shadows and probes.
    static MeshRenderer& AddRenderer(GameObject& object, AssetRef<Mesh> mesh, AssetRef<Material> material,
                                     int sortingOrder);

    /// The mesh gets texture coordinates when the material has a texture: 0 to 1 over `rect`, before the placement.
    static MeshRenderer& CreateSurface(std::string name, GameObject& parent, const SurfaceMesh& surface,
                                       AssetRef<Material> material, int sortingOrder, const Rect& rect = {},
                                       const TexturePlacement& placement = {});
    static AssetRef<Mesh> CreateMesh(const SurfaceMesh& surface);
    static void SetTextureCoordinates(Mesh& mesh, const Rect& rect, const TexturePlacement& placement);
    /// Multiplies the object's scale in x and y, so that `center` stays in place.
    static void ScaleSurface(GameObject* surface, Vector2 center, float scale);
    static Vector2 RotatePoint(Vector2 point, Vector2 center, float degrees);
};

}   // namespace grid
