/*
 * Sorts the valid clips of a timeline into poses, sounds and own clips, and brings each to the
 * time it is given. It works on copies of the clips, so edits of the timeline don't reach it.
 * Begin comes first, then any number of Evaluate calls, with Seek before a jump, and End last.
 * Callbacks of own clips may end the graph in the middle of a loop, so m_hasEnded is tested again
 * before each further one.
 */
#include "engine/timeline/timeline_graph.h"

#include "engine/core/log.h"
#include "engine/timeline/timeline_director.h"

namespace engine {

TimelineGraph::TimelineGraph(const Timeline& timeline, GameObject& owner, float time) : m_duration(timeline.Duration())
{
    using Kind = TimelineTrack::Kind;
    for (std::size_t i = 0; i < timeline.tracks.size(); ++i) {
        const TimelineTrack& track = timeline.tracks[i];
        // Made even for a track without clips. The index is kept because bindings go by the
        // position among all tracks, not just those of animations.
        if (track.kind == Kind::Animation)
            m_poses.emplace_back().index = i;
        for (const TimelineClip& clip : track.clips) {
            if (!clip.IsValid())
                continue;
            if (track.kind == Kind::Animation) {
                m_poses.back().clips.push_back(clip);
            } else if (track.kind == Kind::Audio) {
                m_sounds.push_back({clip, nullptr});
            } else if (auto* asset = clip.asset.As<PlayableAsset>()) {
                // A clip that ends exactly at `time` still waits: built at 2, a clip from 0 to 2
                // starts and gets ProcessFrame(2, 2) once.
                m_ownClips.push_back({clip, asset->CreatePlayable(owner),
                                      clip.End() < time ? OwnClip::State::Passed : OwnClip::State::Waiting});
            }
        }
    }
}

void TimelineGraph::Begin()
{
    for (OwnClip& own : m_ownClips) {
        if (!m_hasEnded)
            RunLogged([&] { own.behaviour->OnGraphStart(); });
    }
}

void TimelineGraph::Evaluate(const TimelineDirector& director, float time)
{
    if (m_hasEnded)
        return;
    for (PoseTrack& track : m_poses)
        Pose(track, director.Binding(track.index), time);
    for (SoundClip& sound : m_sounds)
        Sound(sound, time);
    for (OwnClip& own : m_ownClips) {
        if (!m_hasEnded)
            RunLogged([&] { Run(own, time); });
    }
}

void TimelineGraph::Seek(float time)
{
    // The next Evaluate makes new voices, which begin at the new offset.
    for (SoundClip& sound : m_sounds)
        sound.voice.reset();
    for (OwnClip& own : m_ownClips) {
        // For a clip from 2 to 5, a jump from 6 back to 3 lets it start again, and so does one
        // from 3 to 1. From 3 to 4 it just goes on playing.
        if (time < own.clip.start || (own.state == OwnClip::State::Passed && time < own.clip.End()))
            own.state = OwnClip::State::Waiting;
    }
}

void TimelineGraph::End(bool isStop)
{
    // Set before the callbacks, so that an End from inside one of them does nothing.
    if (std::exchange(m_hasEnded, true))
        return;
    m_sounds.clear();
    for (PoseTrack& track : m_poses)
        ReleaseAnimator(track);
    // The entries stay in the list, as End may have been called from the callback of one of them.
    // All get OnGraphStop before the first gets OnPlayableDestroy.
    for (OwnClip& own : m_ownClips) {
        if (isStop)
            RunLogged([&] { own.behaviour->OnGraphStop(); });
    }
    for (OwnClip& own : m_ownClips)
        RunLogged([&] { own.behaviour->OnPlayableDestroy(); });
}

void TimelineGraph::Pose(PoseTrack& track, GameObject* bound, float time) const
{
    const TimelineClip* shown = nullptr;
    for (const TimelineClip& clip : track.clips) {
        // The end is exclusive, so of clips from 0 to 2 and 2 to 4 only the second shows at 2. At
        // 4, the end of the timeline, it still shows, which keeps the last pose. There is no
        // break, as later clips win.
        if (clip.start <= time && (time < clip.End() || clip.End() == m_duration))
            shown = &clip;
    }
    AnimationClip* animation = shown && bound ? shown->asset.As<AnimationClip>() : nullptr;
    // Also when the binding has changed to another object: the old one is given back before the
    // new one is posed.
    if (track.animator && (!animation || &track.animator->Object() != bound))
        ReleaseAnimator(track);
    if (!animation)
        return;
    if (!track.animator) {
        // Asked before GetOrAdd, after which there would always be one. ReleaseAnimator destroys
        // only an animator that was added here.
        track.hasAddedAnimator = !bound->Get<Animator>();
        track.animator = &bound->GetOrAdd<Animator>();
    }
    track.animator->ShowClip(animation, time - shown->start);
}

void TimelineGraph::ReleaseAnimator(PoseTrack& track)
{
    Animator* animator = std::exchange(track.animator, nullptr).Get();
    if (!animator)
        return;
    if (!track.hasAddedAnimator)
        return animator->ShowClip(nullptr, 0);
    // Nothing else poses this object, so it stays as the clip leaves it.
    animator->Advance(0);
    DestroyNow(animator);
}

void TimelineGraph::Sound(SoundClip& sound, float time)
{
    if (time < sound.clip.start || time >= sound.clip.End())
        return sound.voice.reset();
    const AudioClip* audio = sound.clip.asset.As<AudioClip>();
    // A voice runs on by itself and isn't matched to the time again. It is kept until the clip's
    // end even if its sound is shorter, so the sound doesn't start twice.
    if (sound.voice || !audio || !audio->Data())
        return;
    sound.voice = std::make_unique<Voice>();
    // A clip at 3 that is first reached at 3.5 starts half a second into its sound.
    sound.voice->Play(audio->Data(), time - sound.clip.start);
}

void TimelineGraph::Run(OwnClip& own, float time) const
{
    using State = OwnClip::State;
    if (own.state == State::Passed || time < own.clip.start)
        return;
    // The old state tells whether this is the start. If a frame goes from 0.98 to 1.2 over a clip
    // from 1 to 1.1, it changes from Waiting straight to Passed, but still gets OnBehaviourPlay
    // and one ProcessFrame with its full 0.1.
    if (std::exchange(own.state, time < own.clip.End() ? State::Playing : State::Passed) == State::Waiting)
        own.behaviour->OnBehaviourPlay();
    // OnBehaviourPlay may have ended the graph.
    if (!m_hasEnded)
        own.behaviour->ProcessFrame(std::min(time - own.clip.start, own.clip.duration), own.clip.duration);
}

}   // namespace engine
