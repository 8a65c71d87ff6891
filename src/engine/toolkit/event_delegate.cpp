/*
 * Runs toolkit callbacks and keeps ordered lists of them, built in code or read from scripts and
 * templates. A list holds a shared, unchanging vector: Add and Remove build a new one and swap it
 * in, so a running Execute goes on over the vector it began with. Both lean on operator==, which
 * decides what counts as a duplicate and what Remove takes out.
 */
#include "engine/toolkit/event_delegate.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

#include <algorithm>

namespace engine {

void EventDelegate::Execute() const
{
    // The function of a method pointer captures its component by reference, so a dead target has
    // to stop it here.
    if (!IsAlive())
        return;
    if (m_function)
        (*m_function)();
    else if (!CallMethodByName(target->Class(), target.Get(), methodName, {}))
        target->Object().SendMessage(methodName);
}

bool operator==(const EventDelegate& a, const EventDelegate& b)
{
    if (a.IsFunctionObject() || b.IsFunctionObject())
        return a.m_function == b.m_function;
    // m_function is left out: two delegates of the same method hold different function objects,
    // yet must match for Remove.
    return a.target.Get() == b.target.Get() && a.methodName == b.methodName && a.m_method == b.m_method;
}

std::span<const EventDelegate> EventDelegates::All() const
{
    return m_callbacks ? std::span(*m_callbacks) : std::span<const EventDelegate>();
}

void EventDelegates::Add(EventDelegate callback)
{
    if (std::ranges::count(All(), callback) > 0)
        return;
    std::vector<EventDelegate> callbacks;
    // Callbacks whose component is gone are dropped on the way.
    std::ranges::copy_if(All(), std::back_inserter(callbacks), &EventDelegate::IsAlive);
    callbacks.push_back(std::move(callback));
    m_callbacks = std::make_shared<const std::vector<EventDelegate>>(std::move(callbacks));
}

void EventDelegates::Remove(const EventDelegate& callback)
{
    std::vector<EventDelegate> callbacks;
    std::ranges::remove_copy(All(), std::back_inserter(callbacks), callback);
    m_callbacks = std::make_shared<const std::vector<EventDelegate>>(std::move(callbacks));
}

void EventDelegates::Execute() const
{
    if (const auto callbacks = m_callbacks) {
        for (const EventDelegate& callback : *callbacks)
            RunLogged([&] { callback.Execute(); });
    }
}

EventDelegates Marshal<EventDelegates>::Read(Arguments& in, int position)
{
    EventDelegates list;
    for (int i = 1, length = in.Length(position); i <= length; ++i) {
        const int element = in.Enter(position, i);
        if (in.Kind(element) == ValueKind::Function)
            list.Add(in.Read<std::function<void()>>(element));
        else
            list.Add(in.Read<EventDelegate>(element));
        in.Leave();
    }
    return list;
}

void Marshal<EventDelegates>::Push(Results& out, const EventDelegates& list)
{
    std::vector<EventDelegate> named;
    // A function without a method name has no stored form and is left out.
    std::ranges::copy_if(list.All(), std::back_inserter(named), [](auto& each) { return !each.methodName.empty(); });
    Marshal<std::vector<EventDelegate>>::Push(out, named);
}

}   // namespace engine
