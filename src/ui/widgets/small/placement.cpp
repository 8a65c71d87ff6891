/*
 * Places and sizes objects by something else on the screen: the right edge of a camera's picture,
 * or another rectangle. The two components that use the edge share a helper and turn its x into a
 * width or a position in each update. The tutorial frame either follows its target in each update
 * or is placed by one delayed job, and taking a new target cancels whatever was going on for the
 * old one.
 */
#include "ui/widgets/small/placement.h"

#include "engine/canvas/layout/layout_element.h"
#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/widgets/ui_root.h"

namespace ui {

namespace {

/// The x of the right edge of a camera's picture, in a transform's space or the world's. Finds the camera by the object's
/// layer when none is set; none when there is no such camera.
std::optional<float> RightEdgeIn(const Transform* space, Handle<Camera>& camera, const GameObject& object)
{
    // Written back to the component's field, so the search is repeated only while there is no
    // camera.
    if (!camera)
        camera = UIViewer::CameraOf(object.Layer());
    if (!camera)
        return {};
    // In the viewport x runs from 0 at the left to 1 at the right.
    const Vector3 edge = camera->ViewportToWorld({1, 0, 0});
    const float x = space ? space->InverseTransformPoint(edge).x : edge.x;
    return IsFinite(x) ? std::optional(x) : std::nullopt;
}

}   // namespace

void JQRightAlign::Describe(ClassRecord<JQRightAlign>& c)
{
    c.Field("uiCamera", &JQRightAlign::uiCamera);
}

void JQRightAlign::Update(float)
{
    auto* widget = Object().Get<UIWidget>();
    const std::optional<float> edge = RightEdgeIn(&Transform(), uiCamera, Object());
    if (!widget || !edge)
        return;
    // In the widget's own space the x of the edge is its distance from the origin, and so the
    // width of a widget that grows to the right from there.
    const int width = Narrow<int>(*edge);
    // The stored width starts empty, so the first edge found always passes; later only a changed
    // whole number does.
    if (std::exchange(m_lastWidth, width) == width)
        return;
    widget->SetWidth(width);
    if (Component* bar = Object().GetInParents(ClassOf<UIProgressBar>()))
        static_cast<UIProgressBar*>(bar)->ForceUpdate();
}

void JQMark::Describe(ClassRecord<JQMark>& c)
{
    c.Field("uiCamera", &JQMark::uiCamera);
    c.Field("index", &JQMark::index);
    c.Field("maxIndex", &JQMark::maxIndex);
    c.Field("offset", &JQMark::offset);
}

void JQMark::Update(float)
{
    // The parent's space, because the local position set below is measured in it; without a parent
    // that is the world.
    const std::optional<float> edge = RightEdgeIn(Transform().Parent(), uiCamera, Object());
    if (!edge || maxIndex == 0)
        return;
    Vector3 position = Transform().LocalPosition();
    // With an edge of 500, an offset of 100 and index 1 of 4, x is 400 * 1 / 4 + 100 = 200. Index
    // 0 gives the offset, index 4 the edge.
    position.x = (*edge - offset) * static_cast<float>(index) / static_cast<float>(maxIndex) + offset;
    if (IsFinite(position.x) && !Identical(position, Transform().LocalPosition()))
        Transform().SetLocalPosition(position);
}

void SorterTag::Describe(ClassRecord<SorterTag>& c)
{
    c.Field("Space3D", &SorterTag::Space3D);
    c.Method("GetSorter", &SorterTag::GetSorter);
    c.Method("SetSorter", &SorterTag::SetSorter);
    c.Method("SetSpace3D", &SorterTag::SetSpace3D);
}

void SorterTag::SetSpace3D(float z)
{
    const Vector3 position = Transform().LocalPosition();
    if (IsFinite(z))
        Transform().SetLocalPosition({position.x, position.y, z});
}

void GuideToPos::Describe(ClassRecord<GuideToPos>& c)
{
    // The target is an object, or any of its components.
    c.Method("SetTarget", [](GuideToPos& self, EngineObject* target, bool updateSet) {
        // A null target stays null through both casts, and SetTarget ignores it.
        const auto* component = dynamic_cast<Component*>(target);
        self.SetTarget(component ? &component->Object() : dynamic_cast<GameObject*>(target), updateSet);
    });
    c.Method("DelTarget", &GuideToPos::DelTarget);
}

void GuideToPos::SetTarget(GameObject* target, bool updateSet)
{
    if (!target)
        return;
    auto* rectangle = target->Get<RectTransform>();
    // Checked before DelTarget, so a target that is refused leaves the former one in force.
    if (!rectangle)
        throw std::invalid_argument("GuideToPos: " + target->Name() + " has no RectTransform");
    DelTarget();
    m_target = rectangle;
    m_follows = updateSet;
    if (!updateSet)
        m_waiting = StartJob(PlaceLater());
}

void GuideToPos::DelTarget()
{
    // Otherwise a job begun for an earlier target would still place the frame, over the new one.
    m_waiting.Stop();
    m_target = nullptr;
    m_follows = false;
}

void GuideToPos::Update(float)
{
    if (m_follows)
        Place();
}

Job GuideToPos::PlaceLater()
{
    co_await NextFrame();
    co_await EndOfFrame();
    Place();
}

void GuideToPos::Place()
{
    // The target may have been destroyed since it was set.
    if (!m_target)
        return;
    Vector2 size = m_target->Size();
    // The larger value counts on each axis: a size of 100 by 50 with a preferred 160 by 40 gives
    // 160 by 50.
    if (const auto* element = m_target->Object().Get<LayoutElement>())
        size = {std::max(size.x, element->preferredWidth), std::max(size.y, element->preferredHeight)};
    RectTransform& frame = Object().GetOrAdd<RectTransform>();
    // The position set below is that of the pivot, so the rectangles cover each other only if both
    // have the same one.
    frame.SetPivot(m_target->Pivot());
    for (Axis axis : BothAxes)
        frame.SetSizeWithCurrentAnchors(axis, Along(size, axis));
    const engine::Transform& target = m_target->Transform();
    Transform().SetPositionAndRotation(target.Position(), target.Rotation());
    Transform().SetLocalScale(target.LocalScale());
}

}   // namespace ui
