/*
 * Lets a drama wait for events that lie outside its tree. Collect assigns the drama to the events
 * it finds and keeps handles to them; WEventPlayOther does so at its start, then asks AreFinished
 * at each update.
 */
#include "cutscenes/drama/adopted_events.h"

#include "cutscenes/drama/w_drama.h"

#include <algorithm>

namespace cutscenes {

void AdoptedEvents::Collect(GameObject& root, WDrama* drama)
{
    // Starts a new list, so a second call waits only for its own tree.
    m_events.emplace();
    for (WEvent* event : root.GetAllInChildren<WEvent>()) {
        event->SetDrama(drama);
        m_events->push_back(event);
    }
}

bool AdoptedEvents::AreFinished() const
{
    // An empty handle counts as finished, and so does a collection without events.
    return m_events &&
           std::ranges::all_of(*m_events, [](const Handle<WEvent>& event) { return !event || event->IsFinish(); });
}

void WEventPlayOther::Describe(ClassRecord<WEventPlayOther>& c)
{
    c.Name("WEventPlayOther", "WDE.WEventPlayOther").Parent<WEvent>();
    c.Field("eventObj", &WEventPlayOther::eventObj);
}

void WEventPlayOther::OnStart()
{
    if (!eventObj)
        throw std::runtime_error("WEventPlayOther: no eventObj to search on " + Object().Name());
    mEvents.Collect(*eventObj, mDrama.Get());
}

void WEventPlayOther::OnUpdate(float)
{
    if (mEvents.AreFinished())
        OnFinish();
}

}   // namespace cutscenes
