#pragma once

#include "engine/core/scene/component.h"

namespace engine {

/// A callback of the toolkit: a function object, or a method of a component.
class EventDelegate
{
public:
    EventDelegate() = default;
    /// Equal only to its copies.
    template <std::invocable F>
    EventDelegate(F function) : m_function(std::make_shared<std::function<void()>>(std::move(function)))
    {}
    /// A described method. This is the form that templates store: {"target": {"object": "door"}, "methodName": "Open"}.
    /// When the component has none of that name, it is sent as a message to the component's object.
    EventDelegate(Component& component, std::string name) : target(&component), methodName(std::move(name)) {}
    template <std::derived_from<Component> T>
    EventDelegate(T& component, void (T::*method)()) : EventDelegate([&component, method] { (component.*method)(); })
    {
        static_assert(sizeof(method) <= sizeof(m_method));
        target = &component;
        std::memcpy(m_method.data(), &method, sizeof(method));
    }

    /// Does nothing once its component is destroyed.
    void Execute() const;
    /// Whether Execute would call anything.
    bool IsAlive() const { return target || IsFunctionObject(); }
    friend bool operator==(const EventDelegate& a, const EventDelegate& b);

    Handle<Component> target;
    std::string methodName;

private:
    bool IsFunctionObject() const { return m_function && m_method == decltype(m_method){}; }

    std::shared_ptr<std::function<void()>> m_function;
    std::array<std::byte, 2 * sizeof(void*)> m_method{};   // a pointer to a member, to compare
};

/// Callbacks in the order of adding. As a field, it stores and copies those that name their method.
class EventDelegates
{
public:
    /// An equal one is kept once.
    void Add(EventDelegate callback);
    void Remove(const EventDelegate& callback);
    void Clear() { m_callbacks = nullptr; }
    std::span<const EventDelegate> All() const;

    /// Calls those that are there now; they may change the list or destroy its owner. What one throws is logged.
    void Execute() const;

private:
    std::shared_ptr<const std::vector<EventDelegate>> m_callbacks;   // replaced by every change
};

template <>
struct Marshal<EventDelegate> : MarshalFields<EventDelegate>
{
    static constexpr auto fields =
        std::tuple(NamedField{"target", &EventDelegate::target}, NamedField{"methodName", &EventDelegate::methodName});
};

template <>
struct Marshal<EventDelegates>
{
    static constexpr ValueKind kind = ValueKind::List;
    /// Scripts may also list functions.
    static EventDelegates Read(Arguments& in, int position);
    static void Push(Results& out, const EventDelegates& list);
};

}   // namespace engine
