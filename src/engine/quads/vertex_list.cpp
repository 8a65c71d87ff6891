/*
 * Fills and checks the mesh of a VertexList and moves a Box2 through a matrix. Quads share their
 * corners through the indices, and GetTriangleStream writes the shared vertices out again.
 * AddTriangle takes indices unchecked, so Validate looks at the finished mesh as a whole.
 */
#include "engine/quads/vertex_list.h"

namespace engine {

Box2 Box2::Transformed(const Matrix& m) const
{
    // The size of Empty() would overflow to infinity in the sums below.
    if (!HasArea())
        return Empty();
    const Vector2 half = Size() / 2;
    const Vector3 center = m.TransformPoint({min.x + half.x, min.y + half.y, 0});
    // The absolute values give the farthest corner on each axis. A box of 2 by 2 turned by 45
    // degrees reaches 0.707 + 0.707 = 1.414 from its centre.
    const Vector2 reach{std::abs(m(0, 0)) * half.x + std::abs(m(0, 1)) * half.y,
                        std::abs(m(1, 0)) * half.x + std::abs(m(1, 1)) * half.y};
    return {{center.x - reach.x, center.y - reach.y}, {center.x + reach.x, center.y + reach.y}};
}

void VertexList::AddQuads(std::span<const UIVertex> corners)
{
    // Corners beyond a multiple of four are dropped.
    const std::size_t quads = corners.size() / 4;
    auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.begin() + static_cast<std::ptrdiff_t>(quads * 4));
    indices.resize(indices.size() + quads * 6);
    // Taken after the resize, which may move the memory.
    std::uint32_t* next = indices.data() + indices.size() - quads * 6;
    for (std::size_t i = 0; i < quads; ++i, first += 4) {
        for (std::uint32_t corner : {0u, 1u, 2u, 2u, 3u, 0u})
            *next++ = first + corner;
    }
}

void VertexList::AddQuad(const Box2& place, const Box2& uv, Color32 color)
{
    const UIVertex corners[] = {{{place.min.x, place.min.y, 0}, color, uv.min},
                                {{place.min.x, place.max.y, 0}, color, {uv.min.x, uv.max.y}},
                                {{place.max.x, place.max.y, 0}, color, uv.max},
                                {{place.max.x, place.min.y, 0}, color, {uv.max.x, uv.min.y}}};
    AddQuads(corners);
}

void VertexList::GetTriangleStream(std::vector<UIVertex>& stream) const
{
    stream.clear();
    // `at` throws when an index has no vertex.
    for (std::uint32_t index : indices)
        stream.push_back(vertices.at(index));
}

Box2 VertexList::Validate()
{
    Box2 bounds = Box2::Empty();
    bool isSound = true;
    for (const UIVertex& vertex : vertices) {
        bounds.Grow({vertex.position.x, vertex.position.y});
        // One infinite or undefined part is enough to spoil the sum.
        isSound &= std::isfinite(vertex.position.x + vertex.position.y + vertex.position.z);
    }
    // An incomplete last triangle is cut off and doesn't make the mesh unsound: 8 indices become
    // 6.
    indices.resize(indices.size() / 3 * 3);
    for (std::uint32_t index : indices)
        isSound &= index < vertices.size();
    if (isSound)
        return bounds;
    Clear();
    return Box2::Empty();
}

}   // namespace engine
