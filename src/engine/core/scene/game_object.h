#pragma once

#include "engine/core/scene/component.h"
#include "engine/core/scene/transform.h"

#include <memory>
#include <span>

namespace engine {

/// A thing in the scene: a name, a place, and the components that make it do something.
///
///     GameObject& hero = GameObject::Create("hero");
///     hero.Add<MeshRenderer>().SetSharedMesh(mesh);
///     Handle<GameObject> kept = &hero;
///
/// The scene owns it until it is destroyed.
class GameObject final : public EngineObject
{
public:
    static void Describe(ClassRecord<GameObject>& c);

    /// A new active object with no components, at the top of the scene or below `parent`.
    static GameObject& Create(std::string name, GameObject* parent = nullptr);

    engine::Transform& Transform() { return m_transform; }
    const engine::Transform& Transform() const { return m_transform; }
    GameObject* Parent() const { return m_transform.Parent() ? &m_transform.Parent()->Object() : nullptr; }

    // The commonest of the transform's.
    Vector3 Position() const { return m_transform.Position(); }
    void SetPosition(const Vector3& position) { m_transform.SetPosition(position); }

    int Layer() const { return m_layer; }   // 0 to 31
    void SetLayer(int layer) { m_layer = layer & 31; }
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }

    /// The object's own flag; it is active in the hierarchy when all above it are active too.
    bool IsActiveSelf() const { return m_activeSelf; }
    bool IsActive() const { return m_active; }
    void SetActive(bool active);

    /// Adds a component; it is created and enabled in here when the object is active. `author` may set its fields
    /// before that.
    template <class T>
    T& Add()
    {
        return static_cast<T&>(Add(ClassOf<T>()));
    }
    Component& Add(const ClassInfo& type, const std::function<void(Component&)>& author = {});

    /// The first component of this class or a class derived from it, in order of adding; null when there is none.
    template <class T>
    T* Get() const
    {
        return static_cast<T*>(Get(ClassOf<T>()));
    }
    Component* Get(const ClassInfo& type) const;
    template <class T>
    T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    /// The transform comes first.
    const std::vector<Component*>& Components() const { return m_components; }

    /// This object first, then depth first in the order of the children; inactive objects only when asked.
    template <class T>
    T* GetInChildren(bool includeInactive = false) const
    {
        return static_cast<T*>(GetInChildren(ClassOf<T>(), includeInactive));
    }
    Component* GetInChildren(const ClassInfo& type, bool includeInactive = false) const;
    /// This object first, then its ancestors.
    Component* GetInParents(const ClassInfo& type, bool includeInactive = false) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool includeInactive = false) const
    {
        std::vector<T*> found;
        VisitInChildren(ClassOf<T>(), includeInactive, [&](Component& c) { found.push_back(static_cast<T*>(&c)); });
        return found;
    }
    void VisitInChildren(const ClassInfo& type, bool includeInactive,
                         const std::function<void(Component&)>& visit) const;

    /// Calls the described method of that name on every component that has it. Nobody having it is no error.
    void SendMessage(std::string_view method, std::span<const Value> values = {});

    /// Scene loads leave it in place.
    void KeepOverSceneLoads() { m_kept = true; }
    bool IsKeptOverSceneLoads() const { return m_kept; }

private:
    friend class Component;
    friend class Scene;
    friend class engine::Transform;
    friend void DestroyNow(EngineObject*);

    explicit GameObject(std::string name);
    ~GameObject() override;

    Component& AddDormant(const ClassInfo& type);
    /// Brings the components' states in line with the flags, here and below. The flags of the whole subtree are set
    /// before the first step runs: a Created step finds the children active.
    void Refresh();
    /// Sets the flags, here and below, and lists the objects whose flag is another now, in the order of the hierarchy.
    void UpdateActive(std::vector<Handle<GameObject>>& changed);
    /// Runs the steps that the flags ask for. Any step may switch, move or end any of the objects.
    static void RunSteps(const std::vector<Handle<GameObject>>& changed);
    void RefreshComponent(Component& component);

    engine::Transform m_transform;
    std::vector<Component*> m_components;
    std::string m_tag;
    int m_layer = 0;
    bool m_activeSelf = true;
    bool m_active = false;
    bool m_dormant = false;   // a root outside the scene: a template, or an object that is still being put together
    bool m_kept = false;
};

/// Ends an object with all below it, a component, or an asset: at the end of the frame, before it is drawn. Until then
/// the target is alive.
void Destroy(EngineObject* target);
/// The same at once. The memory stays until the end of the frame, so an object may end itself.
void DestroyNow(EngineObject* target);

/// A copy of an object or a template with all below it: authored fields, and references inside it turned to the copy.
/// It keeps its source's name. Created and enabled in here when it is active.
GameObject& Instantiate(const GameObject& source, GameObject* parent = nullptr, bool keepWorldPose = false);
GameObject& Instantiate(const GameObject& source, const Vector3& position, const Quaternion& rotation);

/// As a parameter of a bound function: component T of the scene object that is passed. Both must be there.
template <class T>
class On
{
public:
    explicit On(T& component) : m_component(&component) {}
    T* operator->() const { return m_component; }
    T& operator*() const { return *m_component; }

private:
    T* m_component;
};

template <class T>
struct Marshal<On<T>>
{
    static On<T> Read(Arguments& in, int position)
    {
        T* component = Required<GameObject>(in, position).template Get<T>();
        if (!component)
            throw std::invalid_argument(in.MissingText(position, ClassOf<T>()));
        return On<T>(*component);
    }
};

}   // namespace engine
