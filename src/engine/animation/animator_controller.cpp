/*
 * Finds the clip that a state plays and how it wraps, and registers the fields of states, layers
 * and controllers with their class records. An override controller searches its own maps first,
 * under the state's placeholder name, then falls back. Clip and wrap mode are looked up apart, so
 * either can be overridden alone.
 */
#include "engine/animation/animator_controller.h"

namespace engine {

namespace {

const std::string& PlaceholderOf(const AnimatorState& state)
{
    return state.clip ? state.clip->Name() : state.name;
}

}   // namespace

void AnimatorState::Describe(ClassRecord<AnimatorState>& c)
{
    c.Value();
    c.Field("name", &AnimatorState::name);
    c.Field("clip", &AnimatorState::clip);
    c.Field("speed", &AnimatorState::speed);
    c.Field("mirror", &AnimatorState::mirror);
    c.Field("mirrorParameter", &AnimatorState::mirrorParameter);
}

void AnimatorLayer::Describe(ClassRecord<AnimatorLayer>& c)
{
    c.Value();
    c.Field("states", &AnimatorLayer::states);
    c.Field("weight", &AnimatorLayer::weight);
    c.Field("mask", &AnimatorLayer::mask);
}

void AnimatorController::Describe(ClassRecord<AnimatorController>& c)
{
    c.Parent<RuntimeAnimatorController>();
    c.Field("layers", &AnimatorController::layers);
}

// ClipOf is virtual: for an override controller without a wrap entry, the replacement's mode
// counts, not that of the state's own clip.
WrapMode RuntimeAnimatorController::WrapOf(const AnimatorState& state) const
{
    const AnimationClip* clip = ClipOf(state);
    return clip ? clip->wrapMode : WrapMode::Default;
}

// The layers are copied by value, so states can be added or changed in the copy alone.
AssetRef<AnimatorController> AnimatorController::Copy() const
{
    auto copy = Make<AnimatorController>();
    copy->SetName(Name());
    copy->layers = layers;
    return copy;
}

void AnimatorOverrideController::Describe(ClassRecord<AnimatorOverrideController>& c)
{
    c.Parent<RuntimeAnimatorController>();
    c.Field("controller", &AnimatorOverrideController::controller);
    c.Field("clips", &AnimatorOverrideController::clips);
}

AnimationClip* AnimatorOverrideController::ClipOf(const AnimatorState& state) const
{
    auto found = clips.find(PlaceholderOf(state));
    // An entry that holds no clip counts as missing. The result is null when the state has none
    // either.
    return found != clips.end() && found->second ? found->second.Get() : state.clip.Get();
}

WrapMode AnimatorOverrideController::WrapOf(const AnimatorState& state) const
{
    auto found = wrapModes.find(PlaceholderOf(state));
    return found != wrapModes.end() ? found->second : RuntimeAnimatorController::WrapOf(state);
}

}   // namespace engine
