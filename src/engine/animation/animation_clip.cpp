/*
 * Stores the curves and events of a clip and derives two things from them: the length, measured
 * anew by each setter, and the tracks for sampling, built on first use. The setters drop keys and
 * events with numbers that aren't finite, so neither the length nor the tracks have to deal with
 * them.
 */
#include "engine/animation/animation_clip.h"

#include "engine/animation/playback.h"
#include "engine/animation/rig.h"

#include <algorithm>

namespace engine {

void ClipCurve::Describe(ClassRecord<ClipCurve>& c)
{
    c.Value();
    c.Field("path", &ClipCurve::path);
    c.Field("field", &ClipCurve::field);
    c.Field("curve", &ClipCurve::curve);
}

void ClipEvent::Describe(ClassRecord<ClipEvent>& c)
{
    c.Value();
    c.Field("time", &ClipEvent::time);
    c.Field("method", &ClipEvent::method);
    c.Field("text", &ClipEvent::text);
    c.Field("number", &ClipEvent::number);
}

void AnimationClip::Describe(ClassRecord<AnimationClip>& c)
{
    c.Field("wrapMode", &AnimationClip::wrapMode);
    c.Property("curves", &AnimationClip::Curves, &AnimationClip::SetCurves);
    c.Property("events", &AnimationClip::Events, &AnimationClip::SetEvents);
    c.Property("length", &AnimationClip::Length);
    c.Method("SampleAnimation", &AnimationClip::SampleAnimation);
}

// Defined here because the header only declares ClipTracks, and a unique_ptr needs the whole type
// to delete it.
AnimationClip::AnimationClip() = default;
AnimationClip::~AnimationClip() = default;

void AnimationClip::SetCurves(std::vector<ClipCurve> curves)
{
    m_curves = std::move(curves);
    for (ClipCurve& each : m_curves) {
        std::vector<Curve::Key> keys = each.curve.Keys();
        // The sum is finite only if all four numbers are, so one test covers them. A key with an
        // infinite slope goes as well.
        std::erase_if(keys, [](const Curve::Key& key) {
            return !std::isfinite(key.time + key.value + key.inSlope + key.outSlope);
        });
        each.curve = Curve(std::move(keys));
    }
    // The tracks were built from the old curves. A reference that Tracks returned earlier ends
    // here.
    m_tracks.reset();
    Measure();
}

void AnimationClip::SetEvents(std::vector<ClipEvent> events)
{
    m_events = std::move(events);
    std::erase_if(m_events, [](const ClipEvent& event) { return !std::isfinite(event.time); });
    Measure();
}

void AnimationClip::Measure()
{
    // Starts at 0, so the length is never negative. A last key at 1.5 and an event at 2 give 2.
    m_length = 0;
    for (const ClipCurve& each : m_curves)
        m_length = std::max(m_length, each.curve.EndTime());
    for (const ClipEvent& event : m_events)
        m_length = std::max(m_length, event.time);
}

const ClipTracks& AnimationClip::Tracks() const
{
    if (!m_tracks)
        m_tracks = std::make_unique<ClipTracks>(m_curves);
    return *m_tracks;
}

void AnimationClip::SampleAnimation(GameObject& object, float time) const
{
    Rig rig(object.Transform());
    rig.Bind(*this);
    Pose pose = rig.Rest();
    // SecondsAt takes laps, hence the division; the clip's own wrap mode applies, as there is no
    // player to ask.
    rig.Sample(*this, SecondsAt(*this, wrapMode, FiniteOrZero(time) / LapSeconds(this)), pose);
    rig.Write(pose);
}

}   // namespace engine
