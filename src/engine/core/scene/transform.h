#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/matrix.h"
#include "engine/maths/quaternion.h"
#include "engine/maths/vector.h"

#include <vector>

namespace engine {

/// Where an object is: local values below its parent, world values made from them when somebody asks.
///
/// World values are never stale: a write marks what lies below as changed, a read brings it up to date. Whoever is
/// marked, all below is marked too, so that marking stops at the first one that already is.
class Transform final : public Component
{
public:
    static void Describe(ClassRecord<Transform>& c);

    const Vector3& LocalPosition() const { return m_localPosition; }
    const Quaternion& LocalRotation() const { return m_localRotation; }
    const Vector3& LocalScale() const { return m_localScale; }
    void SetLocalPosition(const Vector3& position)
    {
        m_localPosition = position;
        MarkChanged();
    }
    /// Of any length; four zeros turn nothing.
    void SetLocalRotation(const Quaternion& rotation)
    {
        m_localRotation = rotation.Normalized();
        MarkChanged();
    }
    void SetLocalScale(const Vector3& scale)
    {
        m_localScale = scale;
        MarkChanged();
    }
    /// Degrees; read back as 0..360.
    Vector3 LocalEulerAngles() const { return m_localRotation.EulerAngles(); }
    void SetLocalEulerAngles(const Vector3& degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }

    Vector3 Position() const { return LocalToWorld().Position(); }
    Quaternion Rotation() const;
    /// The scale in the world, exact unless a turned object lies below one that is scaled unevenly.
    Vector3 LossyScale() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetEulerAngles(const Vector3& degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetPositionAndRotation(const Vector3& position, const Quaternion& rotation);

    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    void SetForward(const Vector3& direction);

    const Matrix& LocalToWorld() const
    {
        if (m_changed)
            BringUpToDate();
        return m_localToWorld;
    }
    Matrix WorldToLocal() const { return LocalToWorld().AffineInverse(); }
    /// Grows whenever the world values have changed; for what is computed from them.
    std::uint32_t Version() const
    {
        LocalToWorld();
        return m_version;
    }

    /// The next change of the world values, and only that one, puts the transform on the list Moved. For the tree of
    /// colliders, which empties the list: it can't look at every version before every ray.
    void ReportNextMove()
    {
        LocalToWorld();
        m_reportsMove = true;
    }
    static std::vector<Handle<Transform>>& Moved();

    /// Points take position, rotation and scale; vectors rotation and scale; directions rotation only.
    Vector3 TransformPoint(const Vector3& point) const { return LocalToWorld().TransformPoint(point); }
    Vector3 InverseTransformPoint(const Vector3& point) const { return WorldToLocal().TransformPoint(point); }
    Vector3 TransformVector(const Vector3& vector) const { return LocalToWorld().TransformVector(vector); }
    Vector3 InverseTransformVector(const Vector3& vector) const { return WorldToLocal().TransformVector(vector); }
    Vector3 TransformDirection(const Vector3& direction) const { return Rotation() * direction; }
    Vector3 InverseTransformDirection(const Vector3& direction) const { return Inverse(Rotation()) * direction; }

    /// In the object's own axes, or in the world's.
    void Translate(const Vector3& way, bool inWorld = false);
    void Rotate(const Vector3& degrees, bool inWorld = false);
    void RotateAround(const Vector3& point, const Vector3& axis, float degrees);
    /// Turns forward to the target; stays as it is when it is already there.
    void LookAt(const Vector3& target, const Vector3& up = Vector3::Up());

    /// Null at the top of the scene.
    Transform* Parent() const { return m_parent; }
    Transform& Root() const;
    /// Appends to the new parent's children. Keeps the pose in the world, or the local values. Throws when one of the two
    /// belongs to a template and the other one to the scene.
    void SetParent(Transform* parent, bool keepWorldPose = true);
    bool IsChildOf(const Transform& ancestor) const;

    int ChildCount() const { return static_cast<int>(m_children.size()); }
    /// Null when there is no such child.
    Transform* Child(int index) const;
    const std::vector<Transform*>& Children() const { return m_children; }
    /// Names joined by "/", one direct child a name; null when there is none.
    Transform* Find(std::string_view path) const;

    int SiblingIndex() const;
    void SetSiblingIndex(int index);

private:
    friend class GameObject;
    friend class Scene;
    friend void DestroyNow(EngineObject*);

    void MarkChanged()
    {
        if (!m_changed)
            MarkAllChanged();
    }
    void MarkAllChanged();
    void BringUpToDate() const;
    /// The list this object stands in: its parent's, or the scene's.
    std::vector<Transform*>& Siblings() const;

    Vector3 m_localPosition;
    Quaternion m_localRotation = Quaternion::Identity();
    Vector3 m_localScale = Vector3::One();
    mutable bool m_changed = true;
    bool m_reportsMove = false;
    mutable std::uint32_t m_version = 0;
    mutable Matrix m_localToWorld;
    Transform* m_parent = nullptr;
    std::vector<Transform*> m_children;
};

}   // namespace engine
