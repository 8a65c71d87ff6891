#pragma once

#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/events/handlers.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

/// Moves its graphic with the pointer and tells scripts. During the drag pointers pass through the graphic, so that
/// what lies below is found. Its handlers throw when the object has no graphic.
class Dragable final : public CanvasBehaviour, public BeginDragHandler, public DragHandler, public EndDragHandler
{
public:
    static void Describe(ClassRecord<Dragable>& c);

    bool followMousePos = true;
    Handle<ScrollView> scrollRect;   // gets each of the three events afterwards

    // All get the dragged object; the last also the object under the pointer.
    script::LUACALLBACKFUNC onBeginDragInLua;
    script::LUACALLBACKFUNC onDragingInLua;
    script::LUACALLBACKFUNC onDragEndInLua;

    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData& data) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void SetRaycastTarget(bool isTarget) const;
    void Follow(Vector2 pointer) const;
    void PassOn(void (ScrollView::*handler)(PointerEventData&), PointerEventData& data) const;

    Handle<Camera> camera;   // the main canvas's
    Vector3 _offset;         // of the object from the pointer, in the world
    /// Drags it: pointers pass through the graphic meanwhile. While the component is off, the one that did.
    std::shared_ptr<PointerEventData> m_pointer;
};

/// Turns or moves a target while its own object is dragged. A pixel turns it by a degree, about its own axes.
class DragGameObject final : public Component, public DragHandler
{
public:
    static void Describe(ClassRecord<DragGameObject>& c);

    Handle<engine::Transform> Target;   // its own, when none is set at the start
    bool DragRotationX = false;         // by vertical drags
    bool DragRotationY = true;          // by horizontal ones
    bool DragMove = false;              // puts its local x and y under the pointer

    void OnDrag(PointerEventData& data) override;

private:
    void Start() override;
};

/// Stays under the mouse, or the first finger.
class DragImage final : public Component
{
public:
    static void Describe(ClassRecord<DragImage>& c);

    /// Whether a graphic of `obj` takes a pointer there, on top or not.
    bool FindPointerOverUIObj(const GameObject* obj) const;

private:
    void Update(float dt) override;
};

}   // namespace ui
