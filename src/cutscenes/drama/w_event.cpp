/*
 * Runs a tree of events by their status. Start gathers the nearest events below and freezes them,
 * and Update then switches a frozen event's object off. Once the delay has passed, Update starts
 * the event and calls OnUpdate each frame until OnFinish, which wakes the frozen events below, and
 * these do the same in turn.
 */
#include "cutscenes/drama/w_event.h"

#include "cutscenes/drama/w_drama.h"
#include "engine/core/scene/scene.h"
#include "engine/render/overlays/gizmos.h"

#include <algorithm>

namespace cutscenes {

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
    // The event above may have frozen this one before its own Start ran, and that must survive, or
    // it would begin without waiting.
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
    // The surplus counts towards the running time: with a delay of 1 and a total of 1.02, 0.02
    // remains. A NaN delay fails the comparison above and so counts as expired; subtracting it
    // would make the total NaN too.
    if (IsFinite(mDelayTime))
        mTotalTime -= mDelayTime;
    mDelayTime = 0;
    if (mStatus == STATUS::NOSTART) {
        // A drama that was skipped in this frame has been released: nobody would take back what starts now.
        for (auto* above = mDrama ? &mDrama->Transform() : nullptr; above; above = above->Parent()) {
            if (Scene::IsDestroyPending(above->Object()))
                return;
        }
        mStatus = STATUS::RUNNING;
        OnStart();
    }
    // A script may have ended it in there.
    if (mStatus == STATUS::RUNNING && !IsDestroyed())
        OnUpdate(dt);
}

// Takes each enabled event of an object and goes deeper only where it found none; what lies below
// a gathered event is left to that event's own Start. An object with only disabled events is
// passed through, whereas WDrama::GatherChildren stops there.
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

bool WEvent::AreAllFinished(const std::vector<Handle<WEvent>>& events)
{
    return std::ranges::all_of(events, [](const Handle<WEvent>& event) { return !event || event->IsAllFinish(); });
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
    // The status is set before the others are woken, so a second call, or one after
    // ReleaseResource, wakes nobody.
    if (std::exchange(mStatus, STATUS::FINISH) == STATUS::FINISH)
        return;
    for (const Handle<WEvent>& child : childrenEvent) {
        if (child && child->mStatus == STATUS::FREEZE) {
            // The status has to change along with the activation, since Update would switch a
            // frozen object off again.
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

}   // namespace cutscenes
