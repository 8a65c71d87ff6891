#pragma once

#include "engine/assets/template.h"

namespace engine {

/// The template that an object belongs to; null for an object of the scene, and while its template is being built.
Template* TemplateOf(const GameObject& object);

/// A field or parameter for a component that holds shared data and may be a part of a template, which it then keeps
/// loaded. Files and scripts may give a template for the component on its top object.
template <class T>
class KeptComponent
{
public:
    KeptComponent(T* component = nullptr)
        : m_component(component), m_template(component ? TemplateOf(component->Object()) : nullptr)
    {}

    /// Null when there is none, or it was destroyed.
    T* Get() const { return m_component.Get(); }
    T* operator->() const { return Get(); }
    explicit operator bool() const { return bool(m_component); }

private:
    Handle<T> m_component;
    AssetRef<Template> m_template;
};

template <class T>
struct Marshal<KeptComponent<T>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static KeptComponent<T> Read(Arguments& in, int position)
    {
        const ObjectRef* object = in.Object(position, AnyClass());
        Template* stored = object ? object->As<Template>() : nullptr;
        if (!stored)
            return in.Read<T*>(position);
        T* component = stored->Root() ? stored->Root()->Get<T>() : nullptr;
        if (!component)
            throw std::invalid_argument("a " + ClassOf<T>().Name() + " was expected, " + stored->Name() + " has none");
        return component;
    }
    static void Push(Results& out, const KeptComponent<T>& value) { out.Push(value.Get()); }
};

}   // namespace engine
