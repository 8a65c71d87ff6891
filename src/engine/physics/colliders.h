#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/meshes/mesh.h"

#include <memory>
#include <optional>

class btCollisionShape;
struct btDbvtNode;

namespace engine {

class Collider;
class MeshTriangles;
class Rigidbody;

/// Where a ray or a moving ball meets a collider, in the world.
struct RaycastHit
{
    Collider* collider = nullptr;
    Vector3 point;    // on the collider
    Vector3 normal;   // of length 1, away from the collider
    float distance = 0;

    // Of a ray on a mesh collider; zero otherwise.
    Vector3 barycentricCoordinate;   // the weights of the triangle's corners
    Vector2 textureCoordinate;       // of the mesh's first channel
};

/// The shape of an object for rays, triggers and rigid bodies. It follows the object's position, rotation and scale.
class Collider : public Component
{
public:
    static void Describe(ClassRecord<Collider>& c);

    /// The box around it in the world.
    virtual engine::Bounds Bounds() const = 0;
    /// Against this collider alone, enabled or not; by the rules of Physics.
    std::optional<RaycastHit> Raycast(const Ray& ray, float reach) { return Cast(ray, 0, reach); }
    std::optional<RaycastHit> Cast(const Ray& ray, float radius, float reach);

    /// The body that it is a part of: the nearest enabled one on its object or above. Null for scenery.
    Rigidbody* Body() const;

    /// The middle of the shape in its object's space, and in the world.
    const Vector3& Center() const { return m_center; }
    void SetCenter(const Vector3& center);
    virtual Vector3 WorldCenter() const;
    virtual Quaternion WorldRotation() const;

    /// The library's shape around WorldCenter, scaled but not turned; null for an empty one. Private to this module.
    const std::shared_ptr<btCollisionShape>& Shape();

    /// A trigger stops no body; it reports what enters it. See TriggerEvents.
    bool isTrigger = false;

protected:
    /// To be called after any change of the shape.
    void ShapeChanged();

private:
    friend class ColliderTree;

    /// The arguments are checked, and the caller fills in the hit's collider.
    virtual std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const = 0;
    virtual std::shared_ptr<btCollisionShape> MakeShape() const = 0;

    void Enabled() final;
    void Disabled() final;

    Vector3 m_center;
    std::shared_ptr<btCollisionShape> m_shape;
    Vector3 m_shapeScale;           // that m_shape was made for
    btDbvtNode* m_leaf = nullptr;   // in the tree of all colliders
    int m_staleIndex = -1;          // in the tree's list of those whose leaf is out of date
    bool m_listed = false;
};

/// Any side may be 0 long.
class BoxCollider final : public Collider
{
public:
    static void Describe(ClassRecord<BoxCollider>& c);

    const Vector3& Size() const { return m_size; }
    void SetSize(const Vector3& size);
    engine::Bounds Bounds() const override;

private:
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const override;
    std::shared_ptr<btCollisionShape> MakeShape() const override;
    Vector3 WorldExtents() const;

    Vector3 m_size = Vector3::One();
};

/// Stays round: the largest of the object's scales counts.
class SphereCollider final : public Collider
{
public:
    static void Describe(ClassRecord<SphereCollider>& c);

    float Radius() const { return m_radius; }
    void SetRadius(float radius);
    float WorldRadius() const;
    engine::Bounds Bounds() const override;

private:
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const override;
    std::shared_ptr<btCollisionShape> MakeShape() const override;

    float m_radius = 0.5f;
};

class CapsuleCollider final : public Collider
{
public:
    static void Describe(ClassRecord<CapsuleCollider>& c);

    float Radius() const { return m_radius; }
    void SetRadius(float radius);
    /// From tip to tip; less than two radii make a sphere.
    float Height() const { return m_height; }
    void SetHeight(float height);
    /// The object's axis along which it lies: 0 x, 1 y, 2 z.
    int Direction() const { return m_direction; }
    void SetDirection(int axis);
    engine::Bounds Bounds() const override;

private:
    /// In the world: all points within `radius` of the line from the centre less `half` to the centre plus `half`.
    struct Measures
    {
        Vector3 half;
        float radius;
    };
    Measures WorldMeasures() const;
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const override;
    std::shared_ptr<btCollisionShape> MakeShape() const override;

    float m_radius = 0.5f;
    float m_height = 2;
    int m_direction = 1;
};

/// The triangles of a mesh: a surface without an inside. Without a mesh of its own it takes that of its object's
/// renderer when it is created. After changing the mesh, set it again.
class MeshCollider final : public Collider
{
public:
    static void Describe(ClassRecord<MeshCollider>& c);

    Mesh* SharedMesh() const { return m_mesh.Get(); }
    void SetSharedMesh(AssetRef<Mesh> mesh);
    engine::Bounds Bounds() const override;

private:
    void Created() override;
    std::optional<RaycastHit> Sweep(const Ray& ray, float radius, float reach) const override;
    std::shared_ptr<btCollisionShape> MakeShape() const override;
    /// Made on first use; null without any triangle.
    MeshTriangles* Triangles() const;

    AssetRef<Mesh> m_mesh;
    mutable std::shared_ptr<MeshTriangles> m_triangles;
};

}   // namespace engine
