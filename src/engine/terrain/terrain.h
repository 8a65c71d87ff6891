#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/physics/colliders.h"
#include "engine/render/cameras/patched_surface.h"
#include "engine/terrain/terrain_data.h"

namespace engine {

/// Draws a TerrainData on its object's layer. The object's position is the low corner; rotation and scale don't count.
///
/// It is no Renderer and adds no objects. Projectors and replacement shaders draw on it as on an opaque renderer.
/// `material`, `lightmap` and `lightmapPlacement` are those of PatchedSurface; texture coordinates run from 0 to 1.
class Terrain final : public Component, public PatchedSurface
{
public:
    static void Describe(ClassRecord<Terrain>& c);

    /// The first enabled one; null when there is none.
    static Terrain* Active();

    /// Null: nothing is drawn.
    TerrainData* Data() const { return m_data.Get(); }
    void SetData(AssetRef<TerrainData> data);

    /// The height of the finest surface at a point of the world, above the terrain's own position. Beyond an edge it is
    /// that of the edge; 0 without data. For many points in a row, `Data()->Field().HeightAt` saves the look-ups.
    float SampleHeight(const Vector3& point) const
    {
        const TerrainData* data = Data();
        if (!data)
            return 0;
        const Vector3 corner = Object().Position();
        return data->Field().HeightAt(point.x - corner.x, point.z - corner.z);
    }

    bool drawHeightmap = true;
    bool drawTrees = true;   // kept for scripts; it has no trees of its own
    float pixelError = 5;    // how far the drawn surface may be from the true one, in pixels
    int maximumLod = 0;      // the finest level that is drawn; level n has every 2^n-th height

    /// Terrains of the same size that touch it at -x, +z, +x and -z, with the same heights along that edge. No cracks
    /// open between two that name each other.
    Handle<Terrain> leftNeighbor;
    Handle<Terrain> topNeighbor;
    Handle<Terrain> rightNeighbor;
    Handle<Terrain> bottomNeighbor;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void CollectPatches(const PatchView& view, std::vector<Patch>& patches) const override;

    AssetRef<TerrainData> m_data;
};

/// The surface of the Terrain on its object, whether that is enabled or not; like a mesh, it has no inside. A hit's
/// `textureCoordinate` runs from 0 to 1 over the terrain.
class TerrainCollider final : public Collider
{
public:
    static void Describe(ClassRecord<TerrainCollider>& c);

    /// Tells the colliders that have this data, or whose terrain has just been given it, of a change.
    static void Refresh(const TerrainData* data);

    engine::Bounds Bounds() const override;
    Vector3 WorldCenter() const override;
    Quaternion WorldRotation() const override { return Quaternion::Identity(); }

private:
    void Created() override;
    void Destroyed() override;
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const override;
    std::shared_ptr<btCollisionShape> MakeShape() const override;
    const TerrainData* Data() const;
};

void DescribeTerrain(Registry& registry);

}   // namespace engine
