/*
 * Builds scene objects and keeps their components' life steps in line with the active flags. A
 * switch goes through Refresh: UpdateActive settles the flags of the whole subtree, then RunSteps
 * has RefreshComponent run those of Created, Enabled and Disabled that are due. The steps are code
 * of other classes and may switch or end objects, so state is set before a step runs and checked
 * again after it.
 */
#include "engine/core/scene/game_object.h"

#include "engine/core/jobs/jobs.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/core/scene/step_lists.h"

#include <algorithm>

namespace engine {

namespace {

GameObject* Owner(Transform* transform)
{
    return transform ? &transform->Object() : nullptr;
}

/// Where the transform's members speak of transforms, those of a scene object speak of scene objects.
void DescribeFamily(ClassRecord<GameObject>& c)
{
    c.Method("get_parent", &GameObject::Parent, Self::LookupLive);
    c.Method(
        "set_parent",
        [](GameObject& o, Arguments& in, Results&) {
            const ObjectRef* object = in.Find(2);
            GameObject* parent = object ? object->As<GameObject>() : nullptr;
            // Nil moves the object to the top; a value that is there but yields no scene object is
            // refused instead of being taken for nil.
            if (!parent && in.Kind(2) > ValueKind::Nil)
                throw std::invalid_argument("set_parent:parent is null");
            o.Transform().SetParent(parent ? &parent->Transform() : nullptr);
        },
        Self::LookupLive);
    c.Method(
        "SetParent",
        [](GameObject& o, GameObject* parent, std::optional<bool> keepWorldPose) {
            o.Transform().SetParent(parent ? &parent->Transform() : nullptr, keepWorldPose.value_or(true));
        },
        Self::LookupLive);
    c.Method(
        "get_root", [](GameObject& o) { return Owner(&o.Transform().Root()); }, Self::LookupLive);
    c.Method(
        "IsChildOf", [](GameObject& o, GameObject& ancestor) { return o.Transform().IsChildOf(ancestor.Transform()); },
        Self::LookupLive);
    c.Method(
        "GetChild", [](GameObject& o, int index) { return Owner(o.Transform().Child(index)); }, Self::LookupLive);
    c.Method(
        "FindDirect", [](GameObject& o, std::string_view path) { return Owner(o.Transform().Find(path)); },
        Self::LookupLive);
}

}   // namespace

void GameObject::Describe(ClassRecord<GameObject>& c)
{
    c.Property("layer", &GameObject::Layer, &GameObject::SetLayer);
    c.Property("tag", &GameObject::Tag, &GameObject::SetTag);
    c.Property("activeSelf", &GameObject::IsActiveSelf);
    c.Property("activeInHierarchy", &GameObject::IsActive);
    c.Method("SetActive", &GameObject::SetActive);
    c.Property("transform", [](GameObject& o) { return &o.Transform(); });
    c.Property("gameObject", [](GameObject& o) { return &o; });
    c.Static("New", [](std::string name) { return &Create(std::move(name)); });
    c.Static("Find", &Scene::Find);
    c.Static("FindWithTag", &Scene::FindWithTag);
    DescribeFamily(c);
    c.Part(&GameObject::m_transform, Self::LookupLive);
}

GameObject::GameObject(std::string name)
{
    SetName(std::move(name));
    ClassOf<GameObject>().Stamp(*this);
    ClassOf<engine::Transform>().Stamp(m_transform);
    // The transform is a member and not made by AddDormant, so it is linked and listed here.
    // Marked as created, it gets no Created step; listed first, it stays ahead of the added
    // components.
    m_transform.m_object = this;
    m_transform.m_created = true;
    m_components.push_back(&m_transform);
}

GameObject::~GameObject()
{
    for (Component* component : m_components) {
        if (component != &m_transform)
            delete component;
    }
    for (engine::Transform* child : m_transform.m_children)
        delete &child->Object();
}

GameObject& GameObject::Create(std::string name, GameObject* parent)
{
    GameObject& object = Scene::BuildDormant(std::move(name));
    Scene::Wake(object, parent);
    return object;
}

void GameObject::SetActive(bool active)
{
    m_activeSelf = active;
    Refresh();
}

void GameObject::Refresh()
{
    static auto& spare = *new std::vector<Handle<GameObject>>;   // kept for its memory; a step may switch others
    // Taken out for the time of the call, so a Refresh started by a step finds an empty list and
    // fills its own instead of overwriting this one.
    std::vector<Handle<GameObject>> changed = std::move(spare);
    UpdateActive(changed);
    RunSteps(changed);
    changed.clear();
    spare = std::move(changed);
}

void GameObject::UpdateActive(std::vector<Handle<GameObject>>& changed)
{
    GameObject* parent = Parent();
    // A child follows its parent's result; a root is active unless it is dormant. An object whose
    // destruction has begun counts as off, whatever its own flag.
    bool active = m_activeSelf && !m_transform.m_ending && (parent ? parent->m_active : !m_dormant);
    // Nothing below can change either, as children depend on this result and their own state.
    if (active == m_active)
        return;
    m_active = active;
    changed.push_back(this);
    for (engine::Transform* child : m_transform.m_children)
        child->Object().UpdateActive(changed);
}

void GameObject::RunSteps(const std::vector<Handle<GameObject>>& changed)
{
    for (const Handle<GameObject>& handle : changed) {
        // An earlier step may have ended the object. If one has switched it back, RefreshComponent
        // goes by the flags of now, not those at listing.
        if (GameObject* object = handle.Get())
            VisitChanging(object->m_components, [&](Component& c) { object->RefreshComponent(c); });
    }
}

void GameObject::RefreshComponent(Component& component)
{
    auto run = [&](void (Component::*step)()) { RunLogged([&] { (component.*step)(); }); };

    // Happens at most once, when the object is first active, even for a disabled component.
    if (m_active && !component.m_created && !component.m_ending) {
        component.m_created = true;
        run(&Component::Created);
    }
    if (component.IsDestroyed())
        return;

    // Read after Created, which may have switched the component or its object.
    bool runs = m_active && component.m_enabled && !component.m_ending;
    if (runs && !component.m_running) {
        // Set before Enabled runs: if that step disables the component, the nested refresh sees it
        // as running and runs Disabled.
        component.m_running = true;
        StepLists::Instance().Add(component);
        run(&Component::Enabled);
    } else if (!runs && component.m_running) {
        component.m_running = false;
        StepLists::Instance().Remove(component);
        run(&Component::Disabled);
    }
    // Jobs end with the object, not with the component's own switch: on an active object a
    // disabled component keeps them.
    if (!m_active)
        Jobs::StopAll(component);
}

Component& GameObject::AddDormant(const ClassInfo& type)
{
    // A transform is refused because each object has its own as a member. A class outside
    // Component, or one whose New gives null, ends in the same exception.
    void* made = type.IsA(ClassOf<Component>()) && !type.IsA(ClassOf<engine::Transform>()) ? type.New() : nullptr;
    if (!made)
        throw std::invalid_argument("no component can be made of the class " + type.Name());
    Component& component = *static_cast<Component*>(made);
    component.m_object = this;
    component.SetName(Name());
    m_components.push_back(&component);
    return component;
}

Component& GameObject::Add(const ClassInfo& type, const std::function<void(Component&)>& author)
{
    Component& component = AddDormant(type);
    if (author)
        author(component);
    // On an inactive object no step runs yet; Created waits until the object is active.
    RefreshComponent(component);
    return component;
}

Component* GameObject::Get(const ClassInfo& type) const
{
    for (Component* component : m_components) {
        if (component->Class().IsA(type))
            return component;
    }
    return nullptr;
}

void GameObject::VisitInChildren(const ClassInfo& type, bool includeInactive,
                                 const std::function<void(Component&)>& visit) const
{
    if (!m_active && !includeInactive)
        return;
    // By index, with the size read anew, because `visit` may add components, which can move the
    // vector's storage. Those are visited too.
    for (std::size_t i = 0; i < m_components.size(); ++i) {
        if (m_components[i]->Class().IsA(type))
            visit(*m_components[i]);
    }
    for (std::size_t i = 0; i < m_transform.m_children.size(); ++i)
        m_transform.m_children[i]->Object().VisitInChildren(type, includeInactive, visit);
}

Component* GameObject::GetInChildren(const ClassInfo& type, bool includeInactive) const
{
    if (!m_active && !includeInactive)
        return nullptr;
    if (Component* component = Get(type))
        return component;
    for (engine::Transform* child : m_transform.m_children) {
        if (Component* component = child->Object().GetInChildren(type, includeInactive))
            return component;
    }
    return nullptr;
}

Component* GameObject::GetInParents(const ClassInfo& type, bool includeInactive) const
{
    for (const GameObject* object = this; object; object = object->Parent()) {
        // An inactive object is passed over without ending the search, unlike on the way down: one
        // that is off below an active parent still finds the parent's component.
        Component* component = object->m_active || includeInactive ? object->Get(type) : nullptr;
        if (component)
            return component;
    }
    return nullptr;
}

void GameObject::SendMessage(std::string_view method, std::span<const Value> values)
{
    static auto& spare = *new std::vector<Handle<Component>>;   // kept for its memory; a receiver may send others
    std::vector<Handle<Component>> receivers = std::move(spare);
    // The receivers are fixed before the first call: a component that one of them adds isn't
    // called, and one destroyed meanwhile is skipped by the test below.
    receivers.assign(m_components.begin(), m_components.end());
    for (const Handle<Component>& receiver : receivers) {
        if (receiver)
            RunLogged([&] { CallMethodByName(receiver->Class(), receiver.Get(), method, values); });
    }
    spare = std::move(receivers);
}

}   // namespace engine
