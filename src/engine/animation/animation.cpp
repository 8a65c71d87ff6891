/*
 * Keeps a list of named states, each a clip with its own time, and poses the object from those
 * that are enabled. Play and Stop change only flags and times; the pose follows in Advance, which
 * moves the times, samples, stops what has ended and sends the events, in this order. States are
 * shared pointers, so one handed out by State outlives its removal from the list, though it then
 * no longer plays.
 */
#include "engine/animation/animation.h"

#include "engine/animation/playback.h"
#include "engine/animation/rig.h"

#include <algorithm>

namespace engine {

namespace {

void StopState(AnimationState& state)
{
    state.enabled = false;
    state.time = 0;
}

// Time counted in laps of the clip: with a lap of 2 seconds, a time of 3 gives 1.5. `time` is open
// to everybody, so an infinite one or a NaN counts as 0.
double LapsOf(const AnimationState& state)
{
    return std::isfinite(state.time) ? state.time / LapSeconds(state.clip.Get()) : 0;
}

}   // namespace

void AnimationState::Describe(ClassRecord<AnimationState>& c)
{
    c.Property("name", &AnimationState::name);
    c.Property("clip", &AnimationState::clip);
    c.Property("length", &AnimationState::Length);
    c.Field("layer", &AnimationState::layer);
    c.Field("wrapMode", &AnimationState::wrapMode);
    c.Field("blendMode", &AnimationState::blendMode);
    c.Field("speed", &AnimationState::speed);
    c.Field("time", &AnimationState::time);
    c.Field("enabled", &AnimationState::enabled);
    c.Computed(
        "normalizedTime", [](AnimationState& state) { return LapsOf(state); },
        [](AnimationState& state, double laps) { state.time = laps * state.Length(); });
}

void Animation::Describe(ClassRecord<Animation>& c)
{
    c.Parent<AnimationPlayer>();
    c.Property("clips", &Animation::Clips, &Animation::SetClips);
    c.Field("clip", &Animation::clip);
    c.Field("playAutomatically", &Animation::playAutomatically);
    c.Field("wrapMode", &Animation::wrapMode);
}

void Animation::Created()
{
    // Called for its side effect: the default clip gets its state now, so it can be found by name
    // before anything has played.
    DefaultState();
}

void Animation::Enabled()
{
    AnimationPlayer::Enabled();
    // States that were left enabled while only the component was off go on where they were,
    // instead of giving way to the default clip.
    if (playAutomatically && !IsPlaying())
        Play();
}

void Animation::Disabled()
{
    AnimationPlayer::Disabled();
    // Only switching off the object stops and rewinds the states. Switching off the component
    // alone is a pause.
    if (!Object().IsActive())
        Stop();
}

std::vector<AssetRef<AnimationClip>> Animation::Clips() const
{
    std::vector<AssetRef<AnimationClip>> clips;
    for (const auto& state : m_states)
        clips.push_back(state->clip);
    return clips;
}

void Animation::SetClips(const std::vector<AssetRef<AnimationClip>>& clips)
{
    // The old states go with their times, layers and speeds. Among new clips of the same name the
    // last one wins, because AddClip removes the one before.
    m_states.clear();
    for (const AssetRef<AnimationClip>& each : clips) {
        if (each)
            AddClip(each, each->Name());
    }
}

void Animation::AddClip(AssetRef<AnimationClip> added, std::string name)
{
    if (!added)
        return;
    RemoveClip(name);
    m_states.push_back(std::make_shared<AnimationState>(AnimationState{std::move(name), std::move(added)}));
}

void Animation::RemoveClip(std::string_view name)
{
    // For an unknown name State gives null, which equals no entry of the list, so nothing is
    // erased.
    std::erase(m_states, State(name));
}

AnimationClip* Animation::GetClip(std::string_view name) const
{
    const auto state = State(name);
    return state ? state->clip.Get() : nullptr;
}

std::shared_ptr<AnimationState> Animation::State(std::string_view name) const
{
    auto found = std::ranges::find(m_states, name, &AnimationState::name);
    return found == m_states.end() ? nullptr : *found;
}

std::shared_ptr<AnimationState> Animation::DefaultState()
{
    if (!clip)
        return nullptr;
    if (auto found = std::ranges::find(m_states, clip, &AnimationState::clip); found != m_states.end())
        return *found;
    // Takes the place of a state that has the same name but another clip. AddClip appends, hence
    // the new state is the last one.
    AddClip(clip, clip->Name());
    return m_states.back();
}

bool Animation::Play(std::string_view name, PlayMode mode)
{
    const auto played = name.empty() ? nullptr : State(name);
    if (!played)
        return false;
    // The played state is left out and keeps its time, so playing it again doesn't restart it;
    // call Rewind for that. With StopSameLayer, a play on layer 1 leaves layer 0 running.
    for (const auto& state : m_states) {
        if (state != played && (mode == PlayMode::StopAll || state->layer == played->layer))
            StopState(*state);
    }
    played->enabled = true;
    return true;
}

bool Animation::Play()
{
    const auto state = DefaultState();
    return state && Play(state->name);
}

void Animation::Stop()
{
    for (const auto& state : m_states)
        StopState(*state);
}

void Animation::Stop(std::string_view name)
{
    if (const auto state = State(name))
        StopState(*state);
}

void Animation::Rewind()
{
    for (const auto& state : m_states)
        state->time = 0;
}

void Animation::Rewind(std::string_view name)
{
    if (const auto state = State(name))
        state->time = 0;
}

bool Animation::IsPlaying() const
{
    return std::ranges::any_of(m_states, &AnimationState::enabled);
}

bool Animation::IsPlaying(std::string_view name) const
{
    const auto state = State(name);
    return state && state->enabled;
}

WrapMode Animation::WrapOf(const AnimationState& state) const
{
    // The first mode that isn't Default decides: the state's, the clip's, then the player's. The
    // state must have a clip, which callers check first.
    for (WrapMode mode : {state.wrapMode, state.clip->wrapMode, wrapMode}) {
        if (mode != WrapMode::Default)
            return mode;
    }
    return WrapMode::Once;
}

void Animation::Sample()
{
    // Kept for their memory.
    static std::vector<const AnimationState*> playing;
    static Pose pose;

    Rig& rig = GetRig();
    playing.clear();
    for (const auto& state : m_states) {
        if (!state->enabled || !state->clip)
            continue;
        rig.Bind(*state->clip);
        // Keeps the list sorted by layer, and states of one layer in the order of m_states: layers
        // 0, 1, 0 are sampled as first, third, second.
        playing.insert(std::ranges::upper_bound(playing, state->layer, {}, &AnimationState::layer), state.get());
    }
    pose = rig.Rest();
    rig.Release();
    // From the lowest layer up, since each state works on the pose that the ones before it have
    // left.
    for (const AnimationState* state : playing) {
        const float seconds = SecondsAt(*state->clip, WrapOf(*state), LapsOf(*state));
        if (state->blendMode == AnimationBlendMode::Additive)
            rig.Add(*state->clip, seconds, pose);
        else
            rig.Sample(*state->clip, seconds, pose);
    }
    rig.Write(pose);
}

void Animation::Advance(float dt)
{
    // With nothing playing, no pose is written, and the bones are free for others to move.
    if (!IsPlaying())
        return;
    PassedEvents events;
    for (const auto& state : m_states) {
        if (!state->enabled || !state->clip)
            continue;
        const double from = LapsOf(*state);
        // A NaN added once would stay in the time for good, so such a step counts as 0.
        state->time += FiniteOrZero(dt * state->speed);
        events.Collect(*state->clip, WrapOf(*state), from, LapsOf(*state));
    }
    // Must come before the states are stopped: StopState rewinds, and the last frame of a clip
    // that ends would show its beginning.
    Sample();
    for (const auto& state : m_states) {
        // Written as a negation so that a NaN time counts as outside too. With a length of 1, a
        // time of 1.02 ends a clip that plays once, while a looping one counts on.
        const bool isOutside = !(state->time >= 0 && state->time <= state->Length());
        if (state->enabled && (!state->clip || (isOutside && WrapOf(*state) == WrapMode::Once)))
            StopState(*state);
    }
    // Last, because a receiver may play, add or remove clips, and no loop over m_states is running
    // any more.
    events.Send(Object());
}

}   // namespace engine
