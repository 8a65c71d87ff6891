#include "engine/animation/animator_controller.h"

namespace engine {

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
    auto found = clips.find(state.clip ? state.clip->Name() : state.name);
    return found != clips.end() && found->second ? found->second.Get() : state.clip.Get();
}

}   // namespace engine
