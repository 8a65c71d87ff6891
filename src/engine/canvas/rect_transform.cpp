/*
 * Keeps a rectangle, its anchors and the local position of its object in agreement. The setters
 * end in Place, which derives position and rectangle from the fields and passes a changed
 * rectangle down to the children. The Transform can also be moved directly, so m_anchored may be
 * stale; AnchoredPosition works out the true value from m_reference, and it has to be stored
 * before Place replaces that reference. FollowHierarchy does the same after a change of parent and
 * then tells the canvas components, while the screen functions intersect a ray with the
 * rectangle's plane.
 */
#include "engine/canvas/rect_transform.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/layout/layout.h"
#include "engine/core/scene/hierarchy.h"
#include "engine/render/cameras/camera.h"

namespace engine {

namespace {

Vector2 Times(Vector2 a, Vector2 b)
{
    return {a.x * b.x, a.y * b.y};
}

}   // namespace

void RectTransform::Describe(ClassRecord<RectTransform>& c)
{
    using R = RectTransform;
    c.Property("anchorMin", &R::AnchorMin, &R::SetAnchorMin);
    c.Property("anchorMax", &R::AnchorMax, &R::SetAnchorMax);
    c.Property("pivot", &R::Pivot, &R::SetPivot);
    c.Property("sizeDelta", &R::SizeDelta, &R::SetSizeDelta);
    c.Property("anchoredPosition", &R::AnchoredPosition, &R::SetAnchoredPosition);
    c.Computed("anchoredPosition3D", &R::AnchoredPosition3D, &R::SetAnchoredPosition3D);
    c.Computed("offsetMin", &R::OffsetMin, &R::SetOffsetMin);
    c.Computed("offsetMax", &R::OffsetMax, &R::SetOffsetMax);
    c.Property("rect", &R::LocalRect);
    c.Method("SetSizeWithCurrentAnchors", &R::SetSizeWithCurrentAnchors);
    c.Property("worldCorners", [](R& r) {
        const std::array<Vector3, 4> corners = r.WorldCorners();
        return std::vector(corners.begin(), corners.end());
    });
    c.Method("ScreenToWorld", [](R& r, Vector2 point, Camera* camera) {
        Vector3 world;
        const bool isThere = r.ScreenToWorld(point, camera, world);
        return std::tuple(isThere, world);
    });
    c.Method("ScreenToLocal", [](R& r, Vector2 point, Camera* camera) {
        Vector2 local;
        const bool isThere = r.ScreenToLocal(point, camera, local);
        return std::tuple(isThere, local);
    });
    c.Method("ContainsScreenPoint",
             [](R& r, Vector2 point, Camera* camera) { return r.ContainsScreenPoint(point, camera); });
    // Writing the pivot to itself changes no field, but runs Set, which makes position and
    // rectangle from the loaded fields.
    c.AfterLoad([](R& r) { r.Set(r.m_pivot, r.m_pivot); });
}

void RectTransform::Created()
{
    // One that was added to an object leaves it where it is.
    const Rect parent = ParentRect();
    // With the reference set first, AnchoredPosition yields the offset that keeps the object where
    // it is. The emptied rectangle makes Place see a change even for the default size, so that it
    // reaches the children.
    if (!m_isPlaced) {
        m_reference = ReferencePoint(parent);
        m_rect = {};   // the children have had no rectangle to follow
    }
    m_anchored = AnchoredPosition();
    Place(parent);
}

void RectTransform::Enabled()
{
    Layout::Mark(Object());
}

void RectTransform::Disabled()
{
    Layout::Mark(Object());
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max)
{
    // Both are tested before either is written, so a bad value leaves the pair as it was. One Set
    // for both also spares the children a size made of one new and one old anchor.
    if (!IsFinite(min) || !IsFinite(max))
        return;
    m_anchorMin = min;
    Set(m_anchorMax, max);
}

RectTransform* RectTransform::Parent() const
{
    GameObject* parent = Object().Parent();
    return parent ? parent->Get<RectTransform>() : nullptr;
}

Rect RectTransform::ParentRect() const
{
    const RectTransform* parent = Parent();
    return parent ? parent->m_rect : Rect();
}

Vector2 RectTransform::ReferencePoint(const Rect& parent) const
{
    // For a parent rectangle from (-100, -50) with size 200 by 100, both anchors at (0, 1) give
    // the point (-100, 50).
    const Vector2 part = m_anchorMin + Times(m_anchorMax - m_anchorMin, m_pivot);
    return {parent.x + parent.width * part.x, parent.y + parent.height * part.y};
}

Vector2 RectTransform::AnchoredPosition() const
{
    const Vector3& position = Transform().LocalPosition();
    const Vector2 local{position.x, position.y};
    // While the position still matches, the stored value is returned, so that repeated adding and
    // subtracting doesn't let it drift. If the object was moved to 18 with reference 10, the
    // result is 8.
    return Identical(local, m_reference + m_anchored) ? m_anchored : local - m_reference;
}

Vector3 RectTransform::AnchoredPosition3D() const
{
    const Vector2 position = AnchoredPosition();
    return {position.x, position.y, Transform().LocalPosition().z};
}

void RectTransform::SetAnchoredPosition3D(const Vector3& position)
{
    if (!std::isfinite(position.z))
        return;
    SetAnchoredPosition({position.x, position.y});
    // Read again after the call above, which may have moved x and y.
    const Vector3 local = Transform().LocalPosition();
    Transform().SetLocalPosition({local.x, local.y, position.z});
}

Vector2 RectTransform::OffsetMin() const
{
    return AnchoredPosition() - Times(m_sizeDelta, m_pivot);
}

Vector2 RectTransform::OffsetMax() const
{
    return AnchoredPosition() + Times(m_sizeDelta, Vector2::One() - m_pivot);
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max)
{
    // The inverse of OffsetMin and OffsetMax: offsets 10 and -10 with pivot 0.5 give a size delta
    // of -20 and an anchored position of 0.
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + Times(max - min, m_pivot));
}

void RectTransform::SetSizeWithCurrentAnchors(Axis axis, float size)
{
    const Rect parent = ParentRect();
    const Vector2 between = Times({parent.width, parent.height}, m_anchorMax - m_anchorMin);
    Vector2 delta = m_sizeDelta;
    // With anchors 0 and 1 in a parent 200 wide, a width of 150 needs a delta of -50. Coinciding
    // anchors leave nothing between them, so the delta is the size.
    Along(delta, axis) = size - Along(between, axis);
    SetSizeDelta(delta);
}

void RectTransform::Set(Vector2& field, Vector2 value)
{
    if (!IsFinite(value))
        return;
    // Taken up before the field changes, or a direct move of the Transform would be undone by
    // Place. When the field is m_anchored itself, the new value simply replaces this one.
    m_anchored = AnchoredPosition();
    field = value;
    Place(ParentRect());
}

void RectTransform::Place(const Rect& parent)
{
    m_isPlaced = true;
    m_reference = ReferencePoint(parent);
    const Vector2 position = m_reference + m_anchored;
    const Vector3 local = Transform().LocalPosition();
    // An unchanged position isn't written, and only x and y are ever replaced; z stays the
    // object's own.
    if (!Identical(position, {local.x, local.y}) && IsFinite(position)) {
        Transform().SetLocalPosition({position.x, position.y, local.z});
        CanvasUpdate::NoteMove();
    }

    const Vector2 size = Times({parent.width, parent.height}, m_anchorMax - m_anchorMin) + m_sizeDelta;
    const Vector2 corner = -Times(size, m_pivot);
    // Testing the corner covers the size too, since infinity times a pivot of 0 is NaN. Children
    // depend on this rectangle alone, so the walk below can stop when it is unchanged; a mere move
    // reaches them through the Transform.
    if (!IsFinite(corner) || (Identical(size, Size()) && Identical(corner, {m_rect.x, m_rect.y})))
        return;
    // Stored before anyone is told, so that listeners and children read the new rectangle.
    m_rect = {corner.x, corner.y, size.x, size.y};
    CanvasUpdate::NoteMove();
    if (Object().IsActive())
        Layout::Mark(Object());
    CanvasBehaviour::Tell(Object(), &CanvasBehaviour::RectChanged);
    for (engine::Transform* child : Transform().Children()) {
        if (auto* rect = child->Object().Get<RectTransform>()) {
            // Uses the child's old reference, which Place is about to replace.
            rect->m_anchored = rect->AnchoredPosition();
            rect->Place(m_rect);
        }
    }
}

void RectTransform::FollowHierarchy(const HierarchyChange& change)
{
    GameObject& object = change.moved.Object();
    const bool hasNewParent = change.oldParent != change.moved.Parent();
    // A move among the same siblings leaves the parent's rectangle as it was, so nothing needs
    // placing.
    if (auto* rect = hasNewParent ? object.Get<RectTransform>() : nullptr) {
        const Rect parent = rect->ParentRect();
        // With a kept world pose the new reference comes first, so the offset adapts: local x 20
        // and new reference 50 give -30. Otherwise the offset is measured from the old reference
        // and kept: from 0 it is 20, and the object goes to 70.
        if (change.keptWorldPose)
            rect->m_reference = rect->ReferencePoint(parent);
        rect->m_anchored = rect->AnchoredPosition();
        rect->Place(parent);
    }
    const Canvas* before = change.oldParent ? Canvas::RootAbove(change.oldParent->Object()) : nullptr;
    const Canvas* now = Canvas::RootAbove(object);
    // After a move within one parent this is skipped, so that parent hears ChildrenChanged once,
    // from the call below.
    if (hasNewParent && change.oldParent) {
        Canvas::MarkOrder(change.oldParent->Object());
        CanvasBehaviour::Tell(change.oldParent->Object(), &CanvasBehaviour::ChildrenChanged);
    }
    if (GameObject* parent = object.Parent())
        CanvasBehaviour::Tell(*parent, &CanvasBehaviour::ChildrenChanged);
    if (hasNewParent)
        CanvasBehaviour::Tell(object, &CanvasBehaviour::ParentChanged);
    if (before != now)
        CanvasBehaviour::TellAllBelow(object, &CanvasBehaviour::CanvasChanged);
    Canvas::MarkOrder(object);
}

std::array<Vector3, 4> RectTransform::WorldCorners() const
{
    const float right = m_rect.x + m_rect.width, top = m_rect.y + m_rect.height;
    const Matrix& m = Transform().LocalToWorld();
    return {m.TransformPoint({m_rect.x, m_rect.y, 0}), m.TransformPoint({m_rect.x, top, 0}),
            m.TransformPoint({right, top, 0}), m.TransformPoint({right, m_rect.y, 0})};
}

bool RectTransform::ScreenToWorld(Vector2 screenPoint, const Camera* camera, Vector3& world) const
{
    world = {};
    // Without a camera, screen units are taken as world units and the ray runs straight along z.
    const Ray ray =
        camera ? camera->ScreenRay(screenPoint) : Ray{{screenPoint.x, screenPoint.y, 0}, Vector3::Forward()};
    const Vector3 normal = Transform().Forward();
    const float approach = Dot(normal, ray.direction);
    const float distance = Dot(normal, Transform().Position() - ray.origin) / approach;
    // Rejects a ray almost parallel to the plane; the negated comparison catches NaN as well. A
    // plane behind the start counts as missed only with a camera.
    if (!(std::abs(approach) > 1e-6f) || !std::isfinite(distance) || (camera && distance < 0))
        return false;
    world = ray.PointAt(distance);
    return true;
}

bool RectTransform::ScreenToLocal(Vector2 screenPoint, const Camera* camera, Vector2& local) const
{
    local = {};
    Vector3 world;
    if (!ScreenToWorld(screenPoint, camera, world))
        return false;
    // By the two axes of the plane alone: the scale along z may be 0.
    const Matrix& m = Transform().LocalToWorld();
    const Vector3 x = m.TransformVector(Vector3::Right()), y = m.TransformVector(Vector3::Up());
    const Vector3 way = world - m.Position();
    const float xx = Dot(x, x), xy = Dot(x, y), yy = Dot(y, y);
    // Solves way = a * x + b * y from its dot products with both axes, which also holds for skewed
    // ones. Axes of length 2 and way (6, 4, 0) give (12 * 4 / 16, 8 * 4 / 16) = (3, 2).
    const Vector2 found =
        Vector2{Dot(way, x) * yy - Dot(way, y) * xy, Dot(way, y) * xx - Dot(way, x) * xy} / (xx * yy - xy * xy);
    // A scale of 0 along x or y makes the divisor 0, and the point has no local counterpart.
    if (!IsFinite(found))
        return false;
    local = found;
    return true;
}

bool RectTransform::ContainsScreenPoint(Vector2 screenPoint, const Camera* camera) const
{
    Vector2 local;
    // The result has to be tested first: a miss leaves local at zero, which can lie inside the
    // rectangle.
    return ScreenToLocal(screenPoint, camera, local) && m_rect.Contains(local);
}

}   // namespace engine
