/*
 * Tests a circle against a rectangle or a sector that begins at the origin and opens along +y. A
 * sector splits into two cases by the direction of the circle's centre: within the opening the arc
 * decides, outside it the two straight edges do. Both cases come down to a distance compared with
 * `<=`, so bare contact counts.
 */
#include "skills/hits/skill_circle_intersect_judger.h"

#include "skills/hits/range_helper.h"

namespace skills {

bool SkillCircleIntersectJudger::IntersectWithRect(float r, float c, Vector2 circleCenter, float radius)
{
    // With `r` 4 and `c` 10, x runs from -2 to 2 and y from 0 to 10.
    return Rect{-r / 2, 0, r, c}.Touches(circleCenter, radius);
}

bool SkillCircleIntersectJudger::IntersectWithSector(float sectorRadius, float openAngle, Vector2 circleCenter,
                                                     float circleRadius)
{
    const float half = openAngle / 2;
    if (Angle(Vector2{0, 1}, circleCenter) <= half)
        return TwoCircleIsIntersect({}, sectorRadius, circleCenter, circleRadius);
    // The angle counts from +y, so the sine gives x. An opening of 90 and a radius of 10 put the
    // edge's end near (7.07, 7.07); the other edge mirrors x.
    const Vector2 edge = Vector2{std::sin(half * DegToRad), std::cos(half * DegToRad)} * sectorRadius;
    return SegAndCircleIsIntersect({}, edge, circleCenter, circleRadius) ||
           SegAndCircleIsIntersect({}, {-edge.x, edge.y}, circleCenter, circleRadius);
}

bool SkillCircleIntersectJudger::TwoCircleIsIntersect(Vector2 centerA, float radiusA, Vector2 centerB, float radiusB)
{
    return PointInCircle(centerA, centerB, radiusA + radiusB);
}

bool SkillCircleIntersectJudger::SegAndCircleIsIntersect(Vector2 segL, Vector2 segR, Vector2 circleCenter, float radius)
{
    return GetDisFromPointToSeg(circleCenter, segL, segR) <= radius;
}

bool SkillCircleIntersectJudger::PointInCircle(Vector2 point, Vector2 circleCenter, float radius)
{
    return Distance(point, circleCenter) <= radius;
}

float SkillCircleIntersectJudger::GetDisFromPointToSeg(Vector2 point, Vector2 segL, Vector2 segR)
{
    return std::sqrt(RangeHelper::SegmentPointSqrDistance(segL, segR - segL, point));
}

}   // namespace skills
