#pragma once

#include "engine/maths/color.h"
#include "engine/maths/matrix.h"

#include <vector>

namespace engine {

/// Lines that tools and tests see, not the player. Components draw them in DrawEvents::DrawGizmos.
class Gizmos
{
public:
    struct Line
    {
        Vector3 from;   // in the world
        Vector3 to;
        Color color;
    };

    // For what follows.
    static Color color;
    static Matrix matrix;

    static void DrawLine(const Vector3& from, const Vector3& to);
    static void DrawWireBox(const Vector3& center, const Vector3& size);
    /// Three circles, one around each axis.
    static void DrawWireSphere(const Vector3& center, float radius);

    /// Asks all components for their lines, which come in a white and untransformed world each.
    static const std::vector<Line>& Collect();
};

}   // namespace engine
