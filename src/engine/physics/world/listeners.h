#pragma once

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <vector>

namespace engine {

/// The enabled components of a class, which enter and leave by themselves.
template <class T>
std::vector<T*>& EnabledList()
{
    static auto& list = *new std::vector<T*>;
    return list;
}

/// Calls `tell` for each of the object's enabled components that is also a Listener. A call may destroy any of them.
template <class Listener, class F>
void TellListeners(GameObject& object, F tell)
{
    std::vector<Handle<Component>> listeners;
    for (Component* component : object.Components()) {
        if (dynamic_cast<Listener*>(component))
            listeners.push_back(component);
    }
    for (const Handle<Component>& component : listeners) {
        if (component && component->IsActiveAndEnabled())
            RunLogged([&] { tell(dynamic_cast<Listener&>(*component)); });
    }
}

}   // namespace engine
