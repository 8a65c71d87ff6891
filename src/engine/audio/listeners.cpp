/*
 * Keeps the enabled listeners of each sound layer in the order in which they were enabled.
 * ListenerOf takes the front one, so a later listener is heard from only once those before it are
 * disabled.
 */
#include "engine/audio/listeners.h"

#include "engine/render/cameras/camera.h"

namespace engine {

namespace {

std::vector<ListenerComponent*>& EnabledListeners(SoundLayer layer)
{
    // Never destroyed, so a listener that is disabled during program exit still finds its list.
    static auto& listeners = *new std::array<std::vector<ListenerComponent*>, 2>;
    return listeners[static_cast<std::size_t>(layer)];
}

}   // namespace

const Transform* ListenerOf(SoundLayer layer)
{
    if (const auto& listeners = EnabledListeners(layer); !listeners.empty())
        return &listeners.front()->Transform();
    const Camera* camera = Camera::Main();
    return camera ? &camera->Transform() : nullptr;
}

void ListenerComponent::Enabled()
{
    EnabledListeners(m_layer).push_back(this);
}

void ListenerComponent::Disabled()
{
    std::erase(EnabledListeners(m_layer), this);
}

}   // namespace engine
