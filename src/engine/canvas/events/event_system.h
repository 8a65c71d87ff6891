#pragma once

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/events/handlers.h"

namespace engine {

class Pointer;

/// Makes events (handlers.h) of touches, the mouse and the keys, in the Events phase. Of several, only the one that was
/// enabled last works.
///
/// Every finger is a pointer; the mouse counts only while there is no finger. A press: enter, down, initialise
/// potential drag. A drag begins after DragThreshold; when it is another object's, the pressed one gets its up then,
/// and no click. A release: up, click or drop, end drag, and for a finger exit. A cancelled or vanished finger: the
/// same without click and drop.
class EventSystem final : public Component
{
public:
    static void Describe(ClassRecord<EventSystem>& c);

    static constexpr float DragThreshold = 10;   // pixels

    EventSystem();
    ~EventSystem() override;

    /// Null when none is enabled.
    static EventSystem* Current();

    /// The object that gets the keys; null for none.
    GameObject* Selected() const { return m_selected.Get(); }
    /// Sends deselect to the one before, then select.
    void SetSelected(GameObject* object);

    /// The graphics that take a pointer at a point of the screen, the one drawn last first.
    static std::vector<GraphicHit> RaycastAll(Vector2 screenPoint);
    /// The first of those; without a graphic when there is none.
    static GraphicHit Raycast(Vector2 screenPoint);
    /// Tested at once; false without an event system. Input::IsOverUi asks this for a pointer.
    static bool IsOverUi(Vector2 screenPoint);

    /// The frame's part.
    static void RunCurrent();

private:
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    void RunFingers();
    void RunMouse();
    void RunKeys();
    void CancelPointers();

    Handle<GameObject> m_selected;
    std::vector<std::shared_ptr<Pointer>> m_fingers;
    std::vector<std::shared_ptr<Pointer>> m_mouse;   // by button
    Vector2 m_mousePosition;                         // in the last frame
    bool m_mouseHovers = false;
};

}   // namespace engine
