/*
 * Builds flat fans or rectangles from the component's fields and hands them to the MeshRenderer on
 * the same object. The public CreateMesh picks one of the creator's two overloads by mesh type.
 * Each compares its figures with those kept beside the last mesh and rebuilds on a difference,
 * which is why Update can call it in every frame. Both overloads share one cache, so a mesh of one
 * kind pushes out the other.
 */
#include "skills/warnings/sector_area.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/overlays/gizmos.h"

namespace skills {

namespace {

AssetRef<Mesh> FlatWarningMesh(const std::vector<Vector2>& points, const std::vector<std::uint32_t>& triangles)
{
    std::vector<Vector3> vertices;
    for (Vector2 point : points)
        vertices.push_back({point.x, 0, point.y});
    AssetRef<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetUv(0, points);
    mesh->SetTriangles(triangles);
    return mesh;
}

}   // namespace

Mesh* SectorArea::SectorMeshCreator::CreateMesh(float radius, float angleDegree, int segments, int angleDegreePrecision,
                                                int radiusPrecision)
{
    // The change is measured from the last build, so slow drift adds up until it counts. With
    // precision 1000, going from 2 to 2.0005 gives 0.5 and keeps the mesh, while 2.002 gives 2 and
    // rebuilds it.
    auto differs = [](float change, int precision) { return std::abs(change * static_cast<float>(precision)) >= 1; };
    if (segments < 0 || segments > MostSegments) {
        Log::Error("sector mesh: 0 to " + ToText(MostSegments) + " segments expected, found " + ToText(segments));
    } else if (!IsFinite(radius) || !IsFinite(angleDegree)) {
        // A NaN kept in the cache would make later differences compare false, and new radii or
        // angles would go unnoticed.
        Log::Error("sector mesh: a finite radius and angle expected, found " + ToText(radius) + " and " +
                   ToText(angleDegree));
    } else if (segments != m_made.segments || differs(angleDegree - m_made.angleDegree, angleDegreePrecision) ||
               differs(radius - m_made.radius, radiusPrecision)) {
        // The cache keeps the segments as asked for, so that 0 compares equal next time; the
        // maximum with 1 keeps Create from dividing by zero.
        m_made = {Create(radius, angleDegree, std::max(segments, 1)), radius, angleDegree, segments};
    }
    return m_made.cacheMesh.Get();
}

Mesh* SectorArea::SectorMeshCreator::CreateMesh(float width, float height)
{
    // Written as a negated test so that NaN, which fails every comparison, is turned away too.
    if (!(width > 0 && height > 0 && IsFinite(Vector2{width, height})))
        Log::Error("width or height is need big then zero! ");
    else if (width != m_made.width || height != m_made.height)
        m_made = {.cacheMesh = CreateCubeMesh(width, height), .width = width, .height = height};
    return m_made.cacheMesh.Get();
}

AssetRef<Mesh> SectorArea::SectorMeshCreator::Create(float radius, float angleDegree, int segments)
{
    std::vector<Vector2> points(1);
    std::vector<std::uint32_t> triangles;
    for (std::uint32_t i = 0; i <= static_cast<std::uint32_t>(segments); ++i) {
        // Sweeps from plus half the angle to minus half, around the x axis: 100 degrees in 10
        // segments give 50 at i = 0, 0 at i = 5 and -50 at i = 10.
        const float angle = angleDegree * DegToRad * (0.5f - static_cast<float>(i) / static_cast<float>(segments));
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
        // Point 0 is the tip, so rim step i lies at index i + 1. Step 0 has no predecessor; step 1
        // adds the triangle 0, 1, 2.
        if (i > 0)
            triangles.insert(triangles.end(), {0, i, i + 1});
    }
    return FlatWarningMesh(points, triangles);
}

AssetRef<Mesh> SectorArea::SectorMeshCreator::CreateCubeMesh(float width, float height)
{
    const float x = height / 2, z = width / 2;
    return FlatWarningMesh({{-x, -z}, {x, -z}, {x, z}, {-x, z}}, {0, 1, 3, 1, 2, 3});
}

void SectorArea::Describe(ClassRecord<SectorArea>& c)
{
    c.Field("myMeshType", &SectorArea::myMeshType);
    c.Field("radius", &SectorArea::radius);
    c.Field("angleDegree", &SectorArea::angleDegree);
    c.Field("segments", &SectorArea::segments);
    c.Field("angleDegreePrecision", &SectorArea::angleDegreePrecision);
    c.Field("radiusPrecision", &SectorArea::radiusPrecision);
    c.Field("width", &SectorArea::width);
    c.Field("height", &SectorArea::height);
    c.Field("isCreateMeshToAsset", &SectorArea::isCreateMeshToAsset);
    c.Field("isUpdateToChange", &SectorArea::isUpdateToChange);
    c.Method("CreateMesh", &SectorArea::CreateMesh);
}

void SectorArea::Created()
{
    m_meshFilter = Object().Get<MeshRenderer>();
}

void SectorArea::Update(float)
{
    if (isUpdateToChange && (myMeshType == MeshType::CUBE || myMeshType == MeshType::CIRCLE))
        CreateMesh();
}

void SectorArea::CreateMesh()
{
    Mesh* mesh = myMeshType == MeshType::CUBE
                     ? m_creator.CreateMesh(width, height)
                     : m_creator.CreateMesh(radius, angleDegree, segments, angleDegreePrecision, radiusPrecision);
    if (!m_meshFilter)
        m_meshFilter = Object().Get<MeshRenderer>();   // it was added later, or the object was never active
    // The mesh is null when the figures were refused before a first success; the renderer then
    // keeps what it has.
    if (mesh && m_meshFilter)
        m_meshFilter->SetSharedMesh(mesh);
}

void SectorArea::DrawGizmos()
{
    const Mesh* mesh = m_meshFilter ? m_meshFilter->SharedMesh() : nullptr;
    if (!mesh || mesh->SubMeshes().empty())
        return;
    Gizmos::color = {1, 0, 0};
    Gizmos::matrix = Transform().LocalToWorld();
    const std::vector<Vector3>& vertices = mesh->Vertices();
    const std::vector<std::uint32_t>& indices = mesh->SubMeshes().front().indices;
    // Rounds down to whole triangles, so 8 indices draw 6. A third corner joins back to its first:
    // i = 5 ends at index 3.
    for (std::size_t i = 0; i < indices.size() / 3 * 3; ++i)
        Gizmos::DrawLine(vertices.at(indices[i]), vertices.at(indices[i % 3 == 2 ? i - 2 : i + 1]));
}

}   // namespace skills
