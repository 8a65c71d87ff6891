#pragma once

#include "skills/authoring/sandbox/records.h"
#include "skills/hits/range_helper.h"

namespace skills::sandbox {

/// A shape of the design tables at a place in the world.
struct SkillRange
{
    /// A shape that isn't known holds nothing.
    bool Holds(const Vector3& point) const
    {
        switch (shape) {
        case EAreaType::EAreaType_Rect:
            return RangeHelper::PointInRect(base, forward, offset, offsetAngle, para1, para2, point);
        case EAreaType::EAreaType_Circle:
            return RangeHelper::PointInCircle(base, forward, offset, offsetAngle, para1, point);
        case EAreaType::EAreaType_Fan:
            return RangeHelper::PointInFan(base, forward, offset, offsetAngle, para1, para2, point);
        default:
            return false;
        }
    }

    EAreaType shape;
    float para1;
    float para2;
    Vector3 base;
    Vector3 forward;
    Vector3 offset{};
    float offsetAngle = 0;   // degrees
};

}   // namespace skills::sandbox
