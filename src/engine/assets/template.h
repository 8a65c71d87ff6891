#pragma once

#include "engine/core/scene/game_object.h"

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
    /// The same of an asset that may be none, or no template.
    static GameObject* RootOf(const AssetRef<Asset>& asset)
    {
        const auto* stored = dynamic_cast<const Template*>(asset.Get());
        return stored ? stored->Root() : nullptr;
    }
    /// Gives away the objects, which stay outside the scene, and ends the template.
    std::vector<GameObject*> Take();

    /// Where a scene object is wanted, a template stands for its top object. That object lives no longer than the
    /// template: whoever keeps it uses a StoredObject.
    const ObjectRef* StandIn(const ClassInfo& wanted) const override;

    void VisitComponents(const std::function<void(Component&)>& visit) const;

private:
    void Release() override;

    std::vector<Handle<GameObject>> m_roots;
    mutable ObjectRef m_standIn;
};

/// A field or parameter for "an object to make copies of": a template, which it keeps loaded, or any scene object.
class StoredObject
{
public:
    StoredObject() = default;
    StoredObject(std::nullptr_t) {}
    StoredObject(GameObject* object) : m_object(object) {}
    StoredObject(AssetRef<Template> stored) : m_object(stored ? stored->Root() : nullptr), m_template(std::move(stored))
    {}

    /// Null when there is none, or it was destroyed.
    GameObject* Get() const { return m_object.Get(); }
    GameObject& operator*() const { return *m_object; }
    GameObject* operator->() const { return Get(); }
    explicit operator bool() const { return bool(m_object); }

private:
    friend struct Marshal<StoredObject>;

    Handle<GameObject> m_object;
    AssetRef<Template> m_template;
};

template <>
struct Marshal<StoredObject>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static StoredObject Read(Arguments& in, int position);
    static void Push(Results& out, const StoredObject& value);
};
template <>
inline constexpr bool MayHoldAssets<StoredObject> = true;

/// Ends every object that isn't marked to survive it, and brings in those of the scene that lies among the built-in
/// resources as "scenes/" and its name. When there is none, that is logged and nothing changes.
///
/// Whoever wants to change fields before the first steps run gets the scene with Resources::Load<Template> first.
bool LoadScene(std::string_view name);

}   // namespace engine
