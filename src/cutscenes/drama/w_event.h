#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/draw_events.h"

namespace cutscenes {

using namespace engine;

class WDrama;

/// A step of a drama. It starts `mDelayTime` after the event above it has finished, or after its first frame when there
/// is none, and runs until it finishes. While it waits for the event above, its object is switched off.
class WEvent : public Component, public DrawEvents
{
public:
    enum class STATUS
    {
        FREEZE = 0,   // waits for the event above it
        NOSTART = 1,
        RUNNING = 2,
        FINISH = 3
    };

    static void Describe(ClassRecord<WEvent>& c);

    /// Without one it takes the nearest drama on or above its object at its start.
    void SetDrama(WDrama* drama);
    /// Ends the event and wakes those below it.
    void Finish() { OnFinish(); }
    virtual bool IsFinish() const { return mStatus == STATUS::FINISH; }
    /// Together with all events below it.
    bool IsAllFinish() const;
    /// Lets it start again. A delay that has expired doesn't come back.
    void Reset();
    /// Ends the event, and leaves those below it asleep.
    virtual void ReleaseResource() { mStatus = STATUS::FINISH; }
    /// The kind's name.
    virtual std::string_view GetEventType() const = 0;

    float mDelayTime = 0;   // seconds; 0 once it has expired

protected:
    /// Before its first frame, whatever it waits for.
    virtual void OnStartImmediate() {}
    /// Registers with the drama.
    virtual void OnStart();
    /// Every frame while it runs, that of its start included.
    virtual void OnUpdate(float /*dt*/) {}
    virtual void OnFinish();

    void DrawGizmos() override;

    Handle<WDrama> mDrama;
    float mTotalTime = 0;   // seconds of the delay, then since the start
    STATUS mStatus = STATUS::NOSTART;

private:
    void Start() final;
    void Update(float dt) final;

    void GatherChildren(const engine::Transform& parent);

    std::vector<Handle<WEvent>> childrenEvent;
};

/// The root of a cutscene: the events below its object are its steps.
class WDrama : public Component
{
public:
    static void Describe(ClassRecord<WDrama>& c);

    /// Whether every event of the tree has finished, or was destroyed.
    bool IsFinish() const;

    void RegisterEvent(WEvent& event) { mAllEvents.push_back(&event); }
    void UnRegisterEvent(WEvent& event);
    void RegisterObject(const std::string& id, ObjectRef object) { objs[id] = std::move(object); }
    void UnRegisterObject(const std::string& id) { objs.erase(id); }
    /// None for an unknown name.
    ObjectRef GetOzmicObject(const std::string& name) const;
    /// Releases the started events from the last to the first, and forgets them and the objects.
    void ReleaseResource();

    std::string m_identity;        // names it to scripts; its object's name at first
    bool isFinished = false;       // its end was reported; moves on paths stop then
    bool mayCarryEvents = false;   // on its own object, which is a mistake in an authored drama

protected:
    virtual void OnUpdate() {}

private:
    void Created() final { m_identity = Object().Name(); }
    void Start() final;
    void Update(float) final { OnUpdate(); }

    void GatherChildren(const engine::Transform& parent);

    std::vector<Handle<WEvent>> mAllEvents;     // in the order of their start
    std::vector<Handle<WEvent>> mChildEvents;   // the top of the tree
    std::map<std::string, ObjectRef> objs;
};

/// Events outside a drama's tree that run as a part of it.
class AdoptedEvents
{
public:
    /// Gives all events on active objects, on and below `root`, to the drama.
    void Collect(GameObject& root, WDrama* drama);
    /// False before Collect.
    bool AreFinished() const;

private:
    std::optional<std::vector<Handle<WEvent>>> m_events;
};

/// Waits for a tree of events that lies outside the drama.
class WEventPlayOther final : public WEvent
{
public:
    static void Describe(ClassRecord<WEventPlayOther>& c);

    std::string_view GetEventType() const override { return "WEventPlayOther"; }

    Handle<GameObject> eventObj;

private:
    void OnStart() override;
    void OnUpdate(float dt) override;

    AdoptedEvents mEvents;
};

}   // namespace cutscenes
