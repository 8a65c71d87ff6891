// The sea's grid, and where it lies for each camera.

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/overlays/gizmos.h"
#include "world/render/water/ocean.h"

namespace world {

namespace {

constexpr std::size_t mostGridVertices = 1 << 22;

// Stores x and y as shares from 0 to 1, not as places; with 3 columns, x is 0, 0.5 and 1. Vertices
// run column by column, so the neighbour in the next row is 1 further on and the one in the next
// column is `rows` further on.
AssetRef<Mesh> MakeGrid(std::uint32_t columns, std::uint32_t rows)
{
    const auto share = [](std::uint32_t i, std::uint32_t count) {
        // A single column or row would divide 0 by 0; the divisor of 1 puts it at 0.
        return static_cast<float>(i) / static_cast<float>(std::max(count - 1, 1u));
    };
    std::vector<Vector3> vertices;
    std::vector<std::uint32_t> indices;
    for (std::uint32_t i = 0; i < columns; ++i) {
        for (std::uint32_t j = 0; j < rows; ++j) {
            vertices.push_back({share(i, columns), share(j, rows), 0});
            const std::uint32_t a = i * rows + j, b = a + rows;
            if (i + 1 < columns && j + 1 < rows)
                indices.insert(indices.end(), {a, a + 1, b + 1, a, b + 1, b});
        }
    }
    AssetRef<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetTriangles(indices);
    return mesh;
}

}   // namespace

void Ocean::CreateQuadMesh()
{
    // Raised to 1 before the cast, since a negative number would turn into a huge unsigned one.
    const auto columns = static_cast<std::uint32_t>(std::max(meshResolutionX, 1));
    const auto rows = static_cast<std::uint32_t>(std::max(meshResolutionY, 1));
    auto* renderer = Object().Get<MeshRenderer>();
    if (!renderer)
        return Log::Error("Ocean: a MeshRenderer expected on " + Object().Name());
    // Multiplied as size_t, because in 32 bits 65536 by 65536 would wrap to 0 and pass. After an
    // error the renderer keeps the mesh it has.
    if (std::size_t{columns} * rows > mostGridVertices) {
        return Log::Error("Ocean: at most " + std::to_string(mostGridVertices) + " vertices expected, found " +
                          std::to_string(columns) + " by " + std::to_string(rows));
    }
    AssetRef<Mesh> mesh = MakeGrid(columns, rows);
    mesh->SetName("Ocean Mesh");
    // The vertices span only 0 to 1 until the shader moves them, so bounds taken from them would
    // not show where the water is. These reach 5000 to each side by default.
    mesh->SetBounds({{}, Vector3::One() * (meshBoundsSize / 2)});
    renderer->SetSharedMesh(std::move(mesh));
}

void Ocean::PreRender(Camera& camera)
{
    const bool isServed = !mainCameraOnly || &camera == Camera::Main();
    // A camera without a grid is pushed too, so that PostRender finds its own entry on top.
    // Nothing is published for it, and the globals keep their last values.
    m_passes.push_back({&camera, isServed ? PlaceGrid(camera) : std::nullopt});
    if (m_passes.back().grid)
        Publish(*m_passes.back().grid);
}

void Ocean::PostRender(Camera& camera)
{
    // A mirror's camera draws between another one's culling and its drawing.
    if (!m_passes.empty() && m_passes.back().camera == &camera)
        m_passes.pop_back();
    if (!m_passes.empty() && m_passes.back().grid)
        Publish(*m_passes.back().grid);
}

void Ocean::Publish(const GridPlace& grid)
{
    static const ShaderName projection = "ot_Proj", toWorld = "ot_InvView";
    static const ShaderName corners[] = {"ot_ViewCorner0", "ot_ViewCorner1", "ot_ViewCorner2", "ot_ViewCorner3"};
    ShaderValues& globals = Shader::Globals();
    globals.SetMatrix(projection, grid.projection);
    globals.SetMatrix(toWorld, grid.projectorToWorld);
    for (std::size_t i = 0; i < grid.corners.size(); ++i)
        globals.SetVector(corners[i], {grid.corners[i].x, grid.corners[i].y, grid.corners[i].z, 0});
}

// Projects the visible water points into the projector's view, takes the rectangle around them and
// casts a ray through each of its corners onto the trough level. Empty when no water is in view,
// when the points span no area, or when a corner is not finite.
std::optional<Ocean::GridPlace> Ocean::PlaceGrid(const Camera& camera)
{
    IntersectFrustumWaterPlane(camera, m_points);
    GridPlace grid{camera.Projection(), ProjectorToWorld(camera), {}};
    const Matrix view = grid.projectorToWorld.AffineInverse();
    ProjectPointsToNdc(grid.projection * view, m_points);
    const std::optional<Matrix> range = MapNdcBoundingBoxToFullscreen(m_points);
    if (!range)
        return {};

    // In the projector's view space, where the numbers stay small.
    const Matrix back = (*range * grid.projection).Inverse();
    // In view space the projector is the origin, so the plane's offset is the projector's height
    // above the troughs.
    const Plane water{view.TransformVector(Vector3::Up()), grid.projectorToWorld.Position().y - position};
    static constexpr Vector2 gridCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (std::size_t i = 0; i < grid.corners.size(); ++i) {
        const auto [u, v] = gridCorners[i];
        const Vector3 near = back.ProjectPoint({u, v, -1}), far = back.ProjectPoint({u, v, 1});
        const Ray ray{near, (far - near).Normalized()};
        float distance = 0;
        Raycast(water, ray, distance);
        grid.corners[i] = ray.PointAt(distance);
        if (!IsFinite(grid.corners[i]))
            return {};
    }
    return grid;
}

Matrix Ocean::ProjectorToWorld(const Camera& camera) const
{
    // Well above the waves, so that it never looks along them.
    const engine::Transform& eye = camera.Transform();
    Vector3 at = eye.Position();
    // With the troughs at 0 and a scaleSum of 2.5, an eye at 2 is raised to 12.5, while one at 50
    // stays.
    at.y = std::max(position + scaleSum + 10, at.y);
    // Aims at the point 5 units ahead of the eye, so a raised projector looks lower than the eye
    // does and one left in place looks the same way.
    const Vector3 f = (eye.Position() - at + eye.Forward() * 5).Normalized();
    const Vector3 across = Cross(Vector3::Up(), f);
    // When f points straight up or down the cross product vanishes and cannot be normalised, so
    // the eye's own right takes its place.
    const Vector3 right = across.Length() > 1e-3f ? across.Normalized() : eye.Right();
    const Vector3 up = Cross(f, right).Normalized();
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, -f.x, -f.y, -f.z, 0, at.x, at.y, at.z, 1}};
}

void Ocean::IntersectFrustumWaterPlane(const Camera& camera, std::vector<Vector3>& points) const
{
    // In order around the picture, so that neighbours in the list share an edge of the near and of
    // the far rectangle. With the four edges from near to far, that makes 12.
    static constexpr Vector2 viewport[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    Vector3 near[4], far[4];
    for (std::size_t i = 0; i < 4; ++i) {
        near[i] = camera.ViewportToWorld({viewport[i].x, viewport[i].y, camera.nearPlane});
        far[i] = camera.ViewportToWorld({viewport[i].x, viewport[i].y, camera.farPlane});
    }
    points.clear();
    for (std::size_t i = 0; i < 4; ++i) {
        IntersectFrustumEdgeWaterPlane(near[i], near[(i + 1) % 4], points);
        IntersectFrustumEdgeWaterPlane(far[i], far[(i + 1) % 4], points);
        IntersectFrustumEdgeWaterPlane(near[i], far[i], points);
        // From between the waves, the water begins right at the eye.
        for (const Vector3& corner : {near[i], far[i]}) {
            if (corner.y > position && corner.y < position + scaleSum)
                points.push_back({corner.x, position, corner.z});
        }
    }
}

void Ocean::IntersectFrustumEdgeWaterPlane(const Vector3& start, const Vector3& end, std::vector<Vector3>& points) const
{
    const Ray ray{start, (end - start).Normalized()};
    for (const float level : {position + scaleSum, position}) {
        float distance = 0;
        // The ray has no end, so hits beyond the edge's own length are dropped.
        if (Raycast(Plane{Vector3::Up(), -level}, ray, distance) && distance <= Distance(start, end))
            points.push_back({ray.PointAt(distance).x, position, ray.PointAt(distance).z});
    }
}

void Ocean::ProjectPointsToNdc(const Matrix& viewProjection, std::span<Vector3> points)
{
    for (Vector3& point : points)
        point = viewProjection.ProjectPoint(point);
}

std::optional<Matrix> Ocean::MapNdcBoundingBoxToFullscreen(std::span<const Vector3> points)
{
    if (points.empty())
        return {};
    Matrix range;
    int row = 0;
    for (float Vector3::*axis : {&Vector3::x, &Vector3::y}) {
        const auto [least, most] = std::ranges::minmax(points, {}, axis);
        // For x from -0.5 to 1.5 the scale is 0.5 and the offset 0.25, which sends -0.5 to 0 and
        // 1.5 to 1.
        const float scale = 1 / (most.*axis - least.*axis);
        // Points that share a coordinate give an infinite scale, and NaN fails the comparison;
        // neither may reach the inverse in PlaceGrid.
        if (!(scale > 0 && IsFinite(scale)))
            return {};
        range(row, row) = scale;
        range(row++, 3) = -(least.*axis) * scale;
    }
    return range;
}

void Ocean::DrawGizmos()
{
    const Camera* camera = DebugMode ? Camera::Main() : nullptr;
    if (!camera)
        return;
    static constexpr Color colors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {0, 0, 0, 1}};
    const std::optional<GridPlace> grid = PlaceGrid(*camera);
    for (std::size_t i = 0; grid && i < grid->corners.size(); ++i) {
        const Vector3& corner = grid->corners[i];
        if (corner.z >= 0)
            continue;   // behind the projector
        Gizmos::color = colors[i];
        Gizmos::DrawLine(grid->projectorToWorld.Position(), grid->projectorToWorld.TransformPoint(corner / 2));
    }
    Gizmos::color = colors[0];
    // PlaceGrid left m_points in the projector's normalised coordinates, so they are gathered
    // again in the world.
    IntersectFrustumWaterPlane(*camera, m_points);
    for (const Vector3& point : m_points)
        Gizmos::DrawWireSphere(point, 1);
}

}   // namespace world
