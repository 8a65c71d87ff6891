/*
 * Gives each kind of collider its bounds, its sweep against a ray or ball, and its Bullet shape,
 * all worked out from the object's current transform. Cast checks the arguments and leaves the
 * geometry to the class's Sweep. Shape keeps what MakeShape built until the scale changes or a
 * setter calls ShapeChanged, which also marks a listed collider as stale in the ColliderTree.
 * Enabling and disabling add it to that tree and remove it.
 */
#include "engine/physics/colliders.h"

#include "engine/core/scene/game_object.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/world/bullet.h"
#include "engine/physics/world/collider_tree.h"
#include "engine/physics/world/mesh_triangles.h"
#include "engine/physics/world/sweeps.h"
#include "engine/render/renderer.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>

namespace engine {

namespace {

constexpr float thinnestShape = 1e-4f;   // the library can't collide what has no volume
constexpr Vector3 unitAxes[] = {Vector3::Right(), Vector3::Up(), Vector3::Forward()};

}   // namespace

void Collider::Describe(ClassRecord<Collider>& c)
{
    c.Field("isTrigger", &Collider::isTrigger);
    c.Property("bounds", &Collider::Bounds);
    c.Property("attachedRigidbody", &Collider::Body);
}

std::optional<RaycastHit> Collider::Cast(const Ray& ray, float radius, float reach)
{
    const Ray unit{ray.origin, ray.direction.Normalized()};
    // The comparisons are negated so that NaN fails them too. A direction of length 0 is also
    // refused here, so each Sweep can count on a direction of length 1 and measure distances in
    // world units.
    if (!IsSane(ray.origin) || !(unit.direction.SquaredLength() > 0) || !(radius >= 0) || !(reach >= 0))
        return {};
    std::optional<RaycastHit> hit = Sweep(unit, radius, reach);
    if (!hit || !IsSane(hit->point))
        return {};
    hit->collider = this;
    return hit;
}

Rigidbody* Collider::Body() const
{
    for (GameObject* object = &Object(); object; object = object->Parent()) {
        // A disabled body is passed over and the search goes on upwards, so a collider can belong
        // to a body further up.
        if (auto* body = object->Get<Rigidbody>(); body && body->IsEnabled())
            return body;
    }
    return nullptr;
}

void Collider::SetCenter(const Vector3& center)
{
    m_center = center;
    ShapeChanged();
}

Vector3 Collider::WorldCenter() const
{
    return Transform().TransformPoint(m_center);
}

Quaternion Collider::WorldRotation() const
{
    return Transform().Rotation();
}

const std::shared_ptr<btCollisionShape>& Collider::Shape()
{
    // The scale below a turning parent wavers by rounding.
    const Vector3 scale = Transform().LossyScale();
    // The tolerance grows with the scale: at (1, 1, 1) it is about 0.00017. A NaN scale fails the
    // comparison and leads to the branch that checks the bounds. A null shape isn't remembered as
    // a result, so it is tried again at each call.
    if (!m_shape || !(Distance(scale, m_shapeScale) <= 1e-4f * scale.Length())) {
        m_shape = IsSane(Bounds()) ? MakeShape() : nullptr;
        m_shapeScale = scale;
    }
    return m_shape;
}

void Collider::ShapeChanged()
{
    m_shape = nullptr;
    if (m_listed)
        ColliderTree::Instance().MarkStale(*this);
}

void Collider::Enabled()
{
    ColliderTree::Instance().Add(*this);
}

void Collider::Disabled()
{
    ColliderTree::Instance().Remove(*this);
}

void BoxCollider::Describe(ClassRecord<BoxCollider>& c)
{
    c.Parent<Collider>();
    c.Property("center", &BoxCollider::Center, &BoxCollider::SetCenter);
    c.Property("size", &BoxCollider::Size, &BoxCollider::SetSize);
}

void BoxCollider::SetSize(const Vector3& size)
{
    m_size = size;
    ShapeChanged();
}

Vector3 BoxCollider::WorldExtents() const
{
    // Half the sides, positive even for a mirrored object: a size of 2 at a scale of -3 gives 3.
    return AbsOf(Scale(m_size, Transform().LossyScale())) / 2;
}

Bounds BoxCollider::Bounds() const
{
    // The scale is left at 1 because the extents already contain it.
    const Matrix pose = Matrix::TRS(WorldCenter(), Transform().Rotation(), Vector3::One());
    return engine::Bounds{{}, WorldExtents()}.Transformed(pose);
}

std::optional<RaycastHit> BoxCollider::Sweep(const Ray& ray, float radius, float reach) const
{
    const Vector3 center = WorldCenter();
    const Vector3 half = WorldExtents();
    const Quaternion rotation = Transform().Rotation();
    // Into the box's own frame, moved and turned but not scaled, so that lengths along the ray
    // stay those of the world.
    const Ray local{Inverse(rotation) * (ray.origin - center), Inverse(rotation) * ray.direction};

    std::optional<RaycastHit> hit;
    if (radius > 0) {
        hit = SweepConvex(local, radius, reach, 0, [&](const Vector3& p) {
            const auto within = [](float value, float limit) { return std::min(std::max(value, -limit), limit); };
            // The nearest point of the box, side by side: with half sides of 1, (3, 0.5, -2)
            // becomes (1, 0.5, -1).
            return Vector3{within(p.x, half.x), within(p.y, half.y), within(p.z, half.z)};
        });
    } else if (auto span = ClipRay(local.origin, local.direction, reach, -half, half); span && span->axis >= 0) {
        // The span's axis picks the face that was entered; a span without one counts as a miss.
        const Vector3& axis = unitAxes[span->axis];
        hit.emplace();
        hit->distance = span->enter;
        // The normal faces against the ray: one that travels towards -x enters through the +x
        // face.
        hit->normal = Dot(axis, local.direction) < 0 ? axis : -axis;
        // Exactly on the face, however far the ray has come.
        hit->point = Scale(local.PointAt(span->enter), Vector3::One() - axis) + Scale(half, hit->normal);
    }
    if (hit) {
        // Back to the world. The distance needs no change, since the frames differ by no scale.
        hit->point = center + rotation * hit->point;
        hit->normal = rotation * hit->normal;
    }
    return hit;
}

std::shared_ptr<btCollisionShape> BoxCollider::MakeShape() const
{
    // Added to every half side, so a side of 0 still gets some thickness.
    return std::make_shared<btBoxShape>(ToBullet(WorldExtents() + Vector3::One() * thinnestShape));
}

void SphereCollider::Describe(ClassRecord<SphereCollider>& c)
{
    c.Parent<Collider>();
    c.Property("center", &SphereCollider::Center, &SphereCollider::SetCenter);
    c.Property("radius", &SphereCollider::Radius, &SphereCollider::SetRadius);
}

void SphereCollider::SetRadius(float radius)
{
    m_radius = radius;
    ShapeChanged();
}

float SphereCollider::WorldRadius() const
{
    const Vector3 scale = AbsOf(Transform().LossyScale());
    return std::abs(m_radius) * std::max({scale.x, scale.y, scale.z});
}

Bounds SphereCollider::Bounds() const
{
    return {WorldCenter(), Vector3::One() * WorldRadius()};
}

std::optional<RaycastHit> SphereCollider::Sweep(const Ray& ray, float radius, float reach) const
{
    // The sphere is swept as a single point, its centre, with the whole radius passed as rounding.
    return SweepConvex(ray, radius, reach, WorldRadius(), [center = WorldCenter()](const Vector3&) { return center; });
}

std::shared_ptr<btCollisionShape> SphereCollider::MakeShape() const
{
    return std::make_shared<btSphereShape>(std::max(WorldRadius(), thinnestShape));
}

void CapsuleCollider::Describe(ClassRecord<CapsuleCollider>& c)
{
    c.Parent<Collider>();
    c.Property("center", &CapsuleCollider::Center, &CapsuleCollider::SetCenter);
    c.Property("radius", &CapsuleCollider::Radius, &CapsuleCollider::SetRadius);
    c.Property("height", &CapsuleCollider::Height, &CapsuleCollider::SetHeight);
    c.Property("direction", &CapsuleCollider::Direction, &CapsuleCollider::SetDirection);
}

void CapsuleCollider::SetRadius(float radius)
{
    m_radius = radius;
    ShapeChanged();
}

void CapsuleCollider::SetHeight(float height)
{
    m_height = height;
    ShapeChanged();
}

void CapsuleCollider::SetDirection(int axis)
{
    // Keeps the value a valid index into unitAxes, whatever the caller passes.
    m_direction = std::clamp(axis, 0, 2);
    ShapeChanged();
}

// The thickness takes the larger scale of the two axes across, the length that of the axis along.
// With radius 0.5, height 2, direction 1 and scale (2, 3, 1), the radius is 1 and half is 3 - 1 =
// 2 long. When the radius uses up the height, half is 0 and a sphere remains.
CapsuleCollider::Measures CapsuleCollider::WorldMeasures() const
{
    const Vector3& axis = unitAxes[m_direction];
    const Vector3 scale = AbsOf(Transform().LossyScale());
    const Vector3 across = Scale(scale, Vector3::One() - axis);
    const float radius = std::abs(m_radius) * std::max({across.x, across.y, across.z});
    const float half = std::max(std::abs(m_height) * Dot(scale, axis) / 2 - radius, 0.f);
    return {Transform().TransformDirection(axis) * half, radius};
}

Bounds CapsuleCollider::Bounds() const
{
    const Measures measures = WorldMeasures();
    // The box around the middle line, widened by the radius on every side.
    return {WorldCenter(), AbsOf(measures.half) + Vector3::One() * measures.radius};
}

std::optional<RaycastHit> CapsuleCollider::Sweep(const Ray& ray, float radius, float reach) const
{
    const Measures measures = WorldMeasures();
    const Vector3 center = WorldCenter();
    return SweepConvex(ray, radius, reach, measures.radius, [&](const Vector3& point) {
        return NearestOnSegment(point, center - measures.half, center + measures.half);
    });
}

std::shared_ptr<btCollisionShape> CapsuleCollider::MakeShape() const
{
    const Measures measures = WorldMeasures();
    const float radius = std::max(measures.radius, thinnestShape);
    // Bullet's capsules take the distance between the centres of the two end balls, not the height
    // from tip to tip. The shape isn't turned, so the axis has to be chosen by class below.
    const float length = 2 * measures.half.Length();
    if (m_direction == 0)
        return std::make_shared<btCapsuleShapeX>(radius, length);
    if (m_direction == 2)
        return std::make_shared<btCapsuleShapeZ>(radius, length);
    return std::make_shared<btCapsuleShape>(radius, length);
}

void MeshCollider::Describe(ClassRecord<MeshCollider>& c)
{
    c.Parent<Collider>();
    c.Property("sharedMesh", &MeshCollider::SharedMesh, &MeshCollider::SetSharedMesh);
}

void MeshCollider::Created()
{
    // A mesh that was set before creation is kept.
    if (auto* renderer = Object().Get<MeshRenderer>(); renderer && !m_mesh)
        SetSharedMesh(renderer->SharedMesh());
}

void MeshCollider::SetSharedMesh(AssetRef<Mesh> mesh)
{
    m_mesh = std::move(mesh);
    // Dropped even when the same mesh is set again, which is how changes to its contents get
    // picked up.
    m_triangles = nullptr;
    ShapeChanged();
}

MeshTriangles* MeshCollider::Triangles() const
{
    // An empty result stays in m_triangles, so it isn't asked for again at each call, though
    // callers get null for it.
    if (!m_triangles && m_mesh)
        m_triangles = MeshTriangles::Of(*m_mesh);
    return m_triangles && !m_triangles->IsEmpty() ? m_triangles.get() : nullptr;
}

Bounds MeshCollider::Bounds() const
{
    // Without triangles this is an empty box, carried along by the transform.
    return (Triangles() ? Triangles()->Bounds() : engine::Bounds()).Transformed(Transform().LocalToWorld());
}

std::optional<RaycastHit> MeshCollider::Sweep(const Ray& ray, float radius, float reach) const
{
    return Triangles() ? Triangles()->Sweep(Transform().LocalToWorld(), ray, radius, reach) : std::nullopt;
}

std::shared_ptr<btCollisionShape> MeshCollider::MakeShape() const
{
    // The call to Triangles comes first because it fills m_triangles, which is then passed on as a
    // shared pointer.
    return Triangles() ? MeshTriangles::Scaled(m_triangles, Transform().LossyScale()) : nullptr;
}

}   // namespace engine
