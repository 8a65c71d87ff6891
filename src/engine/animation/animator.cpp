/*
 * Plays the states of a controller on layers, each with a playhead, a weight and at most one fade
 * to a next state. Play and CrossFade only set playheads through Begin; Advance then does the
 * frame: Prepare looks up and binds the motions, AdvanceLayer moves the playheads, SampleLayers
 * mixes the pose from the bottom layer up, and the rig writes it. AdvanceLayer and SampleLayer
 * rely on the motions that Prepare has stored, so it has to run before them.
 */
#include "engine/animation/animator.h"

#include "engine/animation/playback.h"
#include "engine/animation/rig.h"
#include "engine/core/log.h"

#include <algorithm>

namespace engine {

void AnimatorStateInfo::Describe(ClassRecord<AnimatorStateInfo>& c)
{
    c.Value();
    c.Property("nameHash", &AnimatorStateInfo::nameHash);
    c.Property("length", &AnimatorStateInfo::length);
    c.Property("normalizedTime", &AnimatorStateInfo::normalizedTime);
    c.Property("loop", &AnimatorStateInfo::loop);
    c.Method("IsName", &AnimatorStateInfo::IsName);
}

void Animator::Describe(ClassRecord<Animator>& c)
{
    c.Parent<AnimationPlayer>();
    c.Property("controller", &Animator::Controller, &Animator::SetController);
    c.Property("speed", &Animator::Speed, &Animator::SetSpeed);
    c.Field("applyRootMotion", &Animator::applyRootMotion);
    c.Field("logWarnings", &Animator::logWarnings);
}

void Animator::Disabled()
{
    AnimationPlayer::Disabled();
    // When the object goes off, states, fades and weights are forgotten, and the layers begin anew
    // from the controller. The bool parameters stay. Switching off the component alone keeps
    // everything.
    if (!Object().IsActive())
        m_layers.clear();
}

void Animator::SetController(AssetRef<RuntimeAnimatorController> controller)
{
    // Setting the same controller again must not restart what is playing.
    if (controller == m_controller)
        return;
    m_controller = std::move(controller);
    m_layers.clear();
}

Animator::Layer* Animator::FindLayer(int layer)
{
    // The controller is anybody's to change, so the layers follow it whenever they are needed.
    const AnimatorController* base = m_controller ? m_controller->Base() : nullptr;
    const std::size_t count = base ? base->layers.size() : 0, before = m_layers.size();
    m_layers.resize(count);
    // Only added layers get their weight from the controller; the others keep what SetLayerWeight
    // gave them. The bottom layer has a weight of 1 whatever the controller says.
    for (std::size_t i = before; i < count; ++i)
        m_layers[i].weight = i == 0 ? 1 : Clamp01(base->layers[i].weight);
    return layer >= 0 && layer < std::ssize(m_layers) ? &m_layers[static_cast<std::size_t>(layer)] : nullptr;
}

void Animator::Play(std::string_view state, int layer, float normalizedTime)
{
    // A fade of 0 is a switch at once, so all four ways to start a state meet in Begin.
    CrossFade(state, 0, layer, normalizedTime);
}

void Animator::Play(std::int32_t stateHash, int layer, float normalizedTime)
{
    CrossFade(stateHash, 0, layer, normalizedTime);
}

void Animator::CrossFade(std::string_view state, float duration, int layer, float normalizedTime)
{
    if (!Begin(HashText(state), duration, layer, normalizedTime))
        Warn('"' + std::string(state) + '"', layer);
}

void Animator::CrossFade(std::int32_t stateHash, float duration, int layer, float normalizedTime)
{
    if (!Begin(stateHash, duration, layer, normalizedTime))
        Warn(std::to_string(stateHash), layer);
}

void Animator::Warn(const std::string& state, int layer) const
{
    if (logWarnings)
        Log::Warning("animator of " + Object().Name() + ": no state " + state + " on layer " + std::to_string(layer));
}

bool Animator::Begin(std::int32_t stateHash, float duration, int layerNumber, float normalizedTime)
{
    Layer* layer = FindLayer(layerNumber);
    // A layer that was found also proves that there is a controller with a base, which the next
    // lines use unchecked.
    if (!layer)
        return false;
    const auto index = static_cast<std::size_t>(layerNumber);
    const std::vector<AnimatorState>& states = m_controller->Base()->layers[index].states;
    // A hash of 0 stands for the state that plays now, which then jumps to `normalizedTime`.
    Playhead playhead{layer->current.state, FiniteOrZero(normalizedTime)};
    if (stateHash != 0) {
        auto found = std::ranges::find(states, stateHash, [](const AnimatorState& s) { return HashText(s.name); });
        // Without a match this is states.size(), which the next check refuses. That check also
        // catches a current state that the controller no longer has.
        playhead.state = static_cast<std::size_t>(found - states.begin());
    }
    if (playhead.state >= states.size())
        return false;

    // A duration that is 0, negative, infinite or NaN switches at once and drops a running fade.
    if (!(FiniteOrZero(duration) > 0)) {
        layer->current = playhead;
        layer->next.reset();
        layer->frozen.clear();
        return true;
    }
    // A fade that is interrupted goes on from the pose reached so far, or the bones would jump.
    // Prepare comes first, as the clips may not be bound yet; it leaves the number of layers as
    // FindLayer has just set it, so `layer` stays valid. The layers below are sampled first to
    // give this one its base. From here on the former next state counts as the current one, but
    // `frozen` supplies its pose.
    if (layer->next) {
        Prepare();
        Pose reached;
        SampleLayers(index, reached);
        SampleLayer(*layer, reached);
        layer->frozen = std::move(reached);
        layer->current = *layer->next;
    }
    layer->next = playhead;
    layer->fade = 0;
    // `duration` is a share of the coming clip's lap: 0.25 of a lap of 2 seconds makes a fade of
    // 0.5 seconds.
    layer->fadeSeconds = duration * static_cast<float>(LapSeconds(MotionOf(index, playhead).clip));
    return true;
}

Animator::Motion Animator::MotionOf(std::size_t layer, const Playhead& playhead) const
{
    const std::vector<AnimatorState>& states = m_controller->Base()->layers[layer].states;
    // The playhead may point past the end after the controller's states were changed; the empty
    // motion tells callers to skip it.
    if (playhead.state >= states.size())
        return {};
    const AnimatorState& state = states[playhead.state];
    return {&state, m_controller->ClipOf(state), m_controller->WrapOf(state),
            state.mirror || GetBool(state.mirrorParameter)};
}

AnimatorStateInfo Animator::InfoOf(int layer, const Playhead& playhead) const
{
    const Motion motion = MotionOf(static_cast<std::size_t>(layer), playhead);
    if (!motion.state)
        return {};
    // The laps go on counting: 2.5 is the middle of the third lap.
    return {HashText(motion.state->name), motion.clip ? motion.clip->Length() : 0, static_cast<float>(playhead.laps),
            motion.clip && motion.wrap == WrapMode::Loop};
}

AnimatorStateInfo Animator::CurrentState(int layer)
{
    const Layer* found = FindLayer(layer);
    return found ? InfoOf(layer, found->current) : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int layer)
{
    // IsInTransition has checked both the layer and its next state, so neither needs a test here.
    return IsInTransition(layer) ? InfoOf(layer, *FindLayer(layer)->next) : AnimatorStateInfo();
}

bool Animator::IsInTransition(int layer)
{
    const Layer* found = FindLayer(layer);
    return found && found->next;
}

float Animator::WeightOf(const AnimationClip& clip, int layer)
{
    const Layer* found = FindLayer(layer);
    if (!found)
        return 0;
    auto plays = [&](const Playhead& p) {
        return MotionOf(static_cast<std::size_t>(layer), p).clip == &clip ? 1.f : 0;
    };
    // In a fade at 0.3 the old clip has 0.7 and the coming one 0.3; a clip that is in both has 1.
    // The layer's own weight isn't included.
    return found->next ? Lerp(plays(found->current), plays(*found->next), found->fade) : plays(found->current);
}

float Animator::LayerWeight(int layer)
{
    const Layer* found = FindLayer(layer);
    return found ? found->weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight)
{
    // Layer 0 is left alone and keeps its weight of 1.
    if (Layer* found = FindLayer(layer); found && layer > 0)
        found->weight = Clamp01(weight);
}

bool Animator::GetBool(std::string_view name) const
{
    return std::ranges::find(m_trueParameters, name) != m_trueParameters.end();
}

void Animator::SetBool(std::string_view name, bool value)
{
    // The list holds the names that are true, each once. A name that was never set therefore reads
    // as false.
    std::erase(m_trueParameters, name);
    if (value && !name.empty())
        m_trueParameters.emplace_back(name);
}

void Animator::SetSpeed(float speed)
{
    m_speed = std::max(FiniteOrZero(speed), 0.0f);
}

void Animator::ShowClip(AssetRef<AnimationClip> clip, float seconds)
{
    m_shownClip = std::move(clip);
    m_shownSeconds = FiniteOrZero(seconds);
}

bool Animator::Prepare()
{
    // Called to bring the number of layers in line with the controller; the result isn't needed.
    FindLayer(0);
    Rig& rig = GetRig();
    bool hasClip = false;
    auto bind = [&](const AnimationClip* clip, bool mirrored) {
        if (clip)
            rig.Bind(*clip, mirrored);
        hasClip = hasClip || clip;
    };
    for (std::size_t i = 0; i < m_layers.size(); ++i) {
        Layer& layer = m_layers[i];
        // Looked up anew each time, since the controller, its clips or a mirror parameter may have
        // changed since the last frame.
        layer.currentMotion = MotionOf(i, layer.current);
        layer.nextMotion = layer.next ? MotionOf(i, *layer.next) : Motion();
        bind(layer.currentMotion.clip, layer.currentMotion.mirrored);
        bind(layer.nextMotion.clip, layer.nextMotion.mirrored);
    }
    bind(m_shownClip.Get(), false);
    return hasClip;
}

Vector3 Animator::AdvanceLayer(Layer& layer, double seconds, PassedEvents* events)
{
    auto advance = [seconds](Playhead& playhead, const Motion& motion, PassedEvents* passed) -> Vector3 {
        if (!motion.state)
            return {};
        const double from = motion.ClipLaps(playhead.laps);
        // Laps only grow, even for a negative speed: with a speed of -2 and a lap of 2 seconds,
        // half a second adds 0.5.
        playhead.laps += seconds * std::abs(FiniteOrZero(motion.state->speed)) / LapSeconds(motion.clip);
        if (!motion.clip)
            return {};
        const double to = motion.ClipLaps(playhead.laps);
        if (passed)
            passed->Collect(*motion.clip, motion.wrap, from, to);
        const Vector3 way = RootMotionBetween(*motion.clip, motion.wrap, from, to);
        // A mirrored clip that steps to the left has to carry the object to the right.
        return {motion.mirrored ? -way.x : way.x, way.y, way.z};
    };
    if (!layer.next)
        return advance(layer.current, layer.currentMotion, events);

    // A step of 0.1 seconds in a fade of 0.5 adds 0.2. Both playheads move on, but only the coming
    // state sends events.
    layer.fade += Clamp01(static_cast<float>(seconds / layer.fadeSeconds));
    const Vector3 way = Lerp(advance(layer.current, layer.currentMotion, nullptr),
                             advance(*layer.next, layer.nextMotion, events), layer.fade);
    if (layer.fade >= 1) {
        layer.current = *std::exchange(layer.next, std::nullopt);
        // SampleLayer runs in this same frame without another Prepare, so the motion has to move
        // along with the playhead.
        layer.currentMotion = layer.nextMotion;
        layer.frozen.clear();
    }
    return way;
}

void Animator::SampleLayer(const Layer& layer, Pose& pose)
{
    Rig& rig = GetRig();
    auto sample = [&](const Playhead& playhead, const Motion& motion, Pose& into) {
        if (const AnimationClip* clip = motion.clip)
            rig.Sample(*clip, SecondsAt(*clip, motion.wrap, motion.ClipLaps(playhead.laps)), into, motion.mirrored);
    };
    if (!layer.next)
        return sample(layer.current, layer.currentMotion, pose);

    static Pose coming;   // kept for its memory, like the poses below
    // Both sides of the fade start from what the layers below gave, so a channel that neither clip
    // moves keeps that value.
    coming = pose;
    sample(*layer.next, layer.nextMotion, coming);
    // After an interrupted fade the stored pose stands in for the current state. Channels beyond
    // its size keep what lies below.
    if (layer.frozen.empty())
        sample(layer.current, layer.currentMotion, pose);
    else
        std::ranges::copy(layer.frozen, pose.begin());
    rig.Blend(pose, coming, layer.fade);
}

void Animator::SampleLayers(std::size_t end, Pose& pose)
{
    Rig& rig = GetRig();
    pose = rig.Rest();
    for (std::size_t i = 0; i < end; ++i) {
        Layer& layer = m_layers[i];
        const std::vector<std::string>& mask = m_controller->Base()->layers[i].mask;
        // At full weight and without a mask the layer can work on the pose directly, which saves a
        // copy and a blend.
        if (layer.weight == 1 && mask.empty()) {
            SampleLayer(layer, pose);
        } else if (layer.weight > 0) {
            static Pose over;
            over = pose;
            SampleLayer(layer, over);
            if (!mask.empty()) {
                rig.Select(mask, layer.masked);
                // Channels outside the mask get the value they already have, so the blend below
                // leaves them unchanged.
                for (std::size_t channel = 0; channel < pose.size(); ++channel)
                    over[channel] = layer.masked[channel] ? over[channel] : pose[channel];
            }
            rig.Blend(pose, over, layer.weight);
        }
    }
}

void Animator::Advance(float dt)
{
    GetRig().Prefetch();
    const bool hasClip = Prepare();
    const double seconds = double(std::max(FiniteOrZero(dt), 0.0f)) * m_speed;
    PassedEvents events;
    m_deltaPosition = {};
    for (Layer& layer : m_layers) {
        // A layer of weight 0 still moves on, to be at the right place when it is faded in, but
        // its events are not sent.
        const Vector3 way = AdvanceLayer(layer, seconds, layer.weight > 0 ? &events : nullptr);
        // Only the bottom layer moves the object.
        if (&layer == &m_layers.front() && !Identical(way, {}))
            m_deltaPosition = Transform().TransformVector(way);
    }
    // Without any clip the playheads have moved, but no pose is written.
    if (!hasClip)
        return;

    static Pose pose;
    SampleLayers(m_layers.size(), pose);
    // Sampled last, so the shown clip wins over all layers in the channels it moves.
    if (const AnimationClip* shown = m_shownClip.Get())
        GetRig().Sample(*shown, SecondsAt(*shown, shown->wrapMode, m_shownSeconds / LapSeconds(shown)), pose);
    GetRig().Write(pose);
    // After the write, which may set the object's own position and would undo the step.
    if (applyRootMotion && !Identical(m_deltaPosition, {}))
        Transform().Translate(m_deltaPosition, true);
    // Last, because a receiver may start other states or change the controller, and the layers are
    // no longer being read.
    events.Send(Object());
}

}   // namespace engine
