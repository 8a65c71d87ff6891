#pragma once

#include "engine/maths/vector.h"

#include <limits>
#include <optional>
#include <span>
#include <vector>

// What the services for movement (ec_utility.h) ask of their neighbours. Who has floors, colliders or a navigation
// mesh derives from the class for it and hands itself over: `ECUtility::SetNavigation(&mesh)`. The classes as they are
// answer for a world that has none.
namespace foundation {

using namespace engine;

/// One floor of a map: a grid of heights over the ground.
class Floor
{
public:
    Vector2 initPos;                     // world x and z of the first sample
    Vector2 gridSize = Vector2::One();   // from one sample to the next, along x and along z
    int widthLength = 1;                 // samples along x
    int heightLength = 1;                // samples along z

    /// The height of column i, row j has the index i * heightLength + j. 0 for an index without a sample.
    virtual float GetContentAt(int index) const = 0;
    /// The same heights where they are kept as floats, for look-ups without a call; else empty.
    std::span<const float> plainHeights;

protected:
    ~Floor() = default;
};

/// The floors of a map, from the lowest upwards.
using FloorMap = std::vector<const Floor*>;

/// The colliders that things stand on, as somebody finds them who looks straight down.
class GroundColliders
{
public:
    virtual ~GroundColliders() = default;

    /// Height of the first collider of the layer "Terrain" below the point; nothing when there is none within reach.
    virtual std::optional<float> TerrainBelow(const Vector3& /*from*/, float /*reach*/) const { return {}; }
    /// Height at which a ball that falls from there first touches a collider of these layers; a ray for radius 0.
    virtual std::optional<float> SupportBelow(const Vector3& /*from*/, float /*radius*/, float /*reach*/,
                                              int /*layerMask*/) const
    {
        return {};
    }
};

/// The navigation library's view of the current map.
class Navigation
{
public:
    virtual ~Navigation() = default;

    /// Whether the point lies on the walkable mesh.
    virtual bool is_valid_point(float /*x*/, float /*y*/, float /*z*/) const { return true; }
    /// `pos`: where the straight walk from `start` to `end` leaves the mesh, else its end. `normal`: that of the wall
    /// which stops it, of length 1; zero when none does.
    virtual void raynormaltest(const Vector3& /*start*/, const Vector3& end, Vector3& pos, Vector3& normal) const
    {
        pos = end;
        normal = {};
    }
    /// The walkability bitmap at a world position: whether it is free.
    virtual bool exp_GetPixel(float /*x*/, float /*z*/) const { return true; }
};

/// What grounding must know of an entity. The entity component derives from it.
class GroundedEntity
{
public:
    bool IsBoss = false;   // has its own limit of height above the floor

    /// Whether a charge moves it, which has heights of its own.
    virtual bool IsCharging() const { return false; }
    /// Height of the floor that it was last over, while it is in the air; else `AnyFloor`.
    virtual float LastFloor() const { return AnyFloor; }

    static constexpr float AnyFloor = std::numeric_limits<float>::infinity();

protected:
    ~GroundedEntity() = default;
};

enum class ShapeType
{
    Circle = 0,
    Rect = 1
};

/// The ground that a unit covers, around its position. The unit collider derives from it.
struct UnitShape
{
    ShapeType shapeType = ShapeType::Circle;
    float radius = 0;   // of a circle
    float length = 0;   // of a rectangle, along the unit's forward axis
    float width = 0;    // of a rectangle, along its right axis
};

}   // namespace foundation
