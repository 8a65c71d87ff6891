#pragma once

#include "engine/core/scene/game_object.h"

namespace foundation {

using namespace engine;

/// Searches through all that lies below a scene object.
struct TransformExtension
{
    /// A child at the path `childName`, else the first that the same search finds below one of the children; null when
    /// there is none.
    static GameObject* TransformFindFirstChildByName(GameObject& go, std::string_view childName);
    /// Appends every object below `go` with exactly this name, depth first; true when the list holds anything then.
    static bool TransformFindAllChildByName(GameObject& go, std::vector<GameObject*>& ansList,
                                            std::string_view childName);
    /// The names of the object and of all below it, depth first; "无" for a missing object.
    static std::vector<std::string> GetAllBindPointName(GameObject* go);

    /// The object's component, added when it has none.
    template <class T>
    static T& TryGetComponent(GameObject& go)
    {
        return go.GetOrAdd<T>();
    }
};

}   // namespace foundation
