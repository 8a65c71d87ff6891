#pragma once

#include "engine/maths/geometry.h"

#include <LinearMath/btTransform.h>

// Between our values and the library's. Its formulas hold in a left-handed world as they are.
namespace engine {

inline btVector3 ToBullet(const Vector3& v)
{
    return {v.x, v.y, v.z};
}

inline btTransform ToBullet(const Vector3& position, const Quaternion& rotation)
{
    const Quaternion q = rotation.Normalized();
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(position));
}

inline Vector3 FromBullet(const btVector3& v)
{
    return {v.x(), v.y(), v.z()};
}

inline Quaternion FromBullet(const btQuaternion& q)
{
    return {q.x(), q.y(), q.z(), q.w()};
}

/// Whether it is a number small enough to be squared and summed. Nothing else may reach the library.
inline bool IsSane(float value)
{
    return std::abs(value) < 1e9f;
}
inline bool IsSane(const Vector3& v)
{
    return IsSane(v.x) && IsSane(v.y) && IsSane(v.z);
}
inline bool IsSane(const Bounds& bounds)
{
    return IsSane(bounds.center) && IsSane(bounds.extents);
}
inline bool IsSane(const btTransform& pose)
{
    const btMatrix3x3& basis = pose.getBasis();
    return IsSane(FromBullet(pose.getOrigin())) && IsSane(FromBullet(basis[0] + basis[1] + basis[2]));
}

}   // namespace engine
