#pragma once

#include "engine/assets/picture.h"
#include "engine/maths/color.h"

#include <optional>
#include <string_view>
#include <vector>

namespace painter {

using namespace engine;

/// A colour, or a gradient over the box around a shape.
struct Ink
{
    struct Stop
    {
        float offset;   // 0 to 1, ascending
        Color color;
    };
    std::vector<Stop> stops;   // at least one
    bool isRadial = false;     // from the middle outwards, else from the top down
};

/// Straight pieces, in pixels from the upper left corner.
struct Line
{
    std::vector<Vector2> points;
    bool isClosed = false;
};

struct Shape
{
    std::vector<Line> lines;   // one inside another makes a hole
    std::optional<Ink> fill, stroke;
    float strokeWidth = 1;   // pixels
    float opacity = 1;
};

struct Drawing
{
    int width = 0, height = 0;   // pixels
    std::vector<Shape> shapes;   // the lowest first
};

/// Reads the little of SVG that the sample's pictures use, and throws at other elements, colours and path commands:
///
///     svg                              width, height, viewBox (from 0 0, of the same proportions)
///     rect, circle, ellipse, path      paths of M, L, Q, C and Z; fill, stroke, stroke-width, opacity
///     linearGradient, radialGradient   before their use; stops with offset and stop-color
///
/// Colours are #rrggbb or #rrggbbaa. Strokes have round ends and corners, linear gradients run downwards.
Drawing ReadSvg(std::string_view text);

/// With smooth edges. It has no alpha when all of it is covered.
Picture Paint(const Drawing& drawing);

}   // namespace painter
