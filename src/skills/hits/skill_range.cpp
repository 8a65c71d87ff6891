/*
 * Picks the RangeHelper test that fits the range's shape and the target's kind, and passes the
 * stored parameters on. `drawnOn` goes only to the point tests, since the circle tests draw only
 * with a second transform.
 */
#include "skills/hits/skill_range.h"

namespace skills {

bool SkillRange::Holds(const Vector3& target, float targetRadius, Transform* drawnOn) const
{
    using R = RangeHelper;
    const bool isCircle = targetRadius > 0;
    switch (shape) {
    case EAreaType::EAreaType_Rect:
        return isCircle ? R::CircleInRect(base, forward, offset, offsetAngle, para1, para2, target, targetRadius)
                        : R::PointInRect(base, forward, offset, offsetAngle, para1, para2, target, drawnOn);
    case EAreaType::EAreaType_Circle:
        return isCircle ? R::CircleInCircle(base, forward, offset, offsetAngle, para1, target, targetRadius)
                        : R::PointInCircle(base, forward, offset, offsetAngle, para1, target, drawnOn);
    case EAreaType::EAreaType_Fan:
        // Here the target's radius comes before the opening. Both are floats, so the compiler
        // won't notice a swap.
        return isCircle ? R::CircleInFan(base, forward, offset, offsetAngle, para1, targetRadius, para2, target)
                        : R::PointInFan(base, forward, offset, offsetAngle, para1, para2, target, drawnOn);
    default:
        return false;
    }
}

}   // namespace skills
