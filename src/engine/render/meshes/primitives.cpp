/*
 * Builds simple bodies as meshes and puts them into the scene as objects. Each Make function fills
 * a Shape, whose AddSquares and AddTurned lay down rows of vertices that AddGrid joins into
 * triangles. PrimitiveMesh copies the Shape into a mesh at the first request and hands out that
 * same mesh from then on. CreatePrimitive gives it to a new object together with one shared
 * material, so a change to either shows on all objects that use it.
 */
#include "engine/render/meshes/primitives.h"

#include "engine/render/renderer.h"

#include <array>
#include <cmath>

namespace engine {

namespace {

/// Collects vertices and triangles.
struct Shape
{
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uv;
    std::vector<std::uint32_t> indices;

    void Add(const Vector3& vertex, const Vector3& normal, Vector2 coordinates)
    {
        vertices.push_back(vertex);
        normals.push_back(normal);
        uv.push_back(coordinates);
    }

    /// A field of squares in a plane, seen from where `normal` points; `right` and `up` reach from its middle to its
    /// edges.
    void AddSquares(const Vector3& center, const Vector3& right, const Vector3& up, int count)
    {
        auto first = static_cast<std::uint32_t>(vertices.size());
        // The order of the factors counts and has to agree with the winding in AddGrid: up along y
        // and right along x give -z, the side from which x runs to the right.
        Vector3 normal = Cross(up, right).Normalized();
        for (int row = 0; row <= count; ++row) {
            for (int column = 0; column <= count; ++column) {
                Vector2 at{static_cast<float>(column) / static_cast<float>(count),
                           static_cast<float>(row) / static_cast<float>(count)};
                Add(center + right * (at.x * 2 - 1) + up * (at.y * 2 - 1), normal, at);
            }
        }
        AddGrid(first, count, count);
    }

    /// Triangles over rows of vertices, each row above the one before and running to the right.
    void AddGrid(std::uint32_t first, int columns, int rows)
    {
        auto width = static_cast<std::uint32_t>(columns) + 1;
        for (int row = 0; row < rows; ++row) {
            for (int column = 0; column < columns; ++column) {
                std::uint32_t at = first + static_cast<std::uint32_t>(row) * width + static_cast<std::uint32_t>(column);
                // Clockwise as seen from the front: a single square with first 0 and width 2 gives
                // 0, 2, 3 and 0, 3, 1.
                indices.insert(indices.end(), {at, at + width, at + width + 1, at, at + width + 1, at + 1});
            }
        }
    }

    /// A body turned about the y axis, from below to above: for each point of its outline the radius, the height, and
    /// the normal's two parts.
    struct OutlinePoint
    {
        float radius, height, outwards, upwards;
    };
    void AddTurned(std::span<const OutlinePoint> outline)
    {
        constexpr int segments = 24;
        auto first = static_cast<std::uint32_t>(vertices.size());
        float lowest = outline.front().height, height = outline.back().height - lowest;
        for (const OutlinePoint& point : outline) {
            // The last column stands on the first, 25 for 24 segments, because that place needs
            // both 0 and 1 as its texture coordinate.
            for (int i = 0; i <= segments; ++i) {
                float part = static_cast<float>(i) / segments, angle = part * 360 * DegToRad;
                float x = std::cos(angle), z = std::sin(angle);
                Add({x * point.radius, point.height, z * point.radius},
                    {x * point.outwards, point.upwards, z * point.outwards},
                    {part, height > 0 ? (point.height - lowest) / height : 0});
            }
        }
        AddGrid(first, segments, static_cast<int>(outline.size()) - 1);
    }
};

Shape MakeCube()
{
    Shape shape;
    const Vector3 x{0.5f, 0, 0}, y{0, 0.5f, 0}, z{0, 0, 0.5f};
    // Each face has corners of its own, 24 in all, since a shared corner could have only one
    // normal.
    shape.AddSquares(-z, x, y, 1);
    shape.AddSquares(z, -x, y, 1);
    shape.AddSquares(x, z, y, 1);
    shape.AddSquares(-x, -z, y, 1);
    shape.AddSquares(y, x, z, 1);
    shape.AddSquares(-y, x, -z, 1);
    return shape;
}

/// A ball, or one cut in two with a cylinder of that height between the halves.
Shape MakeCapsule(float between)
{
    constexpr int steps = 8;   // from the equator to a pole
    std::vector<Shape::OutlinePoint> outline;
    for (int i = -steps; i <= steps; ++i) {
        float angle = static_cast<float>(i) / steps * 90 * DegToRad;
        float outwards = std::cos(angle), upwards = std::sin(angle);
        // The equator belongs to the lower half, and to the upper one as well when a cylinder lies
        // between: 18 rings instead of 17. For a ball the second ring would lie on the first and
        // add triangles without area.
        if (i <= 0)
            outline.push_back({outwards / 2, upwards / 2 - between / 2, outwards, upwards});
        if (i > 0 || (i == 0 && between > 0))
            outline.push_back({outwards / 2, upwards / 2 + between / 2, outwards, upwards});
    }
    Shape shape;
    shape.AddTurned(outline);
    return shape;
}

Shape MakeCylinder()
{
    Shape shape;
    shape.AddTurned(std::array<Shape::OutlinePoint, 2>{{{0.5f, -1, 1, 0}, {0.5f, 1, 1, 0}}});
    // The ends are outlines without height. The lower runs from the middle to the rim and the
    // upper from the rim to the middle, which turns their fronts down and up. They repeat the rim
    // because its normals differ from those of the side.
    shape.AddTurned(std::array<Shape::OutlinePoint, 2>{{{0, -1, 0, -1}, {0.5f, -1, 0, -1}}});
    shape.AddTurned(std::array<Shape::OutlinePoint, 2>{{{0.5f, 1, 0, 1}, {0, 1, 0, 1}}});
    return shape;
}

Shape MakePlane()
{
    Shape shape;
    shape.AddSquares({}, {5, 0, 0}, {0, 0, 5}, 10);
    return shape;
}

}   // namespace

AssetRef<Mesh> PrimitiveMesh(Primitive primitive)
{
    // Made with new and never deleted, so no destructor runs for the meshes at exit, when what
    // they depend on may be gone.
    static auto& made = *new std::array<AssetRef<Mesh>, 5>;
    static constexpr const char* names[] = {"Sphere", "Capsule", "Cylinder", "Cube", "Plane"};
    // Picks from both arrays, so the names must stand in the order of the enumerators.
    auto index = static_cast<std::size_t>(primitive);
    AssetRef<Mesh>& mesh = made.at(index);
    if (!mesh) {
        Shape shape = primitive == Primitive::Cube       ? MakeCube()
                      : primitive == Primitive::Plane    ? MakePlane()
                      : primitive == Primitive::Cylinder ? MakeCylinder()
                                                         : MakeCapsule(primitive == Primitive::Capsule ? 1 : 0);
        mesh = Make<Mesh>();
        mesh->SetName(names[index]);
        mesh->SetVertices(shape.vertices);
        mesh->SetNormals(shape.normals);
        mesh->SetUv(0, shape.uv);
        mesh->SetTriangles(shape.indices);
    }
    return mesh;
}

GameObject& CreatePrimitive(Primitive primitive)
{
    static auto& white = *new AssetRef<Material>;
    if (!white) {
        white = Make<Material>(Shader::Find("Lit"));
        white->SetName("Default");
    }
    AssetRef<Mesh> mesh = PrimitiveMesh(primitive);
    GameObject& object = GameObject::Create(mesh->Name());
    auto& renderer = object.Add<MeshRenderer>();
    renderer.SetSharedMesh(mesh);
    renderer.SetSharedMaterial(white);
    // Comes last, so that listeners get an object that already has its mesh and material.
    PrimitiveCreated()(object, primitive);
    return object;
}

// The list is made by the first call, so other static initialisers can use it in whatever order
// they run.
EventList<GameObject&, Primitive>& PrimitiveCreated()
{
    static auto& created = *new EventList<GameObject&, Primitive>;
    return created;
}

}   // namespace engine
