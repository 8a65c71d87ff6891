/*
 * Adds script members to the engine's animation classes and registers three enumerations. Many
 * members are the engine's own methods; the lambdas settle what a script may leave out or give in
 * more than one type. Play and CrossFade of an Animator both end in CrossFadeTo, which chooses by
 * the type of the state argument.
 */
#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

using OptionalName = std::optional<std::string_view>;

void DescribeAnimationMembers(ClassRecord<Animation>& c)
{
    c.Method("State", &Animation::State, Self::LookupLive);
    c.Method("AddClip", &Animation::AddClip);
    c.Method("RemoveClip", &Animation::RemoveClip);
    c.Method("GetClip", &Animation::GetClip);
    c.Method("GetClipCount", &Animation::GetClipCount);
    // Without a name the mode is dropped too, since the call then goes to the Play that takes no
    // arguments.
    c.Method("Play",
             [](Animation& a, OptionalName name, PlayMode mode) { return name ? a.Play(*name, mode) : a.Play(); });
    c.Method("Stop", [](Animation& a, OptionalName name) { name ? a.Stop(*name) : a.Stop(); });
    c.Method("Rewind", [](Animation& a, OptionalName name) { name ? a.Rewind(*name) : a.Rewind(); });
    // The engine's IsPlaying is overloaded: the method asks about one name, the property below
    // uses the overload without arguments.
    c.Method("IsPlaying", Overload<std::string_view>(&Animation::IsPlaying));
    c.Property("isPlaying", Overload<>(&Animation::IsPlaying));
    c.Method("Sample", &Animation::Sample);
}

/// `state`: a name, or the hash of one.
void CrossFadeTo(Animator& animator, const Value& state, float duration, int layer, float normalizedTime)
{
    // A number from a script is held as a double, so it is taken for a hash and narrowed to 32
    // bits before the overload for hashes can be chosen.
    if (const auto* hash = std::get_if<double>(&state.data))
        animator.CrossFade(Narrow<std::int32_t>(*hash), duration, layer, normalizedTime);
    else if (const auto* name = std::get_if<std::string>(&state.data))
        animator.CrossFade(*name, duration, layer, normalizedTime);
    else
        throw std::invalid_argument("the name or hash of a state was expected as argument 2");
}

void DescribeAnimatorMembers(ClassRecord<Animator>& c)
{
    // Play is a cross-fade of duration 0, so it takes a name or a hash and fails on other types
    // just as CrossFade does.
    c.Method("Play", [](Animator& a, const Value& state, int layer, float normalizedTime) {
        CrossFadeTo(a, state, 0, layer, normalizedTime);
    });
    // The animator is argument 1 of the script's call, which is why the error speaks of the state
    // as argument 2.
    c.Method("CrossFade", CrossFadeTo);
    c.Method("Update", &Animator::Advance);
    c.Method("GetCurrentAnimatorStateInfo", &Animator::CurrentState);
    c.Method("GetNextAnimatorStateInfo", &Animator::NextState);
    c.Method("IsInTransition", &Animator::IsInTransition);
    c.Method("GetLayerWeight", &Animator::LayerWeight);
    c.Method("SetLayerWeight", &Animator::SetLayerWeight);
    c.Method("GetBool", &Animator::GetBool);
    c.Method("SetBool", &Animator::SetBool);
    c.Method("ShowClip", &Animator::ShowClip);
    c.Property("deltaPosition", &Animator::DeltaPosition);
    c.Static("StringToHash", [](std::string_view name) { return HashText(name); });
}

}   // namespace

void DescribeAnimationClasses(ScriptRegistry& r)
{
    r.Extend<AnimationPlayer>([](ClassRecord<AnimationPlayer>& c) { c.Method("Rebind", &AnimationPlayer::Rebind); });
    r.Extend<Animation>(DescribeAnimationMembers);
    r.Extend<Animator>(DescribeAnimatorMembers);
    r.Enumeration<WrapMode>().Enumeration<PlayMode>().Enumeration<AnimationBlendMode>();
}

}   // namespace script
