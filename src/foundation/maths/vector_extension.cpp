/*
 * Forwards the turning and yaw helpers to ECUtility, which keeps that dependency out of the
 * header.
 */
#include "foundation/maths/vector_extension.h"

#include "foundation/movement/ec_utility.h"

namespace foundation {

bool Vector3Extension::IsClockwiseTo(const Vector3& a, const Vector3& b)
{
    return ECUtility::Clockwise(a, b);
}

bool Vector3Extension::IsClockwiseTo(Vector2 a, Vector2 b)
{
    return ECUtility::Clockwise(a, b);
}

Vector3 Vector3Extension::FloatToAngle(float angle)
{
    return ECUtility::FloatToAngle(angle);
}

float Vector3Extension::AngleToFloat(const Vector3& dir)
{
    // Height is dropped first, because the callee would let it widen the angle.
    return ECUtility::AngleToFloat(RemoveY(dir));
}

}   // namespace foundation
