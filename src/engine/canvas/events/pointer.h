#pragma once

#include "engine/canvas/events/event_system.h"

namespace engine {

/// The life of one finger or mouse button, as events. Private to this module.
class Pointer
{
public:
    Pointer(int id, MouseButton button);

    PointerEventData& Data() const { return *m_data; }
    bool IsPressed() const { return m_isPressed; }

    /// Sends nothing.
    void MoveTo(Vector2 position, Vector2 delta, const GraphicHit& hit);
    /// Exits and enters, until the object under the pointer and its ancestors are those that were entered.
    void Hover();
    void Press(EventSystem& system);
    void Drag();
    void Release(bool isCanceled);
    /// Ends a press as cancelled, and exits all.
    void Leave();

private:
    const std::shared_ptr<PointerEventData> m_data;
    std::vector<Handle<GameObject>> m_entered;   // innermost first
    std::vector<Handle<GameObject>> m_before;
    Handle<GameObject> m_clickTarget;
    bool m_isPressed = false;
};

}   // namespace engine
