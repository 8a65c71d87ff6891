#pragma once

#include "engine/core/scene/game_object.h"

#include <span>

namespace engine {

/// The one scene: all objects that no other object is the parent of.
class Scene
{
public:
    static const std::vector<Transform*>& Roots();

    /// Among active objects, in the order of the hierarchy: by exact name, or by path ("/Main Camera Root/Main Camera").
    static GameObject* Find(std::string_view nameOrPath);
    template <class T>
    static T* FindComponent()
    {
        return static_cast<T*>(FindComponent(ClassOf<T>()));
    }
    static Component* FindComponent(const ClassInfo& type);
    template <class T>
    static std::vector<T*> FindComponents()
    {
        std::vector<T*> found;
        VisitComponents(ClassOf<T>(), [&](Component& c) { found.push_back(static_cast<T*>(&c)); });
        return found;
    }
    static void VisitComponents(const ClassInfo& type, const std::function<void(Component&)>& visit);
    static GameObject* FindWithTag(std::string_view tag);

    /// Ends every object that isn't marked to survive scene loads.
    static void Clear();
    /// Whether `Destroy` was called for this very target, which then lives until the end of the frame.
    static bool IsDestroyPending(EngineObject& target);

    /// A root outside the scene that Wake will bring in, or that stays a template for Instantiate. Components added to
    /// it are not created until then.
    static GameObject& BuildDormant(std::string name, GameObject* parent = nullptr);
    /// Puts what was built into the scene and runs its first steps.
    static void Wake(GameObject& root, GameObject* parent = nullptr, bool keepWorldPose = false);
    /// The same for several objects that find each other in their first steps.
    static void Wake(std::span<GameObject* const> roots);

private:
    friend class engine::Transform;
    friend class Frame;
    friend void DestroyNow(EngineObject*);
    friend GameObject& Instantiate(const GameObject&, GameObject*, bool);
    friend GameObject& Instantiate(const GameObject&, const Vector3&, const Quaternion&);

    using Copies =
        std::vector<std::pair<const EngineObject*, EngineObject*>>;   // from the source's parts to the copy's

    static std::vector<engine::Transform*>& RootList();
    static std::vector<engine::Transform*>& DormantList();
    /// The first active object in the order of the hierarchy that matches; null when there is none.
    static GameObject* FindObject(const std::function<bool(const GameObject&)>& matches);
    /// Every created component, of inactive objects too.
    static void VisitAll(const std::function<void(Component&)>& visit);
    static GameObject& Copy(const GameObject& source);
    static GameObject& CopyDormant(const GameObject& source, GameObject* parent, Copies& copies);
    static void BringIn(GameObject& root);
    static void Tear(GameObject& object);
    static void Tear(Component& component);
    static void DestroyPending();
};

}   // namespace engine
