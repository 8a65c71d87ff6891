#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"
#include "engine/toolkit/widgets/ui_root.h"

namespace engine {

class UICamera;

/// What lies at a point of the screen.
struct UIHit
{
    Handle<GameObject> object;   // none: nothing
    Handle<UICamera> camera;
};

/// A finger, or a button of the mouse. Positions are pixels from the lower left corner.
struct UITouch
{
    int id = 0;   // the finger's; -1, -2, -3 for the left, right and middle button
    Vector2 position;
    Vector2 totalDelta;   // since the press
    UIHit under;
    UIHit pressed;   // it is also what is dragged
    Handle<GameObject> draggedOver;
    float pressTime = 0;
    float clickTime = -1;   // of its last click
    bool isDown = false;
    bool isClickPending = false;
    bool isDragging = false;
    bool longPressStarted = false;
    bool longPressFinished = false;
};

/// Makes its object's camera an event camera: touches on the colliders that it shows become messages to their objects,
/// in the Events phase. Event cameras are asked by falling depth; hit_test.h tells which collider wins in one of them.
///
///     OnHover(bool)             the mouse came or left
///     OnPress(bool)             down, and up again
///     OnSelect(bool)            after a press; the object stays selected until a press elsewhere
///     OnLongPress(bool)         held in place: false after 0.2 s, true after 0.5 s
///     OnDragStart, OnDrag(Vector2 pixels), OnDragEnd        to the pressed object; a drag ends the pending click
///     OnDragOver(dragged), OnDragOut(dragged)               to what the touch comes over and leaves meanwhile
///     OnClick, OnDoubleClick    a release sends OnDragEnd, OnPress(false), OnClick, OnDoubleClick
///     OnScroll(notches)         to what the mouse is over
///     OnKey(Key)                to the selected object
///
/// Inactive objects get nothing; disabled components do. Any receiver may destroy or switch off anything.
class UICamera final : public UIViewer
{
public:
    static void Describe(ClassRecord<UICamera>& c);

    static constexpr float DragThreshold = 10;   // pixels

    /// Null when its object has none.
    Camera* CachedCamera() const { return Object().Get<Camera>(); }
    /// The topmost enabled event camera that shows the layer; may be none.
    static UICamera* FindCameraForLayer(int layer);
    static UIHit Raycast(Vector2 screenPoint);

    // Of the running event, else of the last one. A press keeps its camera until it ends.
    static UICamera* Current();
    static Camera* CurrentCamera();
    static Vector2 LastEventPosition();
    /// Null unless a touch's message is being sent.
    static const UITouch* CurrentTouch();
    /// Whether the running event comes from the right or the middle mouse button, which controls ignore.
    static bool IsSideButton();
    /// Where the last event lies in the x-y plane of a transform; none without a camera, or when it misses the plane.
    static std::optional<Vector2> LastEventPositionIn(const engine::Transform& space);

    static bool IsPressed(const GameObject& object);
    /// Whether the mouse is over it.
    static bool IsHighlighted(const GameObject& object);
    static GameObject* Selected();
    static void SetSelected(GameObject* object);

    /// One frame of all event cameras.
    static void RunEvents();

private:
    void Enabled() override;
    void Disabled() override;
};

}   // namespace engine
