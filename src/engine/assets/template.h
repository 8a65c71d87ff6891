#pragma once

#include "engine/core/game_object.h"

#include <functional>
#include <vector>

namespace engine {

/// Objects outside the scene: one with all below it, to make copies of with Instantiate, or all objects of a scene.
///
/// In files: `objects`, a list in which parents come before their children. Of each object: `name`, `parent` (its
/// number in the list from 1, absent at the top), `active`, `tag`, `layer`, `position`, `rotation` (degrees), `scale`,
/// and `components`, a list of {class, fields}. A field that refers to an object, or to a component, holds the number
/// of the object; of its components the first of the wanted class is meant. A scene may have `settings` too, a list of
/// {class, fields} with fields of classes as a whole; they are set when it is loaded.
class Template final : public Asset
{
public:
    static void Describe(ClassRecord<Template>&) {}

    /// Builds the objects out of the record at `position`. What can't be made is left out and logged.
    void Build(Arguments& in, int position);

    /// The object to copy; null when there is none.
    GameObject* Root() const { return m_roots.empty() ? nullptr : m_roots.front().Get(); }
    /// Gives away the objects, which stay outside the scene, and ends the template.
    std::vector<GameObject*> Take();

    void VisitComponents(const std::function<void(Component&)>& visit) const;

private:
    void Release() override;

    std::vector<Handle<GameObject>> m_roots;
};

/// Ends every object that isn't marked to survive it, and brings in those of the scene that lies among the built-in
/// resources as "scenes/" and its name. When there is none, that is logged and nothing changes.
///
/// Whoever wants to change fields before the first steps run gets the scene with Resources::Load<Template> first.
bool LoadScene(std::string_view name);

}   // namespace engine
