#pragma once

#include "engine/render/facing/quad_corner.h"

#include <span>
#include <vector>

namespace engine {

/// Width and colour change evenly along a ribbon's length, from its first point to its last.
struct RibbonLook
{
    float startWidth = 1;   // units
    float endWidth = 1;
    Color startColor = Color::White();
    Color endColor = Color::White();
};

/// Appends a strip through the points that faces the viewer: a quad from each point to the next. The texture's u runs
/// from 0 to 1 along it, v across.
void AddRibbon(std::span<const Vector3> points, const RibbonLook& look, const Viewer& viewer,
               std::vector<QuadCorner>& corners);

}   // namespace engine
