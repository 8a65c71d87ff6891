/*
 * Tells whether anything in a fixed set of triangles blocks a ray. The constructor copies the
 * triangles out of a shape and sorts them into a tree of boxes, whose nodes lie in one array so
 * that a query walks it forwards without a stack. Queries change nothing.
 */
#include "rays.h"

#include "engine/maths/limits.h"

#include <algorithm>

namespace mapmaker {

namespace {

// Finds where the ray meets the plane, as shares u and v of two edges: 0.25 and 0.5 lie inside,
// 0.75 and 0.5 beyond the third edge. For a ray parallel to the plane `scale` is infinite, and the
// comparisons fail.
bool HitsTriangle(const std::array<Vector3, 3>& corners, const Vector3& origin, const Vector3& direction, float reach)
{
    const Vector3 a = corners[1] - corners[0], b = corners[2] - corners[0], from = origin - corners[0];
    const Vector3 p = Cross(direction, b), q = Cross(from, a);
    const float scale = 1 / Dot(a, p);
    const float u = Dot(from, p) * scale, v = Dot(direction, q) * scale, distance = Dot(b, q) * scale;
    return u >= 0 && v >= 0 && u + v <= 1 && distance > 0 && distance < reach;
}

}   // namespace

Obstacles::Obstacles(const Shape& shape)
{
    for (std::size_t i = 0; i < shape.indices.size(); i += 3) {
        auto corner = [&](int k) { return shape.vertices[shape.indices[i + k]].position; };
        m_triangles.push_back({corner(0), corner(1), corner(2)});
    }
    // The nodes keep spans into m_triangles, so it must be complete by now. Build needs at least
    // one triangle to start its box from.
    if (!m_triangles.empty())
        Build(m_triangles);
}

void Obstacles::Build(std::span<Triangle> triangles)
{
    const std::size_t index = m_nodes.size();
    Node node{triangles[0][0], triangles[0][0]};
    for (const Triangle& triangle : triangles) {
        for (const Vector3& corner : triangle) {
            node.min = Lowest(node.min, corner);
            node.max = Highest(node.max, corner);
        }
    }
    // Added before its children, and reached by index from here on, since the recursion can move
    // the nodes.
    m_nodes.push_back(node);
    if (triangles.size() <= 4) {
        m_nodes[index].triangles = triangles;
    } else {
        const Vector3 size = node.max - node.min;
        const auto axis = size.x > std::max(size.y, size.z) ? &Vector3::x : size.y > size.z ? &Vector3::y : &Vector3::z;
        const std::size_t half = triangles.size() / 2;
        // Splits at the median of the centres along the longest side. Five triangles become 2 and
        // 3, so neither half is empty.
        std::ranges::nth_element(triangles, triangles.begin() + half, {},
                                 [&](const Triangle& t) { return t[0].*axis + t[1].*axis + t[2].*axis; });
        Build(triangles.first(half));
        Build(triangles.subspan(half));
    }
    m_nodes[index].next = m_nodes.size();
}

bool Obstacles::Blocks(const Vector3& origin, const Vector3& direction, float reach) const
{
    const Vector3 inverse{1 / direction.x, 1 / direction.y, 1 / direction.z};
    auto distances = [&](const Vector3& p) {
        return Vector3{(p.x - origin.x) * inverse.x, (p.y - origin.y) * inverse.y, (p.z - origin.z) * inverse.z};
    };
    for (std::size_t i = 0; i < m_nodes.size();) {
        const Node& node = m_nodes[i];
        const Vector3 a = distances(node.min), b = distances(node.max), in = Lowest(a, b), out = Highest(a, b);
        // The ray misses the box if it enters the last pair of planes after leaving the first; the
        // whole branch is then skipped.
        if (std::max({in.x, in.y, in.z, 0.0f}) > std::min({out.x, out.y, out.z, reach})) {
            i = node.next;
            continue;
        }
        if (std::ranges::any_of(node.triangles, [&](auto& t) { return HitsTriangle(t, origin, direction, reach); }))
            return true;
        // The first child of an inner node, or whatever follows a leaf.
        ++i;
    }
    return false;
}

}   // namespace mapmaker
