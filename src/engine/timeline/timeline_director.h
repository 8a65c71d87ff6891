#pragma once

#include "engine/core/event_list.h"
#include "engine/core/scene/game_object.h"
#include "engine/timeline/timeline.h"

namespace engine {

class TimelineGraph;

/// Plays a timeline in game time, to the end of its last clip.
class TimelineDirector final : public Component
{
public:
    static void Describe(ClassRecord<TimelineDirector>& c);

    /// From the time that was set, else from the beginning. Does nothing without a timeline, while it plays, and while
    /// it isn't active and enabled.
    void Play();
    /// Rewinds.
    void Stop();
    bool IsPlaying() const { return m_graph != nullptr; }

    /// Seconds.
    float GetTime() const { return m_time; }
    /// While it plays, own clips that the jump passes forwards still start.
    void SetTime(float seconds);

    /// Null when the track has none.
    GameObject* Binding(std::size_t track) const { return track < bindings.size() ? bindings[track].Get() : nullptr; }
    /// While it plays, takes up the edits of the timeline, and goes on from the same time.
    void RebuildGraph();

    AssetRef<Timeline> timeline;
    std::vector<Handle<GameObject>> bindings;   // one for each track, in order
    bool playOnStart = true;
    /// At the end, at Stop, and when it is switched off or destroyed while it plays.
    EventList<> stopped;

private:
    void Start() override;
    void Update(float dt) override;
    void Disabled() override { Stop(); }

    void BuildGraph();

    std::shared_ptr<TimelineGraph> m_graph;   // shared with whatever walks it: a clip may stop the director
    float m_time = 0;
    std::int64_t m_playFrame = -1;   // the time doesn't advance in the frame of Play
};

}   // namespace engine
