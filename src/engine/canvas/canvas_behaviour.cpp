/*
 * Calls a hook on the enabled canvas components of one object or of a whole active subtree,
 * parents before children, and finds or adds an object's rectangle when it is first asked for.
 */
#include "engine/canvas/canvas_behaviour.h"

namespace engine {

void CanvasBehaviour::Describe(ClassRecord<CanvasBehaviour>& c)
{
    c.Property("rectTransform", &CanvasBehaviour::GetRectTransform);
}

RectTransform& CanvasBehaviour::FindRectTransform() const
{
    RectTransform& rect = Object().GetOrAdd<RectTransform>();
    // Kept, so that later calls of GetRectTransform don't search the object again.
    m_rectTransform = &rect;
    return rect;
}

void CanvasBehaviour::Tell(GameObject& object, void (CanvasBehaviour::*hook)())
{
    // By index: a hook may be the first to ask for the rectangle.
    for (std::size_t i = 0; object.IsActive() && i < object.Components().size(); ++i) {
        Component* component = object.Components()[i];
        if (component->IsEnabled() && component->Class().IsA(ClassOf<CanvasBehaviour>()))
            (static_cast<CanvasBehaviour*>(component)->*hook)();
    }
}

void CanvasBehaviour::TellAllBelow(GameObject& object, void (CanvasBehaviour::*hook)())
{
    // An inactive object shuts out its whole subtree.
    if (!object.IsActive())
        return;
    Tell(object, hook);
    for (engine::Transform* child : object.Transform().Children())
        TellAllBelow(child->Object(), hook);
}

}   // namespace engine
