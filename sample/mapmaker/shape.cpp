/*
 * Builds meshes face by face and writes them as JSON. AddBand and AddBlock go through AddFace,
 * which gives each face vertices of its own and so hard edges; Smoothed merges them afterwards
 * where a round look is wanted. The order of corners decides which side a face shows, so Ring,
 * RightOf and the builders all keep to clockwise.
 */
#include "shape.h"

#include "engine/maths/quaternion.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace mapmaker {

namespace {

/// "[a, b]" of each element, where `write` returns the numbers.
template <class Write>
std::string ListJson(const std::vector<Shape::Vertex>& vertices, Write write)
{
    std::string json = "[";
    for (const Shape::Vertex& vertex : vertices) {
        // Opens the element, with a comma before all but the first; after that it separates the
        // numbers. Without vertices the result is "[]".
        const char* before = &vertex == vertices.data() ? "[" : ", [";
        for (float number : write(vertex)) {
            char text[32];
            std::snprintf(text, sizeof text, "%s%.5g", before, number);
            json += text;
            before = ", ";
        }
        json += ']';
    }
    return json + ']';
}

}   // namespace

void Shape::AddFace(std::span<const Vector3> corners, const Color& color)
{
    // Summed over the fan of triangles, so that a face still gets its normal when some corners
    // coincide, as at the tip of a cone.
    Vector3 normal;
    for (std::size_t i = 2; i < corners.size(); ++i)
        normal += Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
    normal = normal.Normalized();
    // Steeper than about 46 degrees. The texture is laid by position, not by corner, so it runs on
    // across neighbouring faces in one plane.
    const bool isUpright = std::abs(normal.y) < 0.7f;
    const Vector3 u = isUpright ? RightOf(normal) : Vector3::Forward();
    const Vector3 v = isUpright ? Vector3::Up() : Vector3::Right();

    const int first = static_cast<int>(vertices.size());
    for (const Vector3& corner : corners)
        vertices.push_back({corner, normal, Vector2{Dot(corner, u), Dot(corner, v)} / 2, color});
    for (int i = 2; i < std::ssize(corners); ++i) {
        // Four corners give the triangles 0 1 2 and 0 2 3. One without area is left out, though
        // its vertices stay.
        if (Cross(corners[i - 1] - corners[0], corners[i] - corners[0]) != Vector3::Zero())
            indices.insert(indices.end(), {first, first + i - 1, first + i});
    }
}

void Shape::AddBand(std::span<const Vector3> lower, std::span<const Vector3> upper, const Color& color)
{
    for (std::size_t i = 0; i < lower.size(); ++i) {
        // The last point joins the first again, which closes the band.
        const std::size_t next = (i + 1) % lower.size();
        AddFace({lower[i], lower[next], upper[next], upper[i]}, color);
    }
}

void Shape::AddBlock(const Vector3& a, const Vector3& b, float width, float bottom, const Color& color)
{
    const Vector3 right = RightOf(b - a) * (width / 2);
    const std::vector<Vector3> top{a - right, b - right, b + right, a + right};
    std::vector<Vector3> foot = top;
    // Where the top lies below `bottom`, the foot stays level with it; the side has no height
    // there, instead of being turned inside out.
    for (Vector3& corner : foot)
        corner.y = std::min(corner.y, bottom);
    AddBand(foot, top, color);
    AddFace(top, color);
}

void Shape::Add(const Shape& other, const Vector3& position, float yaw, float scale)
{
    // Before the vertices are added, while their number is still the offset: with 8 present, index
    // 2 becomes 10.
    for (int index : other.indices)
        indices.push_back(static_cast<int>(vertices.size()) + index);
    const Quaternion turn = Quaternion::Euler({0, yaw, 0});
    // The scale is the same along all axes, so the normals need just the turn.
    for (const Vertex& v : other.vertices)
        vertices.push_back({position + turn * v.position * scale, turn * v.normal, v.uv, v.color});
}

Shape Shape::Smoothed() const
{
    Shape smooth;
    // `merged` gives the new index for each old vertex, `counts` how many vertices went into each
    // new one.
    std::vector<int> merged, counts;
    for (const Vertex& vertex : vertices) {
        // Positions must be exactly equal to merge. If none is, the index is that of the vertex
        // about to be added. The search is linear, so the time grows with the square of the size.
        const auto same = std::ranges::find(smooth.vertices, vertex.position, &Vertex::position);
        merged.push_back(static_cast<int>(same - smooth.vertices.begin()));
        if (same == smooth.vertices.end()) {
            smooth.vertices.push_back(vertex);
            counts.push_back(1);
        } else {
            same->normal += vertex.normal;
            // A running mean: 0.2, 0.4 and 0.9 give 0.3 after the second and 0.5 after the third.
            // The texture coordinates stay those of the first vertex.
            same->color = Lerp(same->color, vertex.color, 1.0f / ++counts[merged.back()]);
        }
    }
    for (Vertex& vertex : smooth.vertices)
        vertex.normal = vertex.normal.Normalized();
    for (int index : indices)
        smooth.indices.push_back(merged[index]);
    return smooth;
}

Bounds Shape::Box() const
{
    // Starts at a vertex, as a box from the origin would take that in too.
    Bounds box{vertices.front().position, {}};
    for (const Vertex& vertex : vertices)
        box.Grow(vertex.position);
    return box;
}

std::string Shape::Json() const
{
    // The brace stays open for the lists that follow, and the last line closes it. All four lists
    // share the order that the indices refer to.
    std::string json = R"({"class": "Mesh")";
    auto add = [&](const std::string& name, auto write) {
        json += ",\n\"" + name + "\": " + ListJson(vertices, write);
    };
    add("vertices", [](const Vertex& v) { return std::array{v.position.x, v.position.y, v.position.z}; });
    add("normals", [](const Vertex& v) { return std::array{v.normal.x, v.normal.y, v.normal.z}; });
    add("uv", [](const Vertex& v) { return std::array{v.uv.x, v.uv.y}; });
    add("colors", [](const Vertex& v) { return std::array{v.color.r, v.color.g, v.color.b, v.color.a}; });
    json += ",\n\"subMeshes\": [{\"indices\": [";
    for (std::size_t i = 0; i < indices.size(); ++i)
        json.append(i > 0 ? ", " : "").append(std::to_string(indices[i]));
    return json + "]}]}\n";
}

// Starts at +z and turns towards +x. With a radius of 0 all points coincide, which lets AddBand
// end in a tip.
std::vector<Vector3> Ring(const Vector3& center, float radius, int points, float turn)
{
    std::vector<Vector3> ring;
    for (int i = 0; i < points; ++i) {
        const float angle = (turn + 360.0f * i / points) * DegToRad;
        ring.push_back(center + Vector3{std::sin(angle), 0, std::cos(angle)} * radius);
    }
    return ring;
}

Vector3 RightOf(const Vector3& way)
{
    return Vector3{way.z, 0, -way.x}.Normalized();
}

}   // namespace mapmaker
