#pragma once

#include "grid/model/grid_changes.h"
#include "grid/model/grid_settings.h"
#include "grid/model/region.h"
#include "grid/model/roughness_map.h"
#include "grid/terrain/terrain_wrapper.h"

namespace grid {

/// Lays the grid's object on its terrain, and converts between the grid's local space and the world.
class GridGround
{
public:
    /// The step, in local units, in which outlines feel for the ground.
    static constexpr double MIN_VERTEX_DISTANCE = 0.002;

    GridGround(Component& owner, GridSettings& settings, GridChanges& changes)
        : m_owner(owner), m_settings(settings), m_changes(changes)
    {}

    GameObject& Object() const { return m_owner.Object(); }
    /// The grid was destroyed, by a handler of one of its events.
    bool IsGone() const { return m_owner.IsDestroyed(); }
    /// Null when it lies on none.
    ITerrainWrapper* terrain() const { return m_terrain && m_terrain->gameObject() ? m_terrain.get() : nullptr; }

    // Binding.

    /// Makes the adapter for `terrainObject`, unless the present one serves.
    void BuildTerrainWrapper();
    void DropTerrainWrapper();
    /// Puts the grid's object below the terrain and fits it; without one it shows and can be hit by itself.
    void UpdateTerrainReference(bool reuseTerrainData, const TerrainUser& user);
    /// Once a frame: follows the terrain, the camera and the elevation. Nothing without a terrain or a camera.
    void FitToTerrain();
    /// The power of two at or below the value, plus 1; between 3 and 4097.
    static int GetFittedSizeForHeightmap(int value);

    /// Keeps regular hexagons regular, and derives `cellSize`.
    void ComputeGridScale();
    void SetScaleByCellSize();
    Placement GetPlacement() const { return {m_settings.gridCenter, m_settings.gridScale}; }

    // Measures.

    /// The length in the world of one local unit along x and y.
    Vector2 WorldScale() const;
    Vector3 terrainCenter() const;
    Bounds bounds() const;
    Rect GetRect(bool worldSpace) const;
    /// How far an outline may miss the ground, in the terrain's units.
    float maxRoughnessWorldSpace() const { return terrain() ? m_settings.gridRoughness * terrain()->size().y : 0; }
    /// Computed when it is first asked for.
    const RoughnessMap& Roughness();

    // From local space.

    /// The terrain's there; 0 without one.
    float HeightAt(Vector2 local) const;
    /// The point on the ground.
    Vector3 GetWorldSpacePosition(Vector2 local) const;
    Vector3 GetWorldSpacePositionForOuter(Vector2 local) const { return GetWorldSpacePosition(local); }
    /// The box between the points on the ground under two opposite corners.
    Bounds GetWorldSpaceBounds(const Rect& local) const;
    /// The vertex, in local space, of a line or surface at this height: moved along the normal by `gridNormalOffset`.
    Vector3 VertexAt(Vector2 local, float height) const;
    /// Keeps vertices between the altitude limits, where the settings ask for that.
    void ClampAltitudes(std::span<Vector3> vertices) const;

    /// Feels for the ground between two points in `steps` equal steps, and calls `cut(share of the way, height)` where a
    /// line must bend to follow it. Needs a terrain.
    template <class F>
    void FindBends(Vector2 from, Vector2 to, double steps, F cut) const;

    // From the world.

    /// Replaces a position by the local point under it. False when that lies beside the terrain.
    bool GetLocalHitFromWorldPosition(Vector3& position) const;
    /// The quick part of that: the terrain's local point, as far as its footprint is known. It holds only inside the unit
    /// square.
    Vector2 GuessLocalHit(const Vector3& position) const
    {
        return m_footprintVersion == Object().Transform().Version() ? m_footprint.LocalPoint(position) : Vector2{1, 1};
    }
    static bool IsInUnitSquare(Vector2 point) { return std::abs(point.x) <= 0.5f && std::abs(point.y) <= 0.5f; }
    /// Where a ray meets the grid's plane, in local space.
    std::optional<Vector3> RaycastPlane(const Ray& ray) const;

private:
    /// All that the last fit followed.
    struct Fit
    {
        Vector3 position;
        Vector3 scale;
        Vector3 parentScale;
        Vector3 camera;
        float cameraOffset = 0;
        Vector3 towardCamera;   // what these two have added to its place
    };

    void LeaveTerrain();
    bool HasMoved() const;
    Vector3 TowardCamera(bool isDue);

    Component& m_owner;
    GridSettings& m_settings;
    GridChanges& m_changes;
    std::unique_ptr<ITerrainWrapper> m_terrain;
    RoughnessMap m_roughness;
    bool m_roughnessIsStale = true;
    Fit m_lastFit;
    // Kept by the look-up until the next fit, or until the grid's object moves with the terrain.
    mutable TerrainFootprint m_footprint;
    mutable std::uint32_t m_footprintVersion = 0;   // of that object's transform
};

template <class F>
void GridGround::FindBends(Vector2 from, Vector2 to, double steps, F cut) const
{
    const int count = steps > 1 ? static_cast<int>(std::min(steps, 4096.0)) : 0;
    if (count < 2)
        return;
    ITerrainWrapper& ground = *terrain();
    const Matrix& toWorld = Object().Transform().LocalToWorld();
    const Vector3 start = toWorld.TransformPoint({from.x, from.y, 0});
    const Vector3 way = toWorld.TransformPoint({to.x, to.y, 0}) - start;
    const float tolerance = m_settings.gridRoughness * ground.size().y;

    float lastCutHeight = ground.SampleHeight(start), before = lastCutHeight;
    for (int i = 1, lastCut = 0; i <= count; ++i) {
        const float height = ground.SampleHeight(start + way * (float(i) / float(count)));
        if (std::abs(height - lastCutHeight) > tolerance) {
            if (lastCut != i - 1)
                cut(double(i - 1) / count, before);
            if (i < count)   // the end is a point anyway
                cut(double(i) / count, height);
            lastCut = i;
            lastCutHeight = height;
        }
        before = height;
    }
}

}   // namespace grid
