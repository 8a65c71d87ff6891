/*
 * Names the fields of a clip entry for scripts and for stored data, and gives a list of shared
 * entries its own copies.
 */
#include "entities/animation/motiqan_animation_data.h"

namespace entities {

void MotiqanAnimationData::Describe(ClassRecord<MotiqanAnimationData>& c)
{
    c.Value();   // so that files write it in place
    c.Field("clip", &MotiqanAnimationData::clip);
    c.Field("clipName", &MotiqanAnimationData::clipName);
    c.Field("Action", &MotiqanAnimationData::Action);
    c.Field("speed", &MotiqanAnimationData::speed);
    c.Field("transitionDuration", &MotiqanAnimationData::transitionDuration);
    c.Field("wrapMode", &MotiqanAnimationData::wrapMode);
    c.Field("applyRootMotion", &MotiqanAnimationData::applyRootMotion);
    c.Field("timesPlayed", &MotiqanAnimationData::timesPlayed);
    c.Field("secondsPlayed", &MotiqanAnimationData::secondsPlayed);
    c.Field("length", &MotiqanAnimationData::length);
    c.Field("originalSpeed", &MotiqanAnimationData::originalSpeed);
    c.Field("normalizedSpeed", &MotiqanAnimationData::normalizedSpeed);
    c.Field("normalizedTime", &MotiqanAnimationData::normalizedTime);
    c.Field("stateName", &MotiqanAnimationData::stateName);
}

// Replaces each pointer by one to a fresh copy, in the same order. Holders of the old pointers
// keep the old entries, and their changes no longer reach this list. Entries must not be null,
// since each is dereferenced.
void MakeOwn(AnimationEntries& entries)
{
    for (AnimationEntry& entry : entries)
        entry = std::make_shared<MotiqanAnimationData>(*entry);
}

}   // namespace entities
