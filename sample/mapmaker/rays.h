#pragma once

#include "shape.h"

#include <array>

namespace mapmaker {

/// Triangles in a tree of boxes, to cast rays at from any thread.
class Obstacles
{
public:
    explicit Obstacles(const Shape& shape);

    /// Whether the ray hits either side of a triangle within `reach`. Its direction has the length 1.
    bool Blocks(const Vector3& origin, const Vector3& direction, float reach) const;

private:
    using Triangle = std::array<Vector3, 3>;
    /// Followed by its children, if it has no triangles of its own.
    struct Node
    {
        Vector3 min, max;
        std::span<const Triangle> triangles;
        std::size_t next = 0;   // the node after all below this one
    };

    void Build(std::span<Triangle> triangles);

    std::vector<Triangle> m_triangles;
    std::vector<Node> m_nodes;
};

}   // namespace mapmaker
