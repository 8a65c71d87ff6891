#pragma once

#include "engine/animation/animation_clip.h"

namespace entities {

using namespace engine;

/// One clip of a model, with how it is played and how far it has come.
struct MotiqanAnimationData
{
    static void Describe(ClassRecord<MotiqanAnimationData>& c);

    AssetRef<AnimationClip> clip;
    std::string clipName;   // under which it is played
    std::string Action;     // what scripts call it
    float speed = 1;
    float transitionDuration = -1;   // of a fade away from it; -1: the driver's default
    WrapMode wrapMode = WrapMode::Once;
    bool applyRootMotion = false;
    int timesPlayed = 0;
    float secondsPlayed = 0;
    float length = 1;            // seconds
    float originalSpeed = 1;     // as it was added; below 0 it plays backwards
    float normalizedSpeed = 1;   // speed / originalSpeed
    float normalizedTime = 1;
    std::string stateName;   // of the controller, in which it played last
};

/// Scripts hold entries too, and see each other's changes.
using AnimationEntry = std::shared_ptr<MotiqanAnimationData>;
using AnimationEntries = std::vector<AnimationEntry>;

/// For the copy of a component, which must not share its source's entries.
void MakeOwn(AnimationEntries& entries);

}   // namespace entities
