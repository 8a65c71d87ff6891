#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/geometry.h"
#include "grid/terrain/terrain_trigger.h"

#include <memory>

namespace engine {
class TerrainData;
}

namespace grid {

/// The rectangle that a terrain covers, seen from above.
struct TerrainFootprint
{
    Vector2 center{HUGE_VALF, HUGE_VALF};   // x and z in the world; by default it holds no point
    Vector2 perWidth{1, 0};                 // the direction of each side, divided by its length
    Vector2 perDepth{0, 1};

    /// Runs from -0.5 to 0.5 over the terrain.
    Vector2 LocalPoint(const Vector3& worldPosition) const
    {
        const float x = worldPosition.x - center.x, z = worldPosition.z - center.y;
        return {x * perWidth.x + z * perWidth.y, x * perDepth.x + z * perDepth.y};
    }
};

/// The grid's view of the terrain that it lies on. It may be asked after that is destroyed.
class ITerrainWrapper
{
public:
    virtual ~ITerrainWrapper() = default;

    /// Null once it is destroyed.
    virtual GameObject* gameObject() const = 0;
    template <class T>
    T* GetComponent() const
    {
        return gameObject() ? gameObject()->Get<T>() : nullptr;
    }

    Transform* transform() const { return gameObject() ? &gameObject()->Transform() : nullptr; }
    /// Of an engine terrain.
    virtual TerrainData* terrainData() const { return nullptr; }

    virtual bool supportsMultipleObjects() const = 0;
    virtual bool supportsCustomHeightmap() const = 0;
    virtual bool supportsPivot() const = 0;
    /// The place of the grid's centre, as parts of the terrain's width and depth. Only where that is supported.
    virtual void SetPivot(Vector2) {}

    /// Whether it is drawn.
    virtual bool enabled() const = 0;
    virtual void SetEnabled(bool enabled) = 0;
    virtual int heightmapMaximumLOD() const { return 0; }
    virtual void SetHeightmapMaximumLOD(int) {}

    /// After the terrain was moved or changed.
    virtual void Refresh() {}
    /// Frees what was read from the terrain.
    virtual void Dispose() {}
    /// Puts a TerrainTrigger and a collider on each of its objects.
    virtual void SetupTriggers(const TerrainUser& grid) = 0;

    /// In the world.
    virtual Bounds bounds() const = 0;
    virtual Vector3 size() const = 0;
    /// Where the grid's centre goes, in the space of the terrain's object.
    virtual Vector3 localCenter() const = 0;

    virtual int heightmapWidth() const = 0;
    virtual int heightmapHeight() const = 0;
    /// A block, row by row; empty unless it lies inside. An engine terrain gives parts of its height, a mesh world units.
    virtual std::vector<float> GetHeights(int xBase, int yBase, int width, int height) = 0;
    virtual void SetHeights(int /*xBase*/, int /*yBase*/, int /*width*/, std::span<const float> /*heights*/) {}
    /// Above the terrain's base, in the units of its object.
    virtual float SampleHeight(const Vector3& worldPosition) = 0;
    /// `x` and `y` run from 0 to 1 over the terrain.
    virtual Vector3 GetInterpolatedNormal(float x, float y) = 0;

    virtual bool Contains(const GameObject& object) const = 0;
    virtual TerrainFootprint Footprint() const = 0;
    /// x and y run from -0.5 to 0.5 over the terrain; z is 0.
    Vector3 GetLocalPoint(const Vector3& worldPosition) const
    {
        const Vector2 point = Footprint().LocalPoint(worldPosition);
        return {point.x, point.y, 0};
    }
};

class TerrainWrapperProvider
{
public:
    /// For an engine terrain on the object, else for the meshes on and below it whose names begin with `prefix`; an empty
    /// one becomes the first 5 characters of the first mesh's name. Null when there is neither. What lies on and below
    /// `grid` is no terrain.
    static std::unique_ptr<ITerrainWrapper> GetTerrainWrapper(GameObject* terrainObject, std::string& prefix,
                                                              int heightmapWidth, int heightmapHeight,
                                                              GameObject* grid = nullptr);
    /// The root when it has an engine terrain, else the first object with a mesh on or below it; may be null.
    static GameObject* GetSuitableTerrain(GameObject& root);
    static bool IsEngineTerrain(const GameObject& object);
};

}   // namespace grid
