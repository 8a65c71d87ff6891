/*
 * Finds objects by name and components by class name in the tree of scene objects. The name
 * searches share FindBelow, which walks down the children. The component searches first turn the
 * name into a class with FindComponentClass, and an unknown name ends in an empty result.
 * IsSwitchedOn decides for several of them which objects count as active, templates included.
 */
#include "script/engine/scene_search.h"

#include "engine/core/scene/subtree.h"

#include <algorithm>

namespace script {

namespace {

template <class F>
GameObject* FindBelow(GameObject& object, bool recursive, const F& matches)
{
    // The object itself is not tested. If child A holds an X and the next child is also called X,
    // the recursive search returns the one inside A.
    for (engine::Transform* child : object.Transform().Children()) {
        if (matches(child->Object().Name()))
            return &child->Object();
        if (GameObject* found = recursive ? FindBelow(child->Object(), true, matches) : nullptr)
            return found;
    }
    return nullptr;
}

/// As IsActive, but a template's objects, which are never active, count as they would in a copy.
bool IsSwitchedOn(const GameObject& object)
{
    // Climbs through the objects' own switches until an active ancestor or the root is reached.
    // One that is off on the way gives false for all below it.
    return object.IsActive() || (object.IsActiveSelf() && (!object.Parent() || IsSwitchedOn(*object.Parent())));
}

}   // namespace

GameObject* FindChildDirect(GameObject& object, std::string_view name, bool recursive)
{
    if (name == ".")
        return &object;
    if (name == "..")
        return object.Parent();
    return FindBelow(object, recursive, [&](const std::string& other) { return other == name; });
}

GameObject* FindChildByPrefix(GameObject& object, std::string_view prefix, bool recursive)
{
    // "." and ".." have no special meaning here, and an empty prefix fits the first child.
    return FindBelow(object, recursive, [&](const std::string& name) { return name.starts_with(prefix); });
}

GameObject* FindChild(GameObject& object, std::string_view path)
{
    GameObject* at = &object;
    // "A/B/C" steps to the direct child A, then to its direct child B, and leaves "C" for the deep
    // search below. A missing step makes `at` null and ends the loop.
    for (std::size_t slash; at && (slash = path.find('/')) != std::string_view::npos; path.remove_prefix(slash + 1)) {
        if (slash == 0)
            return nullptr;
        at = FindChildDirect(*at, path.substr(0, slash), false);
    }
    return at ? FindChildDirect(*at, path, true) : nullptr;
}

void SetLayer(GameObject& object, int layer, bool allChildren)
{
    if (allChildren)
        SetLayerOfTree(object, layer, true);
    else
        object.SetLayer(layer);
}

void RenderHide(GameObject& object, bool hide)
{
    // Objects that are inactive at the time of the call keep their renderers as they are, so one
    // switched off between hiding and showing stays hidden.
    for (Component* renderer : GetComponentsInChildren(object, "Renderer", false))
        renderer->SetEnabled(!hide);
}

const ClassInfo* FindComponentClass(std::string_view name)
{
    const ClassInfo* type = Registry::Instance().Find(name);
    return type && type->IsA(ClassOf<Component>()) ? type : nullptr;
}

Component* GetComponentInChildren(GameObject& object, std::string_view className, bool includeInactive)
{
    const ClassInfo* type = FindComponentClass(className);
    return type ? object.GetInChildren(*type, includeInactive) : nullptr;
}

std::vector<Component*> GetComponents(GameObject& object, std::string_view className)
{
    std::vector<Component*> found;
    const ClassInfo* type = FindComponentClass(className);
    for (Component* component : object.Components()) {
        if (type && component->Class().IsA(*type))
            found.push_back(component);
    }
    return found;
}

std::vector<Component*> GetComponentsInChildren(GameObject& object, std::string_view className, bool includeInactive)
{
    std::vector<Component*> found;
    const ClassInfo* type = FindComponentClass(className);
    if (!type || !(includeInactive || IsSwitchedOn(object)))
        return found;
    // In a template no object is active, so the visit must let inactive ones through there, and
    // the test inside drops those switched off.
    object.VisitInChildren(*type, includeInactive || !object.IsActive(), [&](Component& component) {
        if (includeInactive || IsSwitchedOn(component.Object()))
            found.push_back(&component);
    });
    return found;
}

std::vector<Component*> GetComponentsInParent(GameObject& object, std::string_view className, bool includeInactive)
{
    std::vector<Component*> found;
    for (GameObject* at = &object; at; at = at->Parent()) {
        // Each ancestor is judged by itself: an object that is off is skipped, but its active
        // parent still counts.
        if (includeInactive || IsSwitchedOn(*at))
            std::ranges::copy(GetComponents(*at, className), std::back_inserter(found));
    }
    return found;
}

Component* GetComponentInParent(GameObject& object, std::string_view className)
{
    const ClassInfo* type = FindComponentClass(className);
    for (GameObject* at = &object; type && at; at = at->Parent()) {
        if (Component* component = IsSwitchedOn(*at) ? at->Get(*type) : nullptr)
            return component;
    }
    return nullptr;
}

}   // namespace script
