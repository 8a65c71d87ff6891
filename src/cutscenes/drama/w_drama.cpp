/*
 * Tracks a cutscene through two lists of events. At its start the drama gathers the topmost
 * enabled events below its object, and their completion decides whether it has finished. The other
 * list is filled by the events themselves through RegisterEvent as they start, and ReleaseResource
 * works it off backwards.
 */
#include "cutscenes/drama/w_drama.h"

#include <algorithm>

namespace cutscenes {

void WDrama::Describe(ClassRecord<WDrama>& c)
{
    c.Name("WDrama", "WDE.WDrama");
    c.Computed(
        "identity", [](WDrama& self) { return self.m_identity; },
        [](WDrama& self, std::string identity) { self.m_identity = std::move(identity); });
    c.Property("isFinished", &WDrama::isFinished);
    c.Method("IsFinish", &WDrama::IsFinish);
    c.Method("RegisterEvent", &WDrama::RegisterEvent);
    c.Method("UnRegisterEvent", &WDrama::UnRegisterEvent);
    c.Method("RegisterObject", &WDrama::RegisterObject);
    c.Method("UnRegisterObject", &WDrama::UnRegisterObject);
    c.Method("GetOzmicObject", &WDrama::GetOzmicObject);
    c.Method("ReleaseResource", &WDrama::ReleaseResource);
}

void WDrama::Start()
{
    if (!mayCarryEvents && Object().Get<WEvent>())
        throw std::runtime_error("Drama can't have Event too:" + Object().Name());
    mAllEvents.clear();
    mChildEvents.clear();
    GatherChildren(Transform());
}

// Descends only through active objects without an event. A disabled event ends its branch as well,
// so neither it nor what lies below it counts towards the end.
void WDrama::GatherChildren(const engine::Transform& parent)
{
    for (const engine::Transform* child : parent.Children()) {
        if (!child->Object().IsActiveSelf())
            continue;
        WEvent* event = child->Object().Get<WEvent>();
        if (!event)
            GatherChildren(*child);
        else if (event->IsEnabled())
            mChildEvents.push_back(event);
    }
}

// With no events gathered this is true at once.
bool WDrama::IsFinish() const
{
    return WEvent::AreAllFinished(mChildEvents);
}

void WDrama::UnRegisterEvent(WEvent& event)
{
    if (auto found = std::ranges::find(mAllEvents, Handle<WEvent>(&event)); found != mAllEvents.end())
        mAllEvents.erase(found);
}

ObjectRef WDrama::GetOzmicObject(const std::string& name) const
{
    const auto found = objs.find(name);
    return found == objs.end() ? ObjectRef() : found->second;
}

void WDrama::ReleaseResource()
{
    // One by one: a script that hears of a release may release the drama again.
    while (!mAllEvents.empty()) {
        // Taken off the list before the call, so a nested release goes on with the remaining
        // events and none is released twice from here.
        const Handle<WEvent> event = mAllEvents.back();
        mAllEvents.pop_back();
        if (event)
            event->ReleaseResource();
    }
    objs.clear();
}

}   // namespace cutscenes
