/*
 * Describes the fields of the timeline's classes to the registry, and works out how long a
 * timeline lasts. That length decides when a director stops, and which clips still show at the
 * very end.
 */
#include "engine/timeline/timeline.h"

#include "engine/timeline/timeline_director.h"

namespace engine {

void TimelineClip::Describe(ClassRecord<TimelineClip>& c)
{
    c.Value();
    c.Field("start", &TimelineClip::start);
    c.Field("duration", &TimelineClip::duration);
    c.Field("displayName", &TimelineClip::displayName);
    c.Field("asset", &TimelineClip::asset);
}

void TimelineTrack::Describe(ClassRecord<TimelineTrack>& c)
{
    c.Value();
    c.Field("name", &TimelineTrack::name);
    c.Field("kind", &TimelineTrack::kind);
    c.Field("clips", &TimelineTrack::clips);
}

void Timeline::Describe(ClassRecord<Timeline>& c)
{
    c.Field("tracks", &Timeline::tracks);
    c.Property("duration", &Timeline::Duration);
}

float Timeline::Duration() const
{
    // Without a valid clip the length stays 0, and a director stops in its first Update.
    float duration = 0;
    for (const TimelineTrack& track : tracks) {
        for (const TimelineClip& clip : track.clips) {
            // The graph leaves out the same clips. An infinite end let in here would be a time
            // that the director never reaches.
            if (clip.IsValid())
                duration = std::max(duration, clip.End());
        }
    }
    return duration;
}

void DescribeTimeline(Registry& registry)
{
    registry.Class<PlayableAsset>().Class<TimelineClip>().Class<TimelineTrack>().Class<Timeline>();
    registry.Class<TimelineDirector>();
}

}   // namespace engine
