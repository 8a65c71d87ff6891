/*
 * Searches the hierarchy below an object, either for the first match or for all of them.
 */
#include "foundation/scene/transform_extension.h"

namespace foundation {

GameObject* TransformExtension::TransformFindFirstChildByName(GameObject& go, std::string_view childName)
{
    // The path is tried from this object before any child is searched, so a direct child wins over
    // a deeper one in an earlier branch.
    if (Transform* found = go.Transform().Find(childName))
        return &found->Object();
    for (Transform* child : go.Transform().Children()) {
        if (GameObject* found = TransformFindFirstChildByName(child->Object(), childName))
            return found;
    }
    return nullptr;
}

bool TransformExtension::TransformFindAllChildByName(GameObject& go, std::vector<GameObject*>& ansList,
                                                     std::string_view childName)
{
    for (Transform* below : go.GetAllInChildren<Transform>(true)) {
        // The list of transforms includes that of `go` itself, which must not count as its own
        // child.
        if (below != &go.Transform() && below->Object().Name() == childName)
            ansList.push_back(&below->Object());
    }
    // The list isn't emptied first, so entries from an earlier call also make this true.
    return !ansList.empty();
}

std::vector<std::string> TransformExtension::GetAllBindPointName(GameObject* go)
{
    if (!go)
        return {"无"};
    std::vector<std::string> names;
    for (Transform* point : go->GetAllInChildren<Transform>(true))
        names.push_back(point->Object().Name());
    return names;
}

}   // namespace foundation
