#pragma once

#include "engine/animation/animation_clip.h"

namespace engine {

class AnimatorController;

/// One way to play one clip. Whether it loops is the clip's wrap mode, unless an override controller has another.
struct AnimatorState
{
    static void Describe(ClassRecord<AnimatorState>& c);

    std::string name;
    /// An override controller replaces it by its name; a state without one is a placeholder of the state's name.
    AssetRef<AnimationClip> clip;
    float speed = 1;   // below 0: from the clip's end to its start
    bool mirror = false;
    std::string mirrorParameter;   // a bool parameter that mirrors it; may be empty
};

/// States of which one plays at a time; the first is the entry state. A layer lies over those before it.
struct AnimatorLayer
{
    static void Describe(ClassRecord<AnimatorLayer>& c);

    std::vector<AnimatorState> states;
    float weight = 0;   // at first, 0 to 1; the first layer always has 1
    /// It moves only objects whose path contains one of these words, whatever the case; all when there are none.
    std::vector<std::string> mask;
};

/// What an Animator plays by: a controller, or one with other clips.
class RuntimeAnimatorController : public Asset
{
public:
    static void Describe(ClassRecord<RuntimeAnimatorController>&) {}

    /// The one with the layers and states; null when there is none.
    virtual const AnimatorController* Base() const = 0;
    virtual AnimationClip* ClipOf(const AnimatorState& state) const = 0;
    /// How that clip repeats.
    virtual WrapMode WrapOf(const AnimatorState& state) const;
};

class AnimatorController final : public RuntimeAnimatorController
{
public:
    static void Describe(ClassRecord<AnimatorController>& c);

    AssetRef<AnimatorController> Copy() const;

    const AnimatorController* Base() const override { return this; }
    AnimationClip* ClipOf(const AnimatorState& state) const override { return state.clip.Get(); }

    std::vector<AnimatorLayer> layers;
};

/// A controller with some clips replaced. A state that plays meanwhile goes on at the same fraction of its new clip.
class AnimatorOverrideController final : public RuntimeAnimatorController
{
public:
    static void Describe(ClassRecord<AnimatorOverrideController>& c);

    const AnimatorController* Base() const override { return controller.Get(); }
    AnimationClip* ClipOf(const AnimatorState& state) const override;
    WrapMode WrapOf(const AnimatorState& state) const override;

    AssetRef<AnimatorController> controller;
    std::map<std::string, AssetRef<AnimationClip>> clips;   // by the name of the placeholder
    std::map<std::string, WrapMode> wrapModes;              // likewise, for clips that repeat otherwise than they say
};

}   // namespace engine
