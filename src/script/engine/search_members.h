/*
 * Gives scene objects, components and templates one common set of script members for finding
 * components and sending messages. The overloads of ObjectOf turn each kind of owner into a scene
 * object, chosen at compile time by T, and the members then pass that object to the searches or to
 * SendMessage. A new kind of owner needs its own ObjectOf.
 */
#pragma once

#include "engine/assets/template.h"
#include "script/engine/scene_search.h"
#include "script/script_values.h"

namespace script {

inline GameObject& ObjectOf(GameObject& object)
{
    return object;
}
inline GameObject& ObjectOf(Component& component)
{
    return component.Object();
}
inline GameObject& ObjectOf(Template& stored)
{
    // Nearly all members come through here, so on a template without a root they throw.
    if (!stored.Root())
        throw std::invalid_argument("the template " + stored.Name() + " has no object");
    return *stored.Root();
}

/// Members that scene objects, their components and templates share: components by the name of their class, and messages.
template <class T>
void DescribeSearches(ClassRecord<T>& c)
{
    c.Method("GetComponent", [](T& self, std::string_view className) -> Component* {
        // The class is looked up first, so an unknown name gives null even for a template without
        // a root.
        const ClassInfo* type = FindComponentClass(className);
        return type ? ObjectOf(self).Get(*type) : nullptr;
    });
    c.FixedTable();
    c.Method("GetComponentInChildren",
             [](T& self, std::string_view className) { return GetComponentInChildren(ObjectOf(self), className); });
    c.FixedTable();
    c.Method("GetComponentInParent",
             [](T& self, std::string_view className) { return GetComponentInParent(ObjectOf(self), className); });
    c.FixedTable();
    c.Method("GetComponents",
             [](T& self, std::string_view className) { return GetComponents(ObjectOf(self), className); });
    c.Method("GetComponentsInChildren", [](T& self, std::string_view className, bool includeInactive) {
        return GetComponentsInChildren(ObjectOf(self), className, includeInactive);
    });
    c.Method("GetComponentsInParent", [](T& self, std::string_view className, bool includeInactive) {
        return GetComponentsInParent(ObjectOf(self), className, includeInactive);
    });
    c.Method("SendMessage", [](T& self, std::string_view method, std::optional<Value> value) {
        // Without a value the receiver gets an empty list. The span points into this call's
        // argument and must not be kept after it.
        ObjectOf(self).SendMessage(method, value ? std::span<const Value>(&*value, 1) : std::span<const Value>());
    });
    // The options say whether a receiver is required; nobody is told when there is none.
    c.Method("SendMessageEx",
             [](T& self, std::string_view method, int /*options*/) { ObjectOf(self).SendMessage(method); });
}

}   // namespace script
