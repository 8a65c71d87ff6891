#pragma once

#include "engine/maths/vector.h"

namespace skills {

using namespace engine;

/// Whether a circle touches a range, in the range's own plane: it starts at the origin and extends along +y.
struct SkillCircleIntersectJudger
{
    /// The rectangle is `r` wide and `c` long.
    static bool IntersectWithRect(float r, float c, Vector2 circleCenter, float radius);
    /// `openAngle`: the whole opening, in degrees.
    static bool IntersectWithSector(float sectorRadius, float openAngle, Vector2 circleCenter, float circleRadius);
    static bool TwoCircleIsIntersect(Vector2 centerA, float radiusA, Vector2 centerB, float radiusB);
    static bool SegAndCircleIsIntersect(Vector2 segL, Vector2 segR, Vector2 circleCenter, float radius);
    static bool PointInCircle(Vector2 point, Vector2 circleCenter, float radius);
    static float GetDisFromPointToSeg(Vector2 point, Vector2 segL, Vector2 segR);
};

}   // namespace skills
