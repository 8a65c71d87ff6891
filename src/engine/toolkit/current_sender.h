#pragma once

#include "engine/toolkit/event_delegate.h"

#include <utility>

namespace engine {

/// Gives a component class its static `current`: callbacks have no arguments, and ask for their sender.
template <class T>
class CurrentSender
{
public:
    /// The one whose callbacks run. Null at other times, and once a callback has destroyed it.
    static T* Current() { return s_current.Get(); }

protected:
    /// Makes `sender` the current one for as long as it lives.
    class CurrentScope
    {
    public:
        explicit CurrentScope(T* sender) : m_before(std::exchange(s_current, sender)) {}
        CurrentScope(const CurrentScope&) = delete;
        ~CurrentScope() { s_current = m_before; }

    private:
        Handle<T> m_before;
    };

    /// Executes the callbacks with this object as the current one.
    void Notify(const EventDelegates& callbacks)
    {
        const CurrentScope scope(static_cast<T*>(this));
        callbacks.Execute();
    }

private:
    static inline Handle<T> s_current;
};

}   // namespace engine
