#pragma once

#include "engine/core/scene/game_object.h"

#include <vector>

// An object together with all that lies below it.
namespace engine {

/// What `GetAllInChildren` finds, to keep, or for a loop whose steps may destroy some of it.
template <class T>
std::vector<Handle<T>> HandlesBelow(const GameObject& root, bool includeInactive)
{
    const std::vector<T*> found = root.GetAllInChildren<T>(includeInactive);
    return {found.begin(), found.end()};
}

/// Without `includeInactive`, a child that is switched off keeps its layer, and so does all below it.
inline void SetLayerOfTree(GameObject& root, int layer, bool includeInactive)
{
    root.SetLayer(layer);
    for (const Transform* child : root.Transform().Children()) {
        if (includeInactive || child->Object().IsActiveSelf())
            SetLayerOfTree(child->Object(), layer, includeInactive);
    }
}

}   // namespace engine
