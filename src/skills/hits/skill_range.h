#pragma once

#include "skills/hits/range_helper.h"

namespace skills {

/// The shapes of ranges as scripts, stored objects and the design tables number them, each with its two parameters.
enum class EAreaType
{
    EAreaType_None,
    EAreaType_Rect,     // width, length
    EAreaType_Circle,   // radius
    EAreaType_Fan       // radius, opening in degrees
};

/// A range whose shape is told by number. RangeHelper says how it lies.
struct SkillRange
{
    /// A target with a radius counts as a circle. A shape that isn't known holds nothing.
    /// Given `drawnOn`, the test of a point draws the range there.
    bool Holds(const Vector3& target, float targetRadius = 0, Transform* drawnOn = nullptr) const;

    EAreaType shape;
    float para1;
    float para2;
    Vector3 base;
    Vector3 forward;
    Vector3 offset{};
    float offsetAngle = 0;   // degrees
};

}   // namespace skills
