/*
 * Keeps each listener in the RenderWorld's list for exactly as long as it lives.
 */
#include "engine/render/cameras/draw_events.h"

#include "engine/core/scene/component.h"
#include "engine/render/cameras/render_world.h"

namespace engine {

DrawEvents::DrawEvents()
{
    RenderWorld::Listeners().push_back(this);
}

DrawEvents::~DrawEvents()
{
    std::erase(RenderWorld::Listeners(), this);
}

Component* DrawEvents::Listener()
{
    // Looked up late, because the cast can't find the component while the constructor runs.
    if (!m_component)
        m_component = dynamic_cast<Component*>(this);
    return m_component && !m_component->IsDestroyed() && m_component->IsActiveAndEnabled() ? m_component : nullptr;
}

}   // namespace engine
