#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/game_object.h"
#include "engine/input/key.h"

namespace engine {

/// Turns the messages that an event camera sends to its object into events, for those who aren't on that object.
///
///     UIEventListener::Get(button).onClick.Add([](GameObject& clicked) { ... });
class UIEventListener final : public Component
{
public:
    static void Describe(ClassRecord<UIEventListener>& c);
    static UIEventListener& Get(GameObject& object) { return object.GetOrAdd<UIEventListener>(); }

    /// Handlers get the listener's object first.
    template <class... A>
    using Handlers = EventList<GameObject&, A...>;

    Handlers<> onClick, onDoubleClick;   // only while the object has an enabled collider
    Handlers<bool> onHover, onPress, onSelect;
    Handlers<bool> onLongPress;   // false after 0.2 s, true after 0.5 s
    Handlers<> onDragStart, onDragEnd;
    Handlers<Vector2> onDrag;                      // pixels
    Handlers<GameObject*> onDragOver, onDragOut;   // the dragged object
    Handlers<float> onScroll;                      // notches of the wheel
    Handlers<Key> onKey;

private:
    bool HasEnabledCollider() const;
};

}   // namespace engine
