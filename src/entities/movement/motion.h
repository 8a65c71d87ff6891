#pragma once

#include "entities/movement/recast_move.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/movement/placing.h"

// What all moves share: ground tests, catching up, and script arguments that must be finite.
namespace entities {

using namespace engine;
using foundation::ECUtility;
using foundation::Face;
using foundation::FloatExtension;
using foundation::Horizontal;
using foundation::Place;

/// The point at the height of the floor map.
inline Vector3 OnFloor(const Vector3& point)
{
    return {point.x, ECUtility::GetNavMeshHeightInQ7(point), point.z};
}
/// The point at the height of the terrain's colliders.
inline Vector3 OnTerrain(const Vector3& point)
{
    return {point.x, ECUtility::GetNavMeshHeight(point), point.z};
}
/// Whether the point, height included, lies on the navigation mesh.
inline bool IsWalkable(const Vector3& point)
{
    return RecastMove::is_valid_point(point);
}

/// A move that began in the past catches up in fixed steps, at most so many; what is left then is one step.
inline constexpr int MaxCatchUpSteps = 3600;

/// As a parameter of a script function: a number or vector; raises for infinity and not-a-number.
template <class T>
struct Finite
{
    T value;
    operator const T&() const { return value; }
};

}   // namespace entities

template <class T>
struct engine::Marshal<entities::Finite<T>>
{
    static constexpr ValueKind kind = Marshal<T>::kind;
    static entities::Finite<T> Read(Arguments& in, int position)
    {
        const T value = Marshal<T>::Read(in, position);
        if (!IsFinite(value))
            throw std::invalid_argument("a finite value was expected as argument " + std::to_string(position) + ", " +
                                        ToText(value) + " came");
        return {value};
    }
};
