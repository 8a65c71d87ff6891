/*
 * Keeps the clock of a playing timeline and drives one TimelineGraph with it: Play builds the
 * graph, Update advances the time and evaluates, Stop ends it. Clip callbacks may call back into
 * the director at any of these points. The methods therefore hold their own reference to the
 * graph, and look at m_graph again before they go on.
 */
#include "engine/timeline/timeline_director.h"

#include "engine/core/frame.h"
#include "engine/timeline/timeline_graph.h"

namespace engine {

void TimelineDirector::Describe(ClassRecord<TimelineDirector>& c)
{
    c.Field("timeline", &TimelineDirector::timeline);
    c.Field("bindings", &TimelineDirector::bindings);
    c.Field("playOnStart", &TimelineDirector::playOnStart);
    c.Computed("time", &TimelineDirector::GetTime, &TimelineDirector::SetTime);
    c.Property("isPlaying", &TimelineDirector::IsPlaying);
    c.Method("Play", &TimelineDirector::Play);
    c.Method("Stop", &TimelineDirector::Stop);
    c.Method("RebuildGraph", &TimelineDirector::RebuildGraph);
}

void TimelineDirector::Start()
{
    if (playOnStart)
        Play();
}

void TimelineDirector::Update(float dt)
{
    const std::shared_ptr<TimelineGraph> graph = m_graph;
    if (!graph)
        return;
    // BuildGraph has already evaluated the starting time in the frame of Play.
    if (Frame::Number() != m_playFrame)
        m_time += dt;
    // The last Evaluate falls exactly on the end: with a length of 2, 1.99 + 0.02 becomes 2.
    m_time = std::min(m_time, graph->Duration());
    graph->Evaluate(*this, m_time);
    // A callback may have stopped the director, built another graph or set the time back; in none
    // of these cases may this Stop run.
    if (m_graph == graph && m_time >= graph->Duration())
        Stop();
}

void TimelineDirector::Play()
{
    if (m_graph || !IsActiveAndEnabled())
        return;
    m_playFrame = Frame::Number();
    BuildGraph();
}

void TimelineDirector::Stop()
{
    // Emptied before the callbacks, so that they see a director that no longer plays, and a Stop
    // from one of them ends at the null check.
    const std::shared_ptr<TimelineGraph> graph = std::exchange(m_graph, nullptr);
    m_time = 0;
    if (!graph)
        return;
    graph->End(true);
    stopped();
}

void TimelineDirector::SetTime(float seconds)
{
    if (!IsFinite(seconds))
        return;
    m_time = std::max(seconds, 0.0f);
    if (m_graph)
        m_graph->Seek(m_time);
}

void TimelineDirector::RebuildGraph()
{
    const std::shared_ptr<TimelineGraph> old = m_graph;
    if (!old)
        return;
    if (!timeline)
        return Stop();
    old->End(false);
    // OnPlayableDestroy may have stopped the director or rebuilt the graph already.
    if (m_graph == old)
        BuildGraph();
}

void TimelineDirector::BuildGraph()
{
    if (!timeline)
        return;
    const auto graph = std::make_shared<TimelineGraph>(*timeline, Object(), m_time);
    // Set before Begin, so that a callback can already stop it; Evaluate then does nothing.
    m_graph = graph;
    graph->Begin();
    graph->Evaluate(*this, m_time);
}

}   // namespace engine
