#pragma once

#include "cutscenes/drama/w_event.h"

namespace cutscenes {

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
