/*
 * Copies a mesh's usable triangles and finds where a ray or a moving ball first meets them. Of
 * hands out the shared copy; Sweep brings a query from the world into mesh space, where VisitAlong
 * picks candidates from Bullet's tree. A plain ray is solved there by CastRay, while a ball is
 * tested against triangles taken back to the world. The tree is built on first need and points
 * into the copied arrays, so these must stay as the constructor leaves them.
 */
#include "engine/physics/world/mesh_triangles.h"

#include "engine/physics/world/bullet.h"
#include "engine/physics/world/sweeps.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>

#include <unordered_map>

namespace engine {

namespace {

// Holds weak pointers, so the map alone keeps no copy alive. It is never destroyed, so
// ~MeshTriangles can still use it when a copy dies during program exit.
std::unordered_map<std::uint64_t, std::weak_ptr<MeshTriangles>>& SharedTriangles()
{
    static auto& shared = *new std::unordered_map<std::uint64_t, std::weak_ptr<MeshTriangles>>;
    return shared;
}

// The id fills the upper 32 bits and the version the lower: id 5 in version 2 gives 5 * 2^32 + 2.
// A new version thus gets its own copy, while holders of the old one keep theirs.
std::uint64_t KeyOf(const Mesh& mesh)
{
    return std::uint64_t{mesh.InstanceId()} << 32 | mesh.Version();
}

/// The rows of the matrix's upper left 3 by 3.
std::array<Vector3, 3> RowsOf(const Matrix& m)
{
    return {{{m(0, 0), m(0, 1), m(0, 2)}, {m(1, 0), m(1, 1), m(1, 2)}, {m(2, 0), m(2, 1), m(2, 2)}}};
}

}   // namespace

std::shared_ptr<MeshTriangles> MeshTriangles::Of(Mesh& mesh)
{
    std::shared_ptr<MeshTriangles> triangles = SharedTriangles()[KeyOf(mesh)].lock();
    if (!triangles)
        SharedTriangles()[KeyOf(mesh)] = triangles = std::make_shared<MeshTriangles>(mesh);
    return triangles;
}

MeshTriangles::MeshTriangles(const Mesh& mesh) : m_key(KeyOf(mesh)), m_vertices(mesh.Vertices())
{
    const auto isUsable = [&](std::uint32_t index) { return index < m_vertices.size() && IsSane(m_vertices[index]); };
    for (const SubMesh& subMesh : mesh.SubMeshes()) {
        // Counting in threes drops a leftover: of 7 indices, those from 0 and 3 make triangles and
        // the last is ignored.
        for (std::size_t i = 0; !subMesh.lines && i + 3 <= subMesh.indices.size(); i += 3) {
            const std::span corners(&subMesh.indices[i], 3);
            if (std::ranges::all_of(corners, isUsable))
                m_indices.insert(m_indices.end(), corners.begin(), corners.end());
        }
    }
    if (IsEmpty())
        return;

    btVector3 min = ToBullet(Corner(0));
    btVector3 max = min;
    for (std::uint32_t index : m_indices) {
        min.setMin(ToBullet(m_vertices[index]));
        max.setMax(ToBullet(m_vertices[index]));
    }
    m_bounds = engine::Bounds::FromMinMax(FromBullet(min), FromBullet(max));
    // Without one coordinate for each vertex, m_uv stays empty and CastRay leaves the texture
    // coordinate alone.
    if (const std::vector<Vector4> uv = mesh.Uv(0); uv.size() == m_vertices.size()) {
        for (const Vector4& each : uv)
            m_uv.push_back({each.x, each.y});
    }
}

MeshTriangles::~MeshTriangles()
{
    SharedTriangles().erase(m_key);
}

btBvhTriangleMeshShape& MeshTriangles::Shape()
{
    if (!m_shape) {
        const int count = static_cast<int>(m_indices.size() / 3);
        m_arrays.emplace(count, reinterpret_cast<int*>(m_indices.data()), int{3 * sizeof(int)},
                         static_cast<int>(m_vertices.size()), &m_vertices.front().x, int{sizeof(Vector3)});
        m_arrays->setPremadeAabb(ToBullet(m_bounds.Min()), ToBullet(m_bounds.Max()));
        // Bullet's compact nodes share 31 bits between part and triangle number. With 10 for the
        // part, 21 remain, so from 2^21 = 2,097,152 triangles on the larger nodes are used.
        const bool fitsCompactNodes = count < 1 << (31 - MAX_NUM_PARTS_IN_BITS);
        m_shape.emplace(&*m_arrays, fitsCompactNodes);
    }
    return *m_shape;
}

template <class F>
void MeshTriangles::VisitAlong(const Ray& local, const Vector3& extents, float reach, F visit)
{
    // The tree is given only the part of the ray that can matter, however long that is. The slack covers rounding.
    const Vector3 slack = extents + Vector3::One() * (1e-3f + 1e-6f * local.origin.Length());
    const auto span = ClipRay(local.origin, local.direction, reach, m_bounds.Min() - slack, m_bounds.Max() + slack);
    if (!span || !IsSane(slack) || !IsSane(local.PointAt(span->leave)))
        return;

    struct Callback final : btTriangleCallback
    {
        explicit Callback(F& visit) : visit(visit) {}
        void processTriangle(btVector3*, int, int triangle) override { visit(3 * static_cast<std::size_t>(triangle)); }
        F& visit;
    } callback(visit);
    const btVector3 from = ToBullet(local.PointAt(span->enter));
    const btVector3 to = ToBullet(local.PointAt(span->leave));
    // A path without length gives the cast no direction, so nothing is visited.
    if (from.distance2(to) > 0)
        Shape().performConvexcast(&callback, from, to, ToBullet(-slack), ToBullet(slack));
}

std::optional<RaycastHit> MeshTriangles::Sweep(const Matrix& toWorld, const Ray& ray, float radius, float reach)
{
    const Matrix toLocal = toWorld.AffineInverse();
    // Only this way fills the barycentric and texture coordinates; a ball's hit leaves them at
    // their defaults.
    if (radius == 0)
        return CastRay(toWorld, toLocal, ray, reach);

    // A ball stays round in the world only, so the triangles are brought there.
    const auto rows = RowsOf(toLocal);
    // The ball becomes an ellipsoid in mesh space. Its half width along an axis is that row's
    // length times the radius: at a scale of 2, a radius of 1 becomes 0.5.
    const Vector3 extents = Vector3{rows[0].Length(), rows[1].Length(), rows[2].Length()} * radius;
    const Ray local{toLocal.TransformPoint(ray.origin), toLocal.TransformVector(ray.direction)};
    std::optional<RaycastHit> nearest;
    VisitAlong(local, extents, reach, [&](std::size_t first) {
        // Skips faces turned away. This is done in mesh space because a mirroring scale would flip
        // a normal made from the world's corners. Edge-on triangles stay, as a ball can touch
        // their rim.
        if (Dot(Cross(Corner(first + 1) - Corner(first), Corner(first + 2) - Corner(first)), local.direction) > 0)
            return;
        const Vector3 a = toWorld.TransformPoint(Corner(first));
        const Vector3 b = toWorld.TransformPoint(Corner(first + 1));
        const Vector3 c = toWorld.TransformPoint(Corner(first + 2));
        const auto onTriangle = [&](const Vector3& point) { return NearestOnTriangle(point, a, b, c); };
        // The best hit so far becomes the reach, so a later one can only be as near or nearer.
        if (auto hit = SweepConvex(ray, radius, nearest ? nearest->distance : reach, 0, onTriangle))
            nearest = hit;
    });
    return nearest;
}

std::optional<RaycastHit> MeshTriangles::CastRay(const Matrix& toWorld, const Matrix& toLocal, const Ray& ray,
                                                 float reach)
{
    constexpr float seam = 1e-5f;   // triangles overlap by this share, so that no ray slips between two

    // Its direction is not of length 1 here: distances stay those of the world.
    const Ray local{toLocal.TransformPoint(ray.origin), toLocal.TransformVector(ray.direction)};
    RaycastHit hit;
    hit.distance = reach;
    std::optional<std::size_t> found;
    VisitAlong(local, {}, reach, [&](std::size_t first) {
        const Vector3 ab = Corner(first + 1) - Corner(first);
        const Vector3 ac = Corner(first + 2) - Corner(first);
        // With corners (0,0,0), (1,0,0), (0,1,0) and a ray from (0.25,0.5,2) along (0,0,-1), the
        // normal is (0,0,1), approach 1 and distance 2; u is 0.25 and v 0.5, which leaves 0.25 for
        // the first corner.
        const Vector3 normal = Cross(ab, ac);
        const Vector3 from = local.origin - Corner(first);
        const float approach = -Dot(normal, local.direction);
        const float distance = Dot(from, normal) / approach;
        // Negated as a whole so that NaN, from 0/0 on an edge-on triangle, is refused too.
        if (!(approach > 0 && distance >= 0 && distance <= hit.distance))
            return;
        const Vector3 across = Cross(from, local.direction);
        const float u = Dot(ac, across) / approach;
        const float v = -Dot(ab, across) / approach;
        if (!(u >= -seam && v >= -seam && u + v <= 1 + seam))
            return;
        found = first;
        hit.distance = distance;
        hit.normal = normal;
        hit.barycentricCoordinate = {1 - u - v, u, v};
    });
    if (!found)
        return {};

    const auto blend = [&](const auto& values) {
        const std::uint32_t* corner = &m_indices[*found];
        const Vector3& weight = hit.barycentricCoordinate;
        const auto& first = values[corner[0]];
        return first + (values[corner[1]] - first) * weight.y + (values[corner[2]] - first) * weight.z;
    };
    hit.point = toWorld.TransformPoint(blend(m_vertices));
    if (!m_uv.empty())
        hit.textureCoordinate = blend(m_uv);
    const auto rows = RowsOf(toLocal);
    // Normals go by the inverse's transpose to stay upright on a stretched surface: at a scale of
    // (2,1,1), (1,1,0) becomes (0.5,1,0) before it is brought to length 1.
    const Vector3 normal = rows[0] * hit.normal.x + rows[1] * hit.normal.y + rows[2] * hit.normal.z;
    hit.normal = normal / normal.Length();
    return hit;
}

std::shared_ptr<btCollisionShape> MeshTriangles::Scaled(std::shared_ptr<MeshTriangles> triangles, const Vector3& scale)
{
    struct Holder
    {
        Holder(std::shared_ptr<MeshTriangles> held, const Vector3& scale)
            : triangles(std::move(held)), shape(&triangles->Shape(), ToBullet(scale))
        {}
        // Declared before the shape that points into it, so it is made first and destroyed last.
        std::shared_ptr<MeshTriangles> triangles;
        btScaledBvhTriangleMeshShape shape;
    };
    if (!IsSane(Vector3{1 / scale.x, 1 / scale.y, 1 / scale.z}))
        return nullptr;
    auto holder = std::make_shared<Holder>(std::move(triangles), scale);
    // Shares the holder's count but points at its shape, so whoever keeps the shape keeps the
    // triangles.
    return {holder, &holder->shape};
}

}   // namespace engine
