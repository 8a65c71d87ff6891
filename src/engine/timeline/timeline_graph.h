#pragma once

#include "engine/animation/animator.h"
#include "engine/audio/clips/audio_clip.h"
#include "engine/audio/mixer/voice.h"
#include "engine/timeline/timeline.h"

namespace engine {

class TimelineDirector;

/// One playing of a timeline, as that was when the graph was built. Private to this module.
class TimelineGraph
{
public:
    /// Own clips that end before `time` won't start.
    TimelineGraph(const Timeline& timeline, GameObject& owner, float time);

    float Duration() const { return m_duration; }

    void Begin();
    /// Brings all clips to a time. Does nothing after End.
    void Evaluate(const TimelineDirector& director, float time);
    /// Before an Evaluate that doesn't follow from the last.
    void Seek(float time);
    /// Silences it, and gives the animators back. `isStop`: as opposed to a rebuild.
    void End(bool isStop);

private:
    struct PoseTrack
    {
        std::size_t index = 0;   // in the timeline
        std::vector<TimelineClip> clips;
        Handle<Animator> animator;   // the one that shows a clip of this track now
        bool hasAddedAnimator = false;
    };
    struct SoundClip
    {
        TimelineClip clip;
        std::unique_ptr<Voice> voice;   // while the time is inside the clip
    };
    struct OwnClip
    {
        enum class State
        {
            Waiting,
            Playing,
            Passed
        };
        TimelineClip clip;
        std::unique_ptr<TimelineBehaviour> behaviour;
        State state = State::Waiting;
    };

    void Pose(PoseTrack& track, GameObject* bound, float time) const;
    static void ReleaseAnimator(PoseTrack& track);
    static void Sound(SoundClip& sound, float time);
    void Run(OwnClip& own, float time) const;

    std::vector<PoseTrack> m_poses;
    std::vector<SoundClip> m_sounds;
    std::vector<OwnClip> m_ownClips;
    float m_duration = 0;
    bool m_hasEnded = false;
};

}   // namespace engine
