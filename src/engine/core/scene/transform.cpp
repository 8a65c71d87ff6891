/*
 * Keeps an object's place in the hierarchy and converts between its local and world pose.
 * Position, rotation and scale are stored relative to the parent; the world matrix is derived from
 * them and from the parent's matrix, and is marked as changed until it is built anew. The setters
 * for world values convert to local ones and go through the local setters. SetParent and
 * SetSiblingIndex rearrange the lists of siblings and then tell the handlers of HierarchyChanged.
 */
#include "engine/core/scene/transform.h"

#include "engine/core/scene/game_object.h"
#include "engine/core/scene/hierarchy.h"
#include "engine/core/scene/scene.h"
#include "engine/maths/affine.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

EventList<const HierarchyChange&>& HierarchyChanged()
{
    static auto& handlers = *new EventList<const HierarchyChange&>;
    return handlers;
}

void Transform::Describe(ClassRecord<Transform>& c)
{
    c.Property("localPosition", &Transform::LocalPosition, &Transform::SetLocalPosition);
    c.Property("localRotation", &Transform::LocalRotation, &Transform::SetLocalRotation);
    c.Property("localScale", &Transform::LocalScale, &Transform::SetLocalScale);
    c.Computed("localEulerAngles", &Transform::LocalEulerAngles, &Transform::SetLocalEulerAngles);

    c.Computed("position", &Transform::Position, &Transform::SetPosition);
    c.Computed("rotation", &Transform::Rotation, &Transform::SetRotation);
    c.Computed("eulerAngles", &Transform::EulerAngles, &Transform::SetEulerAngles);
    c.Property("lossyScale", &Transform::LossyScale);
    c.Method("SetPositionAndRotation", &Transform::SetPositionAndRotation);
    c.Computed("forward", &Transform::Forward, &Transform::SetForward);
    c.Property("right", &Transform::Right);
    c.Property("up", &Transform::Up);

    c.Method("TransformPoint", &Transform::TransformPoint);
    c.Method("InverseTransformPoint", &Transform::InverseTransformPoint);
    c.Method("TransformVector", &Transform::TransformVector);
    c.Method("InverseTransformVector", &Transform::InverseTransformVector);
    c.Method("TransformDirection", &Transform::TransformDirection);
    c.Method("InverseTransformDirection", &Transform::InverseTransformDirection);
    c.Method("Translate", &Transform::Translate);
    c.Method("Rotate", &Transform::Rotate);
    c.Method("RotateAround", &Transform::RotateAround);
    // Arguments that a caller may leave out get their defaults in these lambdas: here the up
    // direction, and in SetParent below, that the world pose is kept.
    c.Method("LookAt", [](engine::Transform& t, const Vector3& target, std::optional<Vector3> up) {
        t.LookAt(target, up.value_or(Vector3::Up()));
    });

    c.Computed("parent", &Transform::Parent, [](engine::Transform& t, engine::Transform* p) { t.SetParent(p); });
    c.Property("root", &Transform::Root);
    c.Method("SetParent", [](engine::Transform& t, engine::Transform* parent, std::optional<bool> keepWorldPose) {
        t.SetParent(parent, keepWorldPose.value_or(true));
    });
    c.Method("IsChildOf", [](engine::Transform& t, engine::Transform& ancestor) { return t.IsChildOf(ancestor); });
    c.Property("childCount", &Transform::ChildCount);
    c.Method("GetChild", &Transform::Child);
    c.Method("Find", &Transform::Find);
    c.Computed("siblingIndex", &Transform::SiblingIndex, &Transform::SetSiblingIndex);
}

std::vector<Handle<Transform>>& Transform::Moved()
{
    static auto& moved = *new std::vector<Handle<Transform>>;
    return moved;
}

void Transform::MarkAllChanged()
{
    m_changed = true;
    // Reported once: the flag falls here, and further changes aren't listed until it is set again.
    if (m_reportsMove) [[unlikely]] {
        m_reportsMove = false;
        Moved().push_back(this);
    }
    // The world matrices below build on this one, so the mark has to go down the tree.
    for (Transform* child : m_children)
        child->MarkChanged();
}

void Transform::BringUpToDate() const
{
    if (m_parent) {
        // Asks LocalToWorld instead of reading the parent's stored matrix, which may itself be
        // marked as changed.
        const Affine above(m_parent->LocalToWorld());
        (above * Matrix::TRS(m_localPosition, m_localRotation, m_localScale)).WriteTo(m_localToWorld);
    } else {
        m_localToWorld = Matrix::TRS(m_localPosition, m_localRotation, m_localScale);
    }
    m_changed = false;
    // Rises with each rebuilding, so comparing it with an earlier value shows whether the matrix
    // was built anew.
    ++m_version;
}

Quaternion Transform::Rotation() const
{
    // Goes up to the root, with the parent's turn on the left. Scale plays no part in it.
    return m_parent ? m_parent->Rotation() * m_localRotation : m_localRotation;
}

Vector3 Transform::LossyScale() const
{
    if (!m_parent)
        return m_localScale;
    // What is left of the world matrix once the turn is taken out; the sign of a mirrored axis survives.
    Quaternion back = Inverse(Rotation());
    const Matrix& m = LocalToWorld();
    // Below an unturned parent scaled (2, 1, 1), a child of scale 1 turned by 90 degrees about z
    // gets (1, 2, 1), because its own y axis now lies along the stretched one.
    return {(back * m.TransformVector(Vector3::Right())).x, (back * m.TransformVector(Vector3::Up())).y,
            (back * m.TransformVector(Vector3::Forward())).z};
}

void Transform::SetPosition(const Vector3& position)
{
    SetLocalPosition(m_parent ? m_parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(const Quaternion& rotation)
{
    // World is parent times local, so the parent's turn is taken out from the left: 90 degrees in
    // the world, below a parent turned by 30 about the same axis, leaves 60.
    SetLocalRotation(m_parent ? Inverse(m_parent->Rotation()) * rotation : rotation);
}

void Transform::SetPositionAndRotation(const Vector3& position, const Quaternion& rotation)
{
    SetPosition(position);
    SetRotation(rotation);
}

void Transform::SetForward(const Vector3& direction)
{
    SetRotation(Quaternion::LookRotation(direction, Vector3::Up(), Rotation()));
}

void Transform::Translate(const Vector3& way, bool inWorld)
{
    // Only the rotation is applied to a local way, so an object scaled by 2 still moves by 1 for a
    // way of length 1.
    SetPosition(Position() + (inWorld ? way : Rotation() * way));
}

void Transform::Rotate(const Vector3& degrees, bool inWorld)
{
    Quaternion turn = Quaternion::Euler(degrees);
    // A turn from the left is about the world's axes, one from the right about the object's own.
    SetRotation(inWorld ? turn * Rotation() : Rotation() * turn);
}

void Transform::RotateAround(const Vector3& point, const Vector3& axis, float degrees)
{
    Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    // The offset from the point is turned: from (3, 0, 0) around (1, 0, 0), by 180 degrees about
    // y, the offset (2, 0, 0) becomes (-2, 0, 0) and the position (-1, 0, 0).
    Vector3 position = point + turn * (Position() - point);
    SetPositionAndRotation(position, turn * Rotation());
}

void Transform::LookAt(const Vector3& target, const Vector3& up)
{
    SetRotation(Quaternion::LookRotation(target - Position(), up, Rotation()));
}

Transform& Transform::Root() const
{
    const Transform* root = this;
    while (root->m_parent)
        root = root->m_parent;
    return const_cast<Transform&>(*root);
}

void Transform::SetParent(Transform* parent, bool keepWorldPose)
{
    if (parent == m_parent || m_ending)   // what has ended stays where its memory is freed
        return;
    // IsChildOf doesn't count the object itself, hence the separate test. With a loop in the tree,
    // Root would not come to an end.
    if (parent && (parent == this || parent->IsChildOf(*this)))
        throw std::invalid_argument("an object can't be put below itself: " + Object().Name());
    const bool isStored = Root().Object().m_dormant;
    // No parent counts as the scene, so a part can't be taken out of a dormant tree either. If
    // this object isn't in a dormant tree, the parent must be, so it isn't null where its name is
    // read.
    if (isStored != (parent && parent->Root().Object().m_dormant)) {
        const std::string& stored = (isStored ? this : parent)->Object().Name();
        throw std::invalid_argument(stored + " belongs to a loaded asset: only a copy can be put together with the scene");
    }

    // Read before the parent changes, since all three are derived from it.
    Vector3 position = Position();
    Quaternion rotation = Rotation();
    Vector3 scale = LossyScale();

    // Siblings() goes by m_parent, so the old list is left before the exchange and the new one
    // joined after it. The object becomes the last among its new siblings.
    std::erase(Siblings(), this);
    Transform* oldParent = std::exchange(m_parent, parent);
    Siblings().push_back(this);
    MarkAllChanged();

    if (keepWorldPose) {
        SetPositionAndRotation(position, rotation);
        Vector3 above = parent ? parent->LossyScale() : Vector3::One();
        // World scale 6 below a parent of scale 2 gives 3; below a parent of scale 0 it gives 0
        // instead of dividing by zero.
        auto divide = [](float a, float b) { return b != 0 ? a / b : 0; };
        SetLocalScale({divide(scale.x, above.x), divide(scale.y, above.y), divide(scale.z, above.z)});
    }
    HierarchyChanged()({*this, oldParent, keepWorldPose});
    // Comes last, when links, pose and handlers are done, because steps that run from here may
    // change the object again.
    Object().Refresh();
}

bool Transform::IsChildOf(const Transform& ancestor) const
{
    for (const Transform* above = m_parent; above; above = above->m_parent) {
        if (above == &ancestor)
            return true;
    }
    return false;
}

Transform* Transform::Child(int index) const
{
    // Null for a negative index or one past the last child.
    return index >= 0 && index < ChildCount() ? m_children[static_cast<std::size_t>(index)] : nullptr;
}

Transform* Transform::Find(std::string_view path) const
{
    const Transform* at = this;
    while (at) {
        // "A/B" goes to the child A, drops "A/" and then looks for B below it. On each level the
        // first child of that name is taken; if the rest of the path isn't below it, the result is
        // null. Inactive children count too.
        std::size_t slash = path.find('/');
        std::string_view name = path.substr(0, slash);
        auto isNamed = [&](Transform* child) { return child->Object().Name() == name; };
        auto child = std::find_if(at->m_children.begin(), at->m_children.end(), isNamed);
        at = child == at->m_children.end() ? nullptr : *child;
        if (slash == std::string_view::npos)
            break;
        path.remove_prefix(slash + 1);
    }
    return const_cast<Transform*>(at);
}

std::vector<Transform*>& Transform::Siblings() const
{
    if (m_parent)
        return m_parent->m_children;
    // The flag is asked only of a root; what has a parent stands in the parent's list.
    return Object().m_dormant ? Scene::DormantList() : Scene::RootList();
}

int Transform::SiblingIndex() const
{
    const std::vector<Transform*>& siblings = Siblings();
    // For a transform that has been taken out of the list, this is the size of the list.
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index)
{
    // DestroyNow takes an ending object out of this list; putting it back would leave a pointer to
    // freed memory.
    if (m_ending)
        return;
    std::vector<Transform*>& siblings = Siblings();
    // Taken out first, so the index counts only the others: of A, B, C, moving A to 1 gives B, A,
    // C, and moving it to 9 gives B, C, A.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
    HierarchyChanged()({*this, m_parent, true});
}

}   // namespace engine
