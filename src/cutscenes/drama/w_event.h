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
    /// The same of each. Destroyed ones have finished.
    static bool AreAllFinished(const std::vector<Handle<WEvent>>& events);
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

}   // namespace cutscenes
