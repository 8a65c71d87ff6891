#pragma once

#include "native/navigation/map_file.h"

#include <algorithm>
#include <cmath>

namespace native {

/// Something that stands in the way for a while: a box along the axes, or the upright cylinder inside such a box.
struct Obstacle
{
    enum Shape : std::int32_t
    {
        Box,
        Cylinder
    };

    /// From any two opposite corners.
    static Obstacle MakeBox(const float* a, const float* b)
    {
        Obstacle box;
        for (int i = 0; i < 3; ++i) {
            box.min[i] = a[i] < b[i] ? a[i] : b[i];
            box.max[i] = a[i] < b[i] ? b[i] : a[i];
        }
        return box;
    }
    static Obstacle MakeCylinder(const float* foot, float radius, float height)
    {
        return {Cylinder,
                {foot[0] - radius, foot[1], foot[2] - radius},
                {foot[0] + radius, foot[1] + height, foot[2] + radius}};
    }

    /// False for sizes that are negative or no numbers.
    bool IsSound() const
    {
        for (int i = 0; i < 3; ++i) {
            if (!std::isfinite(max[i] - min[i]) || max[i] < min[i])
                return false;
        }
        return shape == Box || shape == Cylinder;
    }

    float Middle(int axis) const { return min[axis] / 2 + max[axis] / 2; }

    bool Overlaps(const Point& boxMin, const Point& boxMax) const
    {
        for (int i = 0; i < 3; ++i) {
            if (!(boxMin[i] <= max[i] && boxMax[i] >= min[i]))
                return false;
        }
        if (shape == Box)
            return true;
        auto gap = [&](int axis) { return std::max({boxMin[axis] - Middle(axis), Middle(axis) - boxMax[axis], 0.0f}); };
        return std::hypot(gap(0), gap(2)) <= (max[0] - min[0]) / 2;
    }

    Shape shape = Box;
    Point min{};
    Point max{};
};

}   // namespace native
