#pragma once

#include "engine/maths/color.h"
#include "engine/maths/matrix.h"

#include <vector>

namespace engine {

class Camera;
struct DrawTarget;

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

    /// While it is on, the lines are collected in every frame and painted over the main camera's picture.
    static bool arePainted;

private:
    friend class Drawing;

    /// Those that were collected last; nothing hides them.
    static void Paint(const Camera& camera, const DrawTarget& target);
};

}   // namespace engine
