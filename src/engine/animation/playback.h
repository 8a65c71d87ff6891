#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/maths/limits.h"

// Time in a clip, as both players count it: in laps, 1 for each length of the clip. Private to this module.
namespace engine {

/// The clip's length; 1 for none, and for a clip that is one pose.
inline double LapSeconds(const AnimationClip* clip)
{
    return clip && clip->Length() > 0 ? clip->Length() : 1;
}

/// Where in the clip a player is after so many laps.
float SecondsAt(const AnimationClip& clip, WrapMode wrap, double laps);

/// The way that the clip's root motion goes between two moments.
Vector3 RootMotionBetween(const AnimationClip& clip, WrapMode wrap, double from, double to);

/// The events that a player has passed. It sends them last, for a receiver may do anything to the player.
class PassedEvents
{
public:
    PassedEvents() : m_passed(std::move(s_spare)) {}
    ~PassedEvents()
    {
        m_passed.clear();
        s_spare = std::move(m_passed);
    }

    /// Adds the events between two moments, in either direction; steps that follow each other find each event once. Of
    /// a step over many laps only the last few laps count.
    void Collect(const AnimationClip& clip, WrapMode wrap, double from, double to);
    void Send(GameObject& object) const;

private:
    struct Passed
    {
        double laps;   // since `from`
        ClipEvent event;
    };
    std::vector<Passed> m_passed;
    inline static std::vector<Passed> s_spare;   // kept for its memory; a receiver may advance another player
};

}   // namespace engine
