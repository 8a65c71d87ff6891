#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/game_object.h"

namespace ui {

using namespace engine;

/// The handlers of one event of a widget, at most one for each subscriber. They get the widget first.
template <class... A>
class Delegate
{
public:
    /// Replaces the subscriber's handler. The handler may outlive its subscriber, so it holds it by Handle.
    template <class F>
    void Subscribe(Component& subscriber, F handler)
    {
        Unsubscribe(subscriber);
        m_subscriptions.push_back({&subscriber, m_handlers.Add(std::move(handler))});
    }
    /// Also drops the handlers of destroyed subscribers.
    void Unsubscribe(const Component& subscriber)
    {
        std::erase_if(m_subscriptions, [&](const Subscription& subscription) {
            const bool goes = !subscription.subscriber || subscription.subscriber.Get() == &subscriber;
            if (goes)
                m_handlers.Remove(subscription.token);
            return goes;
        });
    }
    void Clear()
    {
        m_handlers.Clear();
        m_subscriptions.clear();
    }

    void operator()(GameObject& widget, A... arguments) const { m_handlers(widget, arguments...); }

private:
    struct Subscription
    {
        Handle<Component> subscriber;
        EventList<>::Token token;
    };

    EventList<GameObject&, A...> m_handlers;
    std::vector<Subscription> m_subscriptions;
};

}   // namespace ui
