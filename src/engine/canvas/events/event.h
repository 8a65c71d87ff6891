#pragma once

#include "engine/canvas/events/event_data.h"
#include "engine/core/event_list.h"

namespace engine {

/// An event of any kind, as scripts hold it.
class EventBase
{
public:
    static void Describe(ClassRecord<EventBase>&) {}

    using Token = EventList<>::Token;

    virtual ~EventBase() = default;

    /// Adds a listener that gets the arguments as plain values: a vector or a colour as its numbers, a character as its
    /// code, event data as an object.
    virtual Token AddListener(std::shared_ptr<Callable> listener) = 0;
    virtual void RemoveListener(Token token) = 0;
};

/// An EventList that scripts can hold as an object, also beyond the end of its control:
///
///     EventRef<bool> onValueChanged = MakeEvent<bool>();
///     c.Property("onValueChanged", &Toggle::onValueChanged);
///     onValueChanged->Add([](bool on) { ... });
///     onValueChanged->Invoke(true);
///
/// `Add(object, method)` keeps a plain pointer: whoever can end before the event adds a lambda with a Handle.
template <class... A>
class Event final : public EventBase, public EventList<A...>
{
public:
    using Token = EventBase::Token;

    /// A listener may destroy the control: test a Handle afterwards.
    void Invoke(A... arguments) const { (*this)(arguments...); }

    Token AddListener(std::shared_ptr<Callable> listener) override
    {
        return this->Add([listener = std::move(listener)](A... arguments) {
            auto give = [&](Results& out) {
                (void)out;
                (Give(out, arguments), ...);
            };
            listener->Call(std::ref(give));
        });
    }
    void RemoveListener(Token token) override { this->Remove(token); }

private:
    template <class T>
    static void Give(Results& out, const T& value)
    {
        auto numbers = [&](auto... each) { (out.Number(each), ...); };
        if constexpr (std::is_same_v<T, Vector2>)
            numbers(value.x, value.y);
        else if constexpr (std::is_same_v<T, Vector3>)
            numbers(value.x, value.y, value.z);
        else if constexpr (std::is_same_v<T, Color>)
            numbers(value.r, value.g, value.b, value.a);
        else if constexpr (std::is_base_of_v<BaseEventData, T>)
            out.Push(SharedEventData(value));
        else
            out.Push(value);
    }
};

template <class... A>
using EventRef = std::shared_ptr<Event<A...>>;

template <class... A>
EventRef<A...> MakeEvent()
{
    return std::make_shared<Event<A...>>();
}

/// To scripts all kinds are of the one class.
template <class... A>
struct Marshal<std::shared_ptr<Event<A...>>>
{
    static constexpr ValueKind kind = ValueKind::Object;
    static void Push(Results& out, const EventRef<A...>& event) { out.Push(std::shared_ptr<EventBase>(event)); }
};

}   // namespace engine
