#pragma once

#include "engine/core/scene/game_object.h"

#include <string_view>

// Ways in which scripts, and the folders that work for them, look for things in the scene.
namespace script {

using namespace engine;

/// Among the children; with `recursive`, depth first, a child's own children before the next child. "." is the object
/// itself, ".." its parent.
GameObject* FindChildDirect(GameObject& object, std::string_view name, bool recursive);
/// The same for a name that starts with `prefix`.
GameObject* FindChildByPrefix(GameObject& object, std::string_view prefix, bool recursive);
/// Names joined by "/": each but the last names a direct child, "." and ".." included; the last may lie at any depth
/// below. Null for a path with an empty name before a slash.
GameObject* FindChild(GameObject& object, std::string_view path);

void SetLayer(GameObject& object, int layer, bool allChildren);
/// Switches the renderers on the object and below it, inactive objects left out.
void RenderHide(GameObject& object, bool hide);

/// The component class of this name; null when there is none, or it is no component's.
const ClassInfo* FindComponentClass(std::string_view name);

// By the name of a component class; none for an unknown one. In a template, inactive is what would be so in a copy.
Component* GetComponentInChildren(GameObject& object, std::string_view className, bool includeInactive = true);
std::vector<Component*> GetComponents(GameObject& object, std::string_view className);
std::vector<Component*> GetComponentsInChildren(GameObject& object, std::string_view className, bool includeInactive);
Component* GetComponentInParent(GameObject& object, std::string_view className);
std::vector<Component*> GetComponentsInParent(GameObject& object, std::string_view className, bool includeInactive);

}   // namespace script
