#pragma once

#include "engine/maths/color.h"
#include "engine/maths/geometry.h"

#include <span>
#include <string>
#include <vector>

namespace mapmaker {

using namespace engine;

/// Triangles, which become one mesh. Corners run clockwise, seen from outside.
struct Shape
{
    struct Vertex
    {
        Vector3 position;
        Vector3 normal;
        Vector2 uv;
        Color color;
    };

    /// A flat convex face. A texture repeats on it every 2 units, upright where the face is.
    void AddFace(std::span<const Vector3> corners, const Color& color);
    void AddFace(std::initializer_list<Vector3> corners, const Color& color) { AddFace(std::span(corners), color); }
    /// The faces between two rings of as many points, each clockwise seen from above.
    void AddBand(std::span<const Vector3> lower, std::span<const Vector3> upper, const Color& color);
    /// A block with upright sides and no bottom, from the line between `a` and `b` down to `bottom`.
    void AddBlock(const Vector3& a, const Vector3& b, float width, float bottom, const Color& color);
    /// Scaled, turned by `yaw` degrees, then moved.
    void Add(const Shape& other, const Vector3& position = {}, float yaw = 0, float scale = 1);

    /// With one vertex for all at the same place, of their mean normal and colour: rounder, and far cheaper to draw.
    Shape Smoothed() const;
    /// Around its vertices, of which there must be one.
    Bounds Box() const;

    /// As a mesh source (docs/assets.md).
    std::string Json() const;

    std::vector<Vertex> vertices;
    std::vector<int> indices;
};

/// Points on a level circle, clockwise seen from above.
std::vector<Vector3> Ring(const Vector3& center, float radius, int points, float turn = 0);
/// The level vector of length 1 that points to the right of a way.
Vector3 RightOf(const Vector3& way);

inline Color Dimmed(const Color& c, float light)
{
    return {c.r * light, c.g * light, c.b * light};
}

}   // namespace mapmaker
