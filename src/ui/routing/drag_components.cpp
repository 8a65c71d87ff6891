/*
 * Lets a pointer drag an object, turn or move a target, or carry an image along. In Dragable, each
 * of the three drag events moves the object, calls its script callback and then goes on to the
 * scroll view. Disabled and Enabled end and resume a drag that is interrupted, by way of the event
 * data kept in m_pointer.
 */
#include "ui/routing/drag_components.h"

#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/graphic.h"
#include "ui/routing/gui_root.h"

namespace ui {

namespace {

/// Without a camera the world's units are pixels.
Vector3 PointerInWorld(Vector2 pointer, const Camera* camera)
{
    const Vector3 point{pointer.x, pointer.y, 0};
    return camera ? camera->ScreenToWorld(point) : point;
}

}   // namespace

void Dragable::Describe(ClassRecord<Dragable>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Field("followMousePos", &Dragable::followMousePos);
    c.Field("scrollRect", &Dragable::scrollRect);
    c.Method("OnBeginDrag", &Dragable::OnBeginDrag);
    c.Method("OnDrag", &Dragable::OnDrag);
    c.Method("OnEndDrag", &Dragable::OnEndDrag);
}

void Dragable::Created()
{
    CanvasBehaviour::Created();
    camera = GUIRoot::GetQGUICamera();
}

void Dragable::Enabled()
{
    CanvasBehaviour::Enabled();
    // A list that is shown anew switches its items off and on, also the one under the finger.
    if (m_pointer && m_pointer->pointerDrag == &Object() && Object().Get<Graphic>()) {
        SetRaycastTarget(false);
        PassOn(&ScrollView::OnBeginDrag, *m_pointer);
    } else {
        m_pointer = nullptr;
    }
}

void Dragable::Disabled()
{
    CanvasBehaviour::Disabled();
    // Not cleared below, so that Enabled can resume the drag if the pointer still has hold of this
    // object.
    if (!m_pointer)
        return;
    // What is inactive isn't told that its drag has ended.
    if (Object().Get<Graphic>())
        SetRaycastTarget(true);
    PassOn(&ScrollView::OnEndDrag, *m_pointer);
}

void Dragable::OnBeginDrag(PointerEventData& data)
{
    SetRaycastTarget(false);
    // Set before the callback, so that Disabled can end the drag when the script switches the
    // object off.
    m_pointer = SharedEventData(data);
    // An object at x 110 that is grabbed at x 100 keeps an offset of 10, so it doesn't jump to the
    // pointer. The z is dropped, since Follow takes it from the point that it finds.
    _offset = Object().Position() - PointerInWorld(data.position, camera.Get());
    _offset.z = 0;
    Follow(data.position);
    onBeginDragInLua.CallNamed(data.pointerDrag);
    if (IsActiveAndEnabled())   // else the view has been told of the end
        PassOn(&ScrollView::OnBeginDrag, data);
}

void Dragable::OnDrag(PointerEventData& data)
{
    Follow(data.position);
    onDragingInLua.CallNamed(data.pointerDrag);
    PassOn(&ScrollView::OnDrag, data);
}

void Dragable::OnEndDrag(PointerEventData& data)
{
    SetRaycastTarget(true);
    // Cleared before the callback: if the script switches the object off there, Disabled won't
    // send the view a second end.
    m_pointer = nullptr;
    Follow(data.position);
    onDragEndInLua.CallNamed(data.pointerDrag, data.pointerEnter);
    PassOn(&ScrollView::OnEndDrag, data);
}

void Dragable::SetRaycastTarget(bool isTarget) const
{
    Graphic* graphic = Object().Get<Graphic>();
    if (!graphic)
        throw std::runtime_error("Dragable: an image or a text was expected on " + Object().Name());
    graphic->raycastTarget = isTarget;
}

void Dragable::Follow(Vector2 pointer) const
{
    Vector3 point;
    // When the pointer gives no point for the rect, the object stays where it is.
    if (followMousePos && GetRectTransform().ScreenToWorld(pointer, camera.Get(), point))
        Object().SetPosition(point + _offset);
}

void Dragable::PassOn(void (ScrollView::*handler)(PointerEventData&), PointerEventData& data) const
{
    if (ScrollView* view = scrollRect.Get())
        (view->*handler)(data);
}

void DragGameObject::Describe(ClassRecord<DragGameObject>& c)
{
    c.Field("Target", &DragGameObject::Target);
    c.Field("DragRotationX", &DragGameObject::DragRotationX);
    c.Field("DragRotationY", &DragGameObject::DragRotationY);
    c.Field("DragMove", &DragGameObject::DragMove);
}

void DragGameObject::Start()
{
    if (!Target)
        Target = &Transform();
}

void DragGameObject::OnDrag(PointerEventData& data)
{
    if (!Target)
        return;
    // With both flags set, a delta of (10, 4) turns the target by -4 about x and -10 about y.
    if (DragRotationX || DragRotationY)
        Target->Rotate({DragRotationX ? -data.delta.y : 0, DragRotationY ? -data.delta.x : 0, 0});
    if (!DragMove)
        return;
    Vector3 point = PointerInWorld(data.position, data.pressEventCamera.Get());
    // SetLocalPosition works in the parent's space, so the world point is converted first. Without
    // a parent the two spaces are the same.
    if (const engine::Transform* parent = Target->Parent())
        point = parent->InverseTransformPoint(point);
    if (std::isfinite(point.SquaredLength()))   // the parent may have no scale
        Target->SetLocalPosition({point.x, point.y, Target->LocalPosition().z});
}

void DragImage::Describe(ClassRecord<DragImage>& c)
{
    c.Method("FindPointerOverUIObj", &DragImage::FindPointerOverUIObj);
    // Update ignores its argument, so 0 will do.
    c.Method("Update", [](DragImage& self) { self.Update(0); });
}

void DragImage::Update(float)
{
    // Asked for anew in each frame, while Dragable keeps the camera that it found in Created.
    const Camera* camera = GUIRoot::GetQGUICamera();
    Object().SetPosition(PointerInWorld(Input::MousePosition(), camera));
}

bool DragImage::FindPointerOverUIObj(const GameObject* obj) const
{
    // A hit may lack a graphic, hence the test before it is used. A null obj matches nothing, so
    // the result is false.
    return std::ranges::any_of(EventSystem::RaycastAll(Input::MousePosition()),
                               [obj](const GraphicHit& hit) { return hit.graphic && &hit.graphic->Object() == obj; });
}

}   // namespace ui
