#include "cutscenes/drama/w_event.h"

#include "engine/render/overlays/gizmos.h"

#include <algorithm>

namespace cutscenes {

namespace {

bool AreAllFinished(const std::vector<Handle<WEvent>>& events)
{
    return std::ranges::all_of(events, [](const Handle<WEvent>& event) { return !event || event->IsAllFinish(); });
}

}   // namespace

void WEvent::Describe(ClassRecord<WEvent>& c)
{
    c.Name("WEvent", "WDE.WEvent");
    c.Field("mDelayTime", &WEvent::mDelayTime);
    c.Property("mStatus", &WEvent::mStatus);
    c.Property("mTotalTime", &WEvent::mTotalTime);
    c.Method("SetDrama", &WEvent::SetDrama);
    c.Method("Finish", &WEvent::Finish);
    c.Method("IsFinish", &WEvent::IsFinish);
    c.Method("IsAllFinish", &WEvent::IsAllFinish);
    c.Method("Reset", &WEvent::Reset);
    c.Method("ReleaseResource", &WEvent::ReleaseResource);
    c.Method("GetEventType", &WEvent::GetEventType);
}

void WEvent::Start()
{
    if (!mDrama)
        mDrama = static_cast<WDrama*>(Object().GetInParents(ClassOf<WDrama>()));
    GatherChildren(Transform());
    mTotalTime = 0;
    for (const Handle<WEvent>& child : childrenEvent)
        child->mStatus = STATUS::FREEZE;
    OnStartImmediate();
    if (mStatus != STATUS::FREEZE)
        mStatus = STATUS::NOSTART;
}

void WEvent::Update(float dt)
{
    if (mStatus == STATUS::FINISH)
        return;
    if (mStatus == STATUS::FREEZE)
        return Object().SetActive(false);

    mTotalTime += dt;
    if (mTotalTime < mDelayTime)
        return;
    if (IsFinite(mDelayTime))
        mTotalTime -= mDelayTime;
    mDelayTime = 0;
    if (mStatus == STATUS::NOSTART) {
        mStatus = STATUS::RUNNING;
        OnStart();
    }
    // A script may have ended it in there.
    if (mStatus == STATUS::RUNNING && !IsDestroyed())
        OnUpdate(dt);
}

void WEvent::GatherChildren(const engine::Transform& parent)
{
    for (const engine::Transform* child : parent.Children()) {
        if (!child->Object().IsActiveSelf())
            continue;
        const std::size_t before = childrenEvent.size();
        for (Component* component : child->Object().Components()) {
            if (component->Class().IsA(ClassOf<WEvent>()) && component->IsEnabled())
                childrenEvent.push_back(static_cast<WEvent*>(component));
        }
        if (childrenEvent.size() == before)
            GatherChildren(*child);
    }
}

void WEvent::SetDrama(WDrama* drama)
{
    mDrama = drama;
}

bool WEvent::IsAllFinish() const
{
    return IsFinish() && AreAllFinished(childrenEvent);
}

void WEvent::Reset()
{
    mTotalTime = 0;
    mStatus = STATUS::NOSTART;
}

void WEvent::OnStart()
{
    if (mDrama)
        mDrama->RegisterEvent(*this);
}

void WEvent::OnFinish()
{
    if (std::exchange(mStatus, STATUS::FINISH) == STATUS::FINISH)
        return;
    for (const Handle<WEvent>& child : childrenEvent) {
        if (child && child->mStatus == STATUS::FREEZE) {
            child->mStatus = STATUS::NOSTART;
            child->Object().SetActive(true);
        }
    }
}

void WEvent::DrawGizmos()
{
    Gizmos::color = {1, 0, 1, 1};
    Gizmos::DrawWireBox(Transform().Position(), Vector3::One());
}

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

bool WDrama::IsFinish() const
{
    return AreAllFinished(mChildEvents);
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
        const Handle<WEvent> event = mAllEvents.back();
        mAllEvents.pop_back();
        if (event)
            event->ReleaseResource();
    }
    objs.clear();
}

void AdoptedEvents::Collect(GameObject& root, WDrama* drama)
{
    m_events.emplace();
    for (WEvent* event : root.GetAllInChildren<WEvent>()) {
        event->SetDrama(drama);
        m_events->push_back(event);
    }
}

bool AdoptedEvents::AreFinished() const
{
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
