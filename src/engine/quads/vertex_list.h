#pragma once

#include "engine/maths/color.h"
#include "engine/maths/geometry.h"

#include <limits>
#include <span>
#include <vector>

namespace engine {

/// An upright rectangle by its corners, which may be the wrong way round: for texture coordinates, bounds and clips.
struct Box2
{
    Vector2 min;
    Vector2 max;

    static constexpr Box2 Of(const Rect& r) { return {{r.x, r.y}, {r.x + r.width, r.y + r.height}}; }
    static constexpr Box2 Unit() { return {{0, 0}, {1, 1}}; }
    /// Contains nothing, and becomes the first point that it grows by.
    static constexpr Box2 Empty()
    {
        constexpr float far = std::numeric_limits<float>::max();
        return {{far, far}, {-far, -far}};
    }

    constexpr Rect ToRect() const { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    constexpr Vector2 Size() const { return max - min; }
    /// 0, 0 is `min` and 1, 1 is `max`.
    constexpr Vector2 At(Vector2 part) const
    {
        return {min.x + (max.x - min.x) * part.x, min.y + (max.y - min.y) * part.y};
    }
    constexpr bool HasArea() const { return min.x < max.x && min.y < max.y; }
    /// All edges belong to it.
    constexpr bool Contains(Vector2 p) const
    {
        return (p.x >= min.x) & (p.x <= max.x) & (p.y >= min.y) & (p.y <= max.y);
    }
    constexpr Box2 Intersection(const Box2& b) const
    {
        return {{std::max(min.x, b.min.x), std::max(min.y, b.min.y)},
                {std::min(max.x, b.max.x), std::min(max.y, b.max.y)}};
    }
    constexpr void Grow(Vector2 p)
    {
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    /// The box around this one, lying at z = 0, after an affine transform. Without area it stays without.
    Box2 Transformed(const Matrix& matrix) const;

    friend constexpr bool operator==(const Box2& a, const Box2& b)
    {
        return Identical(a.min, b.min) && Identical(a.max, b.max);
    }
};

struct UIVertex
{
    Vector3 position;
    Color32 color{255, 255, 255, 255};
    Vector2 uv;
    Vector2 uv2;   // for materials that want it
};

/// The mesh of one picture or text in its own space. Keeps its memory when it is cleared.
class VertexList
{
public:
    std::vector<UIVertex> vertices;
    std::vector<std::uint32_t> indices;   // three a triangle

    void Clear()
    {
        vertices.clear();
        indices.clear();
    }

    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
    /// Four vertices a quad, once round; its triangles are 0, 1, 2 and 2, 3, 0.
    void AddQuads(std::span<const UIVertex> corners);
    /// Lower left, upper left, upper right, lower right.
    void AddQuad(const Box2& place, const Box2& uv, Color32 color);

    /// The vertex of every index: six a quad.
    void GetTriangleStream(std::vector<UIVertex>& stream) const;

    /// Drops all when a position is no finite number or an index has no vertex. Returns the box around what is left.
    Box2 Validate();
};

}   // namespace engine
