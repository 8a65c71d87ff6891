#pragma once

#include "engine/core/classes/class_record.h"

#include <memory>

namespace engine {

class GameObject;

/// One playing of an own clip. Any of its callbacks may stop or destroy the director.
class TimelineBehaviour
{
public:
    virtual ~TimelineBehaviour() = default;

    /// The director starts, or has rebuilt its graph.
    virtual void OnGraphStart() {}
    /// The clip starts, also when one frame jumps over all of it.
    virtual void OnBehaviourPlay() {}
    /// Every frame of the clip, in seconds; the last time with its whole duration.
    virtual void ProcessFrame(float /*localTime*/, float /*duration*/) {}
    virtual void OnGraphStop() {}
    /// After OnGraphStop, and at a rebuild.
    virtual void OnPlayableDestroy() {}
};

/// The base of the assets on a track of own clips.
class PlayableAsset : public Asset
{
public:
    static void Describe(ClassRecord<PlayableAsset>&) {}

    /// Never null. `owner`: the director's object.
    virtual std::unique_ptr<TimelineBehaviour> CreatePlayable(GameObject& owner) = 0;
};

struct TimelineClip
{
    static void Describe(ClassRecord<TimelineClip>& c);

    /// A clip whose start or duration is negative or not finite isn't played.
    bool IsValid() const { return start >= 0 && duration >= 0 && IsFinite(End()); }
    float End() const { return start + duration; }

    float start = 0;      // seconds
    float duration = 0;   // seconds
    std::string displayName;
    ObjectRef asset;   // of the class that its track's kind asks for; with any other the clip does nothing
};

struct TimelineTrack
{
    enum class Kind
    {
        Animation = 0,   // AnimationClips, which pose the bound object over what its animator plays
        Audio = 1,       // AudioClips, in 2D
        OwnClips = 2     // PlayableAssets
    };

    static void Describe(ClassRecord<TimelineTrack>& c);

    std::string name;
    Kind kind = Kind::Animation;
    std::vector<TimelineClip> clips;   // of animations that overlap, the last shows
};

/// Clips over time. All directors share it; after an edit, those that play need a rebuild.
class Timeline final : public Asset
{
public:
    static void Describe(ClassRecord<Timeline>& c);

    /// Seconds to the end of the last clip.
    float Duration() const;

    std::vector<TimelineTrack> tracks;
};

/// Describes the module's classes.
void DescribeTimeline(Registry& registry);

}   // namespace engine
