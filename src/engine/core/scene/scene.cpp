/*
 * Keeps the lists of root objects, searches them, brings dormant objects in and ends objects. New
 * roots are built on the dormant list and move to the scene's list in Wake. DestroyNow runs the
 * last steps at once and takes the target out of its list, while Destroy only notes the target for
 * DestroyPending. The memory of what has ended is freed in DestroyPending, so code still running
 * inside it doesn't lose it.
 */
#include "engine/core/scene/scene.h"

#include "engine/core/jobs/jobs.h"
#include "engine/core/log.h"
#include "engine/core/scene/step_lists.h"

#include <algorithm>

namespace engine {

namespace {

// Destroy fills the first list, DestroyNow the other two, and DestroyPending empties all three.
struct Ending
{
    std::vector<Handle<EngineObject>> pending;   // to be destroyed at the end of the frame
    // Destroyed, their memory still in place for code that runs inside them.
    std::vector<GameObject*> objects;
    std::vector<Component*> components;
};

Ending& Ends()
{
    // Never freed, so it can still be used while other statics are destroyed at exit.
    static Ending& ending = *new Ending;
    return ending;
}

std::vector<Transform*>& NewList()
{
    return *new std::vector<Transform*>;
}

void CheckEnd(const Component& component)
{
    if (&component == &component.Object().Transform())
        throw std::invalid_argument("a transform ends only with its object: " + component.Object().Name());
}

}   // namespace

std::vector<Transform*>& Scene::RootList()
{
    static std::vector<Transform*>& roots = NewList();
    return roots;
}

std::vector<Transform*>& Scene::DormantList()
{
    static std::vector<Transform*>& roots = NewList();
    return roots;
}

const std::vector<Transform*>& Scene::Roots()
{
    return RootList();
}

GameObject& Scene::BuildDormant(std::string name, GameObject* parent)
{
    GameObject& object = *new GameObject(std::move(name));
    object.m_dormant = !parent;
    // Siblings() picks its list by the parent and the dormant flag, so both are set before the
    // call. Below a root, the flag stays false.
    object.m_transform.m_parent = parent ? &parent->m_transform : nullptr;
    object.m_transform.Siblings().push_back(&object.m_transform);
    return object;
}

void Scene::BringIn(GameObject& root)
{
    std::erase(DormantList(), &root.m_transform);
    root.m_dormant = false;
    RootList().push_back(&root.m_transform);
}

void Scene::Wake(GameObject& root, GameObject* parent, bool keepWorldPose)
{
    // SetParent refuses to join a dormant object with one in the scene, so the root has to come in
    // first.
    BringIn(root);
    if (!parent)
        return root.Refresh();
    try {
        root.m_transform.SetParent(&parent->m_transform, keepWorldPose);
    } catch (...) {
        DestroyNow(&root);   // nobody knows it yet
        throw;
    }
}

void Scene::Wake(std::span<GameObject* const> roots)
{
    std::vector<Handle<GameObject>> woken;
    for (GameObject* root : roots) {
        BringIn(*root);
        // The woken are gathered over all roots and their steps run once at the end, so a first
        // step already finds every root in the scene.
        root->UpdateActive(woken);
    }
    GameObject::RunSteps(woken);
}

GameObject* Scene::Find(std::string_view nameOrPath)
{
    if (nameOrPath.starts_with('/')) {
        nameOrPath.remove_prefix(1);
        std::size_t slash = nameOrPath.find('/');
        for (Transform* root : RootList()) {
            // "/A/B" compares the root with A and looks for B below it; "/A" has no second slash,
            // so the root itself is the answer. If the object found is inactive, the search goes
            // on with the next root of that name.
            if (!root->Object().IsActive() || root->Object().Name() != nameOrPath.substr(0, slash))
                continue;
            Transform* found = slash == std::string_view::npos ? root : root->Find(nameOrPath.substr(slash + 1));
            if (found && found->Object().IsActive())
                return &found->Object();
        }
        return nullptr;
    }
    return FindObject([&](const GameObject& object) { return object.Name() == nameOrPath; });
}

GameObject* Scene::FindWithTag(std::string_view tag)
{
    return FindObject([&](const GameObject& object) { return object.Tag() == tag; });
}

Component* Scene::FindComponent(const ClassInfo& type)
{
    for (Transform* root : RootList()) {
        if (Component* found = root->Object().GetInChildren(type))
            return found;
    }
    return nullptr;
}

void Scene::VisitComponents(const ClassInfo& type, const std::function<void(Component&)>& visit)
{
    // The list is read anew by index, since roots that come or go during a visit would make an
    // iterator invalid.
    for (std::size_t i = 0; i < RootList().size(); ++i)
        RootList()[i]->Object().VisitInChildren(type, false, visit);
}

GameObject* Scene::FindObject(const std::function<bool(const GameObject&)>& matches)
{
    auto findIn = [&](auto& self, const std::vector<Transform*>& siblings) -> GameObject* {
        for (Transform* transform : siblings) {
            GameObject& object = transform->Object();
            // What lies below an inactive object is inactive too, so the whole branch is passed
            // over.
            if (!object.IsActive())
                continue;
            if (matches(object))
                return &object;
            if (GameObject* found = self(self, transform->Children()))
                return found;
        }
        return nullptr;
    };
    return findIn(findIn, RootList());
}

void Scene::VisitAll(const std::function<void(Component&)>& visit)
{
    // Collected first, because a visit may change the tree; a component that is gone by its turn
    // is passed over.
    std::vector<Handle<Component>> all;
    for (Transform* root : RootList())
        root->Object().VisitInChildren(ClassOf<Component>(), true, [&](Component& c) { all.push_back(&c); });
    for (const Handle<Component>& component : all) {
        if (component && component->m_created)
            RunLogged([&] { visit(*component); });
    }
}

void Scene::Clear()
{
    // DestroyNow takes roots out of RootList, so the second loop runs over handles. Dormant roots
    // are not in that list and stay.
    std::vector<Handle<GameObject>> roots;
    for (Transform* root : RootList()) {
        if (!root->Object().IsKeptOverSceneLoads())
            roots.push_back(&root->Object());
    }
    for (const Handle<GameObject>& root : roots)
        DestroyNow(root.Get());
}

void Scene::Tear(Component& component)
{
    // A second call finds the mark and returns, so Destroyed runs at most once.
    if (std::exchange(component.m_ending, true))
        return;
    component.m_enabled = false;
    component.m_object->RefreshComponent(component);
    Jobs::StopAll(component);
    Jobs::CancelCalls(component);
    if (component.m_created)
        RunLogged([&] { component.Destroyed(); });
    // Comes last, so Destroyed still runs on a component that isn't marked as destroyed.
    component.MarkDestroyed();
}

void Scene::Tear(GameObject& object)
{
    // The mark makes the loop over the components pass over the transform, which is one of them,
    // and makes SetParent leave this object where it is.
    object.m_transform.m_ending = true;
    VisitChanging(object.m_components, [](Component& component) { Tear(component); });
    VisitChanging(object.m_transform.m_children, [](engine::Transform& child) {
        if (!child.m_ending)
            Tear(child.Object());
    });
    object.m_transform.MarkDestroyed();
    object.MarkDestroyed();
}

void DestroyNow(EngineObject* target)
{
    // A step of what is ending may ask for its end once more.
    if (!target || target->IsDestroyed())
        return;
    if (auto* object = dynamic_cast<GameObject*>(target)) {
        // Marked before any step runs, so a step that destroys this same object again returns
        // here.
        if (std::exchange(object->m_transform.m_ending, true))
            return;
        object->SetActive(false);   // the Disabled steps of the whole subtree come first
        Scene::Tear(*object);
        std::erase(object->m_transform.Siblings(), &object->m_transform);
        Ends().objects.push_back(object);
    } else if (auto* component = dynamic_cast<Component*>(target)) {
        CheckEnd(*component);
        if (component->m_ending)
            return;
        Scene::Tear(*component);
        std::erase(component->m_object->m_components, component);
        Ends().components.push_back(component);
    } else if (auto* asset = dynamic_cast<Asset*>(target)) {
        asset->Destroy();
    }
}

void Destroy(EngineObject* target)
{
    if (!target)
        return;
    // Checked at the call, so the caller gets the exception and not the end of the frame.
    if (auto* component = dynamic_cast<Component*>(target))
        CheckEnd(*component);
    Ends().pending.push_back(target);
}

bool Scene::IsDestroyPending(EngineObject& target)
{
    return std::ranges::find(Ends().pending, Handle<EngineObject>(&target)) != Ends().pending.end();
}

void Scene::DestroyPending()
{
    Ending& ends = Ends();
    // By index, since a last step may call Destroy and lengthen the list; what it adds ends in
    // this same loop.
    for (std::size_t i = 0; i < ends.pending.size(); ++i)
        DestroyNow(ends.pending[i].Get());
    ends.pending.clear();
    // What was put below an object after its end ends with it.
    for (std::size_t i = 0; i < ends.objects.size(); ++i)
        Tear(*ends.objects[i]);

    // A destructor may end others, whose turn comes in the next frame.
    for (Component* component : std::exchange(ends.components, {}))
        delete component;
    for (GameObject* object : std::exchange(ends.objects, {}))
        delete object;
}

}   // namespace engine
